import { CHRClassStat } from './CHRClassStat';
import { CHRSkinStat } from './CHRSkinStat';
import { CHRWeaponStat } from './CHRWeaponStat';
import type { Resisted } from './elements';

/** What makes a soldier: a class, a look and a weapon of that class, by their numbers. */
export type Outfit = readonly [classId: int, skin: int, weapon: int];

export type Stat = CHRClassStat | CHRSkinStat | CHRWeaponStat;

/** The values that all three of them have. */
export type Value = 'health' | 'power' | 'speed' | 'costMana' | Resisted;

export const statsOf = ([classId, skin, weapon]: Outfit): [CHRClassStat, CHRSkinStat, CHRWeaponStat] => [
  new CHRClassStat(classId),
  new CHRSkinStat(skin),
  new CHRWeaponStat(classId, weapon),
];

/** A soldier's values are the sums of what his class, look and weapon bring. */
export const sumOf = (stats: readonly Stat[], value: Value): number =>
  stats.reduce((total, stat) => total + stat[value], 0);
