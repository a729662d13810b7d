import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { ImageRun } from '../../render2d/gl/ImageRun';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { CacheDisplayObject } from '../cache/CacheDisplayObject';
import { disposeContentCache, updateContentCache } from '../cache/contentCache';
import type { DisplayObject } from '../DisplayObject';
import type { DisplayObjectContainer } from '../DisplayObjectContainer';
import type { DisplayObjectStats } from '../DisplayObjectStats';
import { InteractiveObjectInternal } from '../InteractiveObjectInternal';
import type { Stage } from '../Stage';
import {
  DIRTY_CACHE,
  DIRTY_CONTENT,
  DRAWABLE_BACK_BUFFER,
  DRAWABLE_CONTENT,
  DRAWABLE_GRAPHICS,
  DRAWABLE_PREDRAWN,
  DRAWN,
  NEVER,
  SCOPE_NO_COUNTERS,
} from './bits';
import {
  beginPass,
  clearChild,
  drawChild,
  endPass,
  isDrawn,
  isPredrawn,
  isSettled,
  pass,
  predrawChild,
  uniteVisibleBounds,
  worksOnLayer,
} from './childSteps';
import { DisplayObjectInternal } from './DisplayObjectInternal';
import { expandBy } from './expandBy';
import type { PlacedObject } from './PlacedObject';
import { PlaceSet } from './PlaceSet';

/** Holds the list of children and takes every step of the tree down to them. `DisplayObjectContainer` edits the list. */
export class DisplayObjectContainerInternal extends InteractiveObjectInternal {
  static {
    as3(this, 'flash.__native.display::DisplayObjectContainerInternal', { fields: { __keepsContext: true } });
  }

  declare readonly __external: DisplayObjectContainer;

  /** The first is drawn first. Entries from `_childrenLength` on are null. */
  readonly _children: DisplayObjectInternal[] = [];
  _childrenLength: int = 0;
  _mouseChildren: boolean = true;

  /**
   * The children that the passes must look at, since they have changed or may do so unseen. All others rest, and are passed
   * over without a look: a large tree does not fit into a phone's caches.
   */
  private readonly __active = new PlaceSet();
  /** From which scope level on the others do so. */
  private __othersRestFrom: int = 0;
  /** What was drawn of those between the active ones. */
  private readonly __restingRuns: NeighbourRun[] = [];

  // --- Changes -------------------------------------------------------------------------------------------------------

  /** After every edit of the list. */
  __listChanged(): void {
    this.__active.fill(this._childrenLength);
    this.__setDirty(DIRTY_CONTENT);
  }

  override __activate(child: PlacedObject): void {
    this.__active.add(child.__index);
  }

  override __setBlendMode(number: int): boolean {
    // Layers draw children that others do not.
    this.__active.fill(this._childrenLength);
    return super.__setBlendMode(number);
  }

  override __forgetPlace(): void {
    super.__forgetPlace();
    this.__active.fill(this._childrenLength);
  }

