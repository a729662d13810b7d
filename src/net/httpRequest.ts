/*
 * Translates between the requests of the player's API and what an HTTP client takes and gives. On
 * the way out, httpRequestOf settles method, headers, address and body, and the kind of data
 * decides whether it goes into the body or the query. On the way back, headersOf splits the text
 * of the answer's headers.
 */
import { ByteArray } from '../core/utils/ByteArray';
import { absoluteURL } from '../kernel/baseAddress';
import { TypeError } from '../kernel/errors';
import type { URLRequest } from './URLRequest';
import { URLRequestHeader } from './URLRequestHeader';
import { URLVariables } from './URLVariables';

const FORM = 'application/x-www-form-urlencoded';
/**
 * The second name has to be in lower case, as only the first is converted.
 */
const isNamed = (name: string, other: string): boolean => name.toLowerCase() === other;

/** What the page's HTTP client is told. */
export interface HTTPRequest {
  url: string;
  method: string;
  headers: [name: string, value: string][];
  body: string | Uint8Array<ArrayBuffer> | null;
}

/** Throws for data that has no JSON text. */
export function httpRequestOf({ _url, _method, _headers, _data, _contentType }: URLRequest): HTTPRequest {
  const method = _method || 'GET';
  // Headers without a name are dropped, and so is the one that would replace the method. The list
  // is new, so the push below doesn't touch the request's own.
  const headers = (_headers as URLRequestHeader[])
    .filter(({ name }) => name && !isNamed(name, 'x-http-method-override'))
    .map(({ name, value }): [string, string] => [name, value]);
  const request: HTTPRequest = { url: absoluteURL(_url!), method, headers, body: null };
  let contentType = _contentType;
  if (_data instanceof URLVariables) {
    // Called from the prototype, since a variable named toString would hide the method.
    const text = URLVariables.prototype.toString.call(_data);
    // Variables are the body of a POST and part of the address otherwise. Other data that isn't
    // falsy becomes the body whatever the method is.
    if (method === 'POST') {
      request.body = text;
      contentType ||= FORM;
    } else request.url = withQuery(request.url, text);
  } else if (_data) request.body = bodyOf(_data);
  // A content type among the headers wins over the one of the request, in whatever case its name
  // is written.
  if (contentType && !headers.some(([name]) => isNamed(name, 'content-type')))
    headers.push(['Content-Type', contentType]);
  return request;
}

function bodyOf(data: unknown): string | Uint8Array<ArrayBuffer> {
  if (typeof data === 'string') return data;
  // The request leaves later, and the caller may go on writing.
  if (data instanceof ByteArray) return data.__data().slice();
  // JSON.stringify gives undefined, not a text, for a function or a symbol.
  const text = JSON.stringify(data) as string | undefined;
  if (text === undefined) throw new TypeError(`The data of a request is ${typeof data}, which has no JSON text.`);
  return text;
}

/** Adds to the query that the address may have. */
function withQuery(url: string, query: string): string {
  // The query has to go before the fragment: "a?x=1#top" and "y=2" give "a?x=1&y=2#top".
  const [, address = '', fragment = ''] = /^([^#]*)(.*)$/s.exec(url)!;
  return `${address}${address.includes('?') ? '&' : '?'}${query}${fragment}`;
}

/** The headers of an answer, from their text. */
export function headersOf(text: string): URLRequestHeader[] {
  const lines = text.split('\n').map(line => line.replace('\r', ''));
  return lines.flatMap(line => {
    // The first ": " divides, so a value may contain another. Lines without one, such as the empty
    // last line, give no header.
    const end = line.indexOf(': ');
    return end < 0 ? [] : new URLRequestHeader(line.slice(0, end), line.slice(end + 2));
  });
}
