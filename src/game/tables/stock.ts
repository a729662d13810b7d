import { itemOf, type ItemKind } from './items';

/** What the shop may offer in one slot: one of these items. One that stands twice comes twice as often. */
export type Choice = readonly [int, int, int, int];

/** A slot for each of these kinds, with the items of these numbers. */
const each = (numbers: Choice, ...offered: ItemKind[]): Choice[] =>
  offered.map(kind => numbers.map(number => itemOf(kind, number)) as unknown as Choice);

const looks = (...numbers: Choice): Choice => each(numbers, 'look')[0]!;

/**
 * The shop's goods by the story's next mission, from the first on: weapons, then looks, ten at most. The last row is for those who know the
 * story's end.
 */
export const stock: readonly (readonly Choice[])[] = [
  [...each([1, 1, 2, 3], 'sword'), looks(2, 13, 25, 37)],
  [...each([1, 1, 2, 3], 'sword', 'bow'), looks(2, 13, 25, 37), looks(3, 14, 26, 38)],
  [...each([1, 2, 3, 4], 'sword', 'bow', 'staff'), looks(2, 13, 25, 37), looks(3, 14, 26, 38)],
  [
    ...each([2, 3, 4, 5], 'sword', 'bow', 'staff'),
    ...each([1, 2, 3, 4], 'glove'),
    looks(2, 13, 25, 37),
    looks(3, 14, 26, 38),
    looks(4, 15, 27, 39),
  ],
  [
    ...each([3, 4, 5, 6], 'sword', 'bow', 'staff', 'glove'),
    looks(3, 14, 26, 38),
    looks(4, 15, 27, 39),
    looks(5, 16, 28, 40),
  ],
  [
    ...each([3, 4, 5, 6], 'sword', 'bow', 'staff', 'glove'),
    ...each([1, 2, 3, 4], 'greatSword'),
    looks(4, 15, 27, 39),
    looks(5, 16, 28, 40),
    looks(6, 17, 29, 42),
  ],
  [
    ...each([4, 5, 6, 6], 'sword', 'bow', 'staff', 'glove'),
    ...each([3, 4, 5, 6], 'greatSword'),
    looks(4, 15, 27, 39),
    looks(5, 16, 28, 40),
    looks(6, 17, 29, 42),
  ],
  [
    ...each([4, 5, 6, 6], 'sword', 'bow', 'staff', 'glove', 'greatSword'),
    ...each([3, 4, 5, 6], 'spear'),
    looks(4, 15, 27, 39),
    looks(5, 16, 28, 40),
    looks(6, 17, 29, 42),
    looks(7, 18, 30, 43),
  ],
  [
    ...each([5, 5, 6, 6], 'sword', 'bow', 'staff', 'glove', 'greatSword'),
    ...each([2, 5, 5, 6], 'spear'),
    looks(5, 16, 28, 40),
    looks(6, 17, 29, 29),
    looks(7, 18, 30, 30),
    looks(41, 41, 42, 43),
  ],
  [
    ...each([5, 5, 6, 7], 'sword', 'bow', 'staff', 'glove', 'greatSword', 'spear'),
    ...each([1, 2, 3, 4], 'thrown'),
    looks(6, 17, 29, 29),
    looks(7, 18, 30, 30),
    looks(42, 42, 44, 45),
  ],
  [
    ...each([5, 5, 6, 7], 'sword', 'bow', 'staff', 'glove', 'greatSword', 'spear'),
    ...each([4, 5, 6, 7], 'thrown'),
    looks(6, 17, 29, 29),
    looks(7, 18, 30, 30),
    looks(43, 44, 45, 46),
  ],
  [
    ...each([5, 5, 6, 7], 'sword', 'bow', 'staff', 'glove', 'greatSword', 'spear'),
    ...each([4, 5, 6, 7], 'thrown'),
    ...each([1, 2, 3, 4], 'gun'),
    looks(8, 19, 30, 31),
    looks(44, 45, 46, 47),
  ],
  [
    ...each([7, 8, 9, 10], 'sword', 'bow', 'staff', 'glove', 'greatSword', 'spear', 'thrown'),
    ...each([5, 6, 7, 8], 'gun'),
    looks(9, 20, 31, 22),
    looks(10, 21, 32, 34),
  ],
];

/** Half of the time, for those who have brought a hero to the end. */
export const finest: readonly Choice[] = [
  ...each([10, 10, 11, 11], 'sword', 'bow', 'staff', 'glove', 'greatSword', 'spear'),
  ...each([11, 11, 12, 12], 'thrown'),
  ...each([9, 10, 11, 12], 'gun'),
  looks(47, 47, 46, 46),
  looks(48, 48, 48, 48),
];
