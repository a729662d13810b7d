/*
 * Checks the flat geometry classes, colour transforms and `Vector3D` by small cases whose results
 * can be worked out by hand. Helpers build matrices and rectangles and flatten them to number
 * lists, so that expectations stay short. Results that pass through sines and cosines are compared
 * with a tolerance, the others mostly exactly. The rectangle cases sit in a table that makes one
 * test per row and shares a few rectangles, which the rows must leave unchanged.
 */
import { expect, test } from 'vitest';
import { TypeError } from '../../kernel/errors';
import { ColorTransform } from './ColorTransform';
import { Matrix } from './Matrix';
import { Point } from './Point';
import { Rectangle } from './Rectangle';
import { Vector3D } from './Vector3D';

/**
 * The defaults are the identity, so a test spells out the numbers only as far as the last one that
 * matters.
 */
const matrix = (a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0): Matrix => new Matrix(a, b, c, d, tx, ty);
const rect = (x: number, y: number, width: number, height: number): Rectangle => new Rectangle(x, y, width, height);
const four = (r: Rectangle): number[] => [r.x, r.y, r.width, r.height];
const six = (m: Matrix): number[] => [m.a, m.b, m.c, m.d, m.tx, m.ty];
const close = (values: number[]): unknown => values.map(value => expect.closeTo(value, 10));

test('what a matrix does can be undone', () => {
  const m = matrix();
  m.scale(2, 3);
  m.rotate(0.7);
  m.translate(10, -4);
  const p = new Point(5, 6);
  const image = m.transformPoint(p);
  // The in-place method overwrites its point, and `image` is needed again for the inverse matrix,
  // hence the clone.
  expect(m.__transformInversePointInPlace(image.clone())).toEqual({ x: expect.closeTo(5), y: expect.closeTo(6) });
  const inverse = m.clone();
  inverse.invert();
  expect(inverse.transformPoint(image)).toEqual({ x: expect.closeTo(5), y: expect.closeTo(6) });
  m.concat(inverse);
  expect(six(m)).toEqual(close([1, 0, 0, 1, 0, 0]));
});

test('concat applies the receiver first', () => {
  const m = matrix(1, 0, 0, 1, 10, 0);
  m.concat(matrix(2, 0, 0, 2));
  // The move comes first: (1, 1) goes to (11, 1), then doubling gives (22, 2). The other order
  // would give (12, 2).
  expect(m.transformPoint(new Point(1, 1))).toEqual(new Point(22, 2));
  // The delta variant leaves out the translation, so only the doubling remains.
  expect(m.deltaTransformPoint(new Point(1, 1))).toEqual(new Point(2, 2));
  // The step (1, 2) is doubled to (2, 4) before it is added to the translation (20, 0), leaving
  // (22, 4).
  expect(m.__translateTransformed(1, 2).tx).toBe(22);
  // A matrix may be its own argument, so no field may be overwritten while it is still to be read.
  // Translation becomes 22 * 2 + 22 = 66 and 4 * 2 + 4 = 12.
  m.__concat(m);
  expect(six(m)).toEqual([4, 0, 0, 4, 66, 12]);
});

test('matrices without an inverse', () => {
  const flat = matrix(0, 0, 0, 5, 1, 1);
  flat.invert();
  // Without skew each axis is inverted by itself: 1 / 0 is Infinity for x, while y still gets a
  // proper 1 / 5 = 0.2.
  expect(six(flat)).toEqual([Infinity, 0, 0, 0.2, -Infinity, -0.2]);
  // The determinant is 1 * 4 - 2 * 2 = 0. The inverse point is then just the negated translation,
  // and `invert` falls back to the identity.
  const singular = matrix(1, 2, 2, 4, 5, 6);
  expect([singular.__transformInverseX(3, 4), singular.__transformInverseY(3, 4)]).toEqual([-5, -6]);
  singular.invert();
  expect(singular.__isIdentical()).toBe(true);
});

test('boxes for placing and for gradients', () => {
  const m = matrix();
  m.createBox(2, 3, Math.PI / 2, 7, 8);
  // The sine goes with the y scale in `b` and with the negated x scale in `c`, hence 3 and -2.
  expect(six(m)).toEqual(close([0, 3, -2, 0, 7, 8]));
  // This width and height give scale 1, and half of each, 819.2, is added as translation. The box
  // replaces the turn set before.
  m.createGradientBox(1638.4, 1638.4);
  expect(String(m)).toBe('(a=1, b=0, c=0, d=1, tx=819.2, ty=819.2)');
});

