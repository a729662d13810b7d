import type { FrameStats } from '../app/host/FrameStats';
import type { SettingsPanel } from '../app/host/SettingsPanel';
import { Point } from '../core/geom/Point';
import { VectorStage3D, VectorStageWebView, type Vector } from '../core/vector/vectors';
import { MagicDebug } from '../debug/MagicDebug';
import { UncaughtErrorEvent } from '../events/loading/UncaughtErrorEvent';
import { setBaseURL } from '../kernel/baseAddress';
import { catalog } from '../kernel/catalog';
import { as3, definitionOf, type Class } from '../kernel/class';
import { client } from '../kernel/client';
import { clock } from '../kernel/clock';
import { compiler } from '../kernel/compiler';
import { current } from '../kernel/current';
import { ArgumentError, Error, stackTraceOf, tellPage } from '../kernel/errors';
import { build, logError } from '../kernel/log';
import { getCanvas, type StageParams } from '../kernel/project';
import { scheduler } from '../kernel/scheduler';
import { as, strict } from '../kernel/types';
import { movies } from '../movies/movies';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { frame } from '../render2d/frame';
import { getCtx } from '../render2d/getCtx';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { SWF } from '../swf/SWF';
import { ApplicationDomain } from '../system/ApplicationDomain';
import type { DisplayObject } from './DisplayObject';
import { DisplayObjectContainer } from './DisplayObjectContainer';
import { InteractiveObject } from './InteractiveObject';
import { DisplayObjectInternal } from './internal/DisplayObjectInternal';
import { Loader } from './loading/Loader';
import { LoaderInfo } from './loading/LoaderInfo';
import { FrameLoop, networkObjects, type NetworkObject } from './stage/FrameLoop';
import { InputGates } from './stage/InputGates';
import { KeyInput, type NativeKeyboard } from './stage/KeyInput';
import { listenToPage } from './stage/listenToPage';
import { MouseInput } from './stage/MouseInput';
import { moveFocus } from './stage/moveFocus';
import type { PressTaker } from './stage/PressTaker';
import { readProjectSettings } from './stage/projectSettings';
import { readParameters } from './stage/readParameters';
import { Stage3D } from './stage/Stage3D';
import { StageAlign } from './stage/StageAlign';
import { StageBatch } from './stage/StageBatch';
import { StageBrowserScroll } from './stage/StageBrowserScroll';
import { StageLayout } from './stage/StageLayout';
import { StageQuality } from './stage/StageQuality';
import { StageScaleMode } from './stage/StageScaleMode';
import {
  collectBitmaps,
  containerByBitmapData,
  containerByHash,
  exitTimelines,
  timelineObjects,
  unloadedMovieByHash,
  unloadedMovies,
  updateContainers,
  type TimelineContainer,
  type TimelineObject,
  type UnloadedMovie,
} from './stage/timelines';
import { Standstill } from './stage/Standstill';
import { TouchInput } from './stage/TouchInput';

const STAGE_3D_SLOTS = 4;

/** The renderer numbers its levels of batching from 0. */
const batchLevels: readonly string[] = Object.values(StageBatch);

/**
 * The root of the display tree, and what binds the runtime to the page. There is one, for as long as the page lives.
 *
 * The work is done by parts of their own: the layout on the page, the frame loop, and the roads of mouse, touches and keys.
 * Here stands what the game sees of them, and what the rest of the runtime calls.
 */
export class Stage extends DisplayObjectContainer {
  static {
    as3(this, 'flash.display::Stage');
  }

  private static sStageID: int = 0;

  static get current(): Stage | null {
    return current.stage;
  }

  /** @internal */
  static get sCurrent(): Stage | null {
    return current.stage;
  }

  /** @internal The number of the movie's frame. Ages of caches count in it. */
  static get sFrameNumber(): int {
    return frame.number;
  }

  readonly _id: int = Stage.sStageID++;
  /** @internal */
  readonly __layout: StageLayout;
  /** @internal */
  readonly __frames = new FrameLoop(this);
  /** @internal */
  readonly __standstill = new Standstill(this);
  /** @internal */
  readonly __gates = new InputGates(this);
  /** @internal */
  readonly __mouse = new MouseInput(this);
  /** @internal Who has sent the event at hand: the mouse, or a finger that acts as one. */
  __pointer = this.__mouse;
  /** @internal */
  readonly __touch = new TouchInput(this);
  /** @internal Asked of each press before the game hears of it. */
  __pressTaker: PressTaker | null = null;
  /** @internal */
  readonly __keys = new KeyInput(this);

