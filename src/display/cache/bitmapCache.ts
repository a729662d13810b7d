import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { BlendMode } from '../../render2d/blendModes';
import { debugFlags } from '../../render2d/debugFlags';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { DisplayObject } from '../DisplayObject';
import { DIRTY_CACHE, DIRTY_REDRAW } from '../internal/bits';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { applyMask, enterCache, leaveCache, noteMask, placeMask } from '../mask/maskCache';
import { maskRectangle } from '../mask/maskRectangle';
import { CacheDisplayObjectDetails } from './CacheDisplayObjectDetails';
import { gridOf } from './gridOwner';

/*
 * The bitmap through which an object with filters, a mask, a scroll rectangle or cacheAsBitmap is drawn. It is in pixels of
 * the canvas and holds no more than can be seen.
 */

/** Works out where the object's cache would lie now and what it would hold. */
export function measureBitmapCache(
  out: CacheDisplayObjectDetails,
  object: DisplayObjectInternal,
  ctx: WebGLContext2D,
): CacheDisplayObjectDetails {
  const world = object.__getWorldTransform();
  out.px = object.__scrolledX;
  out.py = object.__scrolledY;
  out.flen = object.__filtersPure?.length ?? 0;
  out.withAnim = object.__matrixAnimChildren > 1;
  out.grid = gridOf(object);
  out.equals__bigTextureEntries = 0;
  out.cacheWorldTransform.__copyFrom(world);
  out.condition__worldTransform.__copyFrom(world);
  out.contextScope.__copyFrom(ctx.contextScope);
  out.condition__contextScope.__copyFrom(ctx.contextScope);

  const isCropped = measureContent(out.localRect, object);
  placeWhole(out, object, world);
  out.withScopeCrop = false;
  if (out.withDraw && findClip(out, object, world, isCropped, ctx.contextScopeEnabled)) cutToClip(out);
  else out.clipRect.__setTo(0, 0, out.w, out.h);
  out.withMask = out.withDraw && object.__mask !== null;
  out.withCrop = out.withDraw && isCropped;
  out.withFilters = out.withDraw && out.flen > 0;
  noteWhatIsSeen(out, world);
  alignToStage(out, object.__getStageTransform());
  return out;
}

/**
 * The bounds of the content. A scroll rectangle cuts them and moves them to the object's origin; the answer is then whether the
 * cache must be cropped to it.
 */
function measureContent(out: Rectangle, object: DisplayObjectInternal): boolean {
  object.__getBounds__visible(out.__identity(), null);
  const scroll = object._scrollRect;
  if (!scroll) return false;
  const right = out.x + out.width - scroll.x;
  const bottom = out.y + out.height - scroll.y;
  out.__setTo(0, 0, Math.max(Math.min(scroll.width, right), 0), Math.max(Math.min(scroll.height, bottom), 0));
  return !scroll.__containsRect(out);
}

/** Places a bitmap for all of the content, with room for the filters. */
function placeWhole(out: CacheDisplayObjectDetails, object: DisplayObjectInternal, world: Matrix): void {
  const { drawMatrix, localRect, globalRect, visibleRect, diffRect } = out;
  const scroll = object._scrollRect;
  drawMatrix.__copyFrom(world, 0);
  localRect.__transform(globalRect, drawMatrix);
  localRect.__transform(visibleRect, world);
  out.withDraw = DisplayObjectInternal.__withDrawByRect(globalRect);

  diffRect.__identity();
  const margin = object.__unionFilterBounds(Rectangle.__pool.get().__identity(), scroll ? 1 : 3);
  if (!margin.__isIdentical()) {
    diffRect.__copyFrom(globalRect);
    globalRect.__appendRect(margin).__inflateCeil(1, 1);
    diffRect.__diffrence(globalRect);
  }
  Rectangle.__pool.release(margin);

  const { x, y, width, height } = globalRect;
  if (scroll) drawMatrix.__translateTransformed(-scroll.x, -scroll.y);
  drawMatrix.__translate(-x, -y);
  out.cacheTransform.__identity().__translate(x, y);
  out.tx = x + world.tx;
  out.ty = y + world.ty;
  out.w = width;
  out.h = height;
}

/**
 * Finds the part of the canvas, `clipRect`, outside of which nothing of the object is needed: because of its scroll rectangle,
 * its mask, or the edge of the screen when it reaches far beyond that. False when there is no such limit.
 */
