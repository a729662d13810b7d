import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { current } from '../../kernel/current';
import type { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { BlendMode } from '../../render2d/blendModes';
import type { Graphics } from '../../render2d/vector/Graphics';
import type { DisplayObject } from '../DisplayObject';
import type { DisplayObjectContainer } from '../DisplayObjectContainer';
import type { LoaderInfo } from '../loading/LoaderInfo';
import type { Stage } from '../Stage';
import { Transform } from '../Transform';
import {
  DIRTY_CONTENT,
  DIRTY_PARENT,
  DIRTY_REDRAW,
  DIRTY_TRANSFORM,
  DRAWABLE_PREDRAWN,
  DRAWN,
  NEVER,
  SCOPE_NO_COUNTERS,
} from './bits';
import { eventAdded, eventAddedToStage, eventRemoved, eventRemovedFromStage, sendShared } from './displayEvents';
import type { DisplayObjectContainerInternal } from './DisplayObjectContainerInternal';
import { concat, finiteOrZero, Place, setScaleX, setScaleY } from './Place';

/**
 * The ground of the internal objects: where an object stands in the tree and on the canvas, and what has changed since it was
 * drawn.
 */
export abstract class PlacedObject {
  /**
   * 1 while the game's own code may run, 0 during the runtime's passes. An object that the game's code changes no longer is
   * what its movie says, so its ancestors drop the bounds and content caches that they have kept.
   */
  static sPublicScope: int = 1;

  // What every frame looks at, side by side in memory: a large tree does not fit into a phone's caches.
  /** DIRTY_ bits. */
  _dirty: int = 0;
  /** DRAWABLE_ bits. They are only added until the world transform changes. */
  __drawable: int = 0;
  /**
   * The object rests: the first pass need not visit it at this scope level or a higher one, since it has done so and nothing
   * has changed since. NEVER while it must be visited. An object rests only when everything below it does.
   */
  __restsFrom: int = NEVER;
  /** DRAWN, HIDING or HIDDEN. */
  __disableDraw: int = DRAWN;
  /** A code of `BlendMode`. The other `_blendMode` fields follow from it. */
  _blendMode: int = BlendMode.NORMAL_1;
  /** The mode works on the alpha of the layer around the object; outside a layer such an object is not drawn. */
  _blendModeRequiresLayer: int = 0;
  /** A shader computes the mode from what has been drawn before. */
  _blendModeWithShader: boolean = false;
  /** The colour transform does something. */
  __isTinted: boolean = false;
  __mask: DisplayObject | null = null;
  _cache: SystemBitmapData | null = null;
  _cacheCreating: int = 0;
  _graphics: Graphics | null = null;
  /** How lately the object's matrix has been animated, from 0 to 3, and the highest such number below it. */
  __matrixAnim: int = 0;
  __matrixAnimChildren: int = 0;
  /** The images in `__place.run` are right as they are. While they stand still, the renderer draws them again. */
  __isRunValid: boolean = false;
  /** The place in the parent's list of children, as the parent's last first pass has found it. */
  __index: int = 0;
  __parent: DisplayObjectContainer | null = null;
  __parentInternal: DisplayObjectContainerInternal | null = null;
  /**
   * The button or morph shape that shows this object as its state. A state has no parent, and stands on the stage where this
   * does.
   */
  __stageParent: DisplayObject | null = null;
  /**
   * In whose space the object is drawn: its parent's, that of the object whose state it is, or that of an empty root while it
   * is drawn into a bitmap.
   */
  __renderParent: DisplayObject | null = null;
  _contentCacheCreating: int = 0;
  /** The object is drawn through a bitmap cache. */
  _cacheNeed: boolean = false;
  /**
   * Its last first pass found that some picture shows the object: the canvas, a cache above it, or that of what it masks. Whoever gets or
   * loses such a cache is drawn elsewhere, which has the next pass come by everything below.
   */
  __isShown: boolean = false;

  // The place in the tree.
  /** Set on the root object of a loaded movie. */
  _loaderInfo: LoaderInfo | null = null;
  _stage: Stage | null = null;
  /** The stage is reached through a link of the runtime, such as a button's state, and not through child lists alone. */
  __stageInternal: boolean = false;
  /** The object has been told about its present stage. */
  __stageNotified: boolean = false;
  /** The parent that the object has just lost: events of the removal still travel through it. */
  __disposableParent: DisplayObjectContainer | null = null;
  __disposableStage: Stage | null = null;

  // Bounds that are kept while `__staticContent` is set.
  __staticBounds: Rectangle | null = null;
  __staticBoundsVisible: Rectangle | null = null;

  __invertScaleX: int = 0;
  /** 1 when the timeline placed the object upside down: code then still sees a positive scale. */
  __invertScaleY: int = 0;

  readonly __place: Place;
  readonly transform: Transform;

  constructor(readonly __external: DisplayObject) {
    this.transform = new Transform(__external);
    this.transform._place = this.__place = new Place(this, this.transform._matrix);
  }

  /** Grows the rectangle by the object's bounds as placed by the matrix; without one, in the object's own space. */
  abstract __getBounds(out: Rectangle, matrix: Matrix | null): void;

  /** Adds the bit to `__drawable` if that part of the object meets the visible area. */
  abstract __updateDrawable(bit: int): void;

  /** Others show only where this object has something. */
  abstract __isMask(): boolean;

  get __transform(): Transform {
    return this.transform;
  }

  // What the place holds, for those who look at it now and then.

  /** 1 until code in public scope changes the object. */
  get __static(): int {
    return this.__place.isStatic;
  }
  set __static(value: int) {
    this.__place.isStatic = value;
  }
  /** 1 while the content is exactly what the symbol says. */
  get __staticContent(): int {
    return this.__place.isContentStatic;
  }
  set __staticContent(value: int) {
    this.__place.isContentStatic = value;
  }
  /** EDITED_ bits. */
  get __edited(): int {
    return this.__place.edited;
  }
  set __edited(bits: int) {
    this.__place.edited = bits;
  }
  get _scrollRect(): Rectangle | null {
    return this.__place.scrollRect;
  }
  set _scrollRect(rect: Rectangle | null) {
    this.__place.scrollRect = rect;
  }

  /** The object in whose space this one stands. */
  get __above(): PlacedObject | null {
    const { __renderParent, __parent } = this;
    return __renderParent === __parent ? this.__parentInternal : (__renderParent ?? __parent)!.__internal;
  }

  // --- Placement -----------------------------------------------------------------------------------------------------

  get scaleX(): number {
    return this.__invertScaleX ? -this.__place.scaleX : this.__place.scaleX;
  }
  set scaleX(value: number) {
    setScaleX(this.__external, this.__invertScaleX ? -finiteOrZero(value) : finiteOrZero(value));
  }

  get scaleY(): number {
    return this.__invertScaleY ? -this.__place.scaleY : this.__place.scaleY;
  }
  set scaleY(value: number) {
    setScaleY(this.__external, this.__invertScaleY ? -finiteOrZero(value) : finiteOrZero(value));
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
    const angle = (this.__place.rotation * Math.PI) / 180;
    const cosine = Math.abs(Math.cos(angle));
    const sine = Math.abs(Math.sin(angle));
    const unscaledWidth = cosine * bounds.width + sine * bounds.height;
    const unscaledHeight = sine * bounds.width + cosine * bounds.height;
    if ((isWidth ? unscaledWidth : unscaledHeight) !== 0) {
      bounds.__transform(bounds, this.transform._matrix);
      this.scaleY = (isWidth ? bounds.height : size) / unscaledHeight;
      this.scaleX = (isWidth ? size : bounds.width) / unscaledWidth;
    }
    Rectangle.__pool.release(bounds);
  }

  /** Takes scale and rotation from a matrix that has been replaced. With flag 1 an upside-down placement is remembered. */
  __applyTransform(flags: int): void {
    const { a, b, c, d } = this.transform._matrix;
    const angle = Math.atan2(b, a);
    const skew = Math.atan2(d, c) - Math.PI / 2 - angle;
    const scaleX = Math.sqrt(a * a + b * b);
    const scaleY = Math.cos(skew) > 0 ? Math.sqrt(c * c + d * d) : -Math.sqrt(c * c + d * d);
    this.__place.setAxes(scaleX, scaleY, (angle * 180) / Math.PI);
    this.__invertScaleX = 0;
    this.__invertScaleY = flags & 1 && scaleY < 0 ? 1 : 0;
  }

  // --- What has changed ----------------------------------------------------------------------------------------------

  __setDirty(bits: int): void {
    this._dirty |= bits;
    if (bits & DIRTY_REDRAW) this.__updateTint();
    if (bits & DIRTY_TRANSFORM) this.__setWorldTransformInvalid();
    else this.__wake();
    if (PlacedObject.sPublicScope && (this.__static || bits & DIRTY_CONTENT)) this.__place.leaveSymbol(bits);
  }

  /** The runtime draws the object from something else. For the game's code it is the same. */
  __tellLooks(): void {
    this._dirty |= DIRTY_REDRAW;
    this.__wake();
  }

  private __updateTint(): void {
    const { _colorTransform: colors } = this.transform;
    this.__isTinted = colors.__getIsMultiplier() || colors.__getIsOffset();
  }

  /** Makes the next passes come by. */
  __wake(): void {
    this.__restsFrom = NEVER;
    // Even if it was awake already: a hidden object is not visited, and does not keep those above it from resting.
    this.__above?.__wakeFor(this);
  }

  __wakeFor(child: PlacedObject): void {
    this.__activate(child);
    if (this.__restsFrom !== NEVER) this.__wake();
  }

  /** Containers note that the next passes must visit the child. */
  __activate(child: PlacedObject): void {}

  /**
   * Lets the object rest. Called at the end of its first pass by classes of which every change goes through `__setDirty`, which
   * wakes them; all others are visited in every frame.
   */
  __rest(scope: int, maskMode: int): void {
    // This pass has prepared the object as a mask. To be drawn it must be prepared again.
    this.__restsFrom = maskMode ? NEVER : scope & ~SCOPE_NO_COUNTERS;
  }

  __forgetStaticBounds(): void {
    Rectangle.__pool.release(this.__staticBounds);
    Rectangle.__pool.release(this.__staticBoundsVisible);
    this.__staticBounds = this.__staticBoundsVisible = null;
  }

  /**
   * Switches to the game's code (1) or the runtime's passes (0), and answers what was in force. Callers restore that in the
   * end.
   */
  static __setPublicScope(value: int): int {
    const before = PlacedObject.sPublicScope;
    PlacedObject.sPublicScope = value;
    return before;
  }

  // --- Derived transforms --------------------------------------------------------------------------------------------

  /** After a change of the own matrix or of the objects above. All below the object notice it by themselves. */
  __setWorldTransformInvalid(): void {
    const beside = this.__stageParent ? this.__stageParent.__internal : this.__parentInternal;
    this.__place.link(this.__above?.__place ?? null, beside && beside.__place);
    this.__wake();
  }

  /** Every first pass of the object begins with this. What was found out for the object's former place counts no longer. */
  __noticeMove(): void {
    const place = this.__place.update();
    if (place.version === place.preparedVersion) return;
    place.preparedVersion = place.version;
    this.__forgetPlace();
  }

  /** The first pass has looked at the object where it stands now, so `__drawable` tells whether it can be seen. */
  __isPrepared(): boolean {
    const place = this.__place.update();
    return place.version === place.preparedVersion && (this.__drawable & DRAWABLE_PREDRAWN) !== 0;
  }

  /** Containers must look at all their children then. */
  __forgetPlace(): void {
    this.__drawable = 0;
    this.__isRunValid = false;
    this.__restsFrom = NEVER;
  }

  __getWorldTransform(): Matrix {
    return this.__place.update().world;
  }

  __getRenderTransform(): Matrix {
    return this.__place.update().render;
  }

  /** What the visible area is compared with. Scroll rectangles count there as they do in drawing. */
  __getScopeTransform(): Matrix {
    return this.__getRenderTransform();
  }

  __getStageTransform(): Matrix {
    return this.__place.update().stage;
  }

  /** From the stage's coordinates to pixels of the canvas; null while the object doesn't stand on the stage. */
  __getStageMatrix(): Matrix | null {
    const above = this.__stageParent ? this.__stageParent.__internal : this.__parentInternal;
    if (above) return above.__getStageMatrix();
    return this === (current.stage?.__internal as PlacedObject | undefined) ? this.transform._matrix : null;
  }

  /** By how much the scroll rectangles above the object have moved it. */
  get __scrolledX(): number {
    const above = this.__renderParent?.__internal;
    return above ? above.__getWorldTransform().tx - above.__getRenderTransform().tx : 0;
  }
  get __scrolledY(): number {
    const above = this.__renderParent?.__internal;
    return above ? above.__getWorldTransform().ty - above.__getRenderTransform().ty : 0;
  }

  /** `out` becomes the transform of what lies in the space of `local`, which lies in that of `parent`. */
  static __calculateAbsoluteTransform(this: void, local: Matrix, parent: Matrix | null, out: Matrix): void {
    concat(local, parent, out);
  }

  /** From the stage's coordinates to the object's own. `out` may be the same point. */
  __globalToLocal(point: Point, out: Point): Point {
    PlacedObject.__stageToCanvas(out.__copyFrom(point));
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
    this.__setWorldTransformInvalid();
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
        this.__resumeMask();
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

  /** A mask may stand nowhere itself, and then hears of no stage. */
  __resumeMask(): void {
    const mask = this.__mask?.__internal;
    if (mask && this._stage && !mask._stage) mask.__resume();
  }

  /** The timelines of the object and all below it catch up, if they have stood still. */
  __resume(): void {
    this.__external.__restoreTimeline();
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
}
