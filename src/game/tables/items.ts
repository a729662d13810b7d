/**
 * Everything that a player can own has a number: the shop, the loot of battles and the pictures of items know it by that. The numbers are
 * told kind by kind.
 *
 * One more look: raise their number here, give it a row in `skins.ts`, a drawing in `art/game/units/skins.svg`, and a place in `stock.ts`.
 *
 * One more weapon: give its kind a `count` here, write its row in `weapons.ts`, draw it in `art/game/units/weapons.svg`, and give it a
 * place in `stock.ts`. A 13th sword is drawn as `WEAPON_SWORD_228-13`, as `WEAPON_SWORD_228-13.icon` for shops and lists, and with its
 * shield, `WEAPON_SHIELD_SWORD_232-13`; others likewise, by the `symbols` of their kind. What is thrown needs no `count`: it joins the
 * `thrownThings`, is drawn in `thrown.svg` beside that, and flies as a symbol of its own: `symbols/contract.ts`,
 * `art/game/effects/effects.ts`, and its drawing in `shots.svg` beside that.
 *
 * Then `npm run art` makes the movie anew. It or a test names whatever is missing.
 */
export interface Kind {
  /** The number before it is none: lists show it where they are empty. */
  readonly first: int;
  readonly count: int;
  /** Where the record counts them, and for how many it has room. */
  readonly field: string;
  readonly room: int;
  /** What shows it in battle, one on each frame: the first of these symbols also has the pictures for shops and lists. */
  readonly symbols?: string;
  /** Of weapons: who carries them. */
  readonly classId?: int;
}

const weapon = <const Name extends string, const Symbols extends string, Count extends 12 | 13 | 14 | 15 | 16 = 12>(
  first: int,
  name: Name,
  classId: int,
  symbols: Symbols,
  /** The record has room for 16. */
  count = 12 as Count,
) => ({ first, count, field: `stock_weapon_${name}`, room: 16, symbols, classId }) as const;

/** So many there are, and the record has room for them all. */
const all = <const Count extends int>(count: Count) => ({ count, room: count });

/** What throwers throw, by the symbol that flies. */
export const thrownThings = [
  'THROW_01_EGG',
  'THROW_02_POT',
  'THROW_03_GRENADE',
  'THROW_04_RADIO',
  'THROW_05_POISON',
  'THROW_06_TNT',
  'THROW_07_ANIMAL',
  'THROW_08_ROCK',
  'THROW_09_DYNAMIT',
  'THROW_10_MELON',
  'THROW_11_TV',
  'THROW_12_NUCLEAR',
] as const;

export const kinds = {
  class: { first: 2, ...all(8), field: 'unlock_class' },
  look: { first: 21, ...all(48), field: 'stock_skin', symbols: 'BODY_SKIN_231' },
  sword: weapon(81, 'sword', 1, 'WEAPON_SWORD_228 WEAPON_SHIELD_SWORD_232'),
  greatSword: weapon(101, 'greatsword', 6, 'WEAPON_2HSWORD_234'),
  spear: weapon(121, 'spear', 5, 'WEAPON_SPEAR_237 WEAPON_SHIELD_SPEAR_242'),
  bow: weapon(141, 'bow', 2, 'WEAPON_BOW_279'),
  staff: weapon(161, 'staff', 3, 'WEAPON_STAFF_283'),
  glove: weapon(181, 'glove', 4, 'WEAPON_RIGHT_HAND_245 WEAPON_LEFT_HAND_244'),
  thrown: weapon(221, 'throw', 7, '', thrownThings.length),
  gun: weapon(201, 'gun', 8, 'WEAPON_GUN_272'),
} as const satisfies Record<string, Kind>;

export type ItemKind = keyof typeof kinds;
type Row<K extends ItemKind> = (typeof kinds)[K];

/** The fields of the record that count items. */
export type ItemField = { [K in ItemKind]: `${Row<K>['field']}${Numbers<Row<K>['room']>}` }[ItemKind];

/** The numbers from 1 on as they stand in names: '01' | '02' | … */
export type Numbers<Count extends int, Found extends string[] = []> = Found['length'] extends Count
  ? Found[number]
  : Numbers<Count, [...Found, TwoDigits<[...Found, '']['length'] & int>]>;
type TwoDigits<N extends int> = `${N}` extends `${string}${infer Second}`
  ? Second extends ''
    ? `0${N}`
    : `${N}`
  : never;

/** The numbers that there are of a kind: 1 | 2 | … */
export type NumberOf<K extends ItemKind> = K extends ItemKind ? ValueOf<Numbers<Row<K>['count']>> : never;
type ValueOf<Text> = Text extends `0${infer N extends int}` ? N : Text extends `${infer N extends int}` ? N : never;

/** A number as it stands in names: "07". */
export const twoDigits = (n: int): string => String(n).padStart(2, '0');

export interface Item {
  kind: ItemKind;
  /** From 1 on. */
  number: int;
  field: ItemField;
  /** The record has room for more than there are. */
  isDrawn: boolean;
}

/** All of them by their numbers, with those that nobody has drawn yet. */
export const items: ReadonlyMap<int, Item> = new Map(
  (Object.keys(kinds) as ItemKind[]).flatMap(kind =>
    Array.from({ length: kinds[kind].room }, (_, i) => {
      const field = (kinds[kind].field + twoDigits(i + 1)) as ItemField;
      return [kinds[kind].first + i, { kind, number: i + 1, field, isDrawn: i < kinds[kind].count }] as const;
    }),
  ),
);

/** The number of the item that a field of the record counts. */
export const itemCountedBy = (field: string): int => [...items].find(([, item]) => item.field === field)![0];

/** The number of an item by its number within its kind; 0, which is no item, beyond the end of the kind. */
export const itemOf = (kind: ItemKind, number: int): int =>
  number <= kinds[kind].room ? kinds[kind].first + number - 1 : 0;

/** What a class carries. */
export const weaponsOf = (classId: int): ItemKind =>
  (Object.keys(kinds) as ItemKind[]).find(kind => (kinds[kind] as Kind).classId === classId)!;

/** The items that a soldier wears: a look and a weapon. */
export const wornItems = ([classId, skin, weapon]: readonly [classId: int, skin: int, weapon: int]): [int, int] => [
  itemOf('look', skin),
  itemOf(weaponsOf(classId), weapon),
];
