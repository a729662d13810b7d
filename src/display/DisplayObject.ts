import { ColorTransform } from '../core/geom/ColorTransform';
import { Matrix } from '../core/geom/Matrix';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import { Vector3D } from '../core/geom/Vector3D';
import { WeakToken } from '../core/utils/pools/WeakToken';
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { EventPhase } from '../events/EventPhase';
import { Listener } from '../events/Listener';
import { as3, type Fn } from '../kernel/class';
import { current } from '../kernel/current';
import { Error, TypeError } from '../kernel/errors';
import { as, strict } from '../kernel/types';
import { startBirth } from '../movies/construction';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { IBitmapDrawable } from '../render2d/bitmap/IBitmapDrawable';
import { BlendMode } from '../render2d/blendModes';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { SWFSoundEngine } from '../swf/instance/SWFSoundEngine';
import type { DisplayObjectContainer } from './DisplayObjectContainer';
import { findCommonParent } from './internal/ancestry';
import type { AppliedFilter } from './internal/AppliedFilter';
import {
  DIRTY_CONTENT,
  DIRTY_REDRAW,
  DIRTY_TRANSFORM,
  DRAWABLE_PREDRAWN,
  EDITED_COLOR,
  EDITED_VISIBLE,
} from './internal/bits';
import { DisplayObjectInternal } from './internal/DisplayObjectInternal';
import { finiteOrZero, type Place, setRotation, setX, setY } from './internal/Place';
import { Registry } from './internal/Registry';
import type { LoaderInfo } from './loading/LoaderInfo';
import type { Stage } from './Stage';
import type { Transform } from './Transform';

/** What shows a video stream. */
export interface VideoObject extends DisplayObject {
  __netStream: {
    readonly _disposed: boolean;
    /** The frame of the stage in which the video was seen last. */
    readonly _usedInFrame: int;
    /** Frees what can be made again. */
    __sleep(): void;
  } | null;
}

/**
 * The face of everything that can be shown: what the game sees and sets. The work is done by the internal object behind it,
 * of the class that `__createInternal` chooses.
 */
export class DisplayObject extends EventDispatcher implements IBitmapDrawable {
  static {
    as3(this, 'flash.display::DisplayObject', { implements: [IBitmapDrawable], fields: { __name: null, __tag: null } });
  }

  /** @internal Who hears the events that the stage sends to everybody, by their types. */
  static readonly sBroadcastEvents: ReadonlyMap<string, Listener<DisplayObject>[]> = new Map(
    [Event.ACTIVATE, Event.DEACTIVATE, Event.ENTER_FRAME, Event.EXIT_FRAME, Event.FRAME_CONSTRUCTED, Event.RENDER].map(
      type => [type, []],
    ),
  );
  /** @internal Everything that holds a cache, so that unused ones can be found. */
  static readonly sCachedObjects = new Registry<DisplayObject>();
  /** @internal Everything that shows a video stream. */
  static readonly sVideoObjects = new Registry<VideoObject>();
  /** @internal Everything on the stage that shows text. */
  static readonly sTextObjects = new Registry<DisplayObject>();

  /** @internal */
  declare readonly __internal: DisplayObjectInternal;
  /** @internal The internal object's, kept here too for the setters that run most. */
  declare readonly __place: Place;
  /** @internal With this the object gets at its row among what moves; see `firstTicket`. */
  declare __ticket: number;
  /** @internal */
  declare __name: string | null;
  /** @internal The definition in a movie that the object was made from. */
  declare __tag: unknown;

  constructor() {
    super();
    const object = startBirth(this);
    // One that comes back to the timeline keeps what it has.
    if (!object.__internal) {
      const own = object as Writable;
      own.__internal = own.__createInternal();
      own.__place = own.__internal.__place;
      own.__ticket = -1;
    }
    return object;
  }

  /** @internal */
  __createInternal(): DisplayObjectInternal {
    return new DisplayObjectInternal(this);
  }

  /** @internal Names of the fields that stay when the timeline makes an object new. */
  static override __internalKeys(names: string[]): string[] {
    super.__internalKeys(names).push('__internal', '__place', '__ticket', '__name');
    return names;
  }

