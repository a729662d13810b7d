/** The fields of `KeyFlag` in their order, each with the code of its key. */
const row = (prefix: string, names: readonly (string | number)[], first: int): (readonly [KeyName, uint])[] =>
  names.map((name, i) => [`KEY_${prefix}${name}` as KeyName, first + i]);

type Digit = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
type Letter =
  | 'A'
  | 'B'
  | 'C'
  | 'D'
  | 'E'
  | 'F'
  | 'G'
  | 'H'
  | 'I'
  | 'J'
  | 'K'
  | 'L'
  | 'M'
  | 'N'
  | 'O'
  | 'P'
  | 'Q'
  | 'R'
  | 'S'
  | 'T'
  | 'U'
  | 'V'
  | 'W'
  | 'X'
  | 'Y'
  | 'Z';

/**
 * These codes follow no run that `row` could count, so each stands beside its name. `KeyName`
 * takes its names from here too, so an entry added here extends both the type and the list.
 */
const others = {
  ESC: 27,
  ENTER: 13,
  SPACE: 32,
  SHIFT: 16,
  CONTROL: 17,
  TAB: 9,
  BACKSPACE: 8,
  PGUP: 33,
  PGDOWN: 34,
  END: 35,
  HOME: 36,
  INSERT: 45,
  DELETE: 46,
  UP: 38,
  DOWN: 40,
  LEFT: 37,
  RIGHT: 39,
} as const;

export type KeyName =
  `KEY_${Letter | Digit | `NUM${Digit}` | `F${Exclude<Digit, 0> | 10 | 11 | 12}` | keyof typeof others}`;

const digits = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9];

/**
 * A code is the first of its run plus the place in it: `KEY_C` is 65 + 2 = 67 and `KEY_F12` is 112
 * + 11 = 123. `digits` has to begin with 0 for that.
 */
export const keys: readonly (readonly [KeyName, uint])[] = [
  ...row('', Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ'), 65),
  ...row('', digits, 48),
  ...row('NUM', digits, 96),
  ...row('F', [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12], 112),
  ...Object.entries(others).map(([name, code]) => [`KEY_${name}` as KeyName, code] as const),
];
