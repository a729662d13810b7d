/*
 * Turns the options of a select box into a page and lets the user pick one. Options gather as XML
 * first, and show then writes that XML out once and loads it into a loader, so an option added
 * later is missing until the next show. The list gets its size when the page has loaded. A click
 * goes to the native side, and a callback from the owner is then asked to dismiss the list.
 * Whether m_activePopupWindow is null decides between window and stage throughout.
 */
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { QName } from '../../core/xml/QName';
import { XML } from '../../core/xml/XML';
import { StageAlign } from '../../display/stage/StageAlign';
import { StageScaleMode } from '../../display/stage/StageScaleMode';
import { NativeWindowBoundsEvent } from '../../events/device/desktopEvents';
import { StageOrientationEvent } from '../../events/device/StageOrientationEvent';
import { Event } from '../../events/Event';
import { as3, closure } from '../../kernel/class';
import { api, tag } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import { ApplicationDomain } from '../../system/ApplicationDomain';
import { NativeWindowSystemChrome, NativeWindowType } from '../window/constants';
import { NativeWindow } from '../window/NativeWindow';
import { NativeWindowInitOptions } from '../window/NativeWindowInitOptions';
import { HTMLLoader } from './HTMLLoader';
import { boxOfItems, classOfOption, listPage, styleOnStage, type Size } from './optionList';

/**
 * Becomes the window's least height in openWindow, and clampToActivePopupWindowLimits reads it
 * back from there.
 */
const MIN_POPUP_HEIGHT = 20;
const MIN_POPUP_WIDTH = 50;

/**
 * In each entry the first name is the type of the result, and the others are the types of the
 * arguments.
 */
const hooks = {
  nativeOnItemClicked: ['void', 'int'],
  nativeOnPopupClosed: ['void'],
  nativeModifyActiveWindowMinWidth: ['void', 'flash.display::NativeWindow', 'uint'],
  createHTMLLoader: ['flash.html::HTMLLoader'],
  nativeShowPopupControl: ['void'],
  nativeUpdatePopupControlMatrix: ['void'],
  nativeHidePopupControl: ['void'],
} as const;

/** The options of a page's select box, themselves a page: in a small window where there are windows, else over the stage. */
export class HTMLPopupWindow extends surface(Object, { hooks }) {
  static {
    const binding = {
      instance: 'HTMLPopupWindowObject',
      methods: 'IHTMLPopupWindowObject<HTMLPopupWindowObject>',
      cls: 'HTMLPopupWindowClass',
      construct: 'native',
    };
    as3(this, 'flash.html::HTMLPopupWindow', { final: true, meta: [api('661'), tag('native', binding)] });
  }

  /**
   * Kept from show until popupCompleteHandler, because the width asked for can be weighed against
   * the options only once the page has loaded.
   */
  private m_popupWindowWidth: uint = 0;
  private readonly m_ownerHtmlControl: HTMLLoader;
  /**
   * Stays null when the list lies over the stage.
   */
  private m_activePopupWindow: NativeWindow | null = null;
  /** @internal */
  readonly m_popupContent: XML;
  /**
   * Set from show to close, and so also the mark that a list is open.
   */
  private m_popupHtmlControl: HTMLLoader | null = null;
  /**
   * True only between the end of popupCompleteHandler and the first step of dismissing or closing.
   * It keeps updateSelectedItem away from a page that is not ready or is gone.
   */
  private m_allowSelectedItemUpdate = false;
  private readonly m_closePopupWindowIfNeededClosure: () => void;
  private readonly m_setDeactivateClosure: () => void;
  /**
   * The size measured at load, kept because onOrientationChange needs it again. NaN until the
   * first measurement.
   */
  private m_itemsWidth = NaN;
  private m_itemsHeight = NaN;

  constructor(owner: HTMLLoader, closePopupWindowIfNeeded: () => void, setDeactivate: () => void, fontSize: number) {
    super();
    this.m_ownerHtmlControl = strict(owner, HTMLLoader)!;
    this.m_closePopupWindowIfNeededClosure = closePopupWindowIfNeeded;
    this.m_setDeactivateClosure = setDeactivate;
    this.m_popupContent = listPage(Number(fontSize));
  }

  // --- Options -------------------------------------------------------------------------------------------------------

  /** @internal */
  addOption(label: string, index: int, selected: boolean, disabled: boolean, inGroup: boolean): void {
    // The id goes into script text below, so it is made an int first.
    const id = index | 0;
    this.addEntry(label, {
      id: String(id),
      style: 'white-space: nowrap',
      class: classOfOption(!!selected, !!disabled, !!inGroup),
      onclick: disabled ? '' : `onClickPopup( ${id} )`,
    });
    // Adds to the page's script: option 3 appends "selectedIndex = 3;". With several selected
    // options the last assignment wins. A disabled option leaves the index alone, though its class
    // is still told that it is selected.
    if (selected && !disabled) {
      const script = this.part('head', 'script');
      script.setChildren(`${script.toString()}selectedIndex = ${id};`);
    }
  }

