import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { CacheDisplayObjectDetails } from '../cache/CacheDisplayObjectDetails';
import type { DisplayObject } from '../DisplayObject';
import { DIRTY_CONTENT } from '../internal/bits';
import { PlacedObject } from '../internal/PlacedObject';

const maskAlpha = new ColorTransform();

/**
 * An object shows only where its mask, another object, has something. There are two kinds of masks:
 *
 * - Code sets `object.mask`. The object then has the mask as `__mask`, and the mask has the object as `__maskedObject`.
 * - A layer of the timeline masks the layers above it. All their objects have it as `__mask`, and it lists them in
 *   `__maskedObjectList`. When code takes such a layer for a mask of its own, it lets go of them.
 *
 * A mask is not drawn. Whoever prepares an object for drawing has its mask prepared first, by `__predraw__mask`. The object is
 * drawn through a bitmap cache, in which `maskCache.ts` leaves only what lies under the mask; each class draws its own shape
 * for that, in `__drawMaskShape`. The mouse hits an object only where `__hitTestMask` says that the mask is hit too.
 */
export abstract class Maskable extends PlacedObject {
  /** The mask that reaches the object through itself or an ancestor. */
  __maskInherited: DisplayObject | null = null;
  /** What this object masks, when code made it a mask. */
  __maskedObject: DisplayObject | null = null;
  /** 1 for a layer of the timeline that masks the layers above it. */
  __maskingLayer: int = 0;
  /** Code has taken the masking layer for a mask of its own. */
  __maskingLayerDisabled: int = 0;
  __maskedObjectList: (DisplayObject | null)[] | null = null;
  __maskedObjectListLength: int = 0;
  /** The object is being prepared as a mask. */
  __maskPredrawing: boolean = false;
  /** How the mask lay over the object when the object's cache was drawn: its matrix, counted from where the object stood. */
  _cacheWorldMaskRelativePosition: Matrix | null = null;

  abstract _cacheDetails: CacheDisplayObjectDetails | null;

  abstract __setDisableDraw(): void;
  abstract __setNeedCache(): void;
  abstract __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean;
  abstract __isContentHit(x: number, y: number, shapeFlag: boolean): boolean;

  // --- Who masks whom ------------------------------------------------------------------------------------------------

  /** The mask that code gives the object. An object masks one other at most, and none while it has a mask itself. */
  __setMask(mask: DisplayObject | null): void {
    if (this.__maskingLayer) this.__disableMaskingLayer();
    if (this.__maskedObject !== this.__external) this.__maskedObject?.__internal.__setMask(null);
    if (mask === this.__mask) return;
    const internal = mask?.__internal;
    if (internal?.__maskingLayer) internal.__disableMaskingLayer();
    internal?.__maskedObject?.__internal.__setMask(null);
    this.__replaceMask(mask);
    internal?.__setMaskedObject(this.__external);
    this.__resumeMask();
  }

  /** The layer of the timeline that masks the object. A mask that code has set stays. */
  __setMaskInternal(layer: DisplayObject | null): void {
    if (layer?.__internal.__maskingLayerDisabled) return;
    if (this.__mask && !this.__mask.__internal.__maskingLayer) return;
    if (layer === this.__mask) return;
    this.__replaceMask(layer);
    layer?.__internal.__addMaskedObjectInternal(this.__external);
  }

  private __replaceMask(mask: DisplayObject | null): void {
    const former = this.__mask?.__internal;
    if (former?.__maskedObject === this.__external) former.__setMaskedObject(null);
    else former?.__removeMaskedObjectInternal(this.__external);
    this.__mask = mask;
    this.__setMaskToChildren(mask);
    this.__setNeedCache();
    this.__setDirty(DIRTY_CONTENT);
  }

  __setMaskedObject(masked: DisplayObject | null): void {
    this.__maskedObject = masked;
    this.__setDisableDraw();
    // The mask's parent must be drawn again without it, or with it. It is told at once: before it looks at the mask, the masked
    // object may have drawn its cache and cleared the mask's marks.
    (this.__renderParent ?? this.__parent)?.__setDirty(DIRTY_CONTENT);
  }

  __addMaskedObjectInternal(masked: DisplayObject): void {
    (this.__maskedObjectList ??= [])[this.__maskedObjectListLength++] = masked;
  }

  __removeMaskedObjectInternal(masked: DisplayObject): void {
    const list = (this.__maskedObjectList ??= []);
    const index = list.indexOf(masked);
    if (index < 0) return;
    list.copyWithin(index, index + 1, this.__maskedObjectListLength);
    list[--this.__maskedObjectListLength] = null;
    this.__setDirty(DIRTY_CONTENT);
  }

