/*
 * Checks matrices in space, their decomposition, raw number access and the projection onto the
 * stage. Most tests build a matrix by a chain of appended steps and compare its 16 numbers or the
 * image of a point, with a tolerance where turns are involved. The projection test runs one object
 * through several settings, so its lines depend on their order.
 */
import { expect, test } from 'vitest';
import { RangeError } from '../../kernel/errors';
import { VectorNumber } from '../vector/vectors';
import { Matrix3D } from './Matrix3D';
import { Orientation3D } from './Orientation3D';
import { PerspectiveProjection } from './PerspectiveProjection';
import { Point } from './Point';
import { Utils3D } from './Utils3D';
import { Vector3D } from './Vector3D';

const numbers = (m: Matrix3D): unknown[] => Array.from(m.rawData, value => expect.closeTo(value, 10));
const xyzw = (v: Vector3D): number[] => [v.x, v.y, v.z, v.w];
const close = (...values: number[]): unknown[] => values.map(value => expect.closeTo(value, 10));

/** A matrix that moves, turns about every axis and scales. */
function placed(): Matrix3D {
  const m = new Matrix3D();
  m.appendScale(2, 3, 4);
  m.appendRotation(20, Vector3D.X_AXIS);
  m.appendRotation(30, new Vector3D(1, 2, 3));
  // Coming last, the translation isn't scaled or turned and stands in the matrix as 1, 2, 3. The
  // test of raw numbers relies on that.
  m.appendTranslation(1, 2, 3);
  return m;
}

test('a matrix starts as the identity or as a copy of 16 numbers', () => {
  const source = VectorNumber.create(...Array.from({ length: 16 }, (_, i) => i));
  const copy = new Matrix3D(source);
  source[0] = 99;
  // The matrix keeps its own numbers, so the 99 written to the source afterwards doesn't show.
  expect(copy.rawData[0]).toBe(0);
  source.length = 15;
  // A list of 15 numbers is too short and leaves the identity.
  expect([...new Matrix3D(source).rawData]).toEqual([...new Matrix3D().rawData]);
});

test('turning about an axis', () => {
  const m = new Matrix3D();
  m.appendRotation(90, Vector3D.Z_AXIS);
  expect(xyzw(m.transformVector(Vector3D.X_AXIS))).toEqual(close(0, 1, 0, 1));
  // Without the reset the next turn would be added to the first.
  m.identity();
  m.appendRotation(90, Vector3D.Z_AXIS, new Vector3D(1, 0, 0));
  // The pivot (1, 0, 0) is the very point being turned, so it stays in place.
  expect(xyzw(m.transformVector(Vector3D.X_AXIS))).toEqual(close(1, 0, 0, 1));
});

test('append applies the receiver first, prepend last', () => {
  const [appended, prepended] = [new Matrix3D(), new Matrix3D()];
  appended.appendTranslation(1, 0, 0);
  appended.appendScale(2, 2, 2);
  prepended.prependScale(2, 2, 2);
  prepended.prependTranslation(1, 0, 0);
  // The move by 1 is doubled by the scale that follows.
  expect(xyzw(appended.position)).toEqual([2, 0, 0, 0]);
  // Prepending puts the later step first, so the calls in reverse order give the same matrix.
  expect(numbers(prepended)).toEqual([...appended.rawData]);
});

test('the inverse undoes, and a flat matrix has none', () => {
  const m = placed();
  const inverse = m.clone();
  expect(inverse.invert()).toBe(true);
  expect(inverse.determinant * m.determinant).toBeCloseTo(1);
  m.append(inverse);
  expect(numbers(m)).toEqual([...new Matrix3D().rawData]);

  const flat = new Matrix3D();
  flat.appendScale(1e-4, 1e-4, 1e-4);
  // The determinant is 1e-4 cubed, 1e-12. That is not 0 but still too small: `invert` returns
  // false and leaves the numbers as they were.
  expect([flat.invert(), flat.rawData[0]]).toEqual([false, 1e-4]);
});