  /** @internal */
  readonly __ctx: WebGLContext2D;
  /** @internal */
  readonly __canvas: HTMLCanvasElement = getCanvas(this._id);
  /** @internal Where the pointer is, in pixels of the canvas. */
  readonly __canvasMouse = new Point();
  /** @internal The object that hears the keyboard. */
  __focus: InteractiveObject | null = null;
  /** @internal */
  __nativeKeboardInstance: NativeKeyboard | null = null;
  /** @internal The page shows nothing but the stage. */
  __fullscreen = false;
  /** @internal */
  __browserScroll: string = StageBrowserScroll.DISABLED;
  /** @internal */
  __panel: SettingsPanel | null = null;
  /** @internal The frame statistics on the page, where there are any. */
  __stats: FrameStats | null = null;
  /** @internal */
  readonly __stage3Ds: Vector<Stage3D> = new VectorStage3D();
  /** @internal Pages shown over the stage. They come and go by themselves. */
  readonly __stageWebViews: Vector = new VectorStageWebView();
  /** @internal The background, opaque. */
  __colorARGB: uint = 0xff000000;

  /**
   * `documentClass` is the movie's own class; its object becomes the root of the tree's content. A size of 0 takes the one that
   * the project was compiled with. `flashVars` are the movie's parameters, as a record or a query.
   */
  constructor(
    documentClass: Class<DisplayObject>,
    width: int = 0,
    height: int = 0,
    flashVars: unknown = null,
    params: StageParams | null = null,
    attributes: { id?: string } | null = null,
  ) {
    super();
    if (current.stage) throw new Error('Multiple Stage instances are not supported.');
    if (!documentClass) throw new Error('Please specify the main class.');
    // Asks for the size of the screen, which depends on how a stage lies on it.
    this.__ctx = getCtx(this._id);
    current.stage = this;
    this.__internal._stage = this;
    const { parent, base, autoSize = 0, panel, stats, mobile, desktop, skipping = false } = params ?? {};
    const settings = readProjectSettings(compiler.arguments);
    const options = { ...(client.mobile ? mobile : desktop) };
    if (options.orientation === 'auto' && settings.width !== settings.height)
      options.orientation = settings.width > settings.height ? 'landscape' : 'portrait';

    this.__setBatch(StageBatch.MEDIUM);
    this.__layout = new StageLayout(this, width || settings.width, height || settings.height, options);
    this.__frames.pacer.isSkipping = !!skipping;
    this.frameRate = settings.frameRate;
    this.color = settings.color;
    if (client.mobile) this.quality = client.iOS ? StageQuality.LOW : StageQuality.MEDIUM;
    const element = typeof parent === 'string' ? document.getElementById(parent) : parent;
    this.__layout.place(element ?? null, autoSize | 0);
    this.__addOverlays(panel, stats);
    for (let i = 0; i < STAGE_3D_SLOTS; i++) this.__stage3Ds.push(new Stage3D(this));
    listenToPage(this);
    const ExternalInterface = definitionOf<{ objectID: string }>('flash.external::ExternalInterface');
    if (ExternalInterface) ExternalInterface.objectID = attributes?.id || 'playerglobal';
    setBaseURL(base);

    scheduler.manual();
    this.__frames.start();
    clock.startTime = Date.now();
    this.__build(documentClass, readParameters(location.search, flashVars));
  }

  /** Makes the document and lets it take its first frame. */
  private __build(documentClass: Class<DisplayObject>, parameters: object): void {
    const info = new LoaderInfo();
    info._loader = this.__createDocumentLoader();
    info._loaderInternal = 1;
    info._url = info.loaderURL;
    info._contentType = 'application/x-shockwave-flash';
    info._frameRate = this.frameRate;
    info._parameters = parameters;
    info._applicationDomain = ApplicationDomain.currentDomain.__clone().__strict();
    catalog.map(info._applicationDomain.__catalogName, 'global');
    this.__internal._loaderInfo = info;
    movies.select(movies.register());
    movies.constructRoot(documentClass, null, this, this.numChildren, info);
    this.__frames.exitFrame();
    info.__setProgress(0, 1024);
    info.__contentComplete();
  }

  /** The document is made of classes, but counts as a movie of the stage's size. */
  private __createDocumentLoader(): Loader {
    const loader = new Loader();
    loader._swf = new SWF();
    loader._swf.frameRate = this.frameRate;
    loader._swf.frameSize!.__setTo(0, 0, this.stageWidth, this.stageHeight);
    return loader;
  }

