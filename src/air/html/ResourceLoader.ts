import { ByteArray } from '../../core/utils/ByteArray';
import { Loader } from '../../display/loading/Loader';
import { Event } from '../../events/Event';
import type { EventDispatcher } from '../../events/EventDispatcher';
import type { ErrorEvent } from '../../events/loading/ErrorEvent';
import { HTTPStatusEvent } from '../../events/loading/HTTPStatusEvent';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { ProgressEvent } from '../../events/loading/ProgressEvent';
import { SecurityErrorEvent } from '../../events/loading/SecurityErrorEvent';
import { as3, closure } from '../../kernel/class';
import { api, native, tag } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { strict } from '../../kernel/types';
import { navigateToURL } from '../../net/navigateToURL';
import { URLRequest } from '../../net/URLRequest';
import { URLRequestHeader } from '../../net/URLRequestHeader';
import { URLStream } from '../../net/URLStream';
import { Capabilities } from '../../system/Capabilities';
import { HTMLLoader } from './HTMLLoader';

const LOAD_SWF_HEADER = 'x-adobe-load-swf';
const LOCATION_HEADER = 'location';
const REFERER = 'app:/';
const OK = 200;
/** Schemes that a stream can load, of which web views get only a part. */
const streamed = ['http:', 'https:', 'app:', 'app-storage:', 'about:', 'ftp:'];
const own = ['app:', 'app-storage:'];
const redirections = [301, 302, 303, 306];
/** What requests of applications carry beyond those of pages. */
const attributes = ['userAgent', 'manageCookies', 'useCache', 'cacheResponse', 'authenticate'];

type Handler =
  | (`on${'' | 'File' | 'LoadSWF'}${'Complete' | 'Error'}` & keyof ResourceLoader)
  | 'onProgress'
  | 'onFileProgress'
  | 'onHTTPStatus'
  | 'onFileHTTPStatus';
type Handlers = readonly (readonly [type: string, handler: Handler])[];
const fileHandlers: Handlers = [
  [Event.COMPLETE, 'onFileComplete'],
  [HTTPStatusEvent.HTTP_RESPONSE_STATUS, 'onFileHTTPStatus'],
  [IOErrorEvent.IO_ERROR, 'onError'],
  [ProgressEvent.PROGRESS, 'onFileProgress'],
  [SecurityErrorEvent.SECURITY_ERROR, 'onError'],
];
const movieHandlers: Handlers = [
  [Event.COMPLETE, 'onLoadSWFComplete'],
  [IOErrorEvent.IO_ERROR, 'onLoadSWFError'],
  [SecurityErrorEvent.SECURITY_ERROR, 'onError'],
];
const streamHandlers: Handlers = [
  [Event.COMPLETE, 'onComplete'],
  [HTTPStatusEvent.HTTP_RESPONSE_STATUS, 'onHTTPStatus'],
  [IOErrorEvent.IO_ERROR, 'onError'],
  [ProgressEvent.PROGRESS, 'onProgress'],
  [SecurityErrorEvent.SECURITY_ERROR, 'onError'],
];

const hooks = {
  nativeInit: ['void', 'Function', 'Function'],
  nativeReceivedResponse: ['void', 'int', 'Array', 'String'],
  nativeReceivedData: ['void', 'flash.utils::ByteArray'],
  nativeReceivedRawDataURLBuffer: ['void', 'flash.utils::ByteArray', 'Boolean'],
  nativeReceivedAllData: ['void'],
  nativeDidFail: ['void', 'String'],
  nativeReceivedRedirect: ['flash.net::URLRequest', 'flash.net::URLRequest', 'int', 'Array', 'String'],
  nativeCanLoadDataURL: ['Boolean'],
  nativeIsSynchronous: ['Boolean'],
  nativeIsPlatformAIR20: ['Boolean'],
  nativeCopySynchronousAttribute: ['void', 'flash.net::URLRequest', 'flash.net::URLRequest'],
  nativeReleaseClient: ['void', 'Boolean'],
} as const;

const schemeOf = (url: string | null): string => /^[\w+.-]+:/.exec(url ?? '')?.[0].toLowerCase() ?? '';
const headerNamed = (name: string, headers: readonly unknown[]): URLRequestHeader | undefined =>
  headers.map(header => strict(header, URLRequestHeader)!).find(header => header.name?.toLowerCase() === name);

