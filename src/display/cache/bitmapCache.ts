import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { current } from '../../kernel/current';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { debugFlags } from '../../render2d/debugFlags';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { BlendMode } from '../../render2d/blendModes';
import { DIRTY_CACHE, DIRTY_REDRAW } from '../internal/bits';
import { CacheDisplayObjectDetails } from './CacheDisplayObjectDetails';
import { caches } from '../caches';
import { DisplayObject } from '../DisplayObject';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { maskRectangle } from './maskRectangle';

/*
 * The bitmap through which an object with filters, a mask, a scroll rectangle or cacheAsBitmap is drawn. It is in pixels of
 * the canvas and holds no more than can be seen.
 */

/**
 * The objects that are being drawn into caches, the innermost last, and where the corner of each cache lies on the canvas. What
 * is below such an object is placed in its cache meanwhile, everything else on the canvas as ever.
 */
const drawings: { object: DisplayObjectInternal; x: number; y: number }[] = [];

const isBelow = (object: DisplayObjectInternal, ancestor: DisplayObjectInternal): boolean => {
  let node: DisplayObjectInternal | null = object;
  while (node && node !== ancestor) node = node.__parentInternal;
  return node !== null;
};

/** The mask's render transform in the space in which the object is being placed. */
function placeMask(out: Matrix, mask: DisplayObjectInternal): Matrix {
  out.__copyFrom(mask.__getRenderTransform());
  for (let i = drawings.length - 1; i >= 0 && !isBelow(mask, drawings[i]!.object); i--)
    out.__translate(-drawings[i]!.x, -drawings[i]!.y);
  return out;
}

/** How the mask lies over the object: its matrix, counted from where the object stands. */
function relateMask(out: Matrix, object: DisplayObjectInternal): Matrix {
  const { tx, ty } = object.__getWorldTransform();
  placeMask(out, object.__mask!.__internal);
  out.tx += object.__scrolledX - tx;
  out.ty += object.__scrolledY - ty;
  return out;
}

/** Whether the mask lies over the object otherwise than in its cache. Its own parents may have moved it. */
export function isMaskMoved(object: DisplayObjectInternal): boolean {
  const before = object._cacheWorldMaskRelativePosition;
  return before !== null && !relateMask(toCanvas, object).__equals(before);
}

/** Refilled by each measurement, so whoever keeps it copies it. */
const details = new CacheDisplayObjectDetails();
const inCache = new Rectangle();
const scope = new Rectangle();
const toCanvas = new Matrix();

