/*
 * Exercises the object pools, the stack, the seeded random numbers, the texture sizes and the
 * half-float writer independently of one another. The pool and stack tests depend on call order:
 * what was released or pushed last must come out first, and identity checks show that the same
 * objects return. The number tests compare against fixed results.
 */
import { expect, test } from 'vitest';
import type { SWFData } from '../../swf/SWFData';
import { HalfPrecisionWriter } from './amf/HalfPrecisionWriter';
import { getNextPowerOfTwo } from './getNextPowerOfTwo';
import { ObjectPool } from './pools/ObjectPool';
import { ObjectPoolArray } from './pools/ObjectPoolArray';
import { ObjectStack } from './pools/ObjectStack';
import { Random } from './Random';

test('a pool hands out what was released last, cleaned, and makes the rest', () => {
  let made = 0;
  const pool = new ObjectPool(
    () => ({ id: ++made, dirty: false }),
    object => (object.dirty = false),
  );
  const [a, b] = [pool.get(), pool.get()];
  a.dirty = true;
  pool.release(a);
  pool.release(b);
  pool.release(null);
  expect(a.dirty).toBe(false);
  expect([pool.get(), pool.get(), pool.get().id]).toEqual([b, a, 3]);

  // Cleaning alone doesn't put b back: the pool is empty here, so the next get makes object 4.
  b.dirty = true;
  expect(pool.clean(b)).toBe(b);
  expect([b.dirty, pool.get().id]).toEqual([false, 4]);
});

test('a pool keeps more objects than it has had room for', () => {
  const pool = new ObjectPool(() => ({}));
  const objects = Array.from({ length: 40 }, () => pool.get());
  for (const object of objects) pool.release(object);
  expect(objects.every((_, i) => pool.get() === objects[39 - i])).toBe(true);
});

test('argument lists keep their values until all are given back', () => {
  const pool = new ObjectPoolArray(2);
  const first = pool.get(1);
  const second = pool.getA([5, 6, 7, 8], 1);
  expect([first, second]).toEqual([
    [1, undefined],
    [6, 7],
  ]);
  // After free(1) the first list must still hold its 1; only free(0) empties it and lets the next
  // get return that same array.
  pool.free(1);
  expect(pool.get(3, 4, 5)).toEqual([3, 4]);
  expect(first[0]).toBe(1);
  pool.free(0);
  expect(first).toEqual([undefined, undefined]);
  expect(pool.get()).toBe(first);
});

test('a stack gives back in reverse and passes over null', () => {
  const stack = new ObjectStack();
  for (let i = 0; i < 20; i++) stack.push(i);
  stack.push(null);
  // The entries are evaluated left to right, so the size is taken before the two pops.
  expect([stack.size(), stack.pop(), stack.pop()]).toEqual([20, 19, 18]);
  stack.clear();
  expect([stack.size(), stack.pop()]).toEqual([0, null]);
});

test('a seed always gives the same numbers', () => {
  Random.seed(1);
  expect([Random.short(), Random.short(), Random.short(), Random.short()]).toEqual([16838, 5758, 5087, 8485]);
  Random.seed(1);
  // Both results follow from the numbers above: 10 + 16838 % 10 is 18, and 5758 % 100 is 58.
  expect([Random.range(10, 19), Random.value(100)]).toEqual([18, 58]);
});

// Fractions round up, but an excess as tiny as 1e-10 is ignored, and 2 ** 30 is the ceiling even
// for Infinity.
for (const [n, power] of [
  [0, 1],
  [-5, 1],
  [1, 1],
  [4, 4],
  [5, 8],
  [1024.5, 2048],
  [4 + 1e-10, 4],
  [2 ** 30 + 1, 2 ** 30],
  [Infinity, 2 ** 30],
] as const)
  test(`a texture for ${n} is ${power} wide`, () => expect(getNextPowerOfTwo(n)).toBe(power));

test('numbers become half floats, and the data ends behind them', () => {
  const written: number[] = [];
  const data = {
    bitsPending: 3,
    position: 8,
    length: 100,
    writeShort: (v: number) => (written.push(v), (data.position += 2)),
  };
  // Halves near 65504 lie 32 apart, so 65520 is the midpoint where rounding reaches infinity. The
  // midpoint 2 ** -25 rounds up to the smallest half, not to the even zero.
  const cases: [number, number][] = [
    [1, 0x3c00],
    [-2, 0xc000],
    [0.5, 0x3800],
    [0.1, 0x2e66],
    [65504, 0x7bff],
    [65519, 0x7bff],
    [65520, 0x7c00],
    [1e6, 0x7c00],
    [-1e6, 0xfc00],
    [Infinity, 0x7c00],
    [-Infinity, 0xfc00],
    [NaN, 0xfe00],
    [0, 0],
    [-0, 0x8000],
    [2 ** -24, 1],
    [2 ** -25, 1],
    [2 ** -26, 0],
    [5e-324, 0],
  ];
  for (const [value] of cases) HalfPrecisionWriter.write(value, data as unknown as SWFData);
  expect(written.map(half => half.toString(16))).toEqual(cases.map(([, half]) => half.toString(16)));
  // Eighteen values of two bytes from position 8 end at 44, so the old length of 100 must shrink.
  expect([data.bitsPending, data.length]).toEqual([0, 8 + 2 * cases.length]);
});
