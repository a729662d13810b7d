import type { GameFramework } from '../framework/GameFramework';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';
import { thrownThings } from '../tables/items';
import type { BattleSystem } from './BattleSystem';
import type { Character } from './Character';
import { chestOf, heightOf } from './hits';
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

/** The attack of those who don't strike themselves: they shoot, throw, or call the dead. */
export function shoot(unit: Character, mGF: GameFramework, bSys: BattleSystem): void {
  const { chrClass, chrWeapon, atkDamage, type } = unit;
  const { charMgr } = bSys;
  const x = unit.x | 0;
  const launch = (missile: SymbolName | undefined): void => {
    if (!missile) return;
    // Towers shoot from their tops. Missiles are drawn four times as large as they are seen, and so are soldiers, but not towers.
    const [y, scale] = chrClass.isTower
      ? [unit.y - 0.9 * heightOf(unit), 0.25]
      : [chestOf(unit), Math.abs(unit.scaleX)];
    // All missiles start in the same way.
    create<Arrow>(missile).init(mGF, bSys, type, atkDamage, x, y | 0, unit._targetX, unit._targetY, scale);
  };
  switch (chrClass.hitCustom) {
    case 'arrow':
    case 'tower_arrow':
      return launch(arrows[atkDamage.element]);
    case 'magic':
    case 'tower_magic':
      return launch(bolts[atkDamage.element]);
    case 'throw':
      return launch(thrownThings[chrWeapon.id - 1]);
    case 'summon_zombie':
      return charMgr.createUnitZombie(type, x);
    case 'summon_skeleton':
      return charMgr.createUnitSkeleton(type, x);
    case 'summon_ghost':
      return charMgr.createUnitGhost(type, x);
  }
}