  private __addOverlays(panel: object | undefined, stats: object | undefined): void {
    const Panel = definitionOf<typeof SettingsPanel>('asc.panel.DUZOvezi');
    const Stats = definitionOf<typeof FrameStats>('asc.stats.VUVIvivi');
    if (panel && Panel) this.__panel = new Panel(panel);
    if (stats && Stats && build.debug) {
      this.__stats = new Stats(stats);
      this.__stats.setFrameRate(this.frameRate);
    }
    for (const overlay of [this.__panel, this.__stats]) if (overlay) this.__layout.inner.append(overlay.body);
  }

  // --- Frames --------------------------------------------------------------------------------------------------------

  /** The movie's frames per second, from 1 to 60. */
  get frameRate(): number {
    return this.__frames.pacer.rate;
  }
  set frameRate(value: number) {
    if (this.__frames.pacer.setRate(+value, performance.now())) this.__stats?.setFrameRate(this.frameRate);
  }

  /** Makes the next frame send RENDER before it is drawn. */
  invalidate(): void {
    this.__frames.isInvalidated = true;
  }

  /** @internal Draws with the next frame of the screen instead of the movie's. */
  __updateAfterEvent(): void {
    this.__frames.isUpdateWanted = true;
  }

  /** @internal There is nothing left to draw with. */
  __stop(): void {
    this.__frames.stop();
  }

  override __enterInternal(flag: int): void {
    this.__frames.enter(flag);
  }

  /** @internal With 0, between the movie's frames, this also lets go of unloaded movies; `Loader` calls it for a new one. */
  __exitInternal(flag: int): void {
    if (!flag) {
      Stage.__startPublicCode();
      this.__keys.updateNativeKeyboard();
    }
    exitTimelines(flag);
  }

  /** @internal Code of the game begins: the page, a timer or a frame is about to call it. */
  static __startPublicCode(): void {
    DisplayObjectInternal.__setPublicScope(1);
  }

  // --- Looks and size ------------------------------------------------------------------------------------------------

  get color(): uint {
    return this.__colorARGB & 0xffffff;
  }
  set color(value: uint) {
    this.__colorARGB = (0xff000000 | value) >>> 0;
    // Seen where the canvas ends within a pixel of the screen.
    this.body.style.backgroundColor = `#${this.__colorARGB.toString(16).slice(2)}`;
    this.__frames.redraw();
  }

  get quality(): string {
    return this.__layout.quality;
  }
  /** "med" is what the game's options say for medium. */
  set quality(value: string) {
    const quality = value === 'med' ? StageQuality.MEDIUM : as(value, String);
    if (!qualities.has(quality) || quality === this.quality) return;
    this.__layout.quality = quality!;
    this.__layout.updateCaches();
  }

  /** @internal */
  __setBatch(level: string): void {
    this.__ctx.__render2D.batchLevel(batchLevels.indexOf(level));
  }

  /** The movie's own size, or, where the stage is not scaled, the room that it has. */
  get stageWidth(): number {
    return this.__layout.width;
  }
  get stageHeight(): number {
    return this.__layout.height;
  }

  get scaleMode(): string {
    return this.__layout.scaleMode;
  }
  set scaleMode(value: string) {
    // A stage that isn't scaled would be tiny on the screens of phones.
    const mode = value === StageScaleMode.NO_SCALE ? StageScaleMode.AUTO_SCALE : as(value, String);
    if (mode === this.scaleMode) return;
    if (!scaleModes.has(mode)) Error.throwError(ArgumentError, 2008, 'scaleMode');
    this.__layout.scaleMode = mode!;
    this.__layout.fit();
  }

  /** Centred unless it is one of `StageAlign`. */
  get align(): string {
    return this.__layout.align;
  }
  set align(value: string) {
    if (value === this.align) return;
    this.__layout.align = aligns.has(value) ? value : '';
    this.__layout.fit();
  }

  get displayState(): string {
    return this.__layout.fullscreen.displayState;
  }
  set displayState(value: string) {
    this.__layout.fullscreen.displayState = String(value);
  }

  get stage3Ds(): Vector<Stage3D> {
    return this.__stage3Ds;
  }

  /** @internal */
  __hasStage3Ds(): boolean {
    for (let i = 0; i < this.__stage3Ds.length; i++) if (this.__stage3Ds[i]!.context3D) return true;
    return false;
  }

