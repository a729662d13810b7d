import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { DisplayObjectInternal } from '../internal/DisplayObjectInternal';

/** Fills a rectangle, as placed by the matrix, in a bitmap that is to mask another one. */
export function maskRectangle(target: BitmapData, { x, y, width, height }: Rectangle, matrix: Matrix): void {
  const ctx = target.__drawingToTextureStart();
  ctx?.setTransformFromMatrix(matrix).drawRect(x, y, width, height);
  target.__drawingToTextureStop();
}

/** The same with the rectangle in which the object lies. (x, y) is the corner of the bitmap on the canvas. */
export function maskByBounds(object: DisplayObjectInternal, target: BitmapData, x: number, y: number): void {
  const bounds = Rectangle.__pool.get().__identity();
  object.__getBounds(bounds, null);
  const matrix = Matrix.__pool.get().__copyFrom(object.__getRenderTransform());
  maskRectangle(target, bounds, matrix.__translate(-x, -y));
  Matrix.__pool.release(matrix);
  Rectangle.__pool.release(bounds);
}