  // --- Place ---------------------------------------------------------------------------------------------------------

  get x(): number {
    return this.__place.x;
  }
  set x(value: number) {
    setX(this, value);
  }

  get y(): number {
    return this.__place.y;
  }
  set y(value: number) {
    setY(this, value);
  }

  get scaleX(): number {
    return this.__internal.scaleX;
  }
  set scaleX(value: number) {
    this.__internal.scaleX = value;
  }

  get scaleY(): number {
    return this.__internal.scaleY;
  }
  set scaleY(value: number) {
    this.__internal.scaleY = value;
  }

  /** In degrees, from -180 to 180. */
  get rotation(): number {
    return this.__place.rotation;
  }
  set rotation(value: number) {
    setRotation(this, value);
  }

  /** The extent in the parent's space. Writing it scales the object. */
  get width(): number {
    return this.__measure().width;
  }
  set width(value: number) {
    this.__internal.width = value;
  }

  get height(): number {
    return this.__measure().height;
  }
  set height(value: number) {
    this.__internal.height = value;
  }

  private __measure(): Rectangle {
    this.__internal.__getBounds(measured.__identity(), null);
    measured.__transform(measured, this.__internal.transform._matrix);
    return measured.__validate();
  }

  get transform(): Transform {
    return this.__internal.transform;
  }
  set transform(value: Transform) {
    const { transform } = this.__internal;
    transform.matrix = value.matrix;
    transform.colorTransform = value.colorTransform;
  }

  // What belongs to the third dimension is kept, but everything is drawn in two.
  get z(): number {
    return this.__internal.transform._z ?? 0;
  }
  set z(value: number) {
    this.__internal.transform._z = finiteOrZero(value);
  }

  get scaleZ(): number {
    return this.__internal.transform._scaleZ ?? 1;
  }
  set scaleZ(value: number) {
    this.__internal.transform._scaleZ = finiteOrZero(value);
  }

  get rotationX(): number {
    return this.__internal.transform._rotationX ?? 0;
  }
  set rotationX(value: number) {
    this.__internal.transform._rotationX = finiteOrZero(value);
  }

  get rotationY(): number {
    return this.__internal.transform._rotationY ?? 0;
  }
  set rotationY(value: number) {
    this.__internal.transform._rotationY = finiteOrZero(value);
  }

  get rotationZ(): number {
    return this.__internal.transform._rotationZ ?? 0;
  }
  set rotationZ(value: number) {
    this.__internal.transform._rotationZ = finiteOrZero(value);
  }

  // --- Looks ---------------------------------------------------------------------------------------------------------

  get alpha(): number {
    return this.__internal.transform._colorTransform.alphaMultiplier;
  }
  set alpha(value: number) {
    const internal = this.__internal;
    const colors = internal.transform._colorTransform;
    const alpha = finiteOrZero(value);
    if (alpha === colors.alphaMultiplier) return;
    colors.alphaMultiplier = alpha;
    internal.__edited |= EDITED_COLOR;
    this.__setDirty(DIRTY_REDRAW);
    internal.__setDisableDraw();
  }

  get visible(): boolean {
    return this.__internal.__visible;
  }
  set visible(value: boolean) {
    const internal = this.__internal;
    if (!!value === internal.__visible) return;
    internal.__visible = !!value;
    internal.__edited |= EDITED_VISIBLE;
    this.__setDirty(DIRTY_REDRAW);
    internal.__setDisableDraw();
  }

  get blendMode(): string {
    return BlendMode.PUBLIC.get(this.__internal._blendMode)!;
  }
  set blendMode(value: string) {
    this.__internal.blendMode = value;
  }

  /** Setting a shader also sets the blend mode that uses it. */
  get blendShader(): object | null {
    return this.__internal.__blendShader;
  }
  set blendShader(value: object | null) {
    if (value) this.__internal.blendMode = BlendMode.PUBLIC.get(BlendMode.SHADER)!;
    this.__internal.__blendShader = value;
    this.__setDirty(DIRTY_CONTENT);
  }

