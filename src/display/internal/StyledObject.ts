import type { Rectangle } from '../../core/geom/Rectangle';
import { current } from '../../kernel/current';
import { ArgumentError, Error } from '../../kernel/errors';
import { BlendMode, formulaOf, needsLayer } from '../../render2d/blendModes';
import type { AppliedFilter } from './AppliedFilter';
import { DIRTY_CONTENT, DIRTY_REDRAW, DIRTY_TRANSFORM, DRAWN, EDITED_BLEND_MODE, HIDING } from './bits';
import type { DisplayObject } from '../DisplayObject';
import { PlacedObject } from './PlacedObject';

/** An object whose alpha is not above this is not drawn. */
const VISIBLE_ALPHA = 0.01;

/** What an object looks like: whether it is drawn at all, its blend mode, masks and filters. */
export abstract class StyledObject extends PlacedObject {
  // What code and timeline have set.
  __visible: boolean = true;
  /** Which placement of the timeline set the visibility last. */
  __visibleTagIndex: int = -1;
  _cacheAsBitmap: boolean = false;
  _scale9Grid: Rectangle | null = null;
  /** Code has got hold of the drawing and may go on with it at any time. */
  __graphicsInHand: boolean = false;
  __accessibilityProperties: object | null = null;
  __filters: AppliedFilter[] | null = null;
  __filterHashes: unknown[] | null = null;
  /** The filters that have an effect. */
  __filtersPure: AppliedFilter[] | null = null;
  _blendModeLayer: int = 0;
  /** A layer with a child that works on the layer's alpha. */
  _blendModeLayerNeed: int = 0;
  __blendShader: object | null = null;

  // Masks.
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
  /** The mask is being predrawn: an object may stand in the subtree of its own mask. */
  __maskPredrawing: boolean = false;

  // --- Visibility and blend mode -------------------------------------------------------------------------------------

  /** Hidden are invisible and transparent objects, and masks. */
  __setDisableDraw(): void {
    const isHidden =
      !this.__visible ||
      this.__maskedObject !== null ||
      this.__isMaskingLayer() ||
      (this.__transform !== null && this.__transform._colorTransform.alphaMultiplier <= VISIBLE_ALPHA);
    if (isHidden === (this.__disableDraw !== DRAWN)) return;
    this.__disableDraw = isHidden ? HIDING : DRAWN;
    // While it was hidden, nobody looked at what has changed below it.
    this.__setDirty(isHidden ? DIRTY_REDRAW : DIRTY_REDRAW | DIRTY_TRANSFORM);
  }

  set blendMode(name: string) {
    const mode = BlendMode.AMF.get(name);
    if (mode === undefined) Error.throwError(ArgumentError, 2008, 'blendMode');
    if (this.__setBlendMode(mode!)) this.__edited |= EDITED_BLEND_MODE;
  }

  /** Sets the blend mode by its number and answers whether it is another one. */
  __setBlendMode(number: int): boolean {
    const mode = number || BlendMode.NORMAL_1;
    if (this._blendMode === mode) return false;
    if (this._blendMode === BlendMode.SHADER) this.__blendShader = null;
    const requiresLayer = needsLayer(mode) ? 1 : 0;
    // Outside a layer the parent begins or ends to pass the object over, and would not hear of it.
    if (requiresLayer !== this._blendModeRequiresLayer) this.__parentInternal?.__setDirty(DIRTY_CONTENT);
    this._blendMode = mode;
    this._blendModeWithShader = mode === BlendMode.SHADER || formulaOf(mode) !== undefined;
    this._blendModeLayer = mode === BlendMode.LAYER ? 1 : 0;
    this._blendModeLayerNeed = 0;
    this._blendModeRequiresLayer = requiresLayer;
    this.__setNeedCache();
    this.__setDirty(DIRTY_CONTENT);
    return true;
  }

  // --- Masks ---------------------------------------------------------------------------------------------------------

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
    // What the mask masks may look at it, and clear its marks, before its parent does.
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

  /** Records the mask that reaches the object from above. */
  __setMaskToChildren(mask: DisplayObject | null): DisplayObject | null {
    return (this.__maskInherited = mask);
  }

  // --- Filters and the need of a cache -------------------------------------------------------------------------------

  /** Sets the first `count` filters. An equal list changes nothing. */
  __setFilters(filters: readonly AppliedFilter[], count: int): void {
    const length = this.__filters?.length ?? 0;
    if (length === 0 && count === 0) {
      this.__setNeedCache();
      return;
    }
    if (length === count) {
      let same = 0;
      while (same < count && filters[same]!.__getHash() === this.__filterHashes![same]) same++;
      if (same === count) return;
    }
    const ctx = current.context;
    this.__filters = [];
    this.__filterHashes = [];
    this.__filtersPure = [];
    for (let i = 0; i < count; i++) {
      const filter = filters[i]!.clone();
      if (ctx) filter.__init(ctx);
      this.__filters.push(filter);
      this.__filterHashes.push(filter.__getHash());
      if (!filter.__notImplemented && !filter.__isIdentical?.()) this.__filtersPure.push(filter);
    }
    this.__setNeedCache();
    this.__setDirty(DIRTY_CONTENT);
  }

  /** After a change of anything that this looks at. */
  __setNeedCache(): void {
    this._cacheNeed =
      this._cacheAsBitmap ||
      this.__mask !== null ||
      this._scrollRect !== null ||
      (this.__filtersPure !== null && this.__filtersPure.length > 0) ||
      (this._blendModeLayer !== 0 && this._blendModeLayerNeed !== 0);
  }
}
