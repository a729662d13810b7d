import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { ProgressEvent } from '../events/ProgressEvent';
import { UncaughtErrorEvents } from '../events/UncaughtErrorEvents';
import { as3 } from '../kernel/class';
import type { DisplayObject } from './DisplayObject';

/** Being written: what is known about a loaded movie or picture. */
export class LoaderInfo extends EventDispatcher {
  static {
    as3(this, 'flash.display::LoaderInfo');
  }

  private static readonly _uncaughtErrorEvents = new UncaughtErrorEvents();

  _content: DisplayObject | null = null;
  _contentType: string | null = null;
  /** 1 for the document of the stage, which has no loader to show. */
  _loaderInternal: int = 0;
  _bytesLoaded: uint = 0;
  _bytesTotal: uint = 0;
  _frameRate: number = 60;
  _parameters: object = Object.create(null);
  _applicationDomain: object | null = null;

  get content(): DisplayObject | null {
    return this._content;
  }

  get contentType(): string | null {
    return this._contentType;
  }

  get bytesLoaded(): uint {
    return this._bytesLoaded;
  }

  get bytesTotal(): uint {
    return this._bytesTotal;
  }

  get frameRate(): number {
    return this._frameRate;
  }

  get parameters(): object {
    return this._parameters;
  }

  get applicationDomain(): object | null {
    return this._applicationDomain;
  }

  get uncaughtErrorEvents(): UncaughtErrorEvents {
    return LoaderInfo._uncaughtErrorEvents;
  }

  /** @internal */
  __setProgress(loaded: uint, total: uint): void {
    if (loaded <= this._bytesLoaded && total <= this._bytesTotal) return;
    this._bytesLoaded = Math.max(loaded, this._bytesLoaded);
    this._bytesTotal = Math.max(total, this._bytesTotal);
    const { PROGRESS } = ProgressEvent;
    this.dispatchEventAsync(new ProgressEvent(PROGRESS, false, false, this._bytesLoaded, this._bytesTotal));
  }

  /** @internal */
  __contentComplete(): void {
    this.__setProgress(this._bytesTotal, this._bytesTotal);
    this.dispatchEventAsync(new Event(Event.INIT));
    this.dispatchEventAsync(new Event(Event.COMPLETE));
  }

  override toString(): string {
    return '[object LoaderInfo]';
  }
}