function findClip(
  out: CacheDisplayObjectDetails,
  object: DisplayObjectInternal,
  world: Matrix,
  isCropped: boolean,
  hasScope: boolean,
): boolean {
  const { clipRect } = out;
  let isClipped = false;
  if (isCropped) {
    const { width, height } = object._scrollRect!;
    clipRect.__setTo(0, 0, width, height).__transform(clipRect, world);
    isClipped = true;
  }
  const limit = Rectangle.__pool.get();
  if (object.__mask) {
    const mask = object.__mask.__internal;
    const placed = placeMask(Matrix.__pool.get(), mask).__translate(out.px, out.py);
    mask.__getBounds__visible(limit.__identity(), placed);
    Matrix.__pool.release(placed);
    limitClip(clipRect, limit, isClipped);
    isClipped = true;
  }
  if (hasScope && out.__isNeedScopeCrop(out.__getScopeRect(limit), isClipped ? clipRect : out.visibleRect)) {
    limitClip(clipRect, limit, isClipped);
    out.withScopeCrop = isClipped = true;
  }
  Rectangle.__pool.release(limit);
  return isClipped;
}

function limitClip(clip: Rectangle, limit: Rectangle, isClipped: boolean): void {
  if (isClipped) clip.__intersectInPlace(limit);
  else clip.__copyFrom(limit);
}

/** Makes the bitmap only as large as the clip, which from then on is counted from the bitmap's corner. */
function cutToClip(out: CacheDisplayObjectDetails): void {
  const { clipRect, visibleRect } = out;
  const content = Rectangle.__pool.get().__copyFrom(visibleRect).__offset(-out.tx, -out.ty);
  visibleRect.__intersectInPlace(clipRect);
  clipRect.__offset(-out.tx, -out.ty).__intersectInPlace(content).__appendRect(out.diffRect);
  Rectangle.__pool.release(content);
  const { x, y, width, height } = clipRect;
  out.drawMatrix.__translate(-x, -y);
  out.cacheTransform.__translate(x, y);
  out.tx += x;
  out.ty += y;
  out.w = Math.min(out.w, width);
  out.h = Math.min(out.h, height);
  clipRect.__toTopLeft();
  out.withDraw = DisplayObjectInternal.__withDraw(out.w, out.h);
}

/** Notes what the bitmap holds and what of that the screen shows, both counted from the corner of `globalRect`. */
function noteWhatIsSeen(out: CacheDisplayObjectDetails, world: Matrix): void {
  const { visibleRect, necessaryRect, globalRect } = out;
  necessaryRect.__copyFrom(visibleRect).__intersectInPlace(out.contextScope);
  necessaryRect.__offset(-world.tx - globalRect.x, -world.ty - globalRect.y);
  visibleRect.__offset(-world.tx - globalRect.x, -world.ty - globalRect.y);
}

/**
 * Moves the bitmap onto whole pixels of the stage, and its content back by as much, so that it keeps its place between them.
 */
function alignToStage(out: CacheDisplayObjectDetails, stage: Matrix): void {
  const { drawMatrix, clipRect } = out;
  const x = (out.fractionDX = fraction(drawMatrix.tx - stage.tx));
  const y = (out.fractionDY = fraction(drawMatrix.ty - stage.ty));
  drawMatrix.__translate(-x, -y);
  out.cacheTransform.__translate(x, y);
  clipRect.width = Math.max(Math.ceil(clipRect.width - x), 1);
  clipRect.height = Math.max(Math.ceil(clipRect.height - y), 1);
  out.w = Math.max(Math.ceil(out.w - x), 1);
  out.h = Math.max(Math.ceil(out.h - y), 1);
}

/** What a value has beyond the nearest whole number. */
function fraction(value: number): number {
  const rest = value - Math.trunc(value);
  return rest > 0.5 ? rest - 1 : rest < -0.5 ? rest + 1 : rest;
}

