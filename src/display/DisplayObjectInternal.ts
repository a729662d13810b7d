import { Matrix } from '../core/geom/Matrix';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import { Transform } from '../core/geom/Transform';
import { cutToTwentieths } from '../core/geom/validate';
import { as3, classNameOf } from '../kernel/class';
import { current } from '../kernel/current';
import { ArgumentError, Error } from '../kernel/errors';
import type { BitmapData } from '../render2d/BitmapData';
import { Graphics } from '../render2d/Graphics';
import type { SystemBitmapData } from '../render2d/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BlendMode } from '../swf/data/BlendMode';
import {
  DIRTY_CACHE,
  DIRTY_CONTENT,
  DIRTY_MATRIX_ANIM,
  DIRTY_PARENT,
  DIRTY_REDRAW,
  DIRTY_TRANSFORM,
  DRAWABLE_CONTENT,
  DRAWABLE_GRAPHICS,
  DRAWABLE_PREDRAWN,
  DRAWN,
  EDITED_BLEND_MODE,
  EDITED_MATRIX,
  HIDING,
  NEVER,
  SCOPE_CACHES,
  SCOPE_NO_COUNTERS,
  SCOPE_RESOURCES,
} from './bits';
import { caches } from './caches';
import type { CacheDisplayObject } from './CacheDisplayObject';
import type { CacheDisplayObjectDetails } from './CacheDisplayObjectDetails';
import type { AppliedFilter } from './AppliedFilter';
import type { DisplayObject } from './DisplayObject';
import type { DisplayObjectContainer } from './DisplayObjectContainer';
import type { DisplayObjectContainerInternal } from './DisplayObjectContainerInternal';
import { eventAdded, eventAddedToStage, eventRemoved, eventRemovedFromStage, sendShared } from './displayEvents';
import type { DisplayObjectStats } from './DisplayObjectStats';
import type { LoaderInfo } from './LoaderInfo';
import type { Stage } from './Stage';

/** Blend modes that a shader computes from what has been drawn before. */
const blendModesWithShader: ReadonlySet<int> = new Set([3, 5, 6, 7, 10, 13, 14, BlendMode.SHADER]);

/** An object whose alpha is not above this is not drawn. */
const VISIBLE_ALPHA = 0.01;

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
export class DisplayObjectInternal {
  static {
    as3(this, 'flash.__native.display::DisplayObjectInternal');
  }

  /**
   * 1 while the game's own code may run, 0 during the runtime's passes. What is changed in public scope no longer is what
   * its movie says, so the memos and content caches above it end.
   */
  static sPublicScope: int = 1;
  /** 1 while a content cache is being drawn: those do not nest. */
  static sContentCache: int = 0;

  // The place in the tree.
  /** Set on the root object of a loaded movie. */
  _loaderInfo: LoaderInfo | null = null;
  _stage: Stage | null = null;
  /** The stage is reached through a link of the runtime, such as a button's state, and not through child lists alone. */
  __stageInternal: boolean = false;
  /** The object has been told about its present stage. */
  __stageNotified: boolean = false;
  __parent: DisplayObjectContainer | null = null;
  __parentInternal: DisplayObjectContainerInternal | null = null;
  /** Takes the parent's part for the stage transform; for states, which are nobody's children. */
  __stageParent: DisplayObject | null = null;
  /** Takes the parent's part for the other transforms. The parent itself unless set apart. */
  __renderParent: DisplayObject | null = null;
  /** The parent that the object has just lost: events of the removal still travel through it. */
  __disposableParent: DisplayObjectContainer | null = null;
  __disposableStage: Stage | null = null;

