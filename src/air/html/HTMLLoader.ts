import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { Bitmap } from '../../display/Bitmap';
import { Sprite } from '../../display/Sprite';
import { StageAlign } from '../../display/stage/StageAlign';
import { StageScaleMode } from '../../display/stage/StageScaleMode';
import {
  LocationChangeEvent,
  NativeDragEvent,
  NativeWindowBoundsEvent,
  NativeWindowDisplayStateEvent,
} from '../../events/device/desktopEvents';
import { Event } from '../../events/Event';
import type { EventDispatcher } from '../../events/EventDispatcher';
import { EventPhase } from '../../events/EventPhase';
import { FocusEvent } from '../../events/input/FocusEvent';
import { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { MouseEvent } from '../../events/input/MouseEvent';
import { HTMLUncaughtScriptExceptionEvent } from '../../events/loading/HTMLUncaughtScriptExceptionEvent';
import { TextEvent } from '../../events/TextEvent';
import { Timer } from '../../events/timers/Timer';
import { TimerEvent } from '../../events/timers/TimerEvent';
import { ContextMenu } from '../../events/ui/ContextMenu';
import { Keyboard } from '../../events/ui/Keyboard';
import { Mouse } from '../../events/ui/Mouse';
import { MouseCursor } from '../../events/ui/MouseCursor';
import { NativeMenu } from '../../events/ui/NativeMenu';
import { NativeMenuItem } from '../../events/ui/NativeMenuItem';
import { as3, closure, type Fn } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { strict } from '../../kernel/types';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { Capabilities } from '../../system/Capabilities';
import type { Clipboard } from '../desktop/Clipboard';
import { JSClipboard } from '../desktop/JSClipboard';
import type { NativeDragOptions } from '../desktop/nativeDrag';
import { NativeApplication } from '../desktop/NativeApplication';
import { NativeWindow } from '../window/NativeWindow';
import { NativeWindowInitOptions } from '../window/NativeWindowInitOptions';
import { HTMLEngine } from './HTMLEngine';
import { HTMLHost } from './HTMLHost';
import type { HTMLPopupWindow } from './HTMLPopupWindow';
import { dragImageForLink, transformRect } from './pictures';
import type { Package } from './script/Package';

const PHONE_USER_AGENT =
  'Mozilla/5.0 (Linux; U; Android 2.2; en-us) AppleWebKit/533.19.4 (KHTML, like Gecko) Version/4.0 Mobile Safari/533.19.4 AdobeAIR/';
const LEFT_BUTTON = 0;

type Handler = { [K in keyof HTMLLoader]: HTMLLoader[K] extends (event: any) => unknown ? K : never }[keyof HTMLLoader];

const commands: readonly (readonly [type: string, handler: Handler])[] = [
  [Event.COPY, 'onCopy'],
  [Event.CUT, 'onCut'],
  [Event.PASTE, 'onPaste'],
  [Event.SELECT_ALL, 'onSelectAll'],
  [TextEvent.TEXT_INPUT, 'onTextInput'],
];
const keyEvents: readonly (readonly [type: string, handler: Handler])[] = [
  [KeyboardEvent.KEY_DOWN, 'onKeyDown'],
  [KeyboardEvent.KEY_UP, 'onKeyUp'],
];
/** A view of the platform has a focus of its own. */
const focusEvents: readonly (readonly [type: string, handler: Handler])[] = [
  [FocusEvent.KEY_FOCUS_CHANGE, 'onKeyFocusChange'],
  [FocusEvent.FOCUS_IN, 'onFocusIn'],
  [FocusEvent.FOCUS_OUT, 'onFocusOut'],
];
const pointerEvents: readonly (readonly [type: string, handler: Handler])[] = [
  [MouseEvent.MOUSE_DOWN, 'onLeftMouseDown'],
  [MouseEvent.MOUSE_UP, 'onLeftMouseUp'],
  [MouseEvent.MIDDLE_MOUSE_DOWN, 'onMiddleMouseDown'],
  [MouseEvent.MIDDLE_MOUSE_UP, 'onMiddleMouseUp'],
  [MouseEvent.RIGHT_MOUSE_DOWN, 'onRightMouseDown'],
  [MouseEvent.RIGHT_MOUSE_UP, 'onRightMouseUp'],
  [MouseEvent.MOUSE_MOVE, 'onMouseMove'],
  [MouseEvent.MOUSE_OUT, 'onMouseOut'],
  [MouseEvent.MOUSE_WHEEL, 'onMouseWheel'],
  [MouseEvent.CONTEXT_MENU, 'onContextMenu'],
];
const dragEvents: readonly (readonly [type: string, handler: Handler])[] = [
  [NativeDragEvent.NATIVE_DRAG_ENTER, 'onNativeDragEnter'],
  [NativeDragEvent.NATIVE_DRAG_OVER, 'onNativeDragOver'],
  [NativeDragEvent.NATIVE_DRAG_EXIT, 'onNativeDragExit'],
  [NativeDragEvent.NATIVE_DRAG_DROP, 'onNativeDragDrop'],
  [NativeDragEvent.NATIVE_DRAG_START, 'onNativeDragStart'],
  [NativeDragEvent.NATIVE_DRAG_UPDATE, 'onNativeDragUpdate'],
  [NativeDragEvent.NATIVE_DRAG_COMPLETE, 'onNativeDragComplete'],
];
const stageEvents: readonly (readonly [type: string, handler: Handler])[] = [
  [Event.ADDED_TO_STAGE, 'onAddedToStage'],
  [Event.REMOVED_FROM_STAGE, 'onRemovedFromStage'],
];
/** What closes an open list of options: the player turns to something else. */
const dismissals = [
  Event.DEACTIVATE,
  NativeWindowDisplayStateEvent.DISPLAY_STATE_CHANGING,
  NativeWindowBoundsEvent.RESIZING,
  NativeWindowBoundsEvent.MOVING,
];

type Keys = [shift: boolean, control: boolean, alt: boolean, command: boolean];
const keysOf = (event: MouseEvent | KeyboardEvent): Keys => {
  const { shiftKey, ctrlKey, altKey } = event;
  return event instanceof MouseEvent
    ? [shiftKey, event.controlKey, altKey, event.commandKey]
    : [shiftKey, ctrlKey, altKey, false];
};
const round = (value: number): int => Math.round(value) | 0;

/** An entry of a page's context menu. */
interface MenuRecord {
  title: string;
  separator: boolean;
  enabled: boolean;
  subMenu?: MenuRecord[];
}

/**
 * Shows a page in the display tree, and tells its engine what the player does. There is no engine here, so none is ever finished:
 * the constructor fails. Pages over the stage are shown by `StageWebView`.
 */
export class HTMLLoader extends HTMLEngine {
  static {
    as3(this, 'flash.html::HTMLLoader', {
      fields: { m_isStub: false, m_isStageWebView: false, m_stageWebViewParent: null },
    });
  }

  private static pageGroupSeq: int = 0;

  /** @internal Only stands for a loader. */
  declare m_isStub: boolean;
  /** @internal Works for a view of the platform, in the place of which this one gets the input. */
  declare m_isStageWebView: boolean;
  /** @internal */
  declare m_stageWebViewParent: Sprite | null;

  /** @internal */
  m_bitmap = new Bitmap();
  /** @internal */
  m_BitmapData: BitmapData | null = null;
  /** @internal */
  m_Width: int = 0;
  /** @internal */
  m_Height: int = 0;
  /** @internal The rows of the page come from the bottom up. */
  m_invertBitmap = false;
  /** @internal The part that is still to be painted. */
  m_currDirtyRect = new Rectangle();
  /** @internal */
  m_eventSprite!: Sprite;
  /** @internal */
  m_activePopupWindow: HTMLPopupWindow | null = null;
  /** @internal */
  m_htmlHost: HTMLHost | null = null;
  /** @internal */
  pageGroupName = '';

  // What the engine does later, each at the next tick.
  private m_paintTimer!: Timer;
  /** @internal */
  m_LocationChangeTimer!: Timer;
  /** @internal */
  m_PDFErrorTimer!: Timer;
  /** @internal */
  m_htmlBoundsChangeTimer!: Timer;
  /** @internal */
  m_completeTimer!: Timer;

  // What only the engine reads and sets.
  /** @internal */
  adobeAppProtocolPrefix = 'app:/';
  /** @internal */
  m_language = Capabilities.language;
  /** @internal */
  m_rootPackage: Package | null = null;
  /** @internal */
  m_wkMethods: Record<'doDrag' | 'dragImageForLink' | 'createClipboard', Fn> | null = null;
  /** @internal */
  m_canLoad = false;
  /** @internal */
  m_Loaded = false;
  /** @internal */
  m_closing = false;
  /** @internal */
  m_PDFErrorNum: int = 0;
  /** @internal */
  m_isStageWebViewFocused = false;
  /** @internal */
  m_shouldNavigateInSystemBrowser = false;

  /** @internal What the pointer looked like before it came here. */
  m_savedMouseCursor: string | null = null;
  private m_cursorSaved = false;
  private m_currentRepeatKeyboardEvent: KeyboardEvent | null = null;
  private m_activePopupWindowDismissTimer: Timer | null = null;
  private m_contextMenu!: any;
  private m_clipboard: JSClipboard | null = null;

  constructor() {
    super();
    if (this.m_isStub) return;
    const sprite = new Sprite();
    super.addChild(sprite);
    sprite.addChild(this.m_bitmap);
    this.m_eventSprite = sprite;
    if (this.m_isStageWebView) {
      sprite.tabEnabled = true;
      this.m_eventSprite = this.m_stageWebViewParent!;
      const { runtimeVersion } = NativeApplication.nativeApplication;
      if (!HTMLLoader.isSupported) this.userAgent = PHONE_USER_AGENT + runtimeVersion.slice(0, 3);
    }
    this.initHTMLEngine(this.m_eventSprite);
    this.pageGroupName = `pg${++HTMLLoader.pageGroupSeq}`;
    this.listen();
    this.m_eventSprite.focusRect = this.focusRect = new Rectangle();
    this.tabEnabled = true;
    this.paintsDefaultBackground = true;
    this.m_paintTimer = this.timerFor('onPaintTimer');
    this.m_LocationChangeTimer = this.timerFor('onLocationChangeTimer');
    this.m_PDFErrorTimer = this.timerFor('onPDFErrorTimer');
    this.m_htmlBoundsChangeTimer = this.timerFor('onHTMLBoundsChangeTimer');
    this.m_completeTimer = this.timerFor('onCompleteTimer');
    this.m_canLoad = true;
    if (this.parent && this.parent === this.stage) {
      this.initBareHTMLWindow(true);
      this.onAddedToStage(null);
    }
    this.m_wkMethods = {
      doDrag: (...values: unknown[]): void => this.doDrag(...values),
      dragImageForLink,
      createClipboard: (writable: boolean, forDragging: boolean, clipboard: Clipboard | null = null): JSClipboard =>
        HTMLLoader.createClipboard(writable, forDragging, clipboard, null),
    };
    this.m_contextMenu = new NativeMenu();
    // Menus of the desktop are none of the stage's: this is where it ends.
    this.m_eventSprite.contextMenu = strict(this.m_contextMenu as unknown, ContextMenu);
  }

  private listen(): void {
    const add = (target: EventDispatcher, rows: readonly (readonly [type: string, handler: Handler])[]): void => {
      for (const [type, handler] of rows) target.addEventListener(type, closure(this, handler));
    };
    const focus = this.m_isStageWebView ? [] : focusEvents;
    this.m_eventSprite.doubleClickEnabled = true;
    add(this.m_eventSprite, [...pointerEvents, ...keyEvents, ...focus, ...dragEvents, ...stageEvents, ...commands]);
    add(this, [...commands, ...keyEvents, ...focus]);
  }

  private timerFor(handler: Handler): Timer {
    const timer = new Timer(1);
    timer.addEventListener(TimerEvent.TIMER, closure(this, handler));
    return timer;
  }

  static readonly transformRect = transformRect;
  static readonly dragImageForLink = dragImageForLink;

  static createClipboard(
    writable: boolean,
    forDragging: boolean,
    clipboard: Clipboard | null,
    dragOptions: NativeDragOptions | null,
  ): JSClipboard {
    return new JSClipboard(writable, forDragging, clipboard, dragOptions);
  }

  /** A page in a window of its own. */
  static createRootWindow(
    visible: boolean = true,
    windowInitOptions: NativeWindowInitOptions | null = null,
    scrollBarsVisible: boolean = true,
    bounds: Rectangle | null = null,
  ): HTMLLoader {
    const options = strict(windowInitOptions, NativeWindowInitOptions) ?? new NativeWindowInitOptions();
    const place = strict(bounds, Rectangle);
    const window = new NativeWindow(options);
    const loader = new HTMLLoader();
    window.stage.addChild(loader);
    if (place) {
      const wanted = window.bounds;
      for (const side of ['x', 'y', 'width', 'height'] as const)
        if (!Number.isNaN(place[side])) wanted[side] = place[side];
      window.bounds = wanted;
    }
    loader.initBareHTMLWindow(scrollBarsVisible);
    if (visible) window.activate();
    return loader;
  }

  /** @internal Makes the loader all that its window shows. */
  initBareHTMLWindow(isRoot: boolean): void {
    if (isRoot) {
      this.nativeSetIsRootContentHtml(true);
      this.getFocusIfNeeded();
    }
    const stage = this.stage!;
    const window = this.m_nativeWindow as NativeWindow;
    this.paintsDefaultBackground = !window.transparent;
    stage.scaleMode = StageScaleMode.NO_SCALE;
    stage.align = StageAlign.TOP_LEFT;
    stage.addEventListener(Event.RESIZE, closure(this, 'onResizeRootContent'));
    window.addEventListener(Event.ACTIVATE, () => this.getFocusIfNeeded());
    this.htmlHost = new HTMLHost(true);
    this.onResizeRootContent(null);
  }

  // --- The picture of the page ---------------------------------------------------------------------------------------

  /** @internal Gives the page a picture of its size. */
  ensureBitmap(): void {
    const { m_Width: width, m_Height: height, m_BitmapData: last } = this;
    if (last && last.width === width && last.height === height) return;
    this.m_BitmapData = null;
    const hasSize = width > 0 && height > 0;
    this.m_currDirtyRect = hasSize ? new Rectangle(0, 0, width, height) : new Rectangle();
    if (!hasSize) return;
    this.m_bitmap.bitmapData = this.m_BitmapData = new BitmapData(width, height, true, 0);
    if (this.m_invertBitmap) {
      const { matrix } = this.m_bitmap.transform;
      matrix!.setTo(1, 0, 0, -1, 0, height);
      this.m_bitmap.transform.matrix = matrix;
    }
    this.m_paintTimer.start();
  }

  /** @internal Whether the page is shown pixel by pixel, wherever it lies. */
  _isSimpleMatrix(): boolean {
    if (this.m_isStageWebView) return true;
    const flat = this.transform.concatenatedMatrix;
    if (flat) return flat.a === 1 && flat.b === 0 && flat.c === 0 && flat.d === 1;
    const data = this.transform.matrix3D?.rawData;
    const isPlace = (i: int): boolean => i === 12 || i === 13;
    return !!data && Array.from(data).every((value, i) => isPlace(i) || value === (i % 5 ? 0 : 1));
  }

  // --- Mouse ---------------------------------------------------------------------------------------------------------

  private placeOf(event: MouseEvent): [x: int, y: int, screenX: int, screenY: int] {
    const onScreen = this.nativeWindowGlobalToScreen(new Point(event.stageX, event.stageY)) as Point;
    return [round(event.localX), round(event.localY), round(onScreen.x), round(onScreen.y)];
  }

  /** @internal */
  onMouseMove(event: MouseEvent): void {
    const place = this.placeOf(event);
    if (!this.m_cursorSaved) {
      this.m_savedMouseCursor = Mouse.cursor;
      this.m_cursorSaved = true;
      Mouse.cursor = MouseCursor.AUTO;
    }
    if (this.nativeOnMouseMove(...place, ...keysOf(event), event.buttonDown)) event.stopImmediatePropagation();
  }

  /** @internal */
  onMouseWheel(event: MouseEvent): void {
    const place = this.placeOf(event);
    this.closePopupWindowIfNeeded();
    if (this.nativeOnMouseWheel(...place, 0, event.delta, ...keysOf(event))) event.stopImmediatePropagation();
  }

  /** @internal */
  invokeMouseDownImpl(event: MouseEvent, button: uint, clickCount: uint): any {
    const place = this.placeOf(event);
    if (button === LEFT_BUTTON) this.closePopupWindowIfNeeded();
    const answer = this.nativeOnMouseDown(...place, button, clickCount, ...keysOf(event));
    this.getFocusIfNeeded();
    return answer;
  }

  /** @internal */
  invokeMouseUpImpl(event: MouseEvent, button: uint): any {
    return this.nativeOnMouseUp(...this.placeOf(event), button, 0, ...keysOf(event));
  }

  // --- Keys and focus ------------------------------------------------------------------------------------------------

  /** @internal Events for the sprite also come by here, on their way up. */
  onKeyDown(event: KeyboardEvent): void {
    if (event.target !== event.currentTarget) return;
    const isRepeated = this.holds(event);
    if (!isRepeated) this.m_currentRepeatKeyboardEvent = event;
    const { charCode, keyCode } = event;
    if (this.m_activePopupWindow && (charCode === Keyboard.ESCAPE || charCode === Keyboard.ENTER))
      this.closePopupWindowIfNeeded();
    if (!this.nativeOnKeyDown(charCode, keyCode, ...keysOf(event), isRepeated)) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  }

  /** @internal */
  onKeyUp(event: KeyboardEvent): void {
    if (event.target !== event.currentTarget) return;
    if (this.holds(event)) this.m_currentRepeatKeyboardEvent = null;
    if (this.nativeOnKeyUp(event.charCode, event.keyCode, ...keysOf(event))) event.stopImmediatePropagation();
  }

  private holds({ keyCode, keyLocation }: KeyboardEvent): boolean {
    return (
      this.m_currentRepeatKeyboardEvent?.keyCode === keyCode &&
      this.m_currentRepeatKeyboardEvent.keyLocation === keyLocation
    );
  }

  private isOwn(object: unknown): boolean {
    return object === this || object === this.m_eventSprite;
  }

  /** @internal */
  onFocusIn(event: FocusEvent): void {
    if (event.target !== event.currentTarget) return;
    const window = this.m_nativeWindow as NativeWindow;
    for (const type of [Event.ACTIVATE, Event.DEACTIVATE])
      window.addEventListener(type, closure(this, 'onWindowActivateOrDeactivate'));
    if (!this.isOwn(event.relatedObject)) this.nativeFocusIn(event.direction);
  }

  /** @internal */
  onFocusOut(event: FocusEvent): void {
    if (event.target !== event.currentTarget) return;
    if (this.stage) this.forgetActivations();
    if (this.isOwn(event.relatedObject)) return;
    this.setUpActivePopupWindowDismissTimer();
    this.nativeFocusOut();
  }

  private forgetActivations(): void {
    const window = this.m_nativeWindow as NativeWindow;
    for (const type of [Event.ACTIVATE, Event.DEACTIVATE])
      window.removeEventListener(type, closure(this, 'onWindowActivateOrDeactivate'));
  }

  /** @internal */
  onAddedToStage(event: Event | null): void {
    const window = this.stage && (this.m_nativeWindow as NativeWindow | null);
    if (!window) return;
    window.addEventListener(Event.CLOSE, closure(this, 'windowOnClose'));
    if (this.m_isStageWebView)
      for (const type of [Event.ACTIVATE, Event.DEACTIVATE])
        window.addEventListener(type, closure(this, 'onWindowActivateOrDeactivate'));
  }

  /** @internal */
  onRemovedFromStage(event: Event | null): void {
    if (!this.stage) return;
    this.forgetActivations();
    (this.m_nativeWindow as NativeWindow).removeEventListener(Event.CLOSE, closure(this, 'windowOnClose'));
  }

  // --- Lists of options ----------------------------------------------------------------------------------------------

  /** @internal */
  setDeactivate(): void {
    const window = this.stage && (this.m_nativeWindow as NativeWindow | null);
    for (const type of dismissals) window?.addEventListener(type, closure(this, 'onDeactivate'));
  }

  /** @internal */
  closePopupWindowIfNeeded(): void {
    const window = this.stage && (this.m_nativeWindow as NativeWindow | null);
    for (const type of dismissals) window?.removeEventListener(type, closure(this, 'onDeactivate'));
    this.stage?.removeEventListener(MouseEvent.MOUSE_DOWN, closure(this, 'stageMouseDown'));
    this.m_activePopupWindow?.close();
    this.m_activePopupWindow = null;
  }

  /** @internal */
  setUpActivePopupWindowDismissTimer(): void {
    if (!this.m_activePopupWindow || this.m_activePopupWindowDismissTimer?.running) return;
    this.m_activePopupWindowDismissTimer = this.timerFor('onActivePopupWindowDismissTimer');
    this.m_activePopupWindowDismissTimer.start();
  }

  // --- Menus ---------------------------------------------------------------------------------------------------------

  /** @internal */
  onContextMenu(event: MouseEvent): void {
    const place = this.placeOf(event);
    while (this.m_contextMenu.numItems) this.m_contextMenu.removeItemAt(0);
    this.nativeOnContextMenu(...place, 0, 0, 0, 0);
    const records = this.m_htmlContextMenuItems as MenuRecord[] | null;
    if (records?.length) this.addSubMenuItems(this.m_contextMenu as NativeMenu, records);
    else event.stopImmediatePropagation();
  }

  /** @internal */
  addSubMenuItems(menu: NativeMenu, records: MenuRecord[]): void {
    // Menus without a desktop take no items, so this fails at the first one.
    const target = menu as any;
    for (const record of records) {
      if (record.subMenu) {
        const subMenu = new NativeMenu();
        this.addSubMenuItems(subMenu, record.subMenu);
        target.addSubmenu(subMenu, record.title);
      } else {
        const item = Object.assign(new NativeMenuItem(record.title, record.separator), {
          enabled: record.enabled,
          data: record,
        });
        item.addEventListener(Event.SELECT, closure(this, 'menuItemSelectHandler'));
        target.addItem(item);
      }
    }
  }

  // --- News of the page ----------------------------------------------------------------------------------------------

  /** @internal */
  uncaughtJSException(exception: any): void {
    if (!this.dispatchEvent(new HTMLUncaughtScriptExceptionEvent(exception))) return;
    const lines: string[] = [];
    const { stackTrace, sourceURL, line } = Object(exception) as Record<string, any>;
    if (stackTrace)
      for (const frame of stackTrace) lines.push(`${frame.functionName} at ${frame.sourceURL} : ${frame.line}`);
    else if (sourceURL && line) lines.push(`${sourceURL} : ${line}`);
    trace(`${String(exception)}\n${lines.join('\n')}`);
  }

  /** @internal */
  onLocationChangeTimer(event: TimerEvent): void {
    this.m_LocationChangeTimer.stop();
    const { location } = this;
    this.dispatchEvent(
      this.isAIR27orGreater
        ? new LocationChangeEvent(LocationChangeEvent.LOCATION_CHANGE, false, false, location)
        : new Event(Event.LOCATION_CHANGE),
    );
    this.m_htmlHost?.updateLocation(location);
  }

  // --- Drags ---------------------------------------------------------------------------------------------------------

  /** @internal */
  onNativeDragEnter(event: NativeDragEvent): void {
    if (event.eventPhase !== EventPhase.AT_TARGET) return;
    this.m_clipboard = HTMLLoader.createClipboard(false, true, event.clipboard, event.allowedActions);
    this.offer(event, 'nativeOnNativeDragEnter');
  }

  /** @internal */
  onNativeDragOver(event: NativeDragEvent): void {
    if (event.eventPhase !== EventPhase.AT_TARGET) return;
    this.m_clipboard!.dragOptions = event.allowedActions;
    this.offer(event, 'nativeOnNativeDragOver');
  }

  /** Asks the page what it would do with the things. */
  private offer(event: NativeDragEvent, hook: 'nativeOnNativeDragEnter' | 'nativeOnNativeDragOver'): void {
    this.handOver(event, hook);
    event.dropAction = this.m_clipboard!.dropEffect;
    event.preventDefault();
  }

  private handOver(event: NativeDragEvent, hook: `nativeOnNativeDrag${'Enter' | 'Over' | 'Drop' | 'Exit'}`): void {
    const clipboard = this.m_clipboard!;
    clipboard.propagationStopped = false;
    this[hook](...this.placeOf(event), ...keysOf(event), clipboard);
    if (clipboard.propagationStopped) event.stopPropagation();
  }

  /** @internal */
  onNativeDragDrop(event: NativeDragEvent): void {
    if (event.eventPhase !== EventPhase.AT_TARGET) return;
    this.handOver(event, 'nativeOnNativeDragDrop');
    this.m_clipboard = null;
  }

  /** @internal */
  onNativeDragExit(event: NativeDragEvent): void {
    if (event.eventPhase !== EventPhase.AT_TARGET) return;
    this.handOver(event, 'nativeOnNativeDragExit');
    this.m_clipboard = null;
  }

  /** @internal */
  onNativeDragStart(event: NativeDragEvent): void {
    if (event.eventPhase === EventPhase.AT_TARGET)
      this.nativeOnNativeDragStart(...this.placeOf(event), ...keysOf(event));
  }

  /** @internal */
  onNativeDragUpdate(event: NativeDragEvent): void {
    if (event.eventPhase === EventPhase.AT_TARGET)
      this.nativeOnNativeDragUpdate(...this.placeOf(event), ...keysOf(event));
  }

  /** @internal */
  onNativeDragComplete(event: NativeDragEvent): void {
    if (event.eventPhase === EventPhase.AT_TARGET)
      this.nativeOnNativeDragComplete(...this.placeOf(event), ...keysOf(event), event.dropAction);
  }
}
