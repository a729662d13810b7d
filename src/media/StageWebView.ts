import { Rectangle } from '../core/geom/Rectangle';
import { Stage } from '../display/Stage';
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { Error } from '../kernel/errors';
import { api, native, sends } from '../kernel/metaTags';
import { pixelRatio } from '../kernel/pixelRatio';
import { as, strict } from '../kernel/types';
import { isRefused } from '../net/navigateToURL';
import { BitmapData } from '../render2d/bitmap/BitmapData';

/** What the frames of web pages lie above. */
const FIRST_Z_INDEX = 33;

/**
 * A web page in a frame over the stage. Its place and size are in pixels of the page, from the corner of the stage. Of pages from
 * elsewhere the browser tells nothing, and they can't be moved through their history.
 */
export class StageWebView extends EventDispatcher {
  static {
    as3(this, 'flash.media::StageWebView', {
      final: true,
      meta: [
        api('669'),
        native('StageWebViewObject', 'StageWebViewClass', { construct: 'check' }),
        sends('focusOut', 'FocusEvent'),
        sends('focusIn', 'FocusEvent'),
        sends('error', 'ErrorEvent'),
        sends('complete', 'Event'),
        sends('locationChanging', 'LocationChangeEvent'),
        sends('locationChange', 'LocationChangeEvent'),
      ],
      memberMeta: {
        drawViewPortToBitmapData: [api('671')],
        mediaPlaybackRequiresUserAction: [api('713'), api('713')],
      },
    });
  }

  private static sID: int = 0;

  private readonly __id: int = StageWebView.sID++;
  private __stage: Stage | null = null;
  private __viewport: Rectangle | null = null;
  private __mediaPlaybackRequiresUserAction: boolean;
  private __iframe: HTMLIFrameElement | null = null;
  private __iframeURL: string | null = null;
  private __connected = false;
  private __invalid = false;

  // Reflection tells of the first parameter only.
  constructor(useNative: boolean = false, ...[mediaPlaybackRequiresUserAction = true]: [boolean?]) {
    super();
    this.__mediaPlaybackRequiresUserAction = !!mediaPlaybackRequiresUserAction;
  }

  static get isSupported(): boolean {
    return true;
  }

  // --- Pages ---------------------------------------------------------------------------------------------------------

  loadURL(url: string): void {
    const address = as(url, String);
    if (address === null || !isRefused(address, true)) this.__load(address);
  }

  loadString(text: string, mimeType: string = 'text/html'): void {
    const type = as(mimeType, String) ?? '';
    const charset = /;\s*charset=/i.test(type) ? '' : ';charset=utf-8';
    this.__load(URL.createObjectURL(new Blob([as(text, String) ?? ''], { type: type && type + charset })));
  }

  stop(): void {
    this.__window?.stop();
  }

  reload(): void {
    if (this.__iframe && this.__iframeURL !== null) this.__iframe.src = this.__iframeURL;
  }

  historyBack(): void {
    this.__window?.history.back();
  }

  historyForward(): void {
    this.__window?.history.forward();
  }

  /** Takes the page away for good. */
  dispose(): void {
    this.stop();
    this.__disconnect();
    this.__viewport = this.__iframe = this.__iframeURL = this.__stage = null;
    this.__invalid = true;
  }

  assignFocus(direction: string = 'none'): void {
    this.__window?.document.body.focus();
  }

  /** A page can't be drawn into a picture. */
  drawViewPortToBitmapData(bitmap: BitmapData): void {
    strict(bitmap, BitmapData);
  }

  get isHistoryBackEnabled(): boolean {
    return true;
  }

  get isHistoryForwardEnabled(): boolean {
    return true;
  }

  get location(): string {
    if (this.__window) return this.__window.location.href;
    return (this.__connected && this.__iframeURL) || 'about:blank';
  }

  get title(): string {
    return this.__window?.document.title ?? '';
  }

  // --- The place -----------------------------------------------------------------------------------------------------

  get viewPort(): Rectangle | null {
    return this.__viewport && this.__viewport.clone();
  }
  set viewPort(value: Rectangle | null) {
    const viewport = strict(value, Rectangle);
    if (!viewport) this.__disconnect();
    this.__viewport = viewport && viewport.clone();
    if (viewport) this.__show();
  }

  get stage(): Stage | null {
    return this.__stage;
  }
  set stage(value: Stage | null) {
    const stage = strict(value, Stage);
    if (stage !== this.__stage) this.__disconnect();
    this.__stage = stage;
    if (stage) this.__show();
  }

  get mediaPlaybackRequiresUserAction(): boolean {
    return this.__mediaPlaybackRequiresUserAction;
  }
  set mediaPlaybackRequiresUserAction(value: boolean) {
    this.__mediaPlaybackRequiresUserAction = !!value;
  }

  override toString(): string {
    return '[object StageWebView]';
  }

  // --- The frame -----------------------------------------------------------------------------------------------------

  /** The window of a page that the browser lets us reach. */
  private get __window(): Window | null | undefined {
    return this.__iframe?.contentDocument && this.__iframe.contentWindow;
  }

  private __load(address: string | null): void {
    this.__createElement();
    this.__iframeURL = address;
    this.reload();
  }

  private __show(): void {
    this.__createElement();
    if (this.__connected) this.__updateViewport();
    else this.__connect();
  }

  private __createElement(): void {
    if (this.__invalid) throw new Error();
    if (!this.__stage || !this.__viewport || this.__iframe) return;
    this.__iframe = document.createElement('iframe');
    Object.assign(this.__iframe.style, {
      background: 'white',
      border: '0',
      position: 'absolute',
      zIndex: String(FIRST_Z_INDEX + this.__id),
      transformOrigin: 'left top',
    });
    this.__iframe.onload = () => this.__contentComplete();
  }

  private __connect(): void {
    if (!this.__stage || !this.__viewport || !this.__iframe) return;
    this.__connected = true;
    this.__stage.__stageWebViews.push(this);
    this.__updateViewport();
    this.__stage.__getBodyInternal().append(this.__iframe);
  }

  private __disconnect(): void {
    if (!this.__connected) return;
    const views = this.__stage!.__stageWebViews;
    views.splice(views.indexOf(this), 1);
    this.__iframe!.remove();
    this.__connected = false;
  }

  private __updateViewport(): void {
    const { width, height } = this.__viewport!;
    this.__iframe!.width = String(width);
    this.__iframe!.height = String(height);
    this.__updateTransform();
  }

  /** @internal Follows the stage, which has moved on the page. */
  __updateTransform(): void {
    const { tx, ty } = this.__stage!.__internal.transform._matrix;
    const { x, y } = this.__viewport!;
    const ratio = pixelRatio();
    this.__iframe!.style.transform = `matrix(1,0,0,1,${x + tx / ratio},${y + ty / ratio})`;
  }

  private __contentComplete(): void {
    this.dispatchEventAsync(new Event(Event.COMPLETE));
  }
}
