import { absoluteURL, getBaseURL, relativeURL, setBaseURL } from '../kernel/baseAddress';
import { as3 } from '../kernel/class';
import { as, strict } from '../kernel/types';

/** What is asked of a server. Without a method it is "GET". */
export class URLRequest {
  static {
    as3(this, 'flash.net::URLRequest', { final: true });
  }

  /** @internal */
  static readonly __setBaseURL = setBaseURL;
  /** @internal */
  static readonly __absoluteURL = absoluteURL;
  /** @internal */
  static readonly __relativeURL = relativeURL;

  /** @internal */
  _url: string | null;
  /** @internal */
  _method: string | null = null;
  /** @internal */
  _data: any = null;
  /** @internal */
  _contentType: string | null = null;
  /** @internal Objects of `URLRequestHeader`. */
  _headers: any[] = [];

  constructor(url: string | null = null) {
    this._url = as(url, String);
  }

  /** @internal */
  static get __base(): string | null {
    return getBaseURL();
  }

  get url(): string | null {
    return this._url;
  }
  set url(value) {
    this._url = as(value, String);
  }

  get method(): string | null {
    return this._method;
  }
  set method(value) {
    this._method = as(value, String);
  }

  get data(): any {
    return this._data;
  }
  set data(value) {
    this._data = value;
  }

  get contentType(): string | null {
    return this._contentType;
  }
  set contentType(value) {
    this._contentType = as(value, String);
  }

  /** The list itself: a header that is added to it is sent. */
  get requestHeaders(): any[] {
    return this._headers;
  }
  set requestHeaders(value) {
    this._headers = strict(value, Array) ?? [];
  }

  /** Nothing is kept under a digest here. */
  get digest(): string | null {
    return null;
  }
  set digest(value) {}

  /** Browsers follow redirections by themselves. */
  useRedirectedURL(
    sourceRequest: URLRequest,
    wholeURL: boolean = false,
    pattern: any = null,
    replace: string | null = null,
  ): void {
    strict(sourceRequest, URLRequest);
  }
}