  // What code and timeline have set.
  __visible: boolean = true;
  /** Which placement of the timeline set the visibility last. */
  __visibleTagIndex: int = -1;
  /** EDITED_ bits. */
  __edited: int = 0;
  _cacheAsBitmap: boolean = false;
  _scrollRect: Rectangle | null = null;
  _scale9Grid: Rectangle | null = null;
  _graphics: Graphics | null = null;
  /** Code has got hold of the drawing and may go on with it at any time. */
  __graphicsInHand: boolean = false;
  __accessibilityProperties: object | null = null;
  __filters: AppliedFilter[] | null = null;
  __filterHashes: unknown[] | null = null;
  /** The filters that have an effect. */
  __filtersPure: AppliedFilter[] | null = null;
  /** The number of the blend mode in movies. The four fields after it follow from it. */
  _blendMode: int = BlendMode.NORMAL_1;
  _blendModeWithShader: boolean = false;
  _blendModeLayer: int = 0;
  /** A layer with a child that works on the layer's alpha. */
  _blendModeLayerNeed: int = 0;
  /** The mode works on the alpha of the layer around the object; outside a layer such an object is not drawn. */
  _blendModeRequiresLayer: int = 0;
  __blendShader: object | null = null;

  // Masks.
  __mask: DisplayObject | null = null;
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

  // The movie that the object comes from.
  __swfUID: int = -1;
  __swfUIDUsed: int = -1;
  __swfTagUID: int = -1;
  _createdByTimeline: int = 0;
  _currentFrame: int = 1;
  _totalFrames: int = 1;
  /** The number of frames after which the object and all below it look the same again. */
  _concatenatedTotalFrames: int = 1;
  _soundEngine: { stopAll(): void } | null = null;
  __unloaded: boolean = false;
  /** The object's movie has been unloaded: it is never drawn again. */
  __disposed: boolean = false;

  // Drawing.
  /** DIRTY_ bits. */
  _dirty: int = 0;
  /** DRAWABLE_ bits. They are only added until the world transform changes. */
  __drawable: int = 0;
  /**
   * From which scope level on the first pass may pass the object over, as it has been there and nothing has changed since; or
   * NEVER. Where an object does not rest, neither does anything above it.
   */
  __restsFrom: int = NEVER;
  /** There was something to draw in the last frame, so its picture may be on the canvas. */
  __drawn: boolean = false;
  /** DRAWN, HIDING or HIDDEN. */
  __disableDraw: int = DRAWN;
  /** How lately the object's matrix has been animated, from 0 to 3, and the highest such number below it. */
  __matrixAnim: int = 0;
  __matrixAnimChildren: int = 0;
  /** 1 until code in public scope changes the object. */
  __static: int = 1;
  /** 1 while the content is exactly what the symbol says. */
  __staticContent: int = 0;
  __staticBounds: Rectangle | null = null;
  __staticBoundsVisible: Rectangle | null = null;
  _cache: SystemBitmapData | null = null;
  _cacheNeed: boolean = false;
  _cacheCreating: int = 0;
  _cacheDetails: CacheDisplayObjectDetails | null = null;
  /** Where the object stood from its mask when the cache was drawn. */
  _cacheWorldMaskRelativePosition: Point | null = null;
  _contentCache: CacheDisplayObject | null = null;
  /** A content cache that another instance of the symbol owns. */
  _contentCacheSuitable: CacheDisplayObject | null = null;
  _contentCacheCreating: int = 0;

  // Transforms. Scale and rotation are kept beside the matrix, which cannot tell a half turn from two mirrored axes.
  __transform: Transform | null = null;
  __scaleX: number = 1;
  __scaleY: number = 1;
  __rotation: number = 0;
  __rotationSine: number = 0;
  __rotationCosine: number = 1;
  __invertScaleX: int = 0;
  /** 1 when the timeline placed the object upside down: code then still sees a positive scale. */
  __invertScaleY: int = 0;
  /** When set, it is set on everything below too. */
  _worldTransformInvalid: int = 0;
  // All four are in pixels of the canvas, since the stage's own matrix holds its scale.
  /** Without any scroll rectangle. */
  readonly _worldTransform = new Matrix();
  /** With all scroll rectangles: where things are drawn and hit. */
  readonly _renderTransform = new Matrix();
  /** What the visible area is compared with. */
  readonly _scopeTransform = new Matrix();
  /** What pixels are aligned to: the object's own matrix counts also while it is drawn into a bitmap under another one. */
  readonly _stageTransform = new Matrix();

