import type { GameFramework } from '../framework/GameFramework';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';
import { thrownThings } from '../tables/items';
import type { BattleSystem } from './BattleSystem';
import type { Character } from './Character';
import type { Arrow } from './missiles/Arrow';

/** What flies, by the element of the attack. */
const arrows: Readonly<Record<string, SymbolName>> = {
  melee: 'ARROW_MELEE',
  slash: 'ARROW_SLASH',
  pierce: 'ARROW_PIERCE',
  fire: 'ARROW_FIRE',
  ice: 'ARROW_ICE',
  thunder: 'ARROW_THUNDER',
};
const bolts: Readonly<Record<string, SymbolName>> = {
  melee: 'MAGIC_MELEE',
  slash: 'MAGIC_SLASH',
  pierce: 'MAGIC_PIERCE',
  fire: 'MAGIC_FIRE',
  ice: 'MAGIC_ICE',
  thunder: 'MAGIC_THUNDER',
};
/** Heavy things are thrown from above the head, and higher. */
const HEAVY = 11;

/** The attack of those who don't strike themselves: they shoot, throw, or call the dead. */
export function shoot(unit: Character, mGF: GameFramework, bSys: BattleSystem): void {
  const { chrClass, chrWeapon, atkDamage, type } = unit;
  const { charMgr } = bSys;
  const x = unit.x | 0;
  const size = Math.abs(unit.scaleX);
  /** `from` is how high it leaves the unit, in parts of its height. */
  const launch = (missile: SymbolName | undefined, from: number, scale: number, lift = 0): void => {
    if (!missile) return;
    const y = (unit.y - from * unit.height) | 0;
    // All missiles start in the same way.
    create<Arrow>(missile).init(mGF, bSys, type, atkDamage, x, y, unit._targetX, unit._targetY - lift, scale);
  };
  switch (chrClass.hitCustom) {
    case 'arrow':
      return launch(arrows[atkDamage.element], 0.5, size);
    case 'magic':
      return launch(bolts[atkDamage.element], 0.5, size);
    case 'throw':
      return chrWeapon.id < HEAVY
        ? launch(thrownThings[chrWeapon.id - 1], 0.5, size)
        : launch(thrownThings[chrWeapon.id - 1], 1, size, 100);
    case 'tower_arrow':
      return launch(arrows[atkDamage.element], 0.7, 0.25);
    case 'tower_magic':
      return launch(bolts[atkDamage.element], 0.5, 0.25);
    case 'summon_zombie':
      return charMgr.createUnitZombie(type, x);
    case 'summon_skeleton':
      return charMgr.createUnitSkeleton(type, x);
    case 'summon_ghost':
      return charMgr.createUnitGhost(type, x);
  }
}
