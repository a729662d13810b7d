/** How large each unit is, and how far it reaches. */
import type { units } from '../../../src/game/symbols/contract';
import { classes } from '../../../src/game/tables/classes';

export type UnitName = keyof typeof units;

export interface Build {
  /** The clip's units in a pixel of the screen: soldiers are drawn four times as large as they are shown. */
  scale: number;
  /** In pixels of the screen. */
  width: number;
  height: number;
  /** Its class in the game's tables. */
  id: int;
  /** Ahead of the unit, in pixels of the screen: what a blow strikes, and where the unit looks for somebody to strike. */
  hit: readonly [from: number, to: number];
  range: readonly [from: number, to: number];
}

const soldier = { scale: 4, width: 30, height: 65, hit: [0, 60], range: [0, 55] } as const;
const rider = { ...soldier, hit: [0, 90], range: [0, 85] } as const;
const hero = { scale: 4, width: 40, height: 80, hit: [0, 120], range: [0, 120] } as const;
const boss = { scale: 5, width: 110, height: 190, hit: [0, 200], range: [0, 200] } as const;
const tower = { scale: 1, width: 50, height: 120, hit: [0, 60], range: [-360, 360] } as const;
/** How far soldiers shoot and throw. */
const shots = { ARCHER: 350, MAGE: 380, THROWER: 240 };
/** Portals rest until somebody is nearer than shooters have to come. Woken earlier they would hold those up, with new undead for ever. */
const wake = Math.min(...Object.values(shots));
const portal = { scale: 1, width: 70, height: 75, hit: [0, 60], range: [-wake, wake] } as const;

export const builds: Readonly<Record<UnitName, Build>> = {
  WARRIOR: { ...soldier, id: 1 },
  WARRIOR_2: { ...soldier, id: 1 },
  ARCHER: { ...soldier, id: 2, range: [-60, shots.ARCHER] },
  MAGE: { ...soldier, id: 3, range: [-60, shots.MAGE] },
  FIGHTER: { ...soldier, id: 4 },
  FIGHTER_2: { ...soldier, id: 4 },
  CAVALRY: { ...rider, id: 5 },
  CAVALRY_2: { ...rider, id: 5 },
  SWORDMASTER: { ...rider, id: 6 },
  SWORDMASTER_2: { ...rider, id: 6 },
  THROWER: { ...soldier, id: 7, range: [0, shots.THROWER] },
  TANKER: { ...soldier, id: 8, hit: [0, 150], range: [0, 140] },
  CREATURE_ZOMBIE: { ...soldier, id: 101 },
  CREATURE_SKELETON: { ...soldier, id: 102 },
  CREATURE_GHOST: { ...soldier, id: 103 },
  BOSS_DEMON: { ...boss, id: 666 },
  BOSS_SNOW: { ...boss, id: 667 },
  HERO1_MONKEY: { ...hero, id: 1001 },
  HERO1_MONKEY2: { ...hero, id: 1001 },
  HERO2_SNOWBEAR: { ...hero, id: 1002 },
  HERO2_SNOWBEAR2: { ...hero, id: 1002 },
  HERO3_TURTLE: { ...hero, id: 1003 },
  HERO3_TURTLE2: { ...hero, id: 1003 },
  HERO4_CLOWN: { ...hero, id: 1004 },
  HERO5_SNAKE: { ...hero, id: 1005 },
  TOWER_BIRD: { ...tower, id: 201 },
  TOWER_SNAKE: { ...tower, id: 202 },
  TOWER_MONKEY: { ...tower, id: 203 },
  PORTAL_ZOMBIE: { ...portal, id: 2001 },
  PORTAL_SKELETON: { ...portal, id: 2002 },
  PORTAL_GHOST: { ...portal, id: 2003 },
};

/** The frame of the attack on which the blow lands, the shot leaves or the creature steps out. */
export const hitFrameOf = (name: UnitName): int => classes[builds[name].id]!.hitFrame!;