  constructor(readonly __external: DisplayObject) {}

  /** The drawing, for code to draw into. */
  get graphics(): Graphics {
    this.__graphicsInHand = true;
    this.__wake();
    return (this._graphics ??= new Graphics());
  }

  get transform(): Transform {
    return this.__transform ?? this.__createTransform();
  }

  __createTransform(): Transform {
    return (this.__transform = new Transform(this.__external));
  }

  // --- Placement -----------------------------------------------------------------------------------------------------

  get scaleX(): number {
    return this.__invertScaleX ? -this.__scaleX : this.__scaleX;
  }
  set scaleX(value: number) {
    const scale = this.__invertScaleX ? -finiteOrZero(value) : finiteOrZero(value);
    if (scale === this.__scaleX) return;
    this.__scaleX = scale;
    const matrix = this.transform._matrix;
    const a = this.__rotation === 0 ? scale : this.__rotationCosine * scale;
    const b = this.__rotation === 0 ? matrix.b : this.__rotationSine * scale;
    if (matrix.a === a && matrix.b === b) return;
    matrix.a = a;
    matrix.b = b;
    this.__matrixEdited();
  }

  get scaleY(): number {
    return this.__invertScaleY ? -this.__scaleY : this.__scaleY;
  }
  set scaleY(value: number) {
    const scale = this.__invertScaleY ? -finiteOrZero(value) : finiteOrZero(value);
    if (scale === this.__scaleY) return;
    this.__scaleY = scale;
    const matrix = this.transform._matrix;
    const c = this.__rotation === 0 ? matrix.c : -this.__rotationSine * scale;
    const d = this.__rotation === 0 ? scale : this.__rotationCosine * scale;
    if (matrix.c === c && matrix.d === d) return;
    matrix.c = c;
    matrix.d = d;
    this.__matrixEdited();
  }

  /** In degrees. One turn too much is taken off. */
  get rotation(): number {
    return this.__rotation;
  }
  set rotation(value: number) {
    let degrees = finiteOrZero(value);
    if (degrees > 180) degrees -= 360;
    else if (degrees < -180) degrees += 360;
    if (degrees === this.__rotation) return;
    this.__rotation = degrees;
    const radians = (degrees * Math.PI) / 180;
    const sine = (this.__rotationSine = Math.sin(radians));
    const cosine = (this.__rotationCosine = Math.cos(radians));
    const matrix = this.transform._matrix;
    matrix.a = cosine * this.__scaleX;
    matrix.b = sine * this.__scaleX;
    matrix.c = -sine * this.__scaleY;
    matrix.d = cosine * this.__scaleY;
    this.__matrixEdited();
  }

  /**
   * Scales the object so that its bounds in the parent get the size while the other size stays. That holds for upright objects;
   * on turned ones each scale still follows its own size, as the movies were made for.
   */
  set width(value: number) {
    this.__resize(value, true);
  }
  set height(value: number) {
    this.__resize(value, false);
  }

  private __resize(size: number, isWidth: boolean): void {
    if (!(size >= 0 && size < Infinity)) return;
    const bounds = Rectangle.__pool.get().__identity();
    this.__getBounds(bounds, null);
    const cosine = Math.abs(this.__rotationCosine);
    const sine = Math.abs(this.__rotationSine);
    const unscaledWidth = cosine * bounds.width + sine * bounds.height;
    const unscaledHeight = sine * bounds.width + cosine * bounds.height;
    if ((isWidth ? unscaledWidth : unscaledHeight) !== 0) {
      bounds.__transform(bounds, this.transform._matrix);
      this.scaleY = (isWidth ? bounds.height : size) / unscaledHeight;
      this.scaleX = (isWidth ? size : bounds.width) / unscaledWidth;
    }
    Rectangle.__pool.release(bounds);
  }

