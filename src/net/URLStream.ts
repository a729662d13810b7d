import { ByteArray } from '../core/utils/ByteArray';
import { IDataInput } from '../core/utils/IDataInput';
import { Event } from '../events/Event';
import { HTTPStatusEvent } from '../events/loading/HTTPStatusEvent';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { ProgressEvent } from '../events/loading/ProgressEvent';
import { SecurityErrorEvent } from '../events/loading/SecurityErrorEvent';
import { as3 } from '../kernel/class';
import { e2e, Error, TypeError } from '../kernel/errors';
import { warn } from '../kernel/log';
import { sends } from '../kernel/metaTags';
import { scheduler } from '../kernel/scheduler';
import { strict } from '../kernel/types';
import { headersOf, httpRequestOf, type HTTPRequest } from './httpRequest';
import { ReceivedData } from './ReceivedData';
import { URLRequest } from './URLRequest';

/** The state of a request that has ended. */
const DONE = 4;

/**
 * Loads the bytes behind an address. They can be read when all have come.
 *
 * Each load ends with exactly one of "complete", "ioError" and "securityError", unless `close` or another `load` ends it:
 * then nothing more is heard of it.
 */
export class URLStream extends ReceivedData implements IDataInput {
  static {
    as3(this, 'flash.net::URLStream', {
      implements: [IDataInput],
      meta: [
        sends('progress', 'ProgressEvent'),
        sends('open', 'Event'),
        sends('ioError', 'IOErrorEvent'),
        sends('httpResponseStatus', 'HTTPStatusEvent'),
        sends('httpStatus', 'HTTPStatusEvent'),
        sends('securityError', 'SecurityErrorEvent'),
        sends('complete', 'Event'),
      ],
    });
  }

  /** Loads then end inside the call that begins them, and the page stands still meanwhile. */
  static sync: boolean = false;

  private _request: XMLHttpRequest | null = null;
  private _timeout: uint = 0;

  get objectEncoding(): uint {
    return this._input.objectEncoding;
  }
  set objectEncoding(value) {
    this._input.objectEncoding = value;
  }

  get endian(): string {
    return this._input.endian;
  }
  set endian(value) {
    this._input.endian = value;
  }

  get connected(): boolean {
    return false;
  }

  load(request: URLRequest): void {
    const asked = strict(request, URLRequest) ?? Error.throwError(TypeError, 2007, 'request');
    if (asked._url === null) Error.throwError(TypeError, 2007, 'url');
    this.close();
    const { sync } = URLStream;
    let send: () => void;
    try {
      const sent = httpRequestOf(asked);
      send = () => this.__send(sent, sync);
    } catch (thrown) {
      send = () => this.__fail(thrown);
    }
    if (sync) send();
    else this._timeout = scheduler.setTimeout(send);
  }

  close(): void {
    scheduler.clearTimeout(this._timeout);
    const request = this._request;
    this._request = null;
    if (!request) return;
    request.onreadystatechange = request.onprogress = null;
    request.abort();
  }

  private __send({ method, url, headers, body }: HTTPRequest, sync: boolean): void {
    const request = (this._request = new XMLHttpRequest());
    // What the page hears while it is hidden waits, so each message carries what it tells.
    const tell = scheduler.handler((message: () => void) => {
      if (this._request === request) message();
    });
    try {
      request.open(method, url, !sync);
      for (const [name, value] of headers) request.setRequestHeader(name, value);
      // Browsers give synchronous requests texts only. In this one every character is a byte.
      if (sync) request.overrideMimeType('text/plain; charset=x-user-defined');
      else request.responseType = 'arraybuffer';
      request.onprogress = ({ loaded, total }) => tell(() => this.__progressed(loaded, total));
      request.onreadystatechange = () => {
        const { readyState, status } = request;
        tell(readyState === DONE ? () => this.__finish(request, url) : () => this.__tellStatus(status));
      };
      request.send(body);
    } catch (thrown) {
      this.close();
      this.__fail(thrown);
    }
  }

  private __finish(request: XMLHttpRequest, url: string): void {
    const { status } = request;
    this.__tellStatus(status, request.getAllResponseHeaders());
    // A listener may have ended the load.
    if (this._request !== request) return;
    // Without an answer the last one stays.
    if (request.response !== null) this.__take(bytesOf(request));
    const isLoaded = status >= 200 && status < 300;
    if (isLoaded) this.__progressed(this._input.length, this._input.length);
    if (this._request !== request) return;
    this._request = null;
    if (isLoaded) this.dispatchEvent(new Event(Event.COMPLETE));
    else if (status === 0) {
      // The page may not read what is there, or nothing is there at all. Browsers don't tell which.
      warn(`${url} can't be had. That comes as "securityError": who only listens to "ioError" hears nothing.`);
      this.dispatchEvent(new SecurityErrorEvent(SecurityErrorEvent.SECURITY_ERROR));
    } else this.dispatchEvent(new IOErrorEvent(IOErrorEvent.IO_ERROR));
  }

  /** Each answer has an array of its own: whoever still holds the last one keeps it as it was. */
  private __take(bytes: Uint8Array<ArrayBuffer>): void {
    const { endian, objectEncoding } = this._input;
    this._input = Object.assign(new ByteArray(), { endian, objectEncoding }).__wrap(bytes);
  }

  private __tellStatus(status: int, headers = ''): void {
    const event = new HTTPStatusEvent(HTTPStatusEvent.HTTP_STATUS, false, false, status);
    event.responseHeaders = headersOf(headers);
    this.dispatchEvent(event);
  }

  private __progressed(loaded: uint, total: uint): void {
    this.dispatchEvent(new ProgressEvent(ProgressEvent.PROGRESS, false, false, loaded, total));
  }

  private __fail(thrown: unknown): void {
    this.dispatchEvent(new IOErrorEvent(IOErrorEvent.IO_ERROR, false, false, e2e(thrown).message));
  }
}

function bytesOf({ responseType, response }: XMLHttpRequest): Uint8Array<ArrayBuffer> {
  if (responseType === 'arraybuffer') return new Uint8Array(response as ArrayBuffer);
  return Uint8Array.from(response as string, character => character.charCodeAt(0));
}
