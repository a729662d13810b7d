import { InternalEvent } from './events';
import { SdkEventSource } from './SdkEventSource';
import { withLimit } from './withLimit';

export const SdkMethod = { GET: 'GET', POST: 'POST' } as const;

export interface SdkHeader {
  name: string;
  value: string;
}

export interface SdkRequest {
  url: string;
  method?: (typeof SdkMethod)[keyof typeof SdkMethod];
  /** A type that begins with "text" also asks for a reply as text; any other reply is bytes. */
  contentType?: string;
  headers?: readonly SdkHeader[];
  /** Texts and bytes go out as they are, anything else as JSON. */
  data?: unknown;
  sync?: boolean;
}

function bodyOf(data: unknown): XMLHttpRequestBodyInit | null {
  if (data === undefined || data === null || data === '') return null;
  if (typeof data === 'string' || data instanceof ArrayBuffer) return data;
  if (ArrayBuffer.isView(data)) return data.buffer as ArrayBuffer;
  try {
    return JSON.stringify(data);
  } catch {
    return null;
  }
}

const bytesOf = (binaryText: string): ArrayBuffer =>
  Uint8Array.from(binaryText, letter => letter.charCodeAt(0) & 0xff).buffer;

/** Sends one request and tells by events how it goes: each ends with "complete", "error" or "error.security". */
export class SdkLoader extends SdkEventSource {
  data: ArrayBuffer | string | null = null;
  private request: XMLHttpRequest | null = null;

  load({ url, method = SdkMethod.GET, contentType = '', headers = [], data, sync = false }: SdkRequest): void {
    const isText = contentType.startsWith('text');
    const hasType = headers.some(header => header.name.toLowerCase() === 'content-type');
    try {
      const request = (this.request = new XMLHttpRequest());
      request.open(method, url, !sync);
      for (const { name, value } of headers) request.setRequestHeader(name, value);
      if (contentType && !hasType) request.setRequestHeader('Content-Type', contentType);
      // Browsers give synchronous requests only texts: in this one each letter is a byte.
      if (!sync) request.responseType = isText ? 'text' : 'arraybuffer';
      else if (!isText) request.overrideMimeType('text/plain; charset=x-user-defined');
      request.onprogress = ({ loaded, total }) => this.dispatch(InternalEvent.PROGRESS, loaded, total);
      request.onloadend = () => {
        const reply = request.response as ArrayBuffer | string | null;
        this.data = sync && !isText ? bytesOf(request.responseText) : reply;
        this.finish(request.status);
      };
      request.send(bodyOf(data));
    } catch (error) {
      this.dispatch(InternalEvent.ERROR, (error as Error).message);
    }
  }

  /** Stops the request; no event follows. */
  close(): void {
    if (!this.request) return;
    this.request.onprogress = this.request.onloadend = null;
    this.request.abort();
  }

  dispose(): void {
    this.clear();
    this.request = this.data = null;
  }

  private finish(status: number): void {
    if (status === 200) {
      const length = this.data instanceof ArrayBuffer ? this.data.byteLength : undefined;
      this.dispatch(InternalEvent.PROGRESS, length, length);
      this.dispatch(InternalEvent.COMPLETE);
    } else if (status === 0) this.dispatch(InternalEvent.ERROR_SECURITY);
    else {
      if (status === 403 || status === 404) this.dispatch(InternalEvent.ERROR_404);
      this.dispatch(InternalEvent.ERROR);
    }
  }
}

/** The reply to a request, or nothing where it fails or takes longer than the limit. */
export async function fetchReply(request: SdkRequest, limitMs: number): Promise<ArrayBuffer | string | null> {
  const loader = new SdkLoader();
  const reply = new Promise<typeof loader.data>(resolve => {
    loader.on(InternalEvent.COMPLETE, () => resolve(loader.data));
    for (const event of [InternalEvent.ERROR, InternalEvent.ERROR_SECURITY]) loader.on(event, () => resolve(null));
  });
  loader.load(request);
  const found = await withLimit(reply, limitMs, () => null);
  loader.close();
  loader.dispose();
  return found;
}