  get cacheAsBitmap(): boolean {
    return this.__internal._cacheAsBitmap;
  }
  set cacheAsBitmap(value: boolean) {
    if (!!value === this.__internal._cacheAsBitmap) return;
    this.__internal._cacheAsBitmap = !!value;
    this.__internal.__setNeedCache();
    this.__setDirty(DIRTY_REDRAW);
  }

  /** Copies: to change a filter, set the list again. */
  get filters(): AppliedFilter[] {
    return (this.__internal.__filters ?? []).map(filter => filter.clone());
  }
  set filters(value: AppliedFilter[] | null) {
    const list = (strict(value, Array) as AppliedFilter[] | null) ?? [];
    this.__internal.__setFilters(list, list.length);
  }

  /** The object whose shape this one shows through, when code has set one. */
  get mask(): DisplayObject | null {
    const { __mask } = this.__internal;
    return __mask?.__internal.__isMaskingLayer() ? null : __mask;
  }
  set mask(value: DisplayObject | null) {
    this.__internal.__setMask(strict(value, DisplayObject));
  }

  /** The part of the content that is shown; its corner stands at the object's origin. */
  get scrollRect(): Rectangle | null {
    return this.__internal._scrollRect?.clone() ?? null;
  }
  set scrollRect(value: Rectangle | null) {
    const internal = this.__internal;
    const rect = strict(value, Rectangle);
    const before = internal._scrollRect;
    if (rect ? before?.__equals(rect) : !before) return;
    internal._scrollRect = rect && (before ?? new Rectangle()).__copyFrom(rect);
    internal.__setNeedCache();
    this.__setDirty(DIRTY_TRANSFORM | DIRTY_CONTENT);
  }

  get scale9Grid(): Rectangle | null {
    return this.__internal._scale9Grid?.clone() ?? null;
  }
  set scale9Grid(value: Rectangle | null) {
    this.__internal._scale9Grid = strict(value, Rectangle)?.clone() ?? null;
    // The drawings of its children are sliced, too. They are prepared anew as if they had moved.
    this.__setDirty(DIRTY_TRANSFORM | DIRTY_CONTENT);
  }

  get accessibilityProperties(): object | null {
    return this.__internal.__accessibilityProperties;
  }
  set accessibilityProperties(value: object | null) {
    this.__internal.__accessibilityProperties = value;
  }

  // --- The tree ------------------------------------------------------------------------------------------------------

  get name(): string | null {
    return this.__name;
  }
  set name(value: string | null) {
    this.__name = as(value, String);
  }

  get parent(): DisplayObjectContainer | null {
    return this.__internal.__parent;
  }

  get stage(): Stage | null {
    return this.__internal._stage;
  }

  /** The topmost object of the movie that this one belongs to. */
  get root(): DisplayObject | null {
    return this.__findRoot()?.__external ?? null;
  }

  get loaderInfo(): LoaderInfo | null {
    return this.__findRoot()?._loaderInfo ?? null;
  }

  private __findRoot(): DisplayObjectInternal | null {
    let node: DisplayObjectInternal | null = this.__internal;
    while (node && !node._loaderInfo) node = node.__parentInternal;
    return node;
  }

  // --- Points and bounds ---------------------------------------------------------------------------------------------

  get mouseX(): number {
    return this.__locateMouse().x;
  }

  get mouseY(): number {
    return this.__locateMouse().y;
  }

  private __locateMouse(): Point {
    const { stage } = current;
    return stage ? this.__globalToLocal__world(stage.__canvasMouse, mouse).__validate() : mouse.__identity();
  }

  localToGlobal(point: Point): Point {
    return this.__localToGlobal(strict(point, Point)!, new Point());
  }

  globalToLocal(point: Point): Point {
    return this.__internal.__globalToLocal(strict(point, Point)!, new Point());
  }

  local3DToGlobal(point3d: Vector3D): Point {
    const { x, y } = strict(point3d, Vector3D)!;
    return this.localToGlobal(new Point(x, y));
  }

  globalToLocal3D(point: Point): Vector3D {
    const { x, y } = this.globalToLocal(point);
    return new Vector3D(x, y, 0);
  }