  /** @internal */
  addGroupLabel(label: string, index: int, disabled: boolean): void {
    this.addEntry(label, { class: disabled ? 'DisabledGroupLabel' : 'GroupLabel', onclick: '' });
  }

  /** @internal */
  addSeparator(index: int): void {
    this.part('body', 'div').appendChild(new XML('<hr/>'));
  }

  /** Labels come from any page, and the list has the rights of the application: so they are texts, whatever they look like. */
  private addEntry(label: string, attributes: Readonly<Record<string, string>>): void {
    const entry = XML.__element(new QName('div'), as(label, String) ?? '');
    for (const [name, value] of Object.entries(attributes)) entry.__setAttribute(name, value);
    this.part('body', 'div').appendChild(entry);
  }

  /**
   * Gives the first element of that name in the section. The page from listPage must hold one, and
   * callers change it in place.
   */
  private part(section: string, name: string): XML {
    return this.m_popupContent.child(section)!.child(name).__iterator(true)[0] as XML;
  }

  // --- The list ------------------------------------------------------------------------------------------------------

  /** @internal */
  show(x: int, y: int, width: int): void {
    // Comes before the stage check, so an earlier list goes away even if no new one can open.
    this.close();
    const { stage } = this.m_ownerHtmlControl;
    if (!stage) return;
    this.m_popupWindowWidth = width >>> 0;
    const hasWindows = NativeWindow.isSupported;
    // A window is placed in screen coordinates, hence the conversion of x and y. Over the stage
    // they are not used here.
    if (hasWindows)
      this.openWindow((stage.nativeWindow as unknown as NativeWindow).globalToScreen(new Point(x | 0, y | 0)));
    const loader = (this.m_popupHtmlControl = this.createHTMLLoader() as HTMLLoader);
    const window = this.m_activePopupWindow;
    if (window) {
      window.stage.align = StageAlign.TOP_LEFT;
      window.stage.scaleMode = StageScaleMode.NO_SCALE;
      window.stage.addChild(loader);
    } else {
      loader.paintsDefaultBackground = false;
      // Must come before the listener below, which needs the loader to have a stage already.
      this.nativeShowPopupControl();
      this.nativeUpdatePopupControlMatrix();
      loader.stage!.addEventListener(StageOrientationEvent.ORIENTATION_CHANGE, closure(this, 'onOrientationChange'));
    }
    loader.runtimeApplicationDomain = ApplicationDomain.currentDomain;
    window?.addEventListener(Event.DEACTIVATE, closure(this, 'onDeactivate'));
    loader.addEventListener(Event.COMPLETE, closure(this, 'popupCompleteHandler'));
    // Has to be set before loadString. In the application sandbox this class can reach into the
    // page's window and document.
    loader.placeLoadStringContentInApplicationSandbox = true;
    loader.loadString(this.m_popupContent.toXMLString());
  }

  /**
   * The window is not shown yet: popupCompleteHandler makes it visible once it has its size.
   */
  private openWindow(place: Point): void {
    const options = new NativeWindowInitOptions();
    options.systemChrome = NativeWindowSystemChrome.NONE;
    options.type = NativeWindowType.LIGHTWEIGHT;
    options.transparent = options.minimizable = options.maximizable = false;
    options.resizable = true;
    const window = (this.m_activePopupWindow = new NativeWindow(options));
    window.x = place.x;
    window.y = place.y;
    window.alwaysInFront = true;
    this.nativeModifyActiveWindowMinWidth(window, MIN_POPUP_WIDTH);
    // Read after the hook has set the least width, so that writing it back changes the height
    // alone.
    const minSize = window.minSize as Point;
    minSize.y = MIN_POPUP_HEIGHT;
    window.minSize = minSize;
  }

  /**
   * Does nothing if no list is open, so nativeOnPopupClosed runs once for an open list. It runs
   * last, when both fields are already null.
   */
  close(): void {
    const loader = this.m_popupHtmlControl;
    if (!loader) return;
    this.m_allowSelectedItemUpdate = false;
    if (this.m_activePopupWindow) {
      this.m_activePopupWindow.close();
      this.m_activePopupWindow = null;
    } else {
      // Comes before the loader is hidden, while its stage can still be reached.
      loader.stage?.removeEventListener(StageOrientationEvent.ORIENTATION_CHANGE, closure(this, 'onOrientationChange'));
      this.nativeHidePopupControl();
    }
    this.m_popupHtmlControl = null;
    this.nativeOnPopupClosed();
  }

  isActive(): boolean {
    return !!(this.m_activePopupWindow as (NativeWindow & { active?: boolean }) | null)?.active;
  }

  /** @internal */
  updateSelectedItem(index: int): void {
    if (this.m_allowSelectedItemUpdate) this.page.updateSelectedIndexJS?.(index | 0);
  }

  /** The window of the list's page, as its scripts see it. */
  private get page(): any {
    return this.m_popupHtmlControl!.window;
  }

  private get itemsRoot(): HTMLElement {
    return this.page.document.getElementById('popupItemsRoot') as HTMLElement;
  }

