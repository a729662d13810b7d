type Digit = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
type Letter =
  | ('A' | 'B' | 'C' | 'D' | 'E' | 'F' | 'G' | 'H' | 'I' | 'J' | 'K' | 'L' | 'M')
  | ('N' | 'O' | 'P' | 'Q' | 'R' | 'S' | 'T' | 'U' | 'V' | 'W' | 'X' | 'Y' | 'Z');
type Other =
  | ('ESC' | 'ENTER' | 'SPACE' | 'SHIFT' | 'CONTROL' | 'TAB' | 'BACKSPACE' | 'PGUP' | 'PGDOWN')
  | ('END' | 'HOME' | 'INSERT' | 'DELETE' | 'UP' | 'DOWN' | 'LEFT' | 'RIGHT');

export type KeyName = `KEY_${Letter | Digit | `NUM${Digit}` | `F${Exclude<Digit, 0> | 10 | 11 | 12}` | Other}`;

const others: Record<Other, uint> = {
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
};

const row = (firstCode: uint, prefix: string, names: readonly (string | int)[]): [uint, string][] =>
  names.map((name, i) => [firstCode + i, `KEY_${prefix}${name}`]);
const digits = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9];

/** Key code → field of `KeyFlag`, in the order of the fields. */
export const keys = new Map([
  ...row(65, '', Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ')),
  ...row(48, '', digits),
  ...row(96, 'NUM', digits),
  ...row(112, 'F', [...digits.slice(1), 10, 11, 12]),
  ...Object.entries(others).map(([name, code]): [uint, string] => [code, `KEY_${name}`]),
]) as ReadonlyMap<uint, KeyName>;