  /** Code takes the layer over: the timeline gives it nothing more to mask. */
  __disableMaskingLayer(): void {
    this.__releaseMaskedObjects();
    this.__maskingLayerDisabled = 1;
    this.__setDisableDraw();
    this.__setNeedCache();
  }

  /** The timeline uses the object again, for something else. */
  __setEmptyMaskingLayer(): void {
    this.__releaseMaskedObjects();
    this.__maskingLayer = this.__maskingLayerDisabled = 0;
    this.__setDisableDraw();
    this.__setNeedCache();
  }

  private __releaseMaskedObjects(): void {
    for (let i = this.__maskedObjectListLength - 1; i >= 0; i--)
      this.__maskedObjectList![i]!.__internal.__setMaskInternal(null);
  }

  /** The object is a layer of the timeline that masks others, and so is not drawn itself. */
  __isMaskingLayer(): boolean {
    return this.__maskingLayer !== 0 && !this.__maskingLayerDisabled;
  }

  override __isMask(): boolean {
    return this.__maskedObject !== null || this.__isMaskingLayer();
  }

  /** Records the mask that reaches the object from above. */
  __setMaskToChildren(mask: DisplayObject | null): DisplayObject | null {
    return (this.__maskInherited = mask);
  }

  /** Also true for a mask that is on no stage itself while what it masks is, and for all that stands in it. */
  __isObjectAtStage(): boolean {
    if (this._stage) return true;
    const isMask = this.__maskedObject !== null || this.__maskingLayer !== 0;
    const mask = isMask ? this : this.__maskInherited?.__internal;
    if (!mask) return this.__parentInternal !== null && this.__parentInternal.__isObjectAtStage();
    if (mask.__maskedObject) return mask.__maskedObject.__internal._stage !== null;
    for (let i = 0; i < mask.__maskedObjectListLength; i++)
      if (mask.__maskedObjectList![i]!.__internal._stage) return true;
    return false;
  }

  // --- Masking -------------------------------------------------------------------------------------------------------

  /**
   * Prepares the object as a mask, since its own parent passes it over. When it has changed, what it masks gets DIRTY_CONTENT,
   * and the answer is true.
   */
  __predraw__mask(ctx: WebGLContext2D, scope: int): boolean {
    // An object may stand inside its own mask. Preparing the mask then comes to the object, which asks for its mask again.
    if (this.__maskPredrawing) return false;
    this.__maskPredrawing = true;
    let isChanged: boolean;
    try {
      this.__noticeMove();
      isChanged = this.__predraw(ctx, scope, 1);
    } finally {
      this.__maskPredrawing = false;
    }
    if (isChanged) {
      this.__maskedObject?.__internal.__setDirty(DIRTY_CONTENT);
      for (let i = 0; i < this.__maskedObjectListLength; i++)
        this.__maskedObjectList![i]!.__internal.__setDirty(DIRTY_CONTENT);
    }
    return isChanged;
  }

  /** Draws the object's shape, moved by (-x, -y), for use as a mask. `withPixels` takes its own bitmap cache. */
  __drawMask(target: BitmapData, x: number, y: number, withPixels: boolean): void {
    if (this._cacheNeed || withPixels) this.__drawMaskPixels(target, x, y);
    else this.__drawMaskShape(target, x, y);
  }

  private __drawMaskPixels(target: BitmapData, x: number, y: number): void {
    if (!this._cache) return;
    const render = this.__getRenderTransform();
    const { cacheTransform } = this._cacheDetails!;
    const matrix = Matrix.__pool.get();
    matrix.__setTo(1, 0, 0, 1, cacheTransform.tx + render.tx - x, cacheTransform.ty + render.ty - y);
    const { alphaMultiplier, alphaOffset } = this.transform._colorTransform;
    maskAlpha.alphaMultiplier = alphaMultiplier;
    maskAlpha.alphaOffset = alphaOffset;
    const isOpaque = alphaMultiplier === 1 && alphaOffset === 0;
    target.__drawWithQuality(this._cache, matrix, isOpaque ? null : maskAlpha);
    Matrix.__pool.release(matrix);
  }

  /** What subclasses mask with. */
  __drawMaskShape(target: BitmapData, x: number, y: number): void {
    const graphics = this._graphics;
    const cache = graphics?._commandsLength ? (graphics._cache ?? graphics._suitableCache) : null;
    if (!cache) return;
    const matrix = Matrix.__pool.get().__copyFrom(this.__getRenderTransform()).__translate(-x, -y);
    target.__drawCacheDisplayObject(this.__external, cache, matrix);
    Matrix.__pool.release(matrix);
  }

  /** Whether the point, in pixels of the canvas, hits the object as a mask: its shape alone. */
  __hitTestMask(x: number, y: number): boolean {
    return this.__isContentHit(x, y, true);
  }
}