  private __matrixEdited(): void {
    this.__edited |= EDITED_MATRIX;
    this.__setDirty(DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM | DIRTY_CONTENT);
  }

  /** Takes scale and rotation from a matrix that has been replaced. With flag 1 an upside-down placement is remembered. */
  __applyTransform(flags: int): void {
    const { a, b, c, d } = this.transform._matrix;
    const angle = Math.atan2(b, a);
    const skew = Math.atan2(d, c) - Math.PI / 2 - angle;
    this.__scaleX = Math.sqrt(a * a + b * b);
    this.__scaleY = Math.cos(skew) > 0 ? Math.sqrt(c * c + d * d) : -Math.sqrt(c * c + d * d);
    this.__invertScaleX = 0;
    this.__invertScaleY = flags & 1 && this.__scaleY < 0 ? 1 : 0;
    this.__rotation = (angle * 180) / Math.PI;
    this.__rotationSine = Math.sin(angle);
    this.__rotationCosine = Math.cos(angle);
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
    const requiresLayer = mode === BlendMode.ALPHA || mode === BlendMode.ERASE ? 1 : 0;
    // Outside a layer the parent begins or ends to pass the object over, and would not hear of it.
    if (requiresLayer !== this._blendModeRequiresLayer) this.__parentInternal?.__setDirty(DIRTY_CONTENT);
    this._blendMode = mode;
    this._blendModeWithShader = blendModesWithShader.has(mode);
    this._blendModeLayer = mode === BlendMode.LAYER ? 1 : 0;
    this._blendModeLayerNeed = 0;
    this._blendModeRequiresLayer = requiresLayer;
    this.__setNeedCache();
    this.__setDirty(DIRTY_CONTENT);
    return true;
  }

  // --- What has changed ----------------------------------------------------------------------------------------------

  __setDirty(bits: int): void {
    this._dirty |= bits;
    this.__wake();
    if (bits & DIRTY_TRANSFORM && !this._worldTransformInvalid) this.__setWorldTransformInvalid();
    if (DisplayObjectInternal.sPublicScope && (this.__static || bits & DIRTY_CONTENT)) this.__setNotStatic(bits);
  }

  /** Makes the next first pass come by. */
  __wake(): void {
    this.__restsFrom = NEVER;
    // The object itself may have been awake and hidden, while those above it fell asleep.
    let above = (this.__renderParent ?? this.__parent)?.__internal;
    while (above && above.__restsFrom !== NEVER) {
      above.__restsFrom = NEVER;
      above = (above.__renderParent ?? above.__parent)?.__internal;
    }
  }

  /** At the end of a first pass, by classes that change through `__setDirty` alone. Others are visited in every frame. */
  __rest(scope: int, maskMode: int): void {
    // What is prepared for a mask is not fit for drawing.
    this.__restsFrom = maskMode ? NEVER : scope & ~SCOPE_NO_COUNTERS;
  }

  private __setNotStatic(bits: int): void {
    this.__static = 0;
    if (bits & DIRTY_CONTENT) {
      this.__staticContent = 0;
      this.__forgetStaticBounds();
    }
    // Above the first object that has lost its mark nobody has one.
    let above = (this.__renderParent ?? this.__parent)?.__internal;
    while (above?.__staticContent) {
      above.__static = above.__staticContent = 0;
      above.__forgetStaticBounds();
      above = (above.__renderParent ?? above.__parent)?.__internal;
    }
  }

  private __forgetStaticBounds(): void {
    Rectangle.__pool.release(this.__staticBounds);
    Rectangle.__pool.release(this.__staticBoundsVisible);
    this.__staticBounds = this.__staticBoundsVisible = null;
  }