/** Works out where the object's cache would lie now and what it would hold. */
export function measureBitmapCache(object: DisplayObjectInternal, ctx: WebGLContext2D): CacheDisplayObjectDetails {
  const world = object.__getWorldTransform();
  const { _scrollRect: scroll, __mask: mask, __filtersPure: filters } = object;
  const { drawMatrix, cacheTransform, localRect, globalRect, visibleRect, necessaryRect, clipRect, diffRect } = details;

  // What scroll rectangles above the object have taken from its place.
  const px = (details.px = object.__scrolledX);
  const py = (details.py = object.__scrolledY);

  object.__getBounds__visible(localRect.__identity(), null);
  if (scroll) {
    const { x, y, width, height } = scroll;
    const right = localRect.x + localRect.width - x;
    const bottom = localRect.y + localRect.height - y;
    localRect.__setTo(0, 0, Math.max(Math.min(width, right), 0), Math.max(Math.min(height, bottom), 0));
  }
  let isCropped = scroll !== null && !scroll.__containsRect(localRect);
  let isMasked = mask !== null;
  let isFiltered = filters !== null && filters.length > 0;
  details.withScopeCrop = false;

  drawMatrix.__copyFrom(world, 0);
  cacheTransform.__identity();
  details.cacheWorldTransform.__copyFrom(world);
  localRect.__transform(globalRect, drawMatrix);
  localRect.__transform(visibleRect, world);
  let isDrawn = DisplayObjectInternal.__withDrawByRect(globalRect);

  diffRect.__identity();
  const margin = object.__unionFilterBounds(Rectangle.__pool.get().__identity(), scroll ? 1 : 3);
  if (!margin.__isIdentical()) {
    diffRect.__copyFrom(globalRect);
    globalRect.__appendRect(margin).__inflateCeil(1, 1);
    diffRect.__diffrence(globalRect);
  }
  Rectangle.__pool.release(margin);

  if (scroll) drawMatrix.__translateTransformed(-scroll.x, -scroll.y);
  drawMatrix.__translate(-globalRect.x, -globalRect.y);
  cacheTransform.__translate(globalRect.x, globalRect.y);
  let tx = cacheTransform.tx + world.tx;
  let ty = cacheTransform.ty + world.ty;
  let { width: w, height: h } = globalRect;
  clipRect.__setTo(0, 0, w, h);
  details.contextScope.__copyFrom(ctx.contextScope);

  if (isDrawn) {
    inCache.__copyFrom(visibleRect).__offset(-tx, -ty);
    let isClipped = false;
    if (isCropped) {
      clipRect.__setTo(0, 0, scroll!.width, scroll!.height).__transform(clipRect, world);
      isClipped = true;
    }
    if (isMasked) {
      placeMask(toCanvas, mask!.__internal).__translate(px, py);
      const maskBounds = Rectangle.__pool.get().__identity();
      mask!.__internal.__getBounds__visible(maskBounds, toCanvas);
      if (isClipped) clipRect.__intersectInPlace(maskBounds);
      else clipRect.__copyFrom(maskBounds);
      Rectangle.__pool.release(maskBounds);
      isClipped = true;
    }
    if (ctx.contextScopeEnabled) {
      const area = isClipped ? clipRect : visibleRect;
      if (details.__isNeedScopeCrop(details.__getScopeRect(scope), area)) {
        if (isClipped) clipRect.__intersectInPlace(scope);
        else clipRect.__copyFrom(scope);
        details.withScopeCrop = isClipped = true;
      }
    }
    if (isClipped) {
      visibleRect.__intersectInPlace(clipRect);
      clipRect.__offset(-tx, -ty).__intersectInPlace(inCache).__appendRect(diffRect);
      const { x, y, width, height } = clipRect;
      drawMatrix.__translate(-x, -y);
      cacheTransform.__translate(x, y);
      tx += x;
      ty += y;
      w = Math.min(w, width);
      h = Math.min(h, height);
      clipRect.__setTo(0, 0, width, height);
      isDrawn = DisplayObjectInternal.__withDraw(w, h);
    } else clipRect.__setTo(0, 0, w, h);
  }
  if (!isDrawn) isCropped = isMasked = isFiltered = false;

  necessaryRect.__copyFrom(visibleRect).__intersectInPlace(details.contextScope);
  necessaryRect.__offset(-world.tx - globalRect.x, -world.ty - globalRect.y);
  visibleRect.__offset(-world.tx - globalRect.x, -world.ty - globalRect.y);

  // The content keeps its place between the pixels of the stage, so that the bitmap itself can lie on whole ones.
  const stage = object.__getStageTransform();
  const fractionX = fraction(drawMatrix.tx - stage.tx);
  const fractionY = fraction(drawMatrix.ty - stage.ty);
  drawMatrix.__translate(-fractionX, -fractionY);
  cacheTransform.__translate(fractionX, fractionY);
  clipRect.width = Math.max(Math.ceil(clipRect.width - fractionX), 1);
  clipRect.height = Math.max(Math.ceil(clipRect.height - fractionY), 1);

  details.w = Math.max(Math.ceil(w - fractionX), 1);
  details.h = Math.max(Math.ceil(h - fractionY), 1);
  details.tx = tx;
  details.ty = ty;
  details.fractionDX = fractionX;
  details.fractionDY = fractionY;
  details.flen = filters?.length ?? 0;
  details.withDraw = isDrawn;
  details.withMask = isMasked;
  details.withCrop = isCropped;
  details.withFilters = isFiltered;
  details.withAnim = object.__matrixAnimChildren > 1;
  details.equals__bigTextureEntries = 0;
  details.condition__contextScope.__copyFrom(details.contextScope);
  details.condition__worldTransform.__copyFrom(world);
  return details;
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
  own.__copyFrom(measured ?? measureBitmapCache(object, ctx));
  if (object.__mask) relateMask((object._cacheWorldMaskRelativePosition ??= Matrix.__pool.get()), object);
  const depth = drawings.length;
  object._cacheCreating = 1;
  try {
    const cache = (object._cache = prepareBitmap(object, own));
    if (own.withDraw) {
      drawings.push({ object, x: own.tx - own.px + own.fractionDX, y: own.ty - own.py + own.fractionDY });
      cache.__drawWithQuality(
        object.__external,
        own.drawMatrix,
        null,
        BlendMode.NORMAL_1,
        own.clipRect,
        false,
        null,
        false,
      );
      drawings.length = depth;
      const isLayerMask = own.withMask && object.__mask!.__internal.__isMaskingLayer();
      if (own.withFilters && isLayerMask) applyFilters(object, own);
      if (own.withCrop) crop(object, own);
      if (own.withMask) mask(object, own);
      if (own.withFilters && !isLayerMask) applyFilters(object, own);
    }
    // A mask that holds the object has only begun to look at itself.
    if (!object.__mask?.__internal.__maskPredrawing) object.__mask?.__internal.__setDirty0();
    if (debugFlags.cacheDebug) DisplayObject.__addDebugMarkers(0, object._cache);
  } finally {
    drawings.length = depth;
    object._cacheCreating = 0;
    object._dirty = (object._dirty | DIRTY_REDRAW) & ~DIRTY_CACHE;
    // Until now the transforms left the scroll offset out.
    if (object._scrollRect) object.__setWorldTransformInvalid();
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

/** Leaves only what lies under the mask. */
function mask(object: DisplayObjectInternal, own: CacheDisplayObjectDetails): void {
  const { w, h, tx, ty, px, py, fractionDX, fractionDY } = own;
  const internal = object.__mask!.__internal;
  const withPixels = object._cacheAsBitmap && internal._cacheAsBitmap && !internal.__isMaskingLayer();
  const shape = SystemBitmapData.__popBuffer(w, h, true);
  // How far the mask is from where its own transform says.
  const { tx: maskX, ty: maskY } = internal.__getRenderTransform();
  const placed = placeMask(toCanvas, internal);
  const dx = placed.tx - maskX;
  const dy = placed.ty - maskY;
  internal.__drawMask(shape, tx - px + fractionDX - dx, ty - py + fractionDY - dy, withPixels);
  object._cache!.__drawWithQuality(shape, null, null, BlendMode.ALPHA);
  shape.dispose();
}

function applyFilters(object: DisplayObjectInternal, own: CacheDisplayObjectDetails): void {
  const stageMatrix = Matrix.__pool.get().__identity();
  if (current.stage) stageMatrix.__copyFrom(current.stage.__internal.transform._matrix);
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
    filter.__bounds(area);
    if (object._cache !== cache) cache.dispose();
  }
  Rectangle.__pool.release(area);
  Matrix.__pool.release(stageMatrix);
}

const maskAlpha = new ColorTransform();

/** Draws an object that is itself drawn through a cache as a mask: the pixels of its cache. */
export function drawMaskFromCache(object: DisplayObjectInternal, target: BitmapData, x: number, y: number): void {
  if (!object._cache) return;
  const render = object.__getRenderTransform();
  const { cacheTransform } = object._cacheDetails!;
  const matrix = Matrix.__pool.get();
  matrix.__setTo(1, 0, 0, 1, cacheTransform.tx + render.tx - x, cacheTransform.ty + render.ty - y);
  const { alphaMultiplier, alphaOffset } = object.transform._colorTransform;
  maskAlpha.alphaMultiplier = alphaMultiplier;
  maskAlpha.alphaOffset = alphaOffset;
  const isOpaque = alphaMultiplier === 1 && alphaOffset === 0;
  target.__drawWithQuality(object._cache, matrix, isOpaque ? null : maskAlpha);
  Matrix.__pool.release(matrix);
}

Object.assign(caches, { measureBitmapCache, buildBitmapCache, drawMaskFromCache, isMaskMoved });
