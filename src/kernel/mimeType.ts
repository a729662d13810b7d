import type { ByteArray } from '../core/utils/ByteArray';

/** First bytes and the type that they tell; a text stands for its codes. */
const signatures: readonly (readonly [type: string, ...starts: (string | readonly number[])[]])[] = [
  ['application/x-shockwave-flash', 'CWS', 'FWS', 'ZWS'],
  // Pictures of old movies have a misplaced pair of end and start marks in front.
  ['image/jpeg', [0xff, 0xd8, 0xff], [0xff, 0xd9, 0xff, 0xd8]],
  ['image/vnd.ms-photo', [0x49, 0x49, 0xbc]],
  ['image/gif', 'GIF'],
  ['image/png', [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]],
  ['audio/mpeg', 'ID3', [0xff, 0xe3], [0xff, 0xf3], [0xff, 0xfa], [0xff, 0xfb]],
];

const codesOf = (start: string | readonly number[]): readonly number[] =>
  typeof start === 'string' ? Array.from(start, letter => letter.charCodeAt(0)) : start;

const table = signatures.map(([type, ...starts]) => ({ type, starts: starts.map(codesOf) }));

const isBlank = (byte: number | undefined): boolean => byte === 10 || byte === 13 || byte === 9 || byte === 32;

/** The type of a file, judged by its first bytes. */
export function getMimeType(data: ByteArray | ArrayBuffer | Uint8Array): string {
  const bytes =
    data instanceof Uint8Array
      ? data
      : data instanceof ArrayBuffer
        ? new Uint8Array(data)
        : (data as ByteArray).__data();
  for (const { type, starts } of table)
    if (starts.some(start => start.every((code, i) => bytes[i] === code))) return type;
  return markupType(bytes) ?? 'application/octet-stream';
}

/** Tells XML and SVG by their first element, behind a byte-order mark, declarations and comments. */
function markupType(bytes: Uint8Array): string | undefined {
  if (bytes.length < 4) return undefined;
  let at = bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf ? 3 : 0;
  for (;;) {
    if (isBlank(bytes[at])) at++;
    else if (bytes[at] === 0x3c && (bytes[at + 1] === 0x3f || bytes[at + 1] === 0x21)) {
      const end = bytes.indexOf(0x3e, at);
      if (end < 0) return undefined;
      at = end + 1;
    } else break;
  }
  if (bytes[at] !== 0x3c) return undefined;
  if (String.fromCharCode(...bytes.subarray(at + 1, at + 4)) === 'svg') return 'image/svg-xml';
  let last = bytes.length - 1;
  while (isBlank(bytes[last])) last--;
  return bytes[last] === 0x3e ? 'text/xml' : undefined;
}
