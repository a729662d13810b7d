import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { as3, classNameOf } from '../../kernel/class';
import { current } from '../../kernel/current';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { isNormal } from '../../render2d/blendModes';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { SWFSoundEngine } from '../../swf/instance/SWFSoundEngine';
import { buildBitmapCache, measureBitmapCache } from '../cache/bitmapCache';
import type { CacheDisplayObject } from '../cache/CacheDisplayObject';
import { CacheDisplayObjectDetails } from '../cache/CacheDisplayObjectDetails';
import { gridOf } from '../cache/gridOwner';
import type { DisplayObject } from '../DisplayObject';
import type { DisplayObjectStats } from '../DisplayObjectStats';
import { isMaskMoved } from '../mask/maskCache';
import { containerByHash, updateContainers } from '../stage/timelines';
import {
  DIRTY_CACHE,
  DIRTY_CONTENT,
  DIRTY_REDRAW,
  DRAWABLE_CONTENT,
  DRAWABLE_GRAPHICS,
  DRAWABLE_PREDRAWN,
  SCOPE_CACHES,
  SCOPE_NO_COUNTERS,
  SCOPE_RESOURCES,
} from './bits';
import { StyledObject } from './StyledObject';

/**
 * What stands behind a display object: its place in the tree, its transforms, what has changed since it was drawn, its
 * caches, and the protocol by which the tree is drawn, hit and measured. Subclasses draw.
 *
 * A frame takes two passes over the tree. `__predraw` runs each time: every object finds out whether it can be seen,
 * prepares what it will draw and answers whether it needs to be drawn again. `__draw` and `__setDirty0` follow only when
 * something does.
 *
 * Everybody else changes an object through the setters here and `__setDirty`.
 */
export class DisplayObjectInternal extends StyledObject {
  static {
    as3(this, 'flash.__native.display::DisplayObjectInternal', { fields: { __keepsContext: false } });
  }

  /** Drawing the object leaves the context as it was, but for the matrix. True for classes that say so. */
  declare readonly __keepsContext: boolean;

  /** 1 while some container is drawn into its content cache. Containers inside it then use none of their own. */
  static sContentCache: int = 0;

  // The movie that the object comes from.
  __swfUID: int = -1;
  __swfUIDUsed: int = -1;
  __swfTagUID: int = -1;
  _createdByTimeline: int = 0;
  _currentFrame: int = 1;
  _totalFrames: int = 1;
  /** The number of frames after which the object and all below it look the same again. */
  _concatenatedTotalFrames: int = 1;
  _soundEngine: SWFSoundEngine | null = null;
  __unloaded: boolean = false;
  /** The object's movie has been unloaded: it is never drawn again. */
  __disposed: boolean = false;

  // Drawing.
  _cacheDetails: CacheDisplayObjectDetails | null = null;
  /** One picture of all that the container holds, drawn in place of its children. See `contentCache.ts`. */
  _contentCache: CacheDisplayObject | null = null;
  /** The content cache of another instance of the symbol, which this container draws in place of one of its own. */
  _contentCacheSuitable: CacheDisplayObject | null = null;

  __isDisposed(): boolean {
    return this.__disposed;
  }

  /** After the object was drawn, or found to have nothing to draw. */
  __setDirty0(): void {
    if (this._dirty & ~DIRTY_CACHE) this.__isRunValid = false;
    this._dirty &= DIRTY_CACHE;
    if (this._graphics) this._graphics._dirty = false;
  }

  // --- First pass ----------------------------------------------------------------------------------------------------

