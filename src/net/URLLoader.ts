import { ByteArray } from '../core/utils/ByteArray';
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { ProgressEvent } from '../events/loading/ProgressEvent';
import { SecurityErrorEvent } from '../events/loading/SecurityErrorEvent';
import { absoluteURL } from '../kernel/baseAddress';
import type { URLRequest } from './URLRequest';

/**
 * Being written, and not registered before it is whole: loads the bytes behind an address. Methods, headers, bodies and the
 * other data formats are missing.
 */
export class URLLoader extends EventDispatcher {
  dataFormat: string = 'binary';
  data: ByteArray | null = null;
  bytesLoaded: uint = 0;
  bytesTotal: uint = 0;
  private request: XMLHttpRequest | null = null;

  constructor() {
    super();
  }

  load({ _url }: URLRequest): void {
    this.close();
    const request = (this.request = new XMLHttpRequest());
    request.open('GET', absoluteURL(_url!));
    request.responseType = 'arraybuffer';
    request.onprogress = ({ loaded, total }) => this.__progressed(loaded, total);
    request.onload = () => this.__loaded(request);
    // The page may not read what is there, or nothing is there at all. Browsers don't tell which.
    request.onerror = () => this.dispatchEventAsync(new SecurityErrorEvent(SecurityErrorEvent.SECURITY_ERROR));
    request.send();
  }

  /** Nothing more is heard of the load. */
  close(): void {
    const { request } = this;
    if (!request) return;
    request.onprogress = request.onload = request.onerror = null;
    request.abort();
    this.request = null;
  }

  private __progressed(loaded: uint, total: uint): void {
    this.bytesLoaded = loaded;
    this.bytesTotal = total;
    this.dispatchEventAsync(new ProgressEvent(ProgressEvent.PROGRESS, false, false, loaded, total));
  }

  private __loaded({ status, response }: XMLHttpRequest): void {
    this.request = null;
    if (status < 200 || status > 299) {
      const text = `The server answers ${status}.`;
      this.dispatchEventAsync(new IOErrorEvent(IOErrorEvent.IO_ERROR, false, false, text));
      return;
    }
    this.data = new ByteArray().__fromArrayBuffer(response as ArrayBuffer);
    this.__progressed(this.data.length, this.data.length);
    this.dispatchEventAsync(new Event(Event.COMPLETE));
  }
}
