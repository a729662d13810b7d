import type { ByteArray } from '../../core/utils/ByteArray';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { ProgressEvent } from '../../events/loading/ProgressEvent';
import { UncaughtErrorEvents } from '../../events/loading/UncaughtErrorEvents';
import { getBaseURL } from '../../kernel/baseAddress';
import { as3 } from '../../kernel/class';
import { project } from '../../kernel/project';
import { scheduler } from '../../kernel/scheduler';
import type { ApplicationDomain } from '../../system/ApplicationDomain';
import { Bitmap } from '../Bitmap';
import type { DisplayObject } from '../DisplayObject';
import type { Loader } from './Loader';

/** What is known about a loaded movie or picture, and the events of its loading. */
export class LoaderInfo extends EventDispatcher {
  static {
    as3(this, 'flash.display::LoaderInfo');
  }

  private static readonly _uncaughtErrorEvents = new UncaughtErrorEvents();

  _url: string | null = null;
  _content: DisplayObject | null = null;
  _contentType: string | null = null;
  _loader: Loader | null = null;
  /** 1 for the document of the stage, which has no loader to show. */
  _loaderInternal: int = 0;
  _bytes: ByteArray | null = null;
  /** The counts only grow, also from one load to the next. */
  _bytesLoaded: uint = 0;
  _bytesTotal: uint = 0;
  _swfVersion: uint = 40;
  _frameRate: number = 60;
  _actionScriptVersion: uint = 3;
  _parameters: object = Object.create(null);
  _applicationDomain: ApplicationDomain | null = null;
  /** @internal Grows with each unload: what is still to be told of an earlier load is dropped. */
  __load: int = 0;

  constructor() {
    super();
  }

  static getLoaderInfoByDefinition(object: object): LoaderInfo | null {
    return null;
  }

  /** Where the application lies, as if it were a movie itself. */
  get loaderURL(): string {
    const base = (getBaseURL() ?? location.href).replace(/\\/g, '/');
    return `${base}${base.endsWith('/') ? '' : '/'}${project.name || 'App'}.swf`;
  }

  get url(): string | null {
    return this._url;
  }

  get isURLInaccessible(): boolean {
    return true;
  }

  get bytesLoaded(): uint {
    return this._bytesLoaded;
  }

  get bytesTotal(): uint {
    return this._bytesTotal;
  }

  get swfVersion(): uint {
    return this._swfVersion;
  }

  get actionScriptVersion(): uint {
    return this._actionScriptVersion;
  }

  get frameRate(): number {
    return this._frameRate;
  }

  get parameters(): object {
    return this._parameters;
  }

  get contentType(): string | null {
    return this._contentType;
  }

  get content(): DisplayObject | null {
    return this._content;
  }

  get bytes(): ByteArray | null {
    return this._bytes;
  }

  get applicationDomain(): ApplicationDomain | null {
    return this._applicationDomain;
  }

  /** The size that the movie or picture was made in. */
  get width(): number {
    return this.__measured().width;
  }

  get height(): number {
    return this.__measured().height;
  }

  private __measured(): { readonly width: number; readonly height: number } {
    const { _content: content, _loader: loader } = this;
    if (!content) return NOTHING;
    return (
      loader?._swf?.frameSize ?? (content instanceof Bitmap && content._bitmapData ? content._bitmapData : content)
    );
  }

  get sharedEvents(): EventDispatcher {
    return this;
  }

  get parentSandboxBridge(): object | null {
    return null;
  }
  set parentSandboxBridge(value: object | null) {}

  get childSandboxBridge(): object | null {
    return null;
  }
  set childSandboxBridge(value: object | null) {}

  get sameDomain(): boolean {
    return false;
  }

  get childAllowsParent(): boolean {
    return true;
  }

  get parentAllowsChild(): boolean {
    return true;
  }

  get loader(): Loader | null {
    return this._loaderInternal ? null : this._loader;
  }

  /** The same for everything that is loaded. */
  get uncaughtErrorEvents(): UncaughtErrorEvents {
    return LoaderInfo._uncaughtErrorEvents;
  }

  /**
   * @internal Sends an event about a load, the present one unless another is given. While the page is hidden it waits, and it
   * is dropped when the load has been unloaded before it goes out.
   */
  __report(event: Event, load: int = this.__load): void {
    scheduler.handler(() => {
      if (load === this.__load) this.dispatchEvent(event);
    })();
  }

  /** @internal */
  __setProgress(loaded: uint, total: uint): void {
    if (loaded <= this._bytesLoaded && total <= this._bytesTotal) return;
    this._bytesLoaded = Math.max(loaded, this._bytesLoaded);
    this._bytesTotal = Math.max(total, this._bytesTotal);
    this.__report(new ProgressEvent(ProgressEvent.PROGRESS, false, false, this._bytesLoaded, this._bytesTotal));
  }

  /** @internal The root of the movie is about to be built. */
  __contentConstruct(): void {
    this.__report(new Event(Event.CONSTRUCT));
  }

  /** @internal */
  __contentComplete(load: int = this.__load): void {
    if (load !== this.__load) return;
    this.__setProgress(this._bytesTotal, this._bytesTotal);
    this.__report(new Event(Event.INIT), load);
    this.__report(new Event(Event.COMPLETE), load);
  }

  override toString(): string {
    return '[object LoaderInfo]';
  }
}

const NOTHING = { width: 0, height: 0 };