  /** Switches between the game's code (1) and the runtime's passes (0). Callers put the answer back when they are done. */
  static __setPublicScope(value: int): int {
    const before = this.sPublicScope;
    this.sPublicScope = value;
    return before;
  }

  /** After the object was drawn, or found to have nothing to draw. */
  __setDirty0(): void {
    this._dirty &= DIRTY_CACHE;
    if (this._graphics) this._graphics._dirty = false;
  }

  /** Hidden are invisible and transparent objects, and masks. */
  __setDisableDraw(): void {
    const isHidden =
      !this.__visible ||
      this.__maskedObject !== null ||
      this.__isMaskingLayer() ||
      (this.__transform !== null && this.__transform._colorTransform.alphaMultiplier <= VISIBLE_ALPHA);
    if (isHidden === (this.__disableDraw !== DRAWN)) return;
    this.__disableDraw = isHidden ? HIDING : DRAWN;
    this.__setDirty(DIRTY_REDRAW);
  }

  __isDisposed(): boolean {
    return this.__disposed;
  }

  // --- Derived transforms --------------------------------------------------------------------------------------------

  /** Objects with children or states then do the same to each of them that is not invalid yet. */
  __setWorldTransformInvalid(): void {
    this._worldTransformInvalid = 1;
    this.__drawable = 0;
    this.__wake();
  }

  __getWorldTransform(): Matrix {
    if (this._worldTransformInvalid) this.__updateTransforms();
    return this._worldTransform;
  }

  __getRenderTransform(): Matrix {
    if (this._worldTransformInvalid) this.__updateTransforms();
    return this._renderTransform;
  }

  __getScopeTransform(): Matrix {
    if (this._worldTransformInvalid) this.__updateTransforms();
    return this._scopeTransform;
  }

  __getStageTransform(): Matrix {
    if (this._worldTransformInvalid) this.__updateTransforms();
    return this._stageTransform;
  }

  private __updateTransforms(): void {
    const { _matrix: local, _matrixOrig: original } = this.transform;
    const above = (this.__renderParent ?? this.__parent)?.__internal;
    if (above?._worldTransformInvalid) above.__updateTransforms();
    const calculate = DisplayObjectInternal.__calculateAbsoluteTransform;
    calculate(local, above?._worldTransform, this._worldTransform);
    calculate(local, above?._renderTransform, this._renderTransform);
    calculate(local, above?._scopeTransform, this._scopeTransform);
    const stageAbove = (this.__stageParent ?? this.__parent)?.__internal;
    if (stageAbove?._worldTransformInvalid) stageAbove.__updateTransforms();
    calculate(original ?? local, stageAbove?._stageTransform, this._stageTransform);
    if (this._scrollRect) {
      const { x, y } = this._scrollRect;
      this._stageTransform.__translateTransformed(-x, -y);
      // The matrix under which a cache is drawn holds the offset already.
      if (!this._cacheCreating && !this._contentCacheCreating) {
        this._renderTransform.__translateTransformed(-x, -y);
        this._scopeTransform.__translateTransformed(-x, -y);
      }
    }
    this._worldTransformInvalid = 0;
  }

  /** `out` becomes the transform of what lies in the space of `local`, which lies in that of `parent`. */
  static __calculateAbsoluteTransform(this: void, local: Matrix, parent: Matrix | null | undefined, out: Matrix): void {
    const { a, b, c, d, tx, ty } = local;
    if (!parent) {
      out.__setTo(a, b, c, d, tx, ty);
      return;
    }
    const { a: pa, b: pb, c: pc, d: pd } = parent;
    out.a = a * pa + b * pc;
    out.b = a * pb + b * pd;
    out.c = c * pa + d * pc;
    out.d = c * pb + d * pd;
    out.tx = tx * pa + ty * pc + parent.tx;
    out.ty = tx * pb + ty * pd + parent.ty;
  }