/** Loads what a page of an `HTMLLoader` needs, and tells the page's engine, which there is none of, each thing once. */
export class ResourceLoader extends surface(Object, { hooks }) {
  static {
    as3(this, 'flash.html::ResourceLoader', {
      meta: [api('661'), native('HTMLResourceLoaderObject', 'HTMLResourceLoaderClass', { construct: 'native' })],
      memberMeta: { detachURLStream: [tag('cppcall', {})] },
    });
  }

  private m_URLRequest: URLRequest;
  private m_URLStream: URLStream | null = null;
  private m_loader: Loader | null = null;
  private m_handlers: Handlers = [];
  private m_receivedResponse = false;
  private m_receivedAllData = false;
  private m_clientReleased = false;

  constructor(request: URLRequest, htmlControl: HTMLLoader | null, isStageWebViewRequest: boolean = false) {
    super();
    strict(htmlControl, HTMLLoader);
    this.m_URLRequest = strict(request, URLRequest)!;
    this.nativeInit(closure(this, 'cancel'), closure(this, this.prepare(!!isStageWebViewRequest)));
  }

  /** Chooses how to load the request, and answers the method that begins it. */
  private prepare(isForWebView: boolean): 'startMailTo' | 'startData' | 'startFile' | 'startLoadSWF' | 'start' {
    const request = this.m_URLRequest;
    const scheme = schemeOf(request.url);
    if (scheme === 'mailto:') return 'startMailTo';
    if (scheme === 'data:') return 'startData';
    if (
      scheme !== 'file:' &&
      scheme === 'app:' &&
      !isForWebView &&
      headerNamed(LOAD_SWF_HEADER, request.requestHeaders)
    ) {
      this.m_loader = new Loader();
      this.listen(movieHandlers);
      return 'startLoadSWF';
    }
    this.m_URLStream = new URLStream();
    if (scheme === 'file:') {
      this.listen(fileHandlers);
      return 'startFile';
    }
    if (!streamed.includes(scheme) || (isForWebView && own.includes(scheme))) request.url = 'about:blank';
    else if (this.nativeIsPlatformAIR20()) addLanguage(request.requestHeaders);
    this.listen(streamHandlers);
    return 'start';
  }

  private get source(): EventDispatcher | null {
    return this.m_URLStream ?? this.m_loader?.contentLoaderInfo ?? null;
  }

  private listen(handlers: Handlers): void {
    this.m_handlers = handlers;
    for (const [type, handler] of handlers) this.source!.addEventListener(type, closure(this, handler));
  }

  // --- Beginnings ----------------------------------------------------------------------------------------------------

  /** @internal */
  start(): void {
    this.m_URLStream!.load(this.m_URLRequest);
  }

  /** @internal */
  startMailTo(): void {
    navigateToURL(this.m_URLRequest, '_self');
    this.receivedAllData();
    this.releaseClient(true);
  }

  /** @internal */
  startLoadSWF(): void {
    this.m_loader!.load(this.m_URLRequest);
  }

  /** @internal Files have no queries. */
  startFile(): void {
    const request = this.m_URLRequest;
    const [path, query] = (request.url ?? '').split('?', 2);
    if (query === undefined) return this.m_URLStream!.load(request);
    const copy = new URLRequest(path);
    this.nativeCopySynchronousAttribute(copy, request);
    const { contentType, data, method, requestHeaders } = request;
    this.m_URLStream!.load(Object.assign(copy, { contentType, data, method, requestHeaders }));
  }

  /** @internal Hands over the contents of a data address as they are written. */
  startData(): void {
    const { url } = this.m_URLRequest;
    if (this.nativeIsSynchronous()) return this.didFail();
    const comma = url!.indexOf(',');
    if (!this.nativeCanLoadDataURL() || comma < 0) return void setTimeout(() => this.didFail(), 1);
    const isBase64 = url!
      .slice(0, comma + 1)
      .toLowerCase()
      .includes(';base64,');
    const bytes = new ByteArray();
    bytes.writeUTFBytes(url!.slice(comma + 1));
    setTimeout(() => {
      this.nativeReceivedRawDataURLBuffer(bytes, isBase64);
      this.nativeReceivedAllData();
      this.releaseClient(true);
    }, 1);
  }

  // --- What the engine is told ---------------------------------------------------------------------------------------

  /** @internal */
  receivedResponse(status: int, headers: unknown[], url: string | null): void {
    if (this.m_receivedResponse) return;
    this.nativeReceivedResponse(status, headers, url);
    this.m_receivedResponse = true;
  }