test('matrices that movies cannot tell apart are equal', () => {
  expect(matrix(1, 0, 0, 1, 1.04).__equals(matrix(1, 0, 0, 1, 1.01))).toBe(true);
  expect(matrix(1, 0, 0, 1, 1.06).__equals(matrix(1, 0, 0, 1, 1.04))).toBe(false);
  // With false as second argument the translation isn't compared.
  expect(matrix(1, 0, 0, 1, 99).__equals(matrix(), false)).toBe(true);
  // The limit itself, 0.00025, already counts as skew.
  expect([matrix(1, 0.000249).__hasSkew(), matrix(1, 0.00025).__hasSkew()]).toEqual([false, true]);
  expect(six(matrix(-Infinity, NaN, Infinity, 1, 3.333, -3.333).__validate())).toEqual([-Infinity, 0, 0, 1, 3.3, -3.3]);
  expect(six(matrix(1, 0, 0, 1, -Infinity, NaN).__validate())).toEqual([1, 0, 0, 1, 0, 0]);
});

test('rows and columns of a matrix', () => {
  const m = matrix(1, 2, 3, 4, 5, 6);
  // The 9 in `w` is a marker: it must survive each read, as the matrix fills only x, y and z.
  const v = new Vector3D(0, 0, 0, 9);
  const read = (copy: 'copyRowTo' | 'copyColumnTo', index: number): number[] => {
    m[copy](index, v);
    return [v.x, v.y, v.z, v.w];
  };
  // Index 3 reads the same as 2, and 7 the same as 0. The third row is the constant 0 0 1.
  expect([0, 1, 2, 3, 7].map(i => read('copyRowTo', i).join(' '))).toEqual([
    '1 3 5 9',
    '2 4 6 9',
    '0 0 1 9',
    '0 0 1 9',
    '1 3 5 9',
  ]);
  expect([0, 1, 2, 3, 7].map(i => read('copyColumnTo', i).join(' '))).toEqual([
    '1 2 0 9',
    '3 4 0 9',
    '5 6 1 9',
    '5 6 1 9',
    '1 2 0 9',
  ]);
  const copy = matrix();
  for (const i of [0, 1, 2]) {
    m.copyColumnTo(i, v);
    copy.copyColumnFrom(i, v);
  }
  expect(copy).toEqual(m);
  v.setTo(7, 8, 9);
  // The third row is constant, so writing to it changes nothing. The second one consists of `b`,
  // `d` and `ty`, which take 7, 8 and 9 below.
  copy.copyRowFrom(2, v);
  expect(copy).toEqual(m);
  copy.copyRowFrom(1, v);
  expect(six(copy)).toEqual([1, 7, 3, 8, 5, 9]);
});

test('an object of another class is refused', () => {
  // The cast gets past the compiler, because the check under test happens at run time. `TypeError`
  // is the kernel's class here, not the global one.
  expect(() => matrix().concat(new Point() as any)).toThrow(TypeError);
  expect(new Point().equals(null)).toBe(false);
});

test('points', () => {
  const p = new Point(3, 4);
  p.normalize(10);
  expect(p).toEqual(new Point(6, 8));
  const zero = new Point();
  zero.normalize(10);
  expect(zero).toEqual(new Point());
  expect(Point.distance(new Point(1, 1), new Point(1, -2))).toBe(3);
  expect(Point.distance(new Point(), new Point(3, 4))).toBe(5);
  expect(Point.interpolate(new Point(), new Point(4, 8), 0.25)).toEqual(new Point(3, 6));
  expect(new Point(0.123, NaN).__validate()).toEqual(new Point(0.1, 0));
  expect(new Point(-0.07, Infinity).__validate()).toEqual(new Point(-0.05, 0));
});

test('the box around a placed rectangle', () => {
  const r = rect(0, 0, 10, 20);
  // Source and target are the same rectangle. The new x is 5 - y, from -15 to 5, and the new y is
  // x + 5, from 5 to 15.
  r.__transform(r, matrix(0, 1, -1, 0, 5, 5));
  expect(four(r)).toEqual([-15, 5, 20, 10]);
  expect(four(matrix(-2, 0, 0, 1).__transformRectangleInPlace(rect(1, 1, 2, 2)))).toEqual([-6, 1, 4, 2]);
});

test('bounds are collected without the origin', () => {
  const r = new Rectangle();
  r.__expand(10, 20, 5, 5);
  expect(four(r)).toEqual([10, 20, 5, 5]);
  // A box without extent must not stretch the bounds to -50, whereas the 1 by 1 box at the origin
  // below does count.
  r.__expand(-50, 0, 0, 0);
  expect(four(r)).toEqual([10, 20, 5, 5]);
  r.__expand(0, 0, 1, 1);
  expect(four(r)).toEqual([0, 0, 15, 25]);
});