  /** From the stage's coordinates to the object's own. `out` may be the same point. */
  __globalToLocal(point: Point, out: Point): Point {
    DisplayObjectInternal.__stageToCanvas(out.__copyFrom(point));
    return this.__getRenderTransform().__transformInversePointInPlace(out).__validate();
  }

  /** Turns a point of the stage into pixels of the canvas. */
  static __stageToCanvas(point: Point): Point {
    return current.stage ? current.stage.__internal.transform._matrix.__transformPointInPlace(point) : point;
  }

  // --- Parent and stage ----------------------------------------------------------------------------------------------

  __broadcastSetParent(parent: DisplayObjectContainer | null, suppress: boolean): void {
    const former = this.__parent;
    this._dirty |= DIRTY_PARENT;
    this.__parent = this.__renderParent = parent;
    this.__parentInternal = parent && parent.__internal;
    this.__stageParent = null;
    if (suppress) return;
    if (parent) sendShared(eventAdded, this.__external);
    else {
      this.__disposableParent = former;
      sendShared(eventRemoved, this.__external);
      this.__disposableParent = null;
    }
  }

  /**
   * Tells the object and all below it which stage they are on. Who was placed silently hears of it at the first call that
   * is not silent; nobody hears of the same stage twice.
   */
  __broadcastSetStage(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    const former = this._stage;
    const isChanged = stage !== former || (stage !== null && stageInternal !== this.__stageInternal);
    const isNews = stage !== null && !this.__stageNotified;
    if (isChanged) {
      this.__setStage(stage, stageInternal, suppress);
      this.__stageNotified = false;
    }
    if ((isChanged || isNews) && !suppress) {
      this.__stageNotified = true;
      if (stage) {
        this.__external.__restoreTimeline();
        sendShared(eventAddedToStage, this.__external);
      } else {
        this.__disposableStage = former;
        sendShared(eventRemovedFromStage, this.__external);
        this.__disposableStage = null;
      }
      // A listener has taken the object elsewhere, and everything below it has been told so.
      if (this._stage !== stage) return;
    }
    this.__setStageChildren(stage, stageInternal, suppress);
  }

  __setStage(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    this._stage = stage;
    this.__stageInternal = stageInternal;
  }

