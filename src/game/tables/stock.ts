/** What the shop may offer in one slot: one of these items. One that stands twice comes twice as often. */
export type Choice = readonly [int, int, int, int];

/** Before the first item of each family of weapons. */
const sword = 80;
const greatSword = 100;
const spear = 120;
const bow = 140;
const staff = 160;
const glove = 180;
const gun = 200;
const thrown = 220;

/** A slot for each family, with weapons of these numbers. */
const each = (numbers: Choice, ...families: int[]): Choice[] =>
  families.map(family => numbers.map(number => family + number) as unknown as Choice);

/** The shop's goods by the story's next mission, from the first on: weapons, then looks. The last row is for those who know the story's end. */
export const stock: readonly (readonly Choice[])[] = [
  [...each([1, 1, 2, 3], sword), [22, 33, 45, 57]],
  [...each([1, 1, 2, 3], sword, bow), [22, 33, 45, 57], [23, 34, 46, 58]],
  [...each([1, 2, 3, 4], sword, bow, staff), [22, 33, 45, 57], [23, 34, 46, 58]],
  [
    ...each([2, 3, 4, 5], sword, bow, staff),
    ...each([1, 2, 3, 4], glove),
    [22, 33, 45, 57],
    [23, 34, 46, 58],
    [24, 35, 47, 59],
  ],
  [...each([3, 4, 5, 6], sword, bow, staff, glove), [23, 34, 46, 58], [24, 35, 47, 59], [25, 36, 48, 60]],
  [
    ...each([3, 4, 5, 6], sword, bow, staff, glove),
    ...each([1, 2, 3, 4], greatSword),
    [24, 35, 47, 59],
    [25, 36, 48, 60],
    [26, 37, 49, 62],
  ],
  [
    ...each([4, 5, 6, 6], sword, bow, staff, glove),
    ...each([3, 4, 5, 6], greatSword),
    [24, 35, 47, 59],
    [25, 36, 48, 60],
    [26, 37, 49, 62],
  ],
  [
    ...each([4, 5, 6, 6], sword, bow, staff, glove, greatSword),
    ...each([3, 4, 5, 6], spear),
    [24, 35, 47, 59],
    [25, 36, 48, 60],
    [26, 37, 49, 62],
    [27, 38, 50, 63],
  ],
  [
    ...each([5, 5, 6, 6], sword, bow, staff, glove, greatSword),
    ...each([2, 5, 5, 6], spear),
    [25, 36, 48, 60],
    [26, 37, 49, 49],
    [27, 38, 50, 50],
    [61, 61, 62, 63],
  ],
  [
    ...each([5, 5, 6, 7], sword, bow, staff, glove, greatSword, spear),
    ...each([1, 2, 3, 4], thrown),
    [26, 37, 49, 49],
    [27, 38, 50, 50],
    [62, 62, 64, 65],
  ],
  [
    ...each([5, 5, 6, 7], sword, bow, staff, glove, greatSword, spear),
    ...each([4, 5, 6, 7], thrown),
    [26, 37, 49, 49],
    [27, 38, 50, 50],
    [63, 64, 65, 66],
  ],
  [
    ...each([5, 5, 6, 7], sword, bow, staff, glove, greatSword, spear),
    ...each([4, 5, 6, 7], thrown),
    ...each([1, 2, 3, 4], gun),
    [28, 39, 50, 51],
    [64, 65, 66, 67],
  ],
  [
    ...each([7, 8, 9, 10], sword, bow, staff, glove, greatSword, spear, thrown),
    ...each([5, 6, 7, 8], gun),
    [29, 40, 51, 42],
    [30, 41, 52, 54],
  ],
];

/** Half of the time, for those who have brought a hero to the end. */
export const finest: readonly Choice[] = [
  ...each([10, 10, 11, 11], sword, bow, staff, glove, greatSword, spear),
  ...each([11, 11, 12, 12], thrown),
  ...each([9, 10, 11, 12], gun),
  [67, 67, 66, 66],
  [68, 68, 68, 68],
];
