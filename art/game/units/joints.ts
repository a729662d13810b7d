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

/** What a limb shrinks to at most: flatter ones look like lines, and each would need a picture of its own. */
const SHORTEST = 0.6;

/**
 * A limb of one piece, `length` long, that is stretched from its joint to the hand. When the hand comes close, the upper end sticks out
 * behind the joint, like an elbow.
 */
export function stretched(from: Point, to: Point, length: number): Matrix {
  const distance = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const scale = Math.max(SHORTEST, distance / length);
  const matrix = joint(...from, towards(from, to), 1, scale);
  // Its lower end stays at the hand.
  matrix.tx = to[0] - matrix.c * length;
  matrix.ty = to[1] - matrix.d * length;
  return matrix;
}