  private readData(): void {
    const stream = this.m_URLStream!;
    if (this.m_receivedAllData || !stream.bytesAvailable) return;
    const bytes = new ByteArray();
    stream.readBytes(bytes);
    this.nativeReceivedData(bytes);
  }

  private receivedAllData(): void {
    if (this.m_receivedAllData) return;
    this.m_receivedAllData = true;
    this.nativeReceivedAllData();
  }

  private didFail(): void {
    this.nativeDidFail(this.m_URLRequest.url);
    this.releaseClient(true);
  }

  private releaseClient(isDone: boolean): void {
    if (this.m_clientReleased) return;
    this.m_clientReleased = true;
    if (isDone) this.nativeReleaseClient(true);
  }

  cancel(): void {
    this.m_URLStream?.close();
    this.m_loader?.close();
    this.detachURLStream();
  }

  /** @internal The engine wants to hear no more. */
  detachURLStream(): void {
    this.m_receivedAllData = true;
    this.releaseClient(false);
    for (const [type, handler] of this.m_handlers) this.source!.removeEventListener(type, closure(this, handler));
  }

  // --- What happens to the load --------------------------------------------------------------------------------------

  private end(): void {
    this.receivedAllData();
    this.releaseClient(true);
  }

  /** @internal */
  onProgress(event: ProgressEvent): void {
    if (this.m_receivedAllData || !this.m_URLStream!.bytesAvailable) return;
    this.receivedResponse(OK, [], this.m_URLRequest.url);
    this.readData();
  }

  /** @internal */
  onComplete(event: Event): void {
    this.receivedResponse(OK, [], this.m_URLRequest.url);
    this.readData();
    this.end();
  }

  /** @internal */
  onFileComplete(event: Event): void {
    const length = new URLRequestHeader('Content-Length', String(this.m_URLStream!.bytesAvailable));
    this.receivedResponse(0, [length], this.m_URLRequest.url);
    this.readData();
    this.end();
  }

  /** @internal Files are there or not: the end tells it. */
  onFileHTTPStatus(event: HTTPStatusEvent): void {}

  /** @internal */
  onFileProgress(event: ProgressEvent): void {}

  /** @internal */
  onLoadSWFComplete(event: Event): void {
    this.receivedResponse(0, [new URLRequestHeader('Content-Length', '0')], this.m_URLRequest.url);
    this.end();
  }

  /** @internal */
  onLoadSWFError(event: ErrorEvent): void {
    this.receivedResponse(0, [], this.m_URLRequest.url);
    this.end();
  }

  /** @internal */
  onError(event: ErrorEvent): void {
    this.didFail();
  }

  /** @internal */
  onHTTPStatus(event: HTTPStatusEvent): void {
    const headers: unknown[] = event.responseHeaders ?? [];
    if (!redirections.includes(event.status)) return this.receivedResponse(event.status, headers, event.responseURL);
    const location = headerNamed(LOCATION_HEADER, headers)?.value;
    const target = location ? new URL(location, this.m_URLRequest.url ?? undefined).href : null;
    const isOutside = target !== null && ['http:', 'https:'].includes(schemeOf(target));
    const next =
      isOutside &&
      (this.nativeReceivedRedirect(
        ResourceLoader.makeRequestForRedirect(this.m_URLRequest, target),
        300,
        headers,
        target,
      ) as URLRequest | null);
    if (next) {
      this.m_URLStream!.load(next);
      this.m_URLRequest = next;
    } else this.didFail();
  }

  /** @internal */
  static makeRequestForRedirect(request: URLRequest, location: string): URLRequest {
    const next: any = new URLRequest(location);
    const last: any = strict(request, URLRequest);
    next.method = 'GET';
    next.contentType = last.contentType;
    next.requestHeaders = [new URLRequestHeader('Referer', REFERER)];
    for (const name of attributes) next[name] = last[name];
    if (Object.prototype.hasOwnProperty.call(last, 'idleTimeout')) next.idleTimeout = last.idleTimeout;
    return next as URLRequest;
  }
}

/** Asks for the page in the player's language, unless the request does already. */
function addLanguage(headers: unknown[]): void {
  const { language, languages } = Capabilities;
  const wanted = [languages?.[0], language === 'xu' ? null : language].filter(Boolean).join();
  const header = headerNamed('accept-language', headers);
  if (!header) headers.push(new URLRequestHeader('Accept-Language', wanted));
  else if (!header.value) header.value = wanted;
}
