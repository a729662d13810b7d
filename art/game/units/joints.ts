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
