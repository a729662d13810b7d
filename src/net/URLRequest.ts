import { addAccessors } from '../kernel/accessors';
import { absoluteURL, getBaseURL, relativeURL, setBaseURL } from '../kernel/baseAddress';
import { as3, type Accessor } from '../kernel/class';
import { as, strict } from '../kernel/types';

/** What is asked of a server. Without a method it is "GET". */
export class URLRequest {
  static {
    as3(this, 'flash.net::URLRequest', { final: true });
    addAccessors(this);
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

  declare url: Accessor<string | null>;
  declare method: Accessor<string | null>;
  declare data: Accessor<any>;
  declare contentType: Accessor<string | null>;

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