  /**
   * Finds out what can be seen, prepares it, and answers whether the object needs to be drawn again.
   *
   * The levels of the scope flags say how much is prepared: 0 everything, 1 only the caches of the objects themselves, 2
   * nothing, since an ancestor draws its subtree into a cache and predraws it with 0 when it does.
   */
  __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    return this.__finish(ctx, this.__processScopeFlags(scope), maskMode);
  }

  /** The flags for the object's own preparations and for what lies below it. */
  __processScopeFlags(scope: int): int {
    // The frame's own pass keeps the counters. A pass for a cache comes on top of it.
    if (this._cacheCreating || this._contentCacheCreating) return scope | SCOPE_NO_COUNTERS;
    if ((scope & ~SCOPE_NO_COUNTERS) >= SCOPE_RESOURCES) return (scope & SCOPE_NO_COUNTERS) | SCOPE_CACHES;
    return this._cacheNeed ? scope | SCOPE_RESOURCES : scope;
  }

  /**
   * The last step of every `__predraw`: chooses among the four that follow. While a container is drawn into its content cache,
   * its own bitmap cache counts for nothing: it is drawn from that picture later.
   */
  __finish(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    const isCached = this._cacheNeed && !this._contentCacheCreating;
    if (this._graphics)
      return isCached ? this.__predraw__g__c(ctx, flags, maskMode) : this.__predraw__g(ctx, flags, maskMode);
    return isCached ? this.__predraw__c(ctx, flags, maskMode) : this.__predraw__(ctx, flags, maskMode);
  }

  /** For objects that are drawn directly. */
  __predraw__(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    // The bitmap cache of before is no longer needed. But a container that is being drawn into its bitmap cache may build its
    // content cache for that, and then this pass comes by while the bitmap is still in use.
    if (this._cache && !this._cacheCreating && (flags & ~SCOPE_NO_COUNTERS) < SCOPE_CACHES) {
      this.__disposeCache(0);
      this._dirty &= ~DIRTY_CACHE;
    }
    return this.__needsRedraw(ctx, flags, maskMode);
  }

  /** For objects with vector graphics. */
  __predraw__g(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    this.__predrawGraphics(flags, maskMode);
    return this.__predraw__(ctx, flags, maskMode);
  }

  /** For objects that are drawn through a bitmap cache. */
  __predraw__c(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    const isBuilding = (flags & ~SCOPE_NO_COUNTERS) < SCOPE_CACHES;
    // The object itself may lie outside the visible area, and its shadow inside.
    if (this.__drawable <= DRAWABLE_PREDRAWN && this.__filtersPure?.length) this.__updateDrawable(DRAWABLE_CONTENT);
    // Where an ancestor has a cache with this object in it, that must be drawn again too: DIRTY_REDRAW makes this pass answer
    // true, and so the ancestor learns of it.
    if (!(this._dirty & DIRTY_CACHE) && this.__isCacheOutdated())
      this._dirty |= isBuilding ? DIRTY_CACHE : DIRTY_CACHE | DIRTY_REDRAW;
    if (isBuilding && this.__drawable > DRAWABLE_PREDRAWN && !this._cacheCreating) {
      let details: CacheDisplayObjectDetails | null = null;
      const stored = this._cacheDetails;
      if (!(this._dirty & DIRTY_CACHE) && stored?.__isConditionsChanged(ctx.contextScope, this.__getWorldTransform())) {
        details = this.__updateCache__details(ctx);
        if (!stored.__equals(details)) this._dirty |= DIRTY_CACHE;
      }
      if (!this._cache || this._dirty & DIRTY_CACHE) {
        const drawable = this.__drawable;
        this.__updateCache(ctx, details);
        this.__drawable = drawable;
      }
      this._cache!.__use();
    }
    return this.__needsRedraw(ctx, flags, maskMode);
  }

  /** For objects with vector graphics that are drawn through a bitmap cache. */
  __predraw__g__c(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    this.__predrawGraphics(flags, maskMode);
    return this.__predraw__c(ctx, flags, maskMode);
  }

  private __predrawGraphics(flags: int, maskMode: int): void {
    const graphics = this._graphics!;
    if (graphics._commandsLength || graphics._dirty) {
      // Always: a drawing whose bitmaps have changed must let go of its cache.
      if (graphics._bitmapsLength) graphics.__validateBitmaps();
      const isTested = this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_GRAPHICS);
      if (!isTested || graphics._dirty) this.__updateDrawable(DRAWABLE_GRAPHICS);
      if ((flags & ~SCOPE_NO_COUNTERS) < SCOPE_RESOURCES && this.__drawable & DRAWABLE_GRAPHICS)
        graphics.__getCache(this, this.__getWorldTransform(), maskMode);
    }
    if (graphics._dirty) {
      // From here on the object remembers it. Out of sight it would else be visited in every frame.
      graphics._dirty = false;
      this.__setDirty(DIRTY_CONTENT);
    }
  }

  private __isCacheOutdated(): boolean {
    if (this._dirty & DIRTY_CONTENT) return true;
    const details = this._cacheDetails;
    if (!details) return false;
    if (this.__mask && isMaskMoved(this)) return true;
    // Mostly it is the parent's.
    if (details.grid !== gridOf(this)) return true;
    // Only scale and rotation count here: an object that moves together with its mask keeps its picture.
    return (
      !this.__getWorldTransform().__equals(details.cacheWorldTransform, false) ||
      (details.withAnim && this.__matrixAnimChildren < 2)
    );
  }

  /** Whether a picture that somebody keeps, or the one on the canvas, no longer shows the object as it is. */
  private __needsRedraw(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    this.__drawable |= DRAWABLE_PREDRAWN;
    // Caches above the object, and of what it masks, hold more than the canvas shows.
    const isKept = (flags & ~SCOPE_NO_COUNTERS) >= SCOPE_CACHES || maskMode !== 0;
    const isShown = isKept || this.__drawable > DRAWABLE_PREDRAWN;
    const wasShown = this.__isShown;
    // Without a scope the object is being drawn into a bitmap, which says nothing about the others.
    if (ctx.contextScopeEnabled) {
      // Its image may have gone out of sight with one above, which will take it along no longer.
      if (wasShown && !isShown) this._dirty |= DIRTY_REDRAW;
      this.__isShown = isShown;
    }
    return (isShown || wasShown) && (this._dirty & ~DIRTY_CACHE) !== 0;
  }

  /** Adds the bit (graphics or content) to `__drawable` if that part of the object meets the visible area. */
  __updateDrawable(bit: int): void {
    const ctx = current.context;
    if (!ctx || this.__isDisposed()) return;
    if (!ctx.contextScopeEnabled) {
      this.__drawable |= bit;
      return;
    }
    const { contextScope } = ctx;
    const matrix = this.__getScopeTransform();
    const { tx, ty } = matrix;
    // Most objects lie around their origin, so that one comparison tells.
    if (bit === DRAWABLE_CONTENT && tx > 0 && ty > 0 && tx < contextScope.width && ty < contextScope.height) {
      this.__drawable |= bit;
      return;
    }
    const bounds = Rectangle.__pool.get().__identity();
    if (bit === DRAWABLE_GRAPHICS) this._graphics!.__getBounds(bounds, matrix);
    else this.__getBounds__visible(bounds, matrix);
    if (this.__filtersPure?.length && !bounds.isEmpty()) {
      const margin = this.__unionFilterBounds(Rectangle.__pool.get().__identity(), 1);
      bounds.__appendRect(margin);
      Rectangle.__pool.release(margin);
    }
    if (bounds.__intersects(contextScope)) this.__drawable |= bit;
    Rectangle.__pool.release(bounds);
  }

  // --- Second pass ---------------------------------------------------------------------------------------------------

  /** Prepares the context, between its `save` and `restore`, for the object's `__draw`. */
  __updateContext(ctx: WebGLContext2D): void {
    ctx.setTransformFromMatrix(this.__getRenderTransform());
    this.__updateContextColors(ctx);
  }

  /** All that objects need which find their place themselves. */
  __updateContextColors(ctx: WebGLContext2D): void {
    if (this.__isTinted) ctx.colorTransform(this.__transform!._colorTransform);
    if (!isNormal(this._blendMode)) ctx.blendMode(this._blendMode);
  }

  /** Draws the object, or the bitmap that stands for it. `animated` holds for a whole subtree once it is true. */
  __draw(ctx: WebGLContext2D, animated: boolean): void {
    const isAnimated = animated || (!this._cacheCreating && this.__matrixAnim > 1);
    if (this._cache && !this._cacheCreating) this.__drawCache(ctx, isAnimated);
    else this.__drawContent(ctx, isAnimated);
  }

  /** What subclasses draw. */
  __drawContent(ctx: WebGLContext2D, animated: boolean): void {
    this.__drawGraphics(ctx, animated);
  }

  __drawGraphics(ctx: WebGLContext2D, animated: boolean): void {
    const graphics = this._graphics;
    if (!graphics) return;
    if (graphics._commandsLength)
      if (this.__drawable & DRAWABLE_GRAPHICS) ctx.drawGraphics(this, graphics, animated);
      else ctx.__render2D.leaveOut();
    graphics._dirty = false;
  }

  __stats(stats: DisplayObjectStats): void {
    if (this._graphics?._commandsLength) stats.__drawCalls++;
  }

  // --- Hit tests and bounds ------------------------------------------------------------------------------------------

  /**
   * Whether the point, in pixels of the canvas, hits the object. In collecting mode (`interactiveOnly` false) each object
   * that is hit appends itself to `hits`, the topmost first. In interactive mode the interactive ancestors decide, and the
   * last entry is the innermost target.
   *
   * `owner` is the object that counts as hit and whose visibility matters: a button tests its states as itself.
   */
  __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    if (!this.__isHitPossible(x, y, owner) || !this.__isContentHit(x, y, shapeFlag)) return false;
    if (hits && !interactiveOnly) hits.push(owner.__external);
    return true;
  }

  /** Whether the point hits what the object itself shows: by its shape, or else by its bounds. */
  __isContentHit(x: number, y: number, shapeFlag: boolean): boolean {
    const graphics = this._graphics;
    if (!graphics?._commandsLength) return false;
    return graphics.__hitTest(this.__external, x, y, shapeFlag, this.__getRenderTransform());
  }

  /** What every hit test asks first. Masks are not hit; what they mask is, where they cover it. */
  __isHitPossible(x: number, y: number, owner: DisplayObjectInternal): boolean {
    return (
      owner.__visible &&
      owner.__maskedObject === null &&
      !owner.__isMaskingLayer() &&
      (this.__mask === null || this.__mask.__internal.__hitTestMask(x, y)) &&
      (this._scrollRect === null || this.__hitTestScrollRect(x, y))
    );
  }

  __hitTestScrollRect(x: number, y: number): boolean {
    const render = this.__getRenderTransform();
    return this._scrollRect!.__contains(render.__transformInverseX(x, y), render.__transformInverseY(x, y));
  }

  /** Grows the rectangle by the object's bounds as placed by the matrix; without one, in the object's own space. */
  __getBounds(out: Rectangle, matrix: Matrix | null): void {
    if (this._graphics?._commandsLength) this._graphics.__getBounds(out, matrix);
  }

  /** The same for what is drawn. */
  __getBounds__visible(out: Rectangle, matrix: Matrix | null): void {
    this.__getBounds(out, matrix);
  }

  __isInteractive(): boolean {
    return false;
  }

  /** True for what stays a target inside a sprite that has a hit area. */
  __isInteractiveStrict(): boolean {
    return false;
  }

  __isKeyboardFocused(): boolean {
    return false;
  }

  // --- Bitmap cache and filters --------------------------------------------------------------------------------------

  /** Adds to a margin what the applied filters need around the object (flag 1) and around what lies below it (flag 2). */
  __unionFilterBounds(margin: Rectangle, flags: int): Rectangle {
    if (!(flags & 1) || !this.__filtersPure) return margin;
    const box = Rectangle.__pool.get();
    const stageMatrix = this.__getStageMatrix();
    for (const filter of this.__filtersPure) {
      filter.__bounds(box.__setTo(0, 0, SAMPLE_SIZE, SAMPLE_SIZE), stageMatrix);
      margin.__append(box.x, box.y, box.width - SAMPLE_SIZE, box.height - SAMPLE_SIZE);
    }
    Rectangle.__pool.release(box);
    return margin;
  }

  /** The geometry of the cache as it would be built now, in a record that the next call fills anew. */
  __updateCache__details(ctx: WebGLContext2D): CacheDisplayObjectDetails {
    return measureBitmapCache((freshDetails ??= new CacheDisplayObjectDetails()), this, ctx);
  }

  __updateCache(ctx: WebGLContext2D, details: CacheDisplayObjectDetails | null): void {
    buildBitmapCache(this, ctx, details);
  }

  __disposeCache(keep: int): void {
    this._cache?.dispose();
    this._cache = null;
  }

  /** Only containers have content caches. With `keep` a bitmap of the cache comes back for another use. */
  __disposeContentCache(keep: int): BitmapData | null {
    return null;
  }

  /** Draws the cache so that its pixels meet those of the canvas. */
  __drawCache(ctx: WebGLContext2D, animated: boolean): void {
    const world = this.__getWorldTransform();
    const { cacheTransform } = this._cacheDetails!;
    const x = world.tx + cacheTransform.tx - this.__scrolledX;
    const y = world.ty + cacheTransform.ty - this.__scrolledY;
    ctx.setTransform(1, 0, 0, 1, x, y);
    ctx.drawImage(this._cache!, false, animated, false, null);
  }

  /** Whether there is anything to draw at this size. */
  static __withDraw(width: number, height: number): boolean {
    return width > 0 && height > 0;
  }

  static __withDrawByRect(rect: Rectangle): boolean {
    return rect.width > 0 && rect.height > 0;
  }

  // --- Unloading -----------------------------------------------------------------------------------------------------

  /** How many objects and explicit references keep each movie in use, by its uid. */
  static readonly sSWFUidUsage: int[] = [];

  /** Changes the count of the movie that a class comes from. Classes of the runtime and the page come from none. */
  static __setReferenceCountByClass(cls: unknown, delta: int): void {
    const hash = /^(__[^.:]{32})(?:\.|::)/.exec(classNameOf(cls) ?? '')?.[1];
    if (!hash) return;
    updateContainers();
    const uid = containerByHash(hash)?.uid ?? -1;
    if (uid > -1) this.__countUsage(uid, delta);
  }

  /** The same for what stands for a movie: its loader, its application domain or an object that it holds the data of. */
  static __setReferenceCountByInstance(object: MovieHolder, delta: int): void {
    const uid = object._swf?.uid ?? object.__swfInstanceUID ?? object.__data?.uid ?? -1;
    if (uid > -1) this.__countUsage(uid, delta);
    else this.__setReferenceCountByClass(object, delta);
  }

  /** @internal Counts up (1), down (-1) or to nothing (0). */
  static __countUsage(uid: int, delta: int): void {
    const count = this.sSWFUidUsage[uid] ?? 0;
    if (delta > 0) this.sSWFUidUsage[uid] = count + 1;
    else if (count > 0) this.sSWFUidUsage[uid] = delta === 0 ? 0 : count - 1;
  }

  /** After `__swfUID` was set or cleared: each object counts once for its movie. */
  __updateReferenceCount(): void {
    if (this.__swfUID === this.__swfUIDUsed) return;
    if (this.__swfUIDUsed > -1) DisplayObjectInternal.__countUsage(this.__swfUIDUsed, -1);
    if (this.__swfUID > -1) DisplayObjectInternal.__countUsage(this.__swfUID, 1);
    this.__swfUIDUsed = this.__swfUID;
  }

  /** With `forUnload` the object falls silent. What comes from the movie with the uid loses all that the movie gave it. */
  __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    if (forUnload) {
      this.__unloaded = true;
      this._soundEngine?.stopAll();
      this._soundEngine = null;
      this.__external.removeEventListeners();
    }
    if (swfUID < 0 || swfUID !== this.__swfUID) return;
    this.__disposed = true;
    this.__disposeCache(0);
    this.__disposeContentCache(0);
    this._graphics?.clear();
    this._graphics = null;
    this.__swfUID = this.__swfTagUID = -1;
    this.__updateReferenceCount();
  }
}

/** The ways in which an object can hold a movie. */
interface MovieHolder {
  _swf?: { uid?: int | null } | null;
  __swfInstanceUID?: int;
  __data?: { uid?: int | null } | null;
}

/** Made by the first object that compares its cache. */
let freshDetails: CacheDisplayObjectDetails | null = null;

/** A size on which filters show how far they reach. */
const SAMPLE_SIZE = 1024;