  /** Passes the stage on to children or states. */
  __setStageChildren(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {}

  __setStageParent(object: DisplayObject | null): void {
    this.__stageParent = object;
    this.__setDirty(DIRTY_TRANSFORM);
  }

  __setRenderParent(object: DisplayObject | null): void {
    this.__renderParent = object;
    this.__setDirty(DIRTY_TRANSFORM);
  }

  /** Also true for a mask that is on no stage itself while what it masks is. */
  __isObjectAtStage(): boolean {
    if (this._stage) return true;
    const isMask = this.__maskedObject !== null || this.__maskingLayer !== 0;
    const mask = isMask ? this : this.__maskInherited?.__internal;
    if (!mask) return false;
    if (mask.__maskedObject) return mask.__maskedObject.__internal._stage !== null;
    for (let i = 0; i < mask.__maskedObjectListLength; i++)
      if (mask.__maskedObjectList![i]!.__internal._stage) return true;
    return false;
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
    if ((scope & ~SCOPE_NO_COUNTERS) >= SCOPE_RESOURCES) return scope | SCOPE_CACHES;
    return this._cacheNeed ? scope | SCOPE_RESOURCES : scope;
  }

  /** The last step of every `__predraw`: chooses among the four that follow. */
  __finish(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    const isCached = this._cacheNeed && !this._contentCacheCreating;
    if (this._graphics)
      return isCached ? this.__predraw__g__c(ctx, flags, maskMode) : this.__predraw__g(ctx, flags, maskMode);
    return isCached ? this.__predraw__c(ctx, flags, maskMode) : this.__predraw__(ctx, flags, maskMode);
  }

  /** For objects that are drawn directly. */
  __predraw__(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    if (this._cache && (flags & ~SCOPE_NO_COUNTERS) < SCOPE_CACHES) {
      this.__disposeCache(0);
      this._dirty &= ~DIRTY_CACHE;
    }
    return this.__needsRedraw(ctx);
  }

  /** For objects with vector graphics. */
  __predraw__g(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    this.__predrawGraphics(flags, maskMode);
    return this.__predraw__(ctx, flags, maskMode);
  }

  /** For objects that are drawn through a bitmap cache. */
  __predraw__c(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    if (!(this._dirty & DIRTY_CACHE) && this.__isCacheOutdated()) this._dirty |= DIRTY_CACHE;
    if ((flags & ~SCOPE_NO_COUNTERS) < SCOPE_CACHES && this.__drawable > DRAWABLE_PREDRAWN && !this._cacheCreating) {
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
    return this.__needsRedraw(ctx);
  }

  /** For both. */
  __predraw__g__c(ctx: WebGLContext2D, flags: int, maskMode: int): boolean {
    this.__predrawGraphics(flags, maskMode);
    return this.__predraw__c(ctx, flags, maskMode);
  }

  private __predrawGraphics(flags: int, maskMode: int): void {
    const graphics = this._graphics!;
    if (graphics._commandsLength || graphics._dirty) {
      const isTested = this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_GRAPHICS);
      if (!isTested || graphics._dirty || (graphics._bitmapsLength && graphics.__validateBitmaps()))
        this.__updateDrawable(DRAWABLE_GRAPHICS);
      if ((flags & ~SCOPE_NO_COUNTERS) < SCOPE_RESOURCES && this.__drawable & DRAWABLE_GRAPHICS)
        graphics.__getCache(this, this.__getWorldTransform(), maskMode);
    }
    if (graphics._dirty) this.__setDirty(DIRTY_CONTENT);
  }

  private __isCacheOutdated(): boolean {
    if (this._dirty & DIRTY_CONTENT) return true;
    const details = this._cacheDetails;
    if (!details) return false;
    const world = this.__getWorldTransform();
    // A masked object that moves along with its mask keeps its picture.
    let isPlaceFixed = this.__mask !== null;
    const before = this._cacheWorldMaskRelativePosition;
    if (this.__mask && before) {
      const mask = this.__mask.__internal.__getWorldTransform();
      isPlaceFixed =
        cutToTwentieths(world.tx - mask.tx) !== cutToTwentieths(before.x) ||
        cutToTwentieths(world.ty - mask.ty) !== cutToTwentieths(before.y);
    }
    return (
      !world.__equals(details.cacheWorldTransform, isPlaceFixed) || (details.withAnim && this.__matrixAnimChildren < 2)
    );
  }

  private __needsRedraw(ctx: WebGLContext2D): boolean {
    this.__drawable |= DRAWABLE_PREDRAWN;
    const isSeen = this.__drawable > DRAWABLE_PREDRAWN;
    // What has just gone out of sight must be drawn over.
    const isOnCanvas = isSeen || this.__drawn;
    // Without a scope the pass is for a bitmap and says nothing about the canvas.
    if (ctx.contextScopeEnabled) this.__drawn = isSeen;
    return isOnCanvas && (this._dirty & ~DIRTY_CACHE) !== 0;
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
    if (bounds.__intersects(contextScope)) this.__drawable |= bit;
    Rectangle.__pool.release(bounds);
  }

  /**
   * Predraws the object for use as a mask, which its own parent passes over. When it has changed, what it masks gets
   * DIRTY_CONTENT, and the answer is true.
   */
  __predraw__mask(ctx: WebGLContext2D, scope: int): boolean {
    // The mask's subtree may hold the object that it masks, which would begin all over again.
    if (this.__maskPredrawing) return false;
    this.__maskPredrawing = true;
    let isChanged: boolean;
    try {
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

  // --- Second pass ---------------------------------------------------------------------------------------------------

  /** Prepares the context, between its `save` and `restore`, for the object's `__draw`. */
  __updateContext(ctx: WebGLContext2D): void {
    ctx.setTransformFromMatrix(this.__getRenderTransform());
    this.__updateContextColors(ctx);
  }

  /** All that objects need which find their place themselves. */
  __updateContextColors(ctx: WebGLContext2D): void {
    if (this.__transform) ctx.colorTransform(this.__transform._colorTransform);
    if (this._blendMode > BlendMode.LAYER) ctx.blendMode(this._blendMode);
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
    if (graphics._commandsLength && this.__drawable & DRAWABLE_GRAPHICS) ctx.drawGraphics(this, graphics, animated);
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
    const graphics = this._graphics;
    if (!graphics?._commandsLength || !this.__isHitPossible(x, y, owner)) return false;
    if (!graphics.__hitTest(this.__external, x, y, shapeFlag, this.__getRenderTransform())) return false;
    if (hits && !interactiveOnly) hits.push(owner.__external);
    return true;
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

  /** The test of the object as a mask: its shape alone. */
  __hitTestMask(x: number, y: number): boolean {
    const graphics = this._graphics;
    if (!graphics?._commandsLength) return false;
    return graphics.__hitTest(this.__external, x, y, true, this.__getRenderTransform());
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

  // --- Bitmap cache and filters --------------------------------------------------------------------------------------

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

  /** Adds to a margin what the applied filters need around the object (flag 1) and around what lies below it (flag 2). */
  __unionFilterBounds(margin: Rectangle, flags: int): Rectangle {
    if (!(flags & 1) || !this.__filtersPure) return margin;
    const box = Rectangle.__pool.get();
    for (const filter of this.__filtersPure) {
      filter.__bounds(box.__setTo(0, 0, SAMPLE_SIZE, SAMPLE_SIZE));
      margin.__append(box.x, box.y, box.width - SAMPLE_SIZE, box.height - SAMPLE_SIZE);
    }
    Rectangle.__pool.release(box);
    return margin;
  }

  /** The geometry of the cache as it would be built now, in a record that the next call uses again. */
  __updateCache__details(ctx: WebGLContext2D): CacheDisplayObjectDetails {
    return caches.measureBitmapCache(this, ctx);
  }

  __updateCache(ctx: WebGLContext2D, details: CacheDisplayObjectDetails | null): void {
    caches.buildBitmapCache(this, ctx, details);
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
    const above = this.__renderParent?.__internal;
    const scrolledX = above ? above.__getWorldTransform().tx - above._renderTransform.tx : 0;
    const scrolledY = above ? above._worldTransform.ty - above._renderTransform.ty : 0;
    ctx.setTransform(1, 0, 0, 1, world.tx + cacheTransform.tx - scrolledX, world.ty + cacheTransform.ty - scrolledY);
    ctx.drawImage(this._cache!, false, animated, false, null);
  }

  /** Draws the object's shape, moved by (-x, -y), for use as a mask. `withPixels` takes its own bitmap cache. */
  __drawMask(target: BitmapData, x: number, y: number, withPixels: boolean): void {
    if (this._cacheNeed || withPixels) caches.drawMaskFromCache(this, target, x, y);
    else this.__drawMaskShape(target, x, y);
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
    const stage = current.stage?.constructor as typeof Stage | undefined;
    if (!hash || !stage) return;
    stage.__updateTimelineContainers();
    const uid = stage.__getTimelineContainerByHash(hash)?.uid ?? -1;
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

/** A size on which filters show how far they reach. */
const SAMPLE_SIZE = 1024;

const finiteOrZero = (value: number): number => (value > -Infinity && value < Infinity ? +value : 0);
