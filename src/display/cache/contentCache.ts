import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { getNextPowerOfTwo } from '../../core/utils/getNextPowerOfTwo';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { BlendMode } from '../../render2d/blendModes';
import { debugFlags } from '../../render2d/debugFlags';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { DisplayObject } from '../DisplayObject';
import { DisplayObjectStats } from '../DisplayObjectStats';
import { DIRTY_CACHE, DIRTY_REDRAW } from '../internal/bits';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { CacheDisplayObject } from './CacheDisplayObject';
import { activeGridOwnerOf } from './gridOwner';
import { SharedCaches } from './SharedCaches';

/*
 * Content caches. A container that the game's code has not touched is drawn from one picture of all that it holds, in place of
 * its children one by one. One instance of a symbol owns the picture (`_contentCache`); others with a scale that it serves
 * borrow it (`_contentCacheSuitable`). When the owner lets go of it, a borrower becomes the owner.
 */

/** Children and draw calls from which on a cache pays off. */
const WORTHWHILE = 10;
/** Of a cache: a texture of 16 MB, four times as many as cheap phones show. */
const MOST_PIXELS = 2048 * 2048;
const PLAIN = 0;

const holders = new SharedCaches<DisplayObjectInternal, number>(
  // Character ids have 16 bits.
  object => object.__swfUID * 0x10000 + object.__swfTagUID,
  object => object._contentCache ?? object._contentCacheSuitable,
);

/** The cache to draw in place of the children: the container's own, a borrowed or a new one; null when none would pay. */
export function updateContentCache(object: DisplayObjectInternal, ctx: WebGLContext2D): CacheDisplayObject | null {
  const world = object.__getWorldTransform();
  const existing = object._contentCache ?? object._contentCacheSuitable;
  // The slices of a grid are drawn one by one, so a picture of the whole can't take their place.
  if (activeGridOwnerOf(object)) {
    disposeContentCache(object, 0);
    return null;
  }
  if (existing?.getTagRatio() === object._currentFrame && existing.isCacheValid(world, 1)) return existing.__use();
  const other = holders.find(object, world, 1, PLAIN);
  if (other) {
    disposeContentCache(object, 0);
    object._contentCacheSuitable = other._contentCache ?? other._contentCacheSuitable;
    register(object);
    return object._contentCacheSuitable!.__use();
  }
  const stats = DisplayObjectStats.__pool.get();
  object.__stats(stats);
  const isWorthwhile = stats.__children + stats.__drawCalls >= WORTHWHILE;
  DisplayObjectStats.__pool.release(stats);
  if (isWorthwhile && fits(object, world, ctx)) return build(object, world).__use();
  disposeContentCache(object, 0);
  return null;
}

/** Whether a texture can hold all of the content, and doesn't take more memory than it is worth. */
function fits(object: DisplayObjectInternal, world: Matrix, ctx: WebGLContext2D): boolean {
  const matrix = Matrix.__pool.get().__copyFrom(world, 0);
  const bounds = Rectangle.__pool.get().__identity();
  object.__getBounds__visible(bounds, matrix);
  const margin = object.__unionFilterBounds(Rectangle.__pool.get().__identity(), 2);
  if (!margin.__isIdentical()) bounds.__appendRect(margin);
  const width = getNextPowerOfTwo(bounds.width + 4);
  const height = getNextPowerOfTwo(bounds.height + 4);
  Matrix.__pool.release(matrix);
  Rectangle.__pool.release(bounds);
  Rectangle.__pool.release(margin);
  return width <= ctx.maxTextureWidth && height <= ctx.maxTextureHeight && width * height <= MOST_PIXELS;
}

function register(object: DisplayObjectInternal): void {
  holders.add(object);
  DisplayObject.__addCachedObject(object.__external);
}

function build(object: DisplayObjectInternal, world: Matrix): CacheDisplayObject {
  const matrix = Matrix.__pool.get().__copyFrom(world, 0);
  const bounds = Rectangle.__pool.get().__identity();
  const margin = Rectangle.__pool.get().__identity();
  const cache = new CacheDisplayObject(world, 1);
  const scope = DisplayObjectInternal.sContentCache;
  object._contentCacheCreating = DisplayObjectInternal.sContentCache = 1;
  try {
    const reused = disposeContentCache(object, 1);
    object.__getBounds__visible(bounds, matrix);
    const isDrawn = DisplayObjectInternal.__withDrawByRect(bounds);
    object.__unionFilterBounds(margin, 2);
    if (!margin.__isIdentical()) bounds.__appendRect(margin).__inflateCeil(1, 1);
    bounds.__inflateCeil(1, 1);
    matrix.__translate(-bounds.x, -bounds.y);
    const bitmap = prepareBitmap(reused, bounds.width, bounds.height);
    if (isDrawn)
      bitmap.__drawWithQuality(object.__external, matrix, null, BlendMode.NORMAL_1, null, false, null, false);
    if (debugFlags.cacheDebug) DisplayObject.__addDebugMarkers(0, bitmap);
    const fill = cache.createFill();
    fill.setCache(bitmap, matrix);
    fill.getCacheTransform().__translate(bounds.x, bounds.y);
    cache.setTagRatio(object._currentFrame);
    object._contentCache = cache;
    register(object);
  } finally {
    object._contentCacheCreating = 0;
    DisplayObjectInternal.sContentCache = scope;
    object._dirty = (object._dirty | DIRTY_REDRAW) & ~DIRTY_CACHE;
    // While the cache was drawn, the transforms left the scroll rectangle out. They must be computed again with it.
    if (object._scrollRect) object.__setWorldTransformInvalid();
    Matrix.__pool.release(matrix);
    Rectangle.__pool.release(bounds);
    Rectangle.__pool.release(margin);
  }
  return cache;
}

function prepareBitmap(reused: BitmapData | null, width: number, height: number): BitmapData {
  if (reused?.__compareTextureSize(width, height)) return reused.__resize(width, height);
  reused?.dispose();
  return new SystemBitmapData(SystemBitmapData.DISPLAY, width, height, true, 0);
}

/** Lets the cache go. It passes to another instance that uses it; otherwise, with `keep`, its bitmap comes back. */
export function disposeContentCache(object: DisplayObjectInternal, keep: int): BitmapData | null {
  const own = object._contentCache;
  if (!own && !object._contentCacheSuitable) return null;
  const heir = own && holders.borrowerOf(object, own);
  holders.remove(object);
  object._contentCache = object._contentCacheSuitable = null;
  // Drawn one by one, the children may look a little different from their picture.
  object._dirty |= DIRTY_REDRAW;
  object.__wake();
  if (!heir) return own?.dispose(keep)?.[0] ?? null;
  heir._contentCache = own;
  heir._contentCacheSuitable = null;
  return null;
}