  // --- First pass ----------------------------------------------------------------------------------------------------

  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    const isRoot = (this._stage as DisplayObject | null) === this.__external;
    if (isRoot && ctx.contextScopeEnabled) beginPass();
    if (this._blendModeLayer) this.__setLayerNeed(this.__hasLayerWork());
    const flags = this.__processScopeFlags(scope);
    // Whoever read what lies below may have gone. Those that rest say so again, too.
    const mayReadBelow = (this.__drawable & DRAWABLE_BACK_BUFFER) !== 0;
    this.__drawable &= ~DRAWABLE_BACK_BUFFER;
    if (!this._contentCacheCreating && !DisplayObjectInternal.sContentCache) {
      if (this.__isContentCacheable(maskMode) && this.__updateContentCache(ctx)) {
        if (!(this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_CONTENT))) {
          this.__updateDrawable(DRAWABLE_CONTENT);
          // When the content cache ends, this test is not repeated, and the container draws its own graphics again.
          if (this._graphics) this.__updateDrawable(DRAWABLE_GRAPHICS);
        }
        this.__rest(scope, maskMode);
        return this._cacheNeed ? this.__predraw__c(ctx, flags, maskMode) : this.__predraw__(ctx, flags, maskMode);
      }
      this.__disposeContentCache(0);
    }
    let mask: DisplayObject | null = null;
    let isResting = true;
    const level = flags & ~SCOPE_NO_COUNTERS;
    const looksAtAll =
      isRoot ||
      pass.isFull ||
      maskMode !== 0 ||
      this._blendModeLayer !== 0 ||
      mayReadBelow ||
      level < this.__othersRestFrom;
    this.__othersRestFrom = level;
    let i = this._childrenLength;
    while ((i = looksAtAll ? i - 1 : this.__active.previous(i)) >= 0) {
      const child = this._children[i]!;
      child.__index = i;
      if (!isPredrawn(this, child)) continue;
      // Neighbours mostly share their mask, and once is enough for all of them.
      if (child.__mask && child.__mask !== mask) (mask = child.__mask).__internal.__predraw__mask(ctx, flags);
      predrawChild(this, child, ctx, flags, maskMode);
      if (child.__restsFrom === NEVER || child.__mask) isResting = false;
      else if (!(child._dirty & ~DIRTY_CACHE)) continue;
      this.__active.add(i);
    }
    // Before the last step: that may draw the container into a cache, which wakes it again.
    if (isResting) this.__rest(scope, maskMode);
    if (isRoot && ctx.contextScopeEnabled) endPass();
    return this.__finish(ctx, flags, maskMode);
  }

  private __hasLayerWork(): boolean {
    for (let i = 0; i < this._childrenLength; i++) if (worksOnLayer(this._children[i]!)) return true;
    return false;
  }

  private __isContentCacheable(maskMode: int): boolean {
    return (
      this.__staticContent !== 0 &&
      this.__swfUID > -1 &&
      this.__swfTagUID > -1 &&
      this._totalFrames === 1 &&
      maskMode === 0
    );
  }

  /** Finds, borrows or builds one bitmap for all of the content. Null when the children are to be drawn as they are. */
  __updateContentCache(ctx: WebGLContext2D): CacheDisplayObject | null {
    return updateContentCache(this, ctx);
  }

  override __disposeContentCache(keep: int): BitmapData | null {
    return this._contentCache || this._contentCacheSuitable ? disposeContentCache(this, keep) : null;
  }

  // --- Second pass ---------------------------------------------------------------------------------------------------

  /** Children find their places themselves. */
  override __updateContext(ctx: WebGLContext2D): void {
    this.__updateContextColors(ctx);
  }

  override __drawContent(ctx: WebGLContext2D, animated: boolean): void {
    const contentCache = this._contentCache ?? this._contentCacheSuitable;
    if (contentCache && !this._contentCacheCreating) {
      contentCache.draw(this.__external, ctx, this.__getWorldTransform(), animated);
      return;
    }
    this.__drawGraphics(ctx, animated);
    const { _children, _childrenLength: end, __active: active, __restingRuns: runs } = this;
    let used = 0;
    for (let i = 0; i < end; i++) {
      const next = active.next(i, end);
      if (next > i) this.__drawResting((runs[used++] ??= new NeighbourRun()), i, next, ctx, animated);
      if (next === end) break;
      const child = _children[next]!;
      if (isDrawn(this, child)) drawChild(child, ctx, animated);
      if (isSettled(child)) active.delete(next);
      i = next;
    }
    // What is left over must not be taken for a later one.
    for (; used < runs.length; used++) runs[used]!.end = 0;
  }

  private __drawResting(run: NeighbourRun, first: int, end: int, ctx: WebGLContext2D, animated: boolean): void {
    const { __render2D: renderer } = ctx;
    if (run.first === first && run.end === end && renderer.keepImages(run, animated)) return;
    run.first = first;
    run.end = end;
    renderer.beginImages(run, animated);
    for (let i = first; i < end; i++) {
      const child = this._children[i]!;
      if (isDrawn(this, child)) drawChild(child, ctx, animated);
    }
    renderer.endImages(run);
  }

  override __setDirty0(): void {
    super.__setDirty0();
    const { _childrenLength: end, __active: active } = this;
    for (let i = active.next(0, end); i < end; i = active.next(i + 1, end)) clearChild(this, this._children[i]!);
  }

  override __stats(stats: DisplayObjectStats): void {
    super.__stats(stats);
    for (let i = 0; i < this._childrenLength; i++) if (isDrawn(this, this._children[i]!)) stats.__children++;
  }

  // --- Hit tests and bounds ------------------------------------------------------------------------------------------

  override __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    return this.__isHitPossible(x, y, owner) && this.__hitTestContent(x, y, shapeFlag, hits, interactiveOnly, owner);
  }

  __hitTestContent(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    if (!interactiveOnly) {
      for (let i = this._childrenLength - 1; i >= 0; i--) {
        const child = this._children[i]!;
        child.__hitTest(x, y, shapeFlag, hits, false, child);
      }
      return false;
    }
    // Neither the container nor a child can be a target, but a hit still hides what lies below.
    const targets = this._mouseEnabled || this._mouseChildren ? hits : null;
    return targets && this._mouseChildren
      ? this.__hitTestTargets(x, y, shapeFlag, targets, owner)
      : this.__hitTestWhole(x, y, shapeFlag, targets, owner);
  }

  /** The first child that is hit and names a target decides. Shapes are hit but let interactive siblings below them win. */
  private __hitTestTargets(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[],
    owner: DisplayObjectInternal,
  ): boolean {
    const start = hits.length;
    let isHit = false;
    for (let i = this._childrenLength - 1; i >= 0; i--) {
      const child = this._children[i]!;
      const isInteractive = child.__isInteractive();
      if (!isInteractive && (isHit || !this._mouseEnabled)) continue;
      if (!child.__hitTest(x, y, shapeFlag, hits, true, child)) continue;
      isHit = true;
      if (isInteractive && hits.length > start) break;
    }
    if (isHit && this._mouseEnabled) insertAt(hits, start, owner.__external);
    return isHit;
  }

  /** Any child that is hit stands for the container. */
  private __hitTestWhole(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    owner: DisplayObjectInternal,
  ): boolean {
    for (let i = this._childrenLength - 1; i >= 0; i--) {
      const child = this._children[i]!;
      if (!child.__hitTest(x, y, shapeFlag, null, true, child)) continue;
      if (hits && this._mouseEnabled) hits.push(owner.__external);
      return true;
    }
    return false;
  }

  override __hitTestMask(x: number, y: number): boolean {
    for (let i = this._childrenLength - 1; i >= 0; i--) if (this._children[i]!.__hitTestMask(x, y)) return true;
    return false;
  }

  override __getBounds(out: Rectangle, matrix: Matrix | null): void {
    if (!this.__staticContent) {
      this.__uniteBounds(out, matrix, false);
      return;
    }
    if (!this.__staticBounds) {
      this.__staticBounds = Rectangle.__pool.get().__identity();
      this.__uniteBounds(this.__staticBounds, null, false);
    }
    expandBy(out, this.__staticBounds, matrix);
  }

  override __getBounds__visible(out: Rectangle, matrix: Matrix | null): void {
    if (!this.__staticContent) {
      this.__uniteBounds(out, matrix, true);
      return;
    }
    if (!this.__staticBoundsVisible) {
      this.__staticBoundsVisible = Rectangle.__pool.get().__identity();
      this.__uniteBounds(this.__staticBoundsVisible, null, true);
    }
    expandBy(out, this.__staticBoundsVisible, matrix);
  }

  private __uniteBounds(out: Rectangle, matrix: Matrix | null, onlyVisible: boolean): void {
    super.__getBounds(out, matrix);
    const combined = Matrix.__pool.get();
    for (let i = 0; i < this._childrenLength; i++) {
      const child = this._children[i]!;
      if (child.__place.scaleX === 0 || child.__place.scaleY === 0 || (onlyVisible && !isPredrawn(this, child)))
        continue;
      DisplayObjectInternal.__calculateAbsoluteTransform(child.transform._matrix, matrix, combined);
      if (onlyVisible) uniteVisibleBounds(child, out, combined);
      else child.__getBounds(out, combined);
    }
    Matrix.__pool.release(combined);
  }

  /** The widest margin that any child needs, around which the container's own filters need theirs. */
  override __unionFilterBounds(margin: Rectangle, flags: int): Rectangle {
    super.__unionFilterBounds(margin, flags);
    if (!(flags & 2)) return margin;
    const widest = Rectangle.__pool.get().__identity();
    const own = Rectangle.__pool.get();
    for (let i = 0; i < this._childrenLength; i++) {
      const child = this._children[i]!;
      if (child.__disableDraw !== DRAWN || child.__drawable === DRAWABLE_PREDRAWN) continue;
      child.__unionFilterBounds(own.__identity(), flags | 1);
      widest.__expand(own.x, own.y, own.width, own.height);
    }
    margin.__appendRect(widest);
    Rectangle.__pool.release(own);
    Rectangle.__pool.release(widest);
    return margin;
  }

  override __drawMaskShape(target: BitmapData, x: number, y: number): void {
    super.__drawMaskShape(target, x, y);
    for (let i = 0; i < this._childrenLength; i++) {
      const child = this._children[i]!;
      if (child.__disableDraw !== DRAWN) continue;
      if (child.__drawable !== DRAWABLE_PREDRAWN) child.__drawMask(target, x, y, false);
      child.__setDirty0();
    }
  }

  // --- What reaches the whole subtree --------------------------------------------------------------------------------

  override __setMaskToChildren(mask: DisplayObject | null): DisplayObject | null {
    for (let i = 0; i < this._childrenLength; i++) {
      const child = this._children[i]!;
      if (!child.__mask && !child.__maskedObject && !child.__maskingLayer) child.__setMaskToChildren(mask);
    }
    return super.__setMaskToChildren(mask);
  }

  override __resume(): void {
    super.__resume();
    for (let i = 0; i < this._childrenLength; i++) this._children[i]!.__resume();
  }

  override __setStageChildren(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    for (let i = 0; i < this._childrenLength && this._stage === stage; i++)
      this._children[i]!.__external.__broadcastSetStage(stage, stageInternal, suppress);
    // Listeners may have moved somebody past the place where the walk stood.
    for (let i = 0; i < this._childrenLength && this._stage === stage; i++) {
      const child = this._children[i]!;
      if (child._stage === stage) continue;
      child.__external.__broadcastSetStage(stage, stageInternal, suppress);
      i = -1;
    }
  }
}

/** Images of neighbours: the children from `first` to before `end`. */
class NeighbourRun extends ImageRun {
  first: int = 0;
  end: int = 0;
}

function insertAt<T>(list: T[], index: int, item: T): void {
  list.push(item);
  for (let i = list.length - 1; i > index; i--) list[i] = list[i - 1]!;
  list[index] = item;
}
