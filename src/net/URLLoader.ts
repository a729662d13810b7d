/*
 * Wraps a `URLStream` and turns its bytes into `data` when a load ends. The constructor listens to
 * the stream. Progress events update the counts and end events fill `data`, and only then does
 * `__forward` dispatch the event from the loader, so a listener finds both up to date. `load` and
 * `close` merely pass the call to the stream, which drops a running load when another begins.
 */
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { HTTPStatusEvent } from '../events/loading/HTTPStatusEvent';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { ProgressEvent } from '../events/loading/ProgressEvent';
import { SecurityErrorEvent } from '../events/loading/SecurityErrorEvent';
import { as3, closure } from '../kernel/class';
import { sends } from '../kernel/metaTags';
import { strict } from '../kernel/types';
import { URLLoaderDataFormat } from './URLLoaderDataFormat';
import { URLRequest } from './URLRequest';
import { URLStream } from './URLStream';
import { URLVariables } from './URLVariables';

/** Loads what is behind an address as a text, as bytes or as variables. */
export class URLLoader extends EventDispatcher {
  static {
    as3(this, 'flash.net::URLLoader', {
      meta: [
        sends('httpResponseStatus', 'HTTPStatusEvent'),
        sends('httpStatus', 'HTTPStatusEvent'),
        sends('securityError', 'SecurityErrorEvent'),
        sends('ioError', 'IOErrorEvent'),
        sends('progress', 'ProgressEvent'),
        sends('complete', 'Event'),
        sends('open', 'Event'),
      ],
    });
  }

  /** The answer in the form that `dataFormat` names; that of a failed request too. */
  data: any = null;
  /**
   * Read only when a load ends, so it can still be changed while the load is running.
   */
  dataFormat: string = URLLoaderDataFormat.TEXT;
  bytesLoaded: uint = 0;
  bytesTotal: uint = 0;
  /** @internal */
  readonly _stream = new URLStream();

  constructor(request: URLRequest | null = null) {
    super();
    const asked = strict(request, URLRequest);
    const { _stream: stream } = this;
    stream.addEventListenerFirst(HTTPStatusEvent.HTTP_STATUS, closure(this, '__forward'));
    stream.addEventListenerFirst(ProgressEvent.PROGRESS, closure(this, '__onProgress'));
    // The three ends share one handler, so `data` is filled after a failure as well.
    for (const type of [Event.COMPLETE, IOErrorEvent.IO_ERROR, SecurityErrorEvent.SECURITY_ERROR])
      stream.addEventListenerFirst(type, closure(this, '__onEnd'));
    // Listeners added after the constructor still hear this load, unless `URLStream.sync` is set:
    // then it is over before the constructor returns.
    if (asked) this.load(asked);
  }

  load(request: URLRequest): void {
    this._stream.load(request);
  }

  close(): void {
    this._stream.close();
  }

  /** @internal */
  __forward(event: Event): void {
    // Without a target the event itself goes on, not a copy.
    event.target = null;
    this.dispatchEvent(event);
  }

  /** @internal */
  __onProgress(event: ProgressEvent): void {
    // The shift brings the count into the range of a `uint`: 4294967296 becomes 0.
    this.bytesLoaded = event.bytesLoaded >>> 0;
    this.bytesTotal = event.bytesTotal >>> 0;
    this.__forward(event);
  }

  /** @internal */
  __onEnd(event: Event): void {
    // The stream replaces this array when an answer comes. After an end without one it still holds
    // the bytes of the answer before.
    const bytes = this._stream._input;
    // Any format other than text and variables counts as binary and gets the stream's own array.
    // As variables, "a=1&b=2" becomes an object with the members `a` and `b`.
    if (this.dataFormat === URLLoaderDataFormat.TEXT) this.data = bytes.toString();
    else if (this.dataFormat !== URLLoaderDataFormat.VARIABLES) this.data = bytes;
    else if (bytes.length) this.data = new URLVariables(bytes.toString());
    this.__forward(event);
  }
}
