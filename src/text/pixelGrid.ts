import type { Matrix } from '../core/geom/Matrix';

/*
 * Thin lines are sharp only where pixels begin. Both move a place of an upright text there.
 */

export const alignX = (x: number, { a, b, c, tx }: Matrix): number =>
  b === 0 && c === 0 && a !== 0 ? (Math.round(a * x + tx) - tx) / a : x;

export const alignY = (y: number, { b, c, d, ty }: Matrix): number =>
  b === 0 && c === 0 && d !== 0 ? (Math.round(d * y + ty) - ty) / d : y;
