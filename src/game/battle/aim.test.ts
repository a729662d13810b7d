import { expect, test } from 'vitest';
import { battles } from '../tables/battles';
import { startBattle } from '../testing/startBattle';
import { Character } from './Character';
import { foesIn } from './hits';
import type { Arrow } from './missiles/Arrow';

/** How far they stand from whom they see. */
const ways = [40, 140, 240, 340];

test.for(Object.keys(battles).map(Number))('soldiers of all kinds can hit whoever waits in battle %i', id => {
  const { bSys, mGF, unit, units } = startBattle(id);
  const foes = units('enemy');
  const shooters = [2, 3].map(classId => unit('ally', 0, classId));
  let target: Character;
  for (const foe of foes) {
    foe.setHealthAdjust(1e9);
    foe.isEnableHit = side => foe === target && Character.prototype.isEnableHit.call(foe, side);
  }
  const isHit = (shooter: Character, way: int): boolean => {
    const { health } = target;
    shooter.x = target.x - way;
    shooter.y = bSys.bgMgr.getPointY(shooter.x);
    shooter._act_delay = 0;
    shooter.gotoAndPlay('standby');
    shooter['updateAction']();
    shooter['shootWeapon']();
    const missile = mGF.contEFFECT.getChildAt(mGF.contEFFECT.numChildren - 1) as Arrow;
    for (let i = 0; i < 99 && missile.parent && target.health === health; i++) missile['frameHandle'](null!);
    if (missile.parent) missile.destroy();
    return target.health < health;
  };
  const missed: string[] = [];
  const warrior = unit('ally', 0);
  for (target of foes) {
    warrior.x = target.x;
    // He comes to a halt before the end of the field.
    warrior['updatePosition']();
    for (const box of [warrior.rangeBox, warrior.hitBox])
      if (!foesIn(mGF.contUNIT, 'ally', box).length) missed.push(`Warrior, ${target.chrClass.name} at ${target.x}`);
  }
  for (target of foes)
    for (const size of target._is_static ? [1] : [0.5, 1, 2])
      for (const bars of [1, 0]) {
        mGF.datMgr.opt_show_health_bar = bars;
        target['updateHealthBar']();
        target.scaleY = size * target._size_scale;
        target.scaleX = -target.scaleY;
        for (const shooter of shooters)
          for (const way of ways)
            if (target.x > way && !isHit(shooter, way))
              missed.push(`${shooter.chrClass.name}, ${target.chrClass.name} of size ${size}, ${bars} bars, ${way} px`);
      }
  expect(missed).toEqual([]);
});