const [a, b, apart, touching] = [rect(0, 0, 10, 10), rect(5, 5, 10, 10), rect(50, 50, 1, 1), rect(10, 0, 5, 5)];
// Each row wraps its calls in a function, so they run inside the test of that row. Rows that
// change a rectangle work on a fresh one or a clone, since `a` and `b` are shared. In the row for
// whole pixels, left is floor(0.5 - 1) = -1 and right is ceil(9.5 + 1) = 11, which makes the width
// 12. The margins 4 left and 2 right turn width 10 into 16.
for (const [what, actual, expected] of [
  ['common part', () => a.intersection(b), rect(5, 5, 5, 5)],
  ['no common part', () => a.intersection(apart), rect(0, 0, 0, 0)],
  ['shared edge', () => [a.intersects(touching), a.contains(10, 5), a.contains(0, 0)], [false, false, true]],
  ['union', () => a.union(b), rect(0, 0, 15, 15)],
  ['union with nothing', () => [a.union(rect(99, 99, 0, 5)), rect(99, 99, 0, 5).union(a)], [a, a]],
  ['union of nothing', () => rect(1, 1, 0, 5).union(rect(2, 2, 0, 0)), rect(2, 2, 0, 0)],
  ['holding', () => [a.containsRect(rect(2, 2, 8, 8)), a.containsRect(b)], [true, false]],
  ['growing to whole pixels', () => rect(0.5, 1, 9, 9.2).__inflateCeil(1, 0), rect(-1, 1, 12, 10)],
  ['margins', () => rect(10, 10, 10, 10).__pad(1, 2, 3, 4), rect(6, 9, 16, 14)],
  ['growth', () => a.clone().__appendRect(a.clone().__diffrence(b)), b],
  ['computed bounds', () => rect(1.00000001, NaN, 99.99999999, 0.06).__validate(), rect(1, 0, 100, 0.05)],
  ['near', () => [a.__equalsWithRange(rect(0.05, 0, 10, 10), 0.05), a.__equalsWithRange(b, 0.05)], [true, false]],
] as const)
  test(`rectangles: ${what}`, () => expect(actual()).toEqual(expected));

test('an edge moves alone, a corner keeps the opposite one', () => {
  const r = rect(10, 10, 10, 10);
  r.left = 5;
  expect(four(r)).toEqual([5, 10, 15, 10]);
  r.topLeft = new Point(0, 0);
  // Setting the corner goes through `left` and `top`, which correct width and height, so the
  // opposite corner stays at (20, 20).
  expect([r.right, r.bottom]).toEqual([20, 20]);
  r.bottomRight = new Point(3, 4);
  expect(four(r)).toEqual([0, 0, 3, 4]);
});

test('colour transforms', () => {
  const ct = new ColorTransform(0.5, 0.5, 0.5, 0.5, 10, 10, 10, 10);
  expect([ct.__getIsAlphaOnlyMultiplier(), ct.__getIsMultiplier(), ct.__getIsOffset()]).toEqual([false, true, true]);
  ct.concat(new ColorTransform(2, 2, 2, 2, 4, 4, 4, 4));
  // The argument applies first: its offset 4 is halved by the receiver's multiplier and added to
  // 10, which makes 12. The reverse order would give 24.
  expect(ct).toEqual(new ColorTransform(1, 1, 1, 1, 12, 12, 12, 12));
  ct.color = 0xff8000;
  // A colour zeroes the three colour multipliers and sets their offsets. Alpha keeps multiplier 1
  // and offset 12.
  expect(ct).toEqual(new ColorTransform(0, 0, 0, 1, 255, 128, 0, 12));
  expect(ct.color).toBe(0xff8000);
  expect(new ColorTransform(1, 1, 1, 0.5).__getIsAlphaOnlyMultiplier()).toBe(true);
});

test('vectors in space', () => {
  const { X_AXIS, Y_AXIS } = Vector3D;
  expect(X_AXIS.crossProduct(Y_AXIS)).toEqual(new Vector3D(0, 0, 1, 1));
  expect(Vector3D.angleBetween(X_AXIS, new Vector3D(0, 5, 0))).toBeCloseTo(Math.PI / 2);
  expect(new Vector3D().nearEquals(new Vector3D(0.1), 0.1)).toBe(false);
  const v = new Vector3D(3, 0, 4, 2);
  // The list is evaluated from left to right, so `v.x` is read after `normalize` has changed it.
  expect([v.normalize(), v.x, v.w, new Vector3D().normalize()]).toEqual([5, 0.6, 2, 0]);
  expect(Vector3D.distance(new Vector3D(1, 2, 3), new Vector3D(1, 2, 5))).toBe(2);
});
