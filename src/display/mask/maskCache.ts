import { Matrix } from '../../core/geom/Matrix';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { BlendMode } from '../../render2d/blendModes';
import type { CacheDisplayObjectDetails } from '../cache/CacheDisplayObjectDetails';
import type { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import type { PlacedObject } from '../internal/PlacedObject';
import type { Maskable } from './Maskable';

/*
 * How masks work on the bitmap caches of what they mask.
 */

/**
 * The objects that are being drawn into their caches, the innermost last, and where the corner of each cache lies on the
 * canvas. While an object is drawn into its cache, everything below it is placed in that bitmap, and everything else on the
 * canvas as ever.
 */
const drawings: { object: PlacedObject; x: number; y: number }[] = [];

/** Around the drawing of an object into its cache, whose corner lies at (x, y) on the canvas. */
export function enterCache(object: PlacedObject, x: number, y: number): void {
  drawings.push({ object, x, y });
}
export function leaveCache(): void {
  drawings.pop();
}

const isBelow = (object: PlacedObject, ancestor: PlacedObject): boolean => {
  let node: PlacedObject | null = object;
  while (node && node !== ancestor) node = node.__parentInternal;
  return node !== null;
};

/** The mask's render transform, seen from where the object that it masks is being placed: on the canvas or in a cache. */
export function placeMask(out: Matrix, mask: PlacedObject): Matrix {
  out.__copyFrom(mask.__getRenderTransform());
  for (let i = drawings.length - 1; i >= 0 && !isBelow(mask, drawings[i]!.object); i--)
    out.__translate(-drawings[i]!.x, -drawings[i]!.y);
  return out;
}

/** How the mask lies over the object: its matrix, counted from where the object stands. */
function relateMask(out: Matrix, object: Maskable): Matrix {
  const { tx, ty } = object.__getWorldTransform();
  placeMask(out, object.__mask!.__internal);
  out.tx += object.__scrolledX - tx;
  out.ty += object.__scrolledY - ty;
  return out;
}

/** Before an object's cache is drawn: notes how its mask lies over it. */
export function noteMask(object: Maskable): void {
  relateMask((object._cacheWorldMaskRelativePosition ??= Matrix.__pool.get()), object);
}

/** Whether the mask lies over the object otherwise than in the object's cache. The mask's own parents may have moved it. */
export function isMaskMoved(object: Maskable): boolean {
  const before = object._cacheWorldMaskRelativePosition;
  if (!before) return false;
  const now = relateMask(Matrix.__pool.get(), object);
  const isMoved = !now.__equals(before);
  Matrix.__pool.release(now);
  return isMoved;
}

/** Leaves only what lies under the mask in the object's cache. */
export function applyMask(object: DisplayObjectInternal, details: CacheDisplayObjectDetails): void {
  const { w, h, tx, ty, px, py, fractionDX, fractionDY } = details;
  const mask = object.__mask!.__internal;
  const withPixels = object._cacheAsBitmap && mask._cacheAsBitmap && !mask.__isMaskingLayer();
  const shape = SystemBitmapData.__popBuffer(w, h, true);
  // The mask draws itself where its own transform says, so the difference to its true place goes to the bitmap's corner.
  const { tx: maskX, ty: maskY } = mask.__getRenderTransform();
  const placed = placeMask(Matrix.__pool.get(), mask);
  const dx = placed.tx - maskX;
  const dy = placed.ty - maskY;
  Matrix.__pool.release(placed);
  mask.__drawMask(shape, tx - px + fractionDX - dx, ty - py + fractionDY - dy, withPixels);
  object._cache!.__drawWithQuality(shape, null, null, BlendMode.ALPHA);
  shape.dispose();
}
