import type { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';

/** Grows the rectangle by a box as placed by the matrix; without one, as it stands. */
export function expandBy(out: Rectangle, box: Rectangle, matrix: Matrix | null): void {
  const placed = Rectangle.__pool.get();
  if (matrix) box.__transform(placed, matrix);
  else placed.__copyFrom(box);
  out.__expand(placed.x, placed.y, placed.width, placed.height);
  Rectangle.__pool.release(placed);
}
