import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import type { BitmapData } from '../render2d/BitmapData';

/** Fills a rectangle, as placed by the matrix, in a bitmap that is to mask another one. */
export function maskRectangle(target: BitmapData, { x, y, width, height }: Rectangle, matrix: Matrix): void {
  const ctx = target.__drawingToTextureStart();
  ctx?.setTransformFromMatrix(matrix).drawRect(x, y, width, height);
  target.__drawingToTextureStop();
}