  /** @internal To the stage's coordinates. */
  __localToGlobal(point: Point, out: Point): Point {
    this.__internal.__getRenderTransform().__transformPointInPlace(out.__copyFrom(point));
    current.stage?.__internal.transform._matrix.__transformInversePointInPlace(out);
    return out.__validate();
  }

  /** @internal From pixels of the canvas. */
  __globalToLocal__world(point: Point, out: Point): Point {
    return this.__internal.__getRenderTransform().__transformInversePointInPlace(out.__copyFrom(point));
  }

  /** The box around the object in another object's space; in its own when there is none. `result` is filled when given. */
  getBounds(targetCoordinateSpace: DisplayObject | null, result: Rectangle | null = null): Rectangle {
    const internal = this.__internal;
    const bounds = result?.__identity() ?? new Rectangle();
    const matrix = toTarget.__identity();
    const target = strict(targetCoordinateSpace, DisplayObject);
    if (target && target !== this) {
      matrix.__copyFrom(target.__internal.__getRenderTransform()).invert();
      DisplayObjectInternal.__calculateAbsoluteTransform(internal.__getRenderTransform(), matrix, matrix);
    }
    const { _scrollRect } = internal;
    if (_scrollRect) _scrollRect.__transform(bounds, matrix);
    else internal.__getBounds(bounds, matrix);
    return bounds.__validate();
  }

  getRect(targetCoordinateSpace: DisplayObject | null): Rectangle {
    return this.getBounds(targetCoordinateSpace);
  }

  /** Whether the bounds of the two objects overlap. Both must have a parent. */
  hitTestObject(object: DisplayObject): boolean {
    const own = this.__internal;
    const other = strict(object, DisplayObject)?.__internal;
    if (!other?.__parent || !own.__parent) return false;
    const areKnown = own.__isPrepared() && other.__isPrepared();
    if (areKnown && own.__drawable > DRAWABLE_PREDRAWN !== other.__drawable > DRAWABLE_PREDRAWN) return false;
    const space = findCommonParent(own, other)?.__external ?? this;
    const bounds = this.getBounds(space, Rectangle.__pool.get());
    const otherBounds = object.getBounds(space, Rectangle.__pool.get());
    const isHit = bounds.__intersects(otherBounds);
    Rectangle.__pool.release(bounds);
    Rectangle.__pool.release(otherBounds);
    return isHit;
  }

  /** Whether the object covers a point of the stage: with its bounds or, with `shapeFlag`, with what it draws. */
  hitTestPoint(x: number, y: number, shapeFlag: boolean = false): boolean {
    const internal = this.__internal;
    const { __visible, __maskedObject, __maskingLayer } = internal;
    if (shapeFlag && __maskedObject) return false;
    const point = DisplayObjectInternal.__stageToCanvas(Point.__pool.get().__setTo(+x, +y));
    // Hidden objects and masks can be hit when they are asked themselves.
    internal.__visible = true;
    internal.__maskedObject = null;
    internal.__maskingLayer = 0;
    const isHit = internal.__hitTest(point.x, point.y, !!shapeFlag, null, true, internal);
    internal.__visible = __visible;
    internal.__maskedObject = __maskedObject;
    internal.__maskingLayer = __maskingLayer;
    Point.__pool.release(point);
    return isHit;
  }

  // --- Events --------------------------------------------------------------------------------------------------------

  /** @internal Who has listeners for a broadcast is in its list, once. */
  override __insertListener(
    type: string,
    own: Listener[],
    listener: Fn,
    useCapture: boolean,
    priority: int,
    useWeakReference: boolean,
  ): void {
    const isFirst = own.length === 0;
    super.__insertListener(type, own, listener, useCapture, priority, useWeakReference);
    const list = DisplayObject.sBroadcastEvents.get(type);
    if (!list) return;
    if (isFirst) DisplayObject.__insertDispatcher(list, this, useCapture, priority, useWeakReference);
    else if (!useWeakReference && weakToken) {
      // One listener that is held fast holds the object too.
      const record = list[EventDispatcher.__indexOfListener__custom(list, this)];
      record?.__setTo(this, record.useCapture, record.priority, false);
    }
  }

