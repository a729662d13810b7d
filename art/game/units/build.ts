/** How large each unit is, how far it reaches and when its blow lands. */
import type { units } from '../../../src/game/symbols/contract';

export type UnitName = keyof typeof units;

export interface Build {
  /** The clip's units in a pixel of the screen: soldiers are drawn four times as large as they are shown. */
  scale: number;
  /** In pixels of the screen. */
  width: number;
  height: number;
  /** The frame of the attack on which the blow lands, the shot leaves or the creature steps out. */
  hitFrame: int;
  /** Ahead of the unit, in pixels of the screen: what a blow strikes, and where the unit looks for somebody to strike. */
  hit: readonly [from: number, to: number];
  range: readonly [from: number, to: number];
}

const soldier = { scale: 4, width: 30, height: 65, hit: [0, 60], range: [0, 55] } as const;
const rider = { ...soldier, hit: [0, 75], range: [0, 75] } as const;
const hero = { scale: 4, width: 40, height: 80, hit: [0, 120], range: [0, 120] } as const;
const boss = { scale: 5, width: 110, height: 190, hitFrame: 118, hit: [0, 150], range: [0, 150] } as const;
const tower = { scale: 1, width: 50, height: 120, hitFrame: 20, hit: [0, 60], range: [-360, 360] } as const;
const portal = { scale: 1, width: 70, height: 75, hitFrame: 20, hit: [0, 60], range: [-500, 500] } as const;

export const builds: Readonly<Record<UnitName, Build>> = {
  WARRIOR: { ...soldier, hitFrame: 112 },
  WARRIOR_2: { ...soldier, hitFrame: 112 },
  ARCHER: { ...soldier, hitFrame: 87, range: [-60, 350] },
  MAGE: { ...soldier, hitFrame: 139, range: [-60, 300] },
  FIGHTER: { ...soldier, hitFrame: 104 },
  FIGHTER_2: { ...soldier, hitFrame: 104 },
  CAVALRY: { ...rider, hitFrame: 82 },
  CAVALRY_2: { ...rider, hitFrame: 82 },
  SWORDMASTER: { ...rider, hitFrame: 76 },
  SWORDMASTER_2: { ...rider, hitFrame: 76 },
  THROWER: { ...soldier, hitFrame: 75, range: [0, 240] },
  TANKER: { ...soldier, hitFrame: 106, hit: [0, 230], range: [0, 220] },
  CREATURE_ZOMBIE: { ...soldier, hitFrame: 158 },
  CREATURE_SKELETON: { ...soldier, hitFrame: 158 },
  CREATURE_GHOST: { ...soldier, hitFrame: 158 },
  BOSS_DEMON: boss,
  BOSS_SNOW: boss,
  HERO1_MONKEY: { ...hero, hitFrame: 93 },
  HERO1_MONKEY2: { ...hero, hitFrame: 93 },
  HERO2_SNOWBEAR: { ...hero, hitFrame: 101 },
  HERO2_SNOWBEAR2: { ...hero, hitFrame: 101 },
  HERO3_TURTLE: { ...hero, hitFrame: 100 },
  HERO3_TURTLE2: { ...hero, hitFrame: 100 },
  HERO4_CLOWN: { ...hero, hitFrame: 114 },
  HERO5_SNAKE: { ...hero, hitFrame: 103 },
  TOWER_BIRD: tower,
  TOWER_SNAKE: tower,
  TOWER_MONKEY: tower,
  PORTAL_ZOMBIE: portal,
  PORTAL_SKELETON: portal,
  PORTAL_GHOST: portal,
};
