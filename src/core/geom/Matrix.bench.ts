/*
 * Measures the in-place geometry operations and fails if one of them allocates. They share
 * module-level objects as inputs and outputs, so the closures construct nothing themselves. The
 * test first hands the whole table to `compare`, then checks that `allocated` notices a clone, and
 * last holds each operation to the same byte limit.
 */
import { expect, test } from 'vitest';
import { allocated, compare } from '../../testing/bench';
import { ColorTransform } from './ColorTransform';
import { Matrix } from './Matrix';
import { Point } from './Point';
import { Rectangle } from './Rectangle';

const m = new Matrix(1.1, 0.2, -0.2, 0.9, 3.3, 4.4);
const turn = new Matrix(0.6, 0.8, -0.8, 0.6, 1.5, 2.5);
/**
 * Chains that write here begin with `__copyFrom(m)`, so repeated runs start from the same numbers
 * instead of accumulating.
 */
const result = new Matrix();
const point = new Point();
/**
 * Filled by the operation that maps a rectangle, then read by the one that collects bounds.
 */
const box = new Rectangle();
const target = new Rectangle();
const colors = new ColorTransform(0.5, 1, 1, 1, 10.5);
const mixed = new ColorTransform();

const operations: Record<string, () => unknown> = {
  'copy and concat': () => result.__copyFrom(m).__concat(turn),
  'validate and compare': () => result.__copyFrom(m).__validate().__equals(turn),
  'rotate, scale, translate': () => result.__copyFrom(m).__rotate(0.1).__scale(1.1, 0.9).__translate(0.5, 0.5),
  'point and back': () =>
    m.__transformInversePointInPlace(m.__transformPointInPlace(point.__setTo(1.5, 2.5))).__validate(),
  'bounds of a rectangle': () => m.__transformRectangleInPlace(box.__setTo(0.5, 0.5, 10.5, 20.5)),
  'collect bounds': () => {
    target.__identity().__expand(0.5, 0.5, 3.5, 3.5);
    target.__expand(-0.5, 5.5, 3.5, 3.5);
    return target.__inflateCeil(0, 0).__intersectInPlace(box);
  },
  'colour transforms': () => mixed.__copyFrom(colors).__concat(colors),
  'a pooled matrix': () => Matrix.__pool.release(Matrix.__pool.get().__identity()),
};

test('operations for the runtime allocate nothing', () => {
  compare('Geometry', operations);
  // Proves that `allocated` notices a copy.
  expect(allocated(() => m.clone())).toBeGreaterThan(20);
  for (const [name, run] of Object.entries(operations))
    expect(allocated(run), `bytes allocated by "${name}"`).toBeLessThan(4);
});
