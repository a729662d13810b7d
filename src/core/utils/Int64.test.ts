/*
 * Checks the arithmetic of `Int32` and `Int64` where it wraps, changes sign or divides by zero.
 * The 32-bit cases are a table of worked results. The 64-bit cases compare each operation with the
 * same one on BigInt, cut to 64 bits, for every pair from a list of boundary values. Results are
 * compared as decimal text, so `toString` is tested along with them.
 */
import { expect, test } from 'vitest';
import { Int32 } from './Int32';
import { Int64 } from './Int64';

const MIN = -0x80000000;

/**
 * 65537 squared is 4295098369, which less 2^32 leaves 131073. Division by 0 gives Infinity and the
 * remainder NaN; both become 0 when cut to 32 bits.
 */
const operations32: [
  a: int,
  operation: 'add' | 'sub' | 'mul' | 'div' | 'mod' | 'and' | 'or' | 'xor',
  b: int,
  result: int,
][] = [
  [0x7fffffff, 'add', 1, MIN],
  [MIN, 'sub', 1, 0x7fffffff],
  [65537, 'mul', 65537, 131073],
  [7, 'div', -2, -3],
  [MIN, 'div', -1, MIN],
  [5, 'div', 0, 0],
  [5, 'mod', 0, 0],
  [-7, 'mod', 2, -1],
  [6, 'and', 3, 2],
  [6, 'or', 3, 7],
  [6, 'xor', 3, 5],
];
for (const [a, operation, b, result] of operations32)
  test(`32 bits: ${a} ${operation} ${b} is ${result}`, () => {
    expect(new Int32(a)[operation](new Int32(b)).toInt()).toBe(result);
  });

test('32 bits: shifts and order', () => {
  expect(Int32.make(1, 2).toInt()).toBe(65538);
  // Shifting by 0 gives 4294967295, which is stored as -1 again. A count of 33 acts as 1, since
  // only its lowest five bits matter.
  expect([new Int32(-1).ushr(28), new Int32(-1).ushr(0), new Int32(1).shl(33)].map(value => value.toInt())).toEqual([
    15, -1, 2,
  ]);
  const [one, minusOne] = [new Int32(1), new Int32(-1)];
  expect([Int32.compare(minusOne, one), Int32.ucompare(minusOne, one)]).toEqual([-1, 1]);
  // The difference, 4294967295, is taken as a double and doesn't wrap, so the order holds at the
  // extremes.
  expect(Int32.compare(new Int32(0x7fffffff), new Int32(MIN))).toBe(1);
});

/**
 * Splits the value into signed words: -1 becomes -1 and -1, and 4294967296 becomes 1 and 0.
 */
const make = (value: bigint): Int64 =>
  Int64.make(Number(BigInt.asIntN(32, value >> BigInt(32))), Number(BigInt.asIntN(32, value)));
const wrap = (value: bigint): bigint => BigInt.asIntN(64, value);

test('64 bits: everything agrees with the platform’s large integers', () => {
  const texts =
    '0 1 -1 2 -7 10 65536 2147483647 -2147483648 4294967295 4294967296 1000000007 -123456789012345 9223372036854775807 -9223372036854775808';
  const values = texts.split(' ').map(BigInt);
  const zero = BigInt(0);
  for (const a of values) {
    expect(String(make(a))).toBe(String(a));
    expect(String(Int64.neg(make(a)))).toBe(String(wrap(-a)));
    // Counts on both sides of the word boundary, and two from 64 on, which act as 0 and 6.
    for (const count of [0, 1, 31, 32, 33, 63, 64, 70]) {
      const bits = BigInt(count & 63);
      const results = [Int64.shl(make(a), count), Int64.shr(make(a), count), Int64.ushr(make(a), count)].map(String);
      expect([a, count, results]).toEqual([
        a,
        count,
        [a << bits, a >> bits, BigInt.asUintN(64, a) >> bits].map(value => String(wrap(value))),
      ]);
    }
    for (const b of values) {
      const [x, y] = [make(a), make(b)];
      // BigInt throws on division by zero, so the 0 that `Int64` gives is put in by hand. Wrapping
      // matters for the lowest value divided by -1, where 2^63 comes back as -2^63.
      expect(
        [a, b, Int64.add(x, y), Int64.sub(x, y), Int64.mul(x, y), Int64.div(x, y), Int64.mod(x, y)].map(String),
      ).toEqual(
        [a, b, a + b, a - b, a * b, b === zero ? zero : a / b, b === zero ? zero : a % b].map((value, i) =>
          String(i < 2 ? value : wrap(value)),
        ),
      );
      const order = (left: bigint, right: bigint): number => (left < right ? -1 : left > right ? 1 : 0);
      expect([Int64.compare(x, y), Int64.ucompare(x, y)]).toEqual([
        order(a, b),
        order(BigInt.asUintN(64, a), BigInt.asUintN(64, b)),
      ]);
    }
  }
});

test('64 bits: what fits becomes an int', () => {
  expect([Int64.make(0, -1), Int64.ofInt(-5), Int64.make(-1, 1)].map(value => Int64.toInt(value))).toEqual([-1, -5, 1]);
  for (const value of [Int64.make(1, 0), Int64.make(-1, 0), Int64.make(MIN, 0)])
    expect(() => Int64.toInt(value)).toThrow('Overflow');
});