for (const style of [null, Orientation3D.AXIS_ANGLE, Orientation3D.QUATERNION])
  for (const angle of [10, 100, 170, 190])
    test(`taken apart and put together: ${style}, ${angle} degrees`, () => {
      for (const axis of [Vector3D.X_AXIS, Vector3D.Y_AXIS, Vector3D.Z_AXIS, new Vector3D(1, 2, -3)]) {
        const scaled = new Matrix3D();
        // The scale must come before the turn. Unequal scales after a turn would generally skew,
        // which position, rotation and scale can't express.
        scaled.appendScale(2, 3, 4);
        scaled.appendRotation(angle, axis);
        scaled.appendTranslation(5, 6, 7);
        const again = new Matrix3D();
        expect(again.recompose(scaled.decompose(style), style)).toBe(true);
        // The matrices are compared, not the parts, because different parts can describe the same
        // turn, such as 190 degrees and -170 about one axis.
        expect(numbers(again)).toEqual([...scaled.rawData]);
      }
    });

test('a component without scale is refused', () => {
  const parts = placed().decompose();
  // The third part is the scale. One zero in it makes `recompose` return false, with the matrix
  // unchanged.
  parts[2]!.y = 0;
  const m = placed();
  expect(m.recompose(parts)).toBe(false);
  expect([...m.rawData]).toEqual([...placed().rawData]);
});

test('raw numbers go out and in', () => {
  const m = placed();
  const list = new VectorNumber();
  m.copyRawDataTo(list, 0, true);
  // The empty list grows to 16 numbers. Transposing swaps rows and columns, so index 12, the x
  // translation, lands at index 3.
  expect([list.length, list[3]]).toEqual([16, m.rawData[12]]);
  expect(() => m.copyRawDataTo(new VectorNumber(), 1)).toThrow(RangeError);
  const copy = new Matrix3D();
  // Transposing a second time restores the original order.
  copy.copyRawDataFrom(list, 0, true);
  expect([...copy.rawData]).toEqual([...m.rawData]);

  const v = new Vector3D();
  m.copyColumnTo(3, v);
  expect(xyzw(v)).toEqual([1, 2, 3, 1]);
  copy.copyRowFrom(1, v);
  // Row 4 is past the last one, 3. The call must neither throw nor disturb row 1, whose numbers
  // lie four apart in the raw list.
  copy.copyRowFrom(4, v);
  expect([1, 5, 9, 13].map(i => copy.rawData[i])).toEqual([1, 2, 3, 1]);
});

test('points by the list; an incomplete last one is left out', () => {
  const m = new Matrix3D();
  m.appendTranslation(1, 1, 1);
  const out = new VectorNumber();
  // Seven numbers make two points, and the 9 is left over.
  m.transformVectors(VectorNumber.create(0, 0, 0, 1, 2, 3, 9), out);
  expect([...out]).toEqual([1, 1, 1, 2, 3, 4]);
});

test('a matrix that looks somewhere', () => {
  const m = new Matrix3D();
  m.pointAt(new Vector3D(), new Vector3D(0, 0, 5), new Vector3D(0, 1, 0));
  expect(numbers(m)).toEqual([...new Matrix3D().rawData]);
});

test('a projection looks at the middle of the stage', () => {
  const projection = new PerspectiveProjection();
  projection.projectionCenter = new Point(350, 235);
  // The centre's x acts as half the width: 350 / tan(27.5°) is about 672.34. With focal length 350
  // the half angle is 45 degrees, hence 90 below.
  expect([projection.fieldOfView, projection.focalLength]).toEqual([55, expect.closeTo(672.34, 1)]);
  projection.focalLength = 350;
  expect(projection.fieldOfView).toBeCloseTo(90);
  expect(() => (projection.projectionCenter = null as any)).toThrow('Parameter point must be non-null.');
  expect(projection.__identity().fieldOfView).toBe(55);

  projection.projectionCenter = new Point(100, 100);
  projection.fieldOfView = 90;
  const flat = Utils3D.projectVector(projection.toMatrix3D(), new Vector3D(1, 2, 4));
  // With centre x 100 and 90 degrees the focal length is 100, so x is 1 * 100 / 4 = 25 and y is 2
  // * 100 / 4 = 50. Depth divided by itself gives 1, and `w` is cleared.
  expect(xyzw(flat)).toEqual(close(25, 50, 1, 0));
  const [verts, uvts] = [new VectorNumber(), new VectorNumber(3)];
  Utils3D.projectVectors(projection.toMatrix3D(), VectorNumber.create(1, 2, 4), verts, uvts);
  // Four numbers aren't whole points, so this call returns before writing. The lists still hold
  // just the results of the call above, with 1 / 4 as the scale factor.
  Utils3D.projectVectors(projection.toMatrix3D(), VectorNumber.create(1, 2, 4, 5), verts, uvts);
  expect([[...verts], [...uvts]]).toEqual([close(25, 50), [0, 0, 0.25]]);
});