  /** Desktop applications have one. */
  get nativeWindow(): null {
    return null;
  }

  // --- The page ------------------------------------------------------------------------------------------------------

  /** The page's element that holds the stage and goes to fullscreen with it. */
  get body(): HTMLElement {
    return this.__layout.outer;
  }

  /** @internal The element inside it that holds the canvas and everything over it. */
  __getBodyInternal(): HTMLElement {
    return this.__layout.inner;
  }

  /** @internal In device pixels. */
  get __viewportWidth(): number {
    return this.__layout.viewWidth;
  }
  /** @internal */
  get __viewportHeight(): number {
    return this.__layout.viewHeight;
  }

  /** @internal */
  __getTransformScale(): number {
    return this.__layout.scale;
  }

  /** @internal Whether the layout is turned because the device is held the other way than the movie wants it. */
  __isNeedFixedOrientationCalc(): boolean {
    return this.__layout.isTurned;
  }

  // --- Input ---------------------------------------------------------------------------------------------------------

  get focus(): InteractiveObject | null {
    return this.__focus;
  }
  set focus(value: InteractiveObject | null) {
    this.__setFocus(strict(value, InteractiveObject), false);
  }

  /** @internal */
  __setFocus(object: InteractiveObject | null, isByMouse: boolean): void {
    moveFocus(this, object, isByMouse);
  }

  /** @internal The player is busy with another part of the page. */
  __isMouseDisabled(): boolean {
    return this.__gates.isMouseDisabled;
  }

  /** @internal */
  __isKeyboardDisabled(): boolean {
    return this.__gates.isKeyboardDisabled || this.__gates.isPageWriting;
  }

  // --- Errors --------------------------------------------------------------------------------------------------------

  /** @internal Reports what a listener threw; true when somebody took care of it. */
  __handleError(error: unknown): boolean {
    try {
      logError(stackTraceOf(error));
    } catch {
      logError('An unknown error has occurred');
    }
    const event = new UncaughtErrorEvent(UncaughtErrorEvent.UNCAUGHT_ERROR, true, true, error);
    this.__internal._loaderInfo?.uncaughtErrorEvents.dispatchEvent(event);
    const isHandled = event.isDefaultPrevented();
    if (!isHandled) tellPage(error);
    return isHandled;
  }

  // --- Movies --------------------------------------------------------------------------------------------------------

  /** @internal Clips that play are called in every frame. */
  static __addTimelineObject(object: TimelineObject): void {
    timelineObjects.add(object);
  }
  /** @internal */
  static __removeTimelineObject(object: TimelineObject): void {
    timelineObjects.remove(object);
  }

  /** @internal A movie that was unloaded is forgotten when none of its objects is left. */
  static __addSWFUnregister(movie: UnloadedMovie): void {
    unloadedMovies.add(movie);
  }
  /** @internal */
  static __removeSWFUnregister(movie: UnloadedMovie): void {
    unloadedMovies.remove(movie);
  }
  /** @internal */
  static __getSWFUnregisterByHash(hash: string): UnloadedMovie | null {
    return unloadedMovieByHash(hash);
  }

  /** @internal */
  static __addNetworkObject(object: NetworkObject): void {
    networkObjects.add(object);
  }
  /** @internal */
  static __removeNetworkObject(object: NetworkObject): void {
    networkObjects.remove(object);
  }

  /** @internal Marks on everything that is drawn through caches. */
  static __isMagicDebug(): boolean {
    return MagicDebug.enabled;
  }
  /** @internal */
  static __setMagicDebug(isOn: boolean): void {
    MagicDebug.enabled = isOn;
  }

  /** @internal */
  static __updateTimelineContainers(): void {
    updateContainers();
  }
  /** @internal */
  static __getTimelineContainerByHash(hash: string): TimelineContainer | null {
    return containerByHash(hash);
  }
  /** @internal The movie that a library bitmap belongs to. */
  static __getTimelineContainerByBitmapData(bitmap: BitmapData): TimelineContainer | null {
    return containerByBitmapData(bitmap);
  }
  /** @internal Once a frame: frees the pictures of movies that have not been on show for a while. */
  static __gcTimelineContainers(): void {
    collectBitmaps();
  }

  override toString(): string {
    return '[object Stage]';
  }
}

const qualities: ReadonlySet<unknown> = new Set(Object.values(StageQuality));
const scaleModes: ReadonlySet<unknown> = new Set(Object.values(StageScaleMode));
const aligns: ReadonlySet<unknown> = new Set(Object.values(StageAlign));