  /** @internal Gives the list the size of its options. */
  popupCompleteHandler(event: Event): void {
    // The list may have been closed while its page was loading, and close does not remove this
    // listener.
    if (!this.m_popupHtmlControl) return;
    // The onclick text of the options calls this name.
    this.page.onClickPopup = closure(this, 'popupClickHandler');
    const items = this.itemsRoot;
    // Measured before the styles below change the layout. These sizes leave out the border, so it
    // is passed to boxOfItems separately.
    this.m_itemsWidth = items.scrollWidth;
    this.m_itemsHeight = items.scrollHeight;
    Object.assign(items.style, { position: 'static', left: 'auto', top: 'auto' });
    const window = this.m_activePopupWindow;
    window?.addEventListener(NativeWindowBoundsEvent.RESIZE, closure(this, 'onResize'));
    const measured = { width: this.m_itemsWidth, height: this.m_itemsHeight };
    const size = boxOfItems(measured, this.m_popupWindowWidth, this.popupItemsRootBorderSize());
    if (window) {
      const limits = this.clampToActivePopupWindowLimits(size.width, size.height);
      // Only width and height change, so the window stays where openWindow put it.
      const { bounds } = window;
      bounds.width = limits.width;
      bounds.height = limits.height;
      window.bounds = bounds;
      // Takes the size the window reports now, which may differ from the one asked for.
      this.setPopupHtmlControlSize(window.width, window.height);
    } else this.setPopupHtmlControlSize(size.width, size.height);
    this.m_allowSelectedItemUpdate = true;
    if (window) {
      window.visible = true;
      window.orderToFront();
    }
    if (this.m_ownerHtmlControl.stage?.nativeWindow) this.m_setDeactivateClosure();
  }

  /** @internal */
  popupClickHandler(index: int): void {
    // Removed first, so that losing focus during the click does not dismiss the list a second
    // time. A negative index dismisses without reporting a choice.
    this.m_activePopupWindow?.removeEventListener(Event.DEACTIVATE, closure(this, 'onDeactivate'));
    this.m_allowSelectedItemUpdate = false;
    if (index >= 0) this.nativeOnItemClicked(index | 0);
    this.doDismiss();
  }

  /** @internal */
  onDeactivate(event: Event): void {
    this.doDismiss();
  }

  /** @internal */
  onResize({ afterBounds }: NativeWindowBoundsEvent): void {
    this.setPopupHtmlControlSize(afterBounds!.width, afterBounds!.height);
  }

  /** @internal */
  onOrientationChange(event: Event): void {
    // The list's own size is unchanged; setPopupHtmlControlSize reads the new stage size itself.
    this.setPopupHtmlControlSize(this.m_itemsWidth, this.m_itemsHeight);
    this.nativeUpdatePopupControlMatrix();
  }

  /**
   * Closes nothing itself, but leaves that to the callback given to the constructor.
   */
  private doDismiss(): void {
    this.m_allowSelectedItemUpdate = false;
    if (this.m_ownerHtmlControl) this.m_closePopupWindowIfNeededClosure();
  }

  /** @internal */
  popupItemsRootBorderSize(): Point {
    const style = this.page.getComputedStyle(this.itemsRoot, '') as CSSStyleDeclaration;
    // parseFloat drops the unit, so "1px" gives 1, and a value that is no number counts as 0.
    // Borders of 1px on all sides give the point (2, 2).
    const border = (side: string): number => parseFloat(style.getPropertyValue(`border-${side}-width`)) || 0;
    return new Point(border('left') + border('right'), border('top') + border('bottom'));
  }

  /** @internal */
  clampToActivePopupWindowLimits(width: number, height: number): Rectangle {
    const window = this.m_activePopupWindow!;
    const [least, most] = [window.minSize as Point, window.maxSize!];
    // With a least width of 50, a width of 30 becomes 50. If the limits ever cross, the maximum
    // wins.
    const clamp = (size: number, min: number, max: number): number => Math.min(Math.max(size, min), max);
    return new Rectangle(0, 0, clamp(width, least.x, most.x), clamp(height, least.y, most.y));
  }

  /**
   * In a window the loader fills it and the border is taken off the list: a width of 200 with 1px
   * borders gives 198px. Over the stage the loader covers the whole stage, the width is ignored,
   * and styleOnStage places the list by its height.
   */
  private setPopupHtmlControlSize(width: int, height: int): void {
    const loader = this.m_popupHtmlControl!;
    const border = this.popupItemsRootBorderSize();
    const { style } = this.itemsRoot;
    if (this.m_activePopupWindow) {
      loader.width = width;
      loader.height = height;
      Object.assign(style, { width: `${width - border.x}px`, height: `${height - border.y}px` });
      return;
    }
    const { stageWidth, stageHeight } = loader.stage!;
    const stageSize: Size = { width: stageWidth, height: stageHeight };
    loader.width = stageWidth;
    loader.height = stageHeight;
    Object.assign(style, styleOnStage(height, stageSize, border));
    // Dims what lies around a list shorter than the stage. This shows through because the loader
    // paints no default background.
    if (height < stageHeight) this.page.document.body.style.backgroundColor = 'rgba(0, 0, 0, 0.30)';
  }
}