  /** @internal */
  override __removeListener(type: string, own: Listener[], index: int): void {
    super.__removeListener(type, own, index);
    if (own.length === 0) this.__leaveBroadcast(type);
  }

  override removeEventListeners(type: string | null = null): void {
    const name = as(type, String);
    if (name) this.__leaveBroadcast(name);
    else if (this._eventListeners) this._eventListeners.forEach(leaveBroadcasts, this);
    super.removeEventListeners(name);
  }

  /** @internal */
  __leaveBroadcast(type: string): void {
    const list = DisplayObject.sBroadcastEvents.get(type);
    const index = list ? EventDispatcher.__indexOfListener__custom(list, this) : -1;
    if (index >= 0) Listener.__pool.release(list!.splice(index, 1)[0]!.__identity());
  }

  /** @internal Behind all of the same or a higher priority. */
  static __insertDispatcher(
    list: Listener<DisplayObject>[],
    object: DisplayObject,
    useCapture: boolean,
    priority: int,
    weak: boolean,
  ): void {
    const isWeak = weak && EventDispatcher.__weakKeys;
    const held = isWeak ? (weakToken ??= new WeakToken(DisplayObject)).createWeakKey(object) : object;
    let index = list.length;
    while (index > 0 && list[index - 1]!.priority < priority) index--;
    list.splice(index, 0, Listener.__pool.get().__setTo(held, useCapture, priority, isWeak));
  }

  /** @internal An object that was held weakly is gone. */
  static __finalizeToken({ weakKey }: WeakToken): void {
    for (const list of DisplayObject.sBroadcastEvents.values()) {
      const index = list.findIndex(record => record.listener === weakKey);
      if (index >= 0) Listener.__pool.release(list.splice(index, 1)[0]!.__identity());
    }
  }

  /** Sends the event down from the stage to this object and, when it bubbles, up again. */
  override dispatchEvent(event: Event): boolean {
    let sent = strict(event, Event) ?? Error.throwError(TypeError, 2007, 'event');
    if (sent._target) sent = sent.clone();
    this.__dispatch(sent);
    return !(sent._failure || sent._prevented);
  }

  /**
   * @internal The walk of an event through the tree. False when a listener stopped it before it was to bubble.
   *
   * An object that has just been removed still sends through its former parent.
   */
  __dispatch(event: Event): boolean {
    event.__identity();
    const isCaptured = EventDispatcher.__heardTypes.get(event._type);
    if (isCaptured === undefined) return true;
    if ((isCaptured && this.__capture(event)) || runListeners(this, event, this, EventPhase.AT_TARGET)) return false;
    if (event._bubbles)
      for (let node = above(this); node; node = above(node))
        if (runListeners(node, event, this, EventPhase.BUBBLING_PHASE)) break;
    return true;
  }

  /** The way down to the object. True when a listener has ended the walk. */
  private __capture(event: Event): boolean {
    const ancestors = EventDispatcher.__takeList<DisplayObject>();
    let count = 0;
    for (let node = above(this); node; node = above(node)) ancestors[count++] = node;
    let isStopped = false;
    while (count > 0) {
      const node = ancestors[--count]!;
      ancestors[count] = null;
      isStopped ||= runListeners(node, event, this, EventPhase.CAPTURING_PHASE);
    }
    EventDispatcher.__giveList(ancestors);
    return isStopped;
  }

  /** @internal The stage's mouse and touch events. Buttons and text fields react first. */
  __dispatchMouse(event: Event): boolean {
    return this.__dispatch(event);
  }

  // --- For the runtime -----------------------------------------------------------------------------------------------

  /** @internal */
  __setDirty(bits: int): void {
    this.__internal.__setDirty(bits);
  }

  /** @internal */
  __broadcastSetParent(parent: DisplayObjectContainer | null, suppress: boolean): void {
    this.__internal.__broadcastSetParent(parent, suppress);
  }

  /** @internal */
  __broadcastSetStage(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    this.__internal.__broadcastSetStage(stage, stageInternal, suppress);
  }

