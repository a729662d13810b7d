/*
 * Pins the rounding limits of `snap`, the step of 0.07 that `align` takes off pixel centres, and
 * the end of the search in `alignTogether`.
 */
import { expect, test } from 'vitest';
import { align, alignTogether, snap } from './alignment';

test.each([
  [2.45, 3],
  [2.39, 2],
  [2.4, 2],
  [-2.6, -2],
  [-2.7, -3],
  [0, 0],
])('%d snaps to %d', (position, whole) => expect(snap(position)).toBe(whole));

test.each([
  [10.5, 1, 0, 10.43],
  [10.25, 1, 0, 10.25],
  // The far corner lies at a pixel's centre.
  [10.25, 4.25, 0, 10.18],
  [-0.495, 1, 0, -0.565],
])('an unsmoothed quad at %d with sides %d and %d goes to %d', (position, side1, side2, aligned) =>
  expect(align(position, side1, side2)).toBeCloseTo(aligned, 10),
);

// NaN passes no comparison, so each try shifts by 0.07236 until the fourteenth goes beyond -1 and
// ends the loop.
test('quads that lie nowhere are not looked for', () => {
  for (const place of [NaN, Infinity]) expect(alignTogether([0, 5, 9], [0, 4, 7], 1, 0, place)).toBeLessThan(0);
});
