import type { Rectangle } from '../../core/geom/Rectangle';
import { current } from '../../kernel/current';
import { ArgumentError, Error } from '../../kernel/errors';
import { BlendMode, formulaOf, needsLayer } from '../../render2d/blendModes';
import { Maskable } from '../mask/Maskable';
import { VISIBLE_ALPHA } from '../Transform';
import type { AppliedFilter } from './AppliedFilter';
import { DIRTY_CONTENT, DIRTY_REDRAW, DIRTY_TRANSFORM, DRAWN, EDITED_BLEND_MODE, HIDING } from './bits';

/** What an object looks like: whether it is drawn at all, its blend mode and filters. */
export abstract class StyledObject extends Maskable {
  // What code and timeline have set.
  __visible: boolean = true;
  /** Which placement of the timeline set the visibility last. */
  __visibleTagIndex: int = -1;
  _cacheAsBitmap: boolean = false;
  _scale9Grid: Rectangle | null = null;
  __accessibilityProperties: object | null = null;
  __filters: AppliedFilter[] | null = null;
  __filterHashes: unknown[] | null = null;
  /** The filters that have an effect. */
  __filtersPure: AppliedFilter[] | null = null;
  _blendModeLayer: int = 0;
  /** A layer with a child that works on the layer's alpha. */
  _blendModeLayerNeed: int = 0;
  __blendShader: object | null = null;

  // --- Visibility and blend mode -------------------------------------------------------------------------------------

  /** Hidden are invisible and transparent objects, and masks. */
  __setDisableDraw(): void {
    const isHidden =
      !this.__visible ||
      this.__isMask() ||
      (this.__transform !== null && this.__transform._colorTransform.alphaMultiplier <= VISIBLE_ALPHA);
    if (isHidden === (this.__disableDraw !== DRAWN)) return;
    this.__disableDraw = isHidden ? HIDING : DRAWN;
    // The passes leave hidden objects out. What comes back is therefore prepared as if it had moved.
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
    // A parent that is no layer leaves such children out, so it would not see the change by itself.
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
      while (same < count && this.__hasFilter(same, filters[same]!)) same++;
      if (same === count) return;
    }
    const ctx = current.context;
    // The object keeps its list if one of these can't be used.
    const own = filters.slice(0, count).map(filter => filter.clone());
    if (ctx) for (const filter of own) filter.__init(ctx);
    this.__filters = own;
    this.__filterHashes = own.map(filter => filter.__getHash());
    this.__filtersPure = own.filter(filter => !filter.__notImplemented && !filter.__isIdentical?.());
    this.__setNeedCache();
    this.__setDirty(DIRTY_CONTENT);
  }

  /** Filters of two classes may have equal hashes. */
  private __hasFilter(index: int, filter: AppliedFilter): boolean {
    return (
      filter.constructor === this.__filters![index]!.constructor && filter.__getHash() === this.__filterHashes![index]
    );
  }

  /** Before the object finds out how much of it to prepare. */
  __setLayerNeed(isNeeded: boolean): void {
    const need = isNeeded ? 1 : 0;
    if (this._blendModeLayerNeed === need) return;
    this._blendModeLayerNeed = need;
    this.__setNeedCache();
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