/** Draws the cache anew. `measured` spares the measurement. */
export function buildBitmapCache(
  object: DisplayObjectInternal,
  ctx: WebGLContext2D,
  measured: CacheDisplayObjectDetails | null,
): void {
  const own = (object._cacheDetails ??= CacheDisplayObjectDetails.__pool.get());
  if (measured) own.__copyFrom(measured);
  else measureBitmapCache(own, object, ctx);
  const mask = object.__mask?.__internal;
  if (mask) noteMask(object);
  object._cacheCreating = 1;
  try {
    const cache = (object._cache = prepareBitmap(object, own));
    if (own.withDraw) {
      drawContent(object, cache, own);
      // A masking layer cuts what the filters work on, a mask that code has set cuts their result.
      const isLayerMask = own.withMask && mask!.__isMaskingLayer();
      if (own.withFilters && isLayerMask) applyFilters(object, own);
      if (own.withCrop) crop(object, own);
      if (own.withMask) applyMask(object, own);
      if (own.withFilters && !isLayerMask) applyFilters(object, own);
    }
    // The cache shows the mask as it is now, so the mask's marks of change can go. But when the object stands inside its own
    // mask, the mask is being prepared at this moment and still needs them.
    if (mask && !mask.__maskPredrawing) mask.__setDirty0();
    if (debugFlags.cacheDebug) DisplayObject.__addDebugMarkers(0, object._cache);
  } finally {
    object._cacheCreating = 0;
    object._dirty = (object._dirty | DIRTY_REDRAW) & ~DIRTY_CACHE;
    // While the cache was drawn, the transforms left the scroll rectangle out. They must be computed again with it.
    if (object._scrollRect) object.__setWorldTransformInvalid();
  }
}

function drawContent(object: DisplayObjectInternal, cache: SystemBitmapData, own: CacheDisplayObjectDetails): void {
  const { drawMatrix, clipRect } = own;
  enterCache(object, own.tx - own.px + own.fractionDX, own.ty - own.py + own.fractionDY);
  try {
    cache.__drawWithQuality(object.__external, drawMatrix, null, BlendMode.NORMAL_1, clipRect, false, null, false);
  } finally {
    leaveCache();
  }
}

function prepareBitmap(
  object: DisplayObjectInternal,
  { w, h, withFilters }: CacheDisplayObjectDetails,
): SystemBitmapData {
  const before = object._cache;
  const isOwn = before !== null && before._type === SystemBitmapData.DISPLAY;
  if (isOwn && !withFilters && before.__compareTextureSize(w, h)) return before.__resize(w, h);
  if (before) before.dispose();
  else DisplayObject.__addCachedObject(object.__external);
  // Each filter gives the bitmap before it back to the pool.
  if (withFilters) return SystemBitmapData.__popBuffer(w, h, true);
  return new SystemBitmapData(SystemBitmapData.DISPLAY, w, h, true, 0);
}

/** Leaves only what lies within the scroll rectangle. */
function crop(object: DisplayObjectInternal, own: CacheDisplayObjectDetails): void {
  const shape = SystemBitmapData.__popBuffer(own.w, own.h, true);
  const matrix = Matrix.__pool.get().__copyFrom(object.__getWorldTransform());
  const shown = Rectangle.__pool.get().__copyFrom(object._scrollRect!).__toTopLeft();
  maskRectangle(shape, shown, matrix.__translate(-own.tx - own.fractionDX, -own.ty - own.fractionDY));
  object._cache!.__drawWithQuality(shape, null, null, BlendMode.ALPHA);
  Rectangle.__pool.release(shown);
  Matrix.__pool.release(matrix);
  shape.dispose();
}

function applyFilters(object: DisplayObjectInternal, own: CacheDisplayObjectDetails): void {
  const stageMatrix = object.__getStageMatrix();
  const { necessaryRect, globalRect, cacheTransform } = own;
  // The bitmap may begin inside the global rectangle.
  const area = Rectangle.__pool.get().__copyFrom(necessaryRect);
  area.__offset(globalRect.x - cacheTransform.tx + own.fractionDX, globalRect.y - cacheTransform.ty + own.fractionDY);
  const filters = object.__filtersPure!;
  for (let i = 0; i < filters.length; i++) {
    const filter = filters[i]!;
    const cache = object._cache!;
    filter.__init(cache._ctx!);
    object._cache = filter.__apply(cache._ctx!, cache, i < filters.length - 1, stageMatrix, area);
    filter.__bounds(area, stageMatrix);
    if (object._cache !== cache) cache.dispose();
  }
  Rectangle.__pool.release(area);
}
