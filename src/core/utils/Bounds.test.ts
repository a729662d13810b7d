/*
 * Checks how a box grows from points and other boxes, which of its edges count as inside, and what
 * size it has after a turn.
 */
import { expect, test } from 'vitest';
import { Bounds } from './Bounds';

const four = (b: Bounds): number[] => [b.xMin, b.yMin, b.xMax, b.yMax];

test('a box grows from its first point on', () => {
  const box = new Bounds();
  expect([box.isEmpty(), box.__isSentinels()]).toEqual([true, true]);
  box.extendByPoint(3, 4);
  expect(four(box)).toEqual([3, 4, 3, 4]);
  box.extendByPoint(-1, 9);
  expect(four(box)).toEqual([-1, 4, 3, 9]);
  // The empty box and null change nothing.
  box.unionInPlace(new Bounds());
  box.unionInPlace(null);
  box.unionInPlace(new Bounds(0, 0, 10, 5));
  expect(String(box)).toBe('{ xMin: -1, yMin: 0, xMax: 10, yMax: 9 }');
  // Four zeros are empty too, but they are real edges: a later point would extend the box from (0,
  // 0).
  box.setEmpty();
  expect([box.isEmpty(), box.__isSentinels()]).toEqual([true, false]);
});

test('the lower edges belong to a box, the upper ones do not', () => {
  const box = new Bounds(0, 0, 10, 10);
  expect([box.contains(0, 0), box.contains(10, 5), box.contains(5, 10)]).toEqual([true, false, false]);
  expect([box.intersects(new Bounds(2, 2, 20, 20)), box.intersects(new Bounds(-5, 2, 15, 3))]).toEqual([true, false]);
  // 5 is below 10 but not below 0, so swapped edges still enclose it.
  expect(new Bounds(10, 10, 0, 0).contains(5, 5)).toBe(true);
});

test('size of a turned box', () => {
  const box = new Bounds(0, 0, 10, 4);
  expect([box.getBaseWidth(Math.PI / 2), box.getBaseHeight(Math.PI / 2), box.getBaseWidth(0)]).toEqual([
    expect.closeTo(4),
    expect.closeTo(10),
    10,
  ]);
});
