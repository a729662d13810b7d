import { twoDigits, type FieldName } from '../framework/progress';

/**
 * The numbers by which shop, loot and pictures call everything that a player can own: the first number of each kind, how many there
 * are, and where the record keeps them.
 */
const kinds: readonly (readonly [first: int, count: int, field: string])[] = [
  [2, 8, 'unlock_class'],
  [21, 48, 'stock_skin'],
  [81, 16, 'stock_weapon_sword'],
  [101, 16, 'stock_weapon_greatsword'],
  [121, 16, 'stock_weapon_spear'],
  [141, 16, 'stock_weapon_bow'],
  [161, 16, 'stock_weapon_staff'],
  [181, 16, 'stock_weapon_glove'],
  [201, 16, 'stock_weapon_gun'],
  [221, 16, 'stock_weapon_throw'],
];

/** Item → field of the record. */
export const itemFields: ReadonlyMap<int, FieldName> = new Map(
  kinds.flatMap(([first, count, field]) =>
    Array.from({ length: count }, (_, i) => [first + i, `${field}${twoDigits(i + 1)}` as FieldName] as const),
  ),
);

/** Class → the item before its first weapon. */
export const weaponsOf: Readonly<Record<int, int>> = { 1: 80, 2: 140, 3: 160, 4: 180, 5: 120, 6: 100, 7: 220, 8: 200 };

/** The item before the first look. */
export const SKINS = 20;

/** The items that a soldier wears: a look and a weapon. */
export const wornItems = ([classId, skin, weapon]: readonly [classId: int, skin: int, weapon: int]): [int, int] => [
  SKINS + skin,
  weaponsOf[classId]! + weapon,
];
