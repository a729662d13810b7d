import { ByteArray } from '../../core/utils/ByteArray';
import { Event } from '../../events/Event';
import { HTTPStatusEvent } from '../../events/loading/HTTPStatusEvent';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { ProgressEvent } from '../../events/loading/ProgressEvent';
import { SecurityErrorEvent } from '../../events/loading/SecurityErrorEvent';
import { AVHTTPStatusEvent } from '../../events/media/mediaEvents';
import { as3, closure, type Fn } from '../../kernel/class';
import { strict } from '../../kernel/types';
import { URLLoader } from '../../net/URLLoader';
import { URLLoaderDataFormat } from '../../net/URLLoaderDataFormat';
import { URLRequest } from '../../net/URLRequest';
import { URLStream } from '../../net/URLStream';
import { URLVariables } from '../../net/URLVariables';

/** Would load with the player of segmented streams, which there is none of. */
export class AVURLStream extends URLStream {
  static {
    as3(this, 'flash.media::AVURLStream');
  }

  override load(request: URLRequest): void {
    strict(request, URLRequest);
  }

  set cookieHeader(value: string) {}
}

/** Told only when somebody listens for them. */
const statusEvents: readonly string[] = [
  HTTPStatusEvent.HTTP_RESPONSE_STATUS,
  AVHTTPStatusEvent.AV_HTTP_RESPONSE_STATUS,
];

export class AVURLLoader extends URLLoader {
  static {
    as3(this, 'flash.media::AVURLLoader');
  }

  stream: AVURLStream = new AVURLStream();

  constructor(request: URLRequest | null = null) {
    const asked = strict(request, URLRequest);
    super();
    const { stream } = this;
    for (const type of [Event.OPEN, SecurityErrorEvent.SECURITY_ERROR, HTTPStatusEvent.HTTP_STATUS])
      stream.addEventListener(type, closure(this, '__forward'));
    stream.addEventListener(ProgressEvent.PROGRESS, closure(this, '__onProgress'));
    for (const type of [IOErrorEvent.IO_ERROR, Event.COMPLETE])
      stream.addEventListener(type, closure(this, '__onComplete'));
    if (asked) this.load(asked);
  }

  override addEventListener(
    type: string,
    listener: Fn,
    useCapture: boolean = false,
    priority: int = 0,
    useWeakReference: boolean = false,
  ): void {
    super.addEventListener(type, listener, useCapture, priority, useWeakReference);
    if (statusEvents.includes(type)) this.stream.addEventListener(type, closure(this, '__forward'));
  }

  override load(request: URLRequest): void {
    this.stream.load(request);
  }

  override close(): void {
    this.stream.close();
  }

  set cookieHeader(value: string) {
    this.stream.cookieHeader = value;
  }

  /** @internal */
  __onComplete(event: Event): void {
    const bytes = new ByteArray();
    this.stream.readBytes(bytes);
    const { BINARY, VARIABLES } = URLLoaderDataFormat;
    if (this.dataFormat === BINARY) this.data = bytes;
    else if (this.dataFormat === VARIABLES && bytes.length) this.data = new URLVariables(bytes.toString());
    else this.data = bytes.toString();
    this.dispatchEvent(event);
  }
}
