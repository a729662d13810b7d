/** Where parts go that hang on other parts. A part's pivot is its origin; angles are in degrees, clockwise. */
import { Matrix } from '../../../src/core/geom/Matrix';
import type { Point } from '../../../src/swf/author/styles';

const RADIANS = Math.PI / 180;

/** The pivot at (x, y), the part stretched and then turned about it. */
export function joint(x: number, y: number, turn = 0, scaleX = 1, scaleY = scaleX): Matrix {
  const [cos, sin] = [Math.cos(turn * RADIANS), Math.sin(turn * RADIANS)];
  return new Matrix(cos * scaleX, sin * scaleX, -sin * scaleY, cos * scaleY, x, y);
}

/** A part that is carried by another one. */
export function on(carrier: Matrix, part: Matrix): Matrix {
  const placed = part.clone();
  placed.concat(carrier);
  return placed;
}

/** How far a part that hangs down has to turn to point from one place to another. */
const towards = (from: Point, to: Point): number => Math.atan2(from[0] - to[0], to[1] - from[1]) / RADIANS;

/** A limb of one piece, `length` long, that is stretched from its joint to the hand. */
export const stretched = (from: Point, to: Point, length: number): Matrix =>
  joint(...from, towards(from, to), 1, Math.hypot(to[0] - from[0], to[1] - from[1]) / length);

/**
 * A limb of two bones that reaches for a place. The elbow goes to the left of the way there, seen along it, with `side` -1 to the
 * right; what is too far away is only pointed at.
 */
export function bent(
  from: Point,
  to: Point,
  [upper, lower]: readonly [number, number],
  side: 1 | -1 = 1,
): [Matrix, Matrix] {
  const distance = Math.min(Math.hypot(to[0] - from[0], to[1] - from[1]), upper + lower - 0.01);
  const cosine = (upper ** 2 + distance ** 2 - lower ** 2) / (2 * upper * distance);
  const turn = towards(from, to) - (side * Math.acos(Math.min(1, Math.max(-1, cosine)))) / RADIANS;
  const elbow: Point = [from[0] - upper * Math.sin(turn * RADIANS), from[1] + upper * Math.cos(turn * RADIANS)];
  return [joint(...from, turn), joint(...elbow, towards(elbow, to))];
}