  /** @internal Sets the object apart from its parent, or back, for drawing. */
  __setRenderParent(object: DisplayObject | null): void {
    this.__internal.__setRenderParent(object);
  }

  /** @internal Called before the object hears of its stage. Timelines that have stood still catch up. */
  __restoreTimeline(): void {}

  /** @internal The frame's enter step, for objects that the stage calls each frame. */
  __enterInternal(flag: int): void {}

  /** @internal */
  __concatTotalFrames(frames: int): void {
    this.__internal._concatenatedTotalFrames = (this.__internal._totalFrames + frames) | 0;
  }

  /** @internal */
  __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    this.__internal.__stopAllMovieClips(forUnload, swfUID);
  }

  /** @internal */
  __isDisposed(): boolean {
    return this.__internal.__isDisposed();
  }

  /** @internal Prepares the context for drawing the object as a child. */
  __updateContext(ctx: WebGLContext2D): void {
    this.__internal.__updateContext(ctx);
  }

  /** @internal Prepares it for drawing the object alone. */
  __updateContextTransformation(ctx: WebGLContext2D): void {
    ctx.setTransformFromMatrix(this.__internal.__getRenderTransform());
  }

  /** @internal The filters of a movie's record, or none. */
  __setSWFFilters(records: readonly { filter: AppliedFilter | null }[] | null): void {
    let count = 0;
    // Without the filter engine the records are empty.
    if (records) for (const { filter } of records) if (filter) filterList[count++] = filter;
    this.__internal.__setFilters(filterList, count);
    filterList.length = 0;
  }

  /** @internal The sounds that the object's timeline plays. */
  __getSoundEngine(): SWFSoundEngine {
    return (this.__internal._soundEngine ??= new SWFSoundEngine());
  }

  /** @internal */
  static __addCachedObject(object: DisplayObject): void {
    this.sCachedObjects.add(object);
  }

  /** @internal */
  static __addVideoObject(object: VideoObject): void {
    this.sVideoObjects.add(object);
  }

  /** @internal Makes a cache visible as such. */
  static __addDebugMarkers(kind: int, bitmap: BitmapData): void {
    const { tint, alpha, corner } = debugMarkers[kind]!;
    const { _width, _height } = bitmap;
    debugColors.alphaMultiplier = alpha;
    bitmap.__drawingToTextureStart()?.colorTransform(debugColors).drawRect(0, 0, _width, _height, tint);
    bitmap.__drawingToTextureStop();
    const square = Rectangle.__pool.get().__setTo(0, 0, 5, 5);
    bitmap.fillRect(square, corner);
    bitmap.fillRect(square.__setTo(_width - 5, _height - 5, 5, 5), corner);
    Rectangle.__pool.release(square);
  }

  override toString(): string {
    return '[object DisplayObject]';
  }
}

type Writable = { -readonly [K in keyof DisplayObject]: DisplayObject[K] };

/** Tint, its alpha, and the colour of the corners: for caches of display objects, and of vector graphics. */
const debugMarkers = [
  { tint: 0x0000ff, alpha: 0.25, corner: 0xffff0000 },
  { tint: 0x00ff00, alpha: 0.3, corner: 0xffffff00 },
] as const;
const debugColors = new ColorTransform();

/** Made for the first object that is in a broadcast's list weakly. */
let weakToken: WeakToken | null = null;

const measured = new Rectangle();
const toTarget = new Matrix();
const mouse = new Point();
const filterList: AppliedFilter[] = [];

const above = (object: DisplayObject): DisplayObject | null =>
  object.__internal.__parent ?? object.__internal.__disposableParent;

/** Runs an object's listeners for the event. True when the walk must end. */
function runListeners(node: DisplayObject, event: Event, target: DisplayObject, phase: uint): boolean {
  const list = node._eventListeners?.get(event._type);
  if (!list?.length) return false;
  event._eventPhase = phase;
  event._target = target;
  event._currentTarget = node;
  return node.__dispatchEvent(list, event);
}

function leaveBroadcasts(this: DisplayObject, _: unknown, type: string): void {
  this.__leaveBroadcast(type);
}
