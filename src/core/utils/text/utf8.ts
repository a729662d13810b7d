/** UTF-8 for short texts: below these lengths the page's own codec costs more to call than the work itself. */
const LONG_TEXT = 64;
const LONG_RUN = 32;

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
const isLowSurrogate = (code: number): boolean => (code & 0xfc00) === 0xdc00;
const isHighSurrogate = (code: number): boolean => (code & 0xfc00) === 0xd800;

/** The number of bytes that a text takes. */
export function utf8Length(text: string): number {
  let bytes = text.length;
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    if (code < 0x80) continue;
    bytes++;
    if (code < 0x800) continue;
    bytes++;
    // A pair is two units and takes four bytes; the second unit is counted already.
    if (isHighSurrogate(code) && isLowSurrogate(text.charCodeAt(i + 1))) i++;
  }
  return bytes;
}

/** Writes a text at an offset, where there must be room for `utf8Length` bytes. Lone surrogates become U+FFFD. */
export function writeUtf8(text: string, bytes: Uint8Array, at: number): void {
  if (text.length > LONG_TEXT) {
    bytes.set(encoder.encode(text), at);
    return;
  }
  for (let i = 0; i < text.length; i++) {
    let code = text.charCodeAt(i);
    if (code < 0x80) {
      bytes[at++] = code;
      continue;
    }
    if (code < 0x800) {
      bytes[at++] = 0xc0 | (code >> 6);
      bytes[at++] = 0x80 | (code & 0x3f);
      continue;
    }
    if (isHighSurrogate(code) && isLowSurrogate(text.charCodeAt(i + 1))) {
      code = 0x10000 + ((code & 0x3ff) << 10) + (text.charCodeAt(++i) & 0x3ff);
      bytes[at++] = 0xf0 | (code >> 18);
      bytes[at++] = 0x80 | ((code >> 12) & 0x3f);
    } else {
      if ((code & 0xf800) === 0xd800) code = 0xfffd;
      bytes[at++] = 0xe0 | (code >> 12);
    }
    bytes[at++] = 0x80 | ((code >> 6) & 0x3f);
    bytes[at++] = 0x80 | (code & 0x3f);
  }
}

/** The text in bytes [start, end). Malformed bytes become U+FFFD, and a byte order mark is a character like any other. */
export function readUtf8(bytes: Uint8Array, start: number, end: number): string {
  if (end - start <= LONG_RUN) {
    let text = '';
    let i = start;
    for (; i < end && bytes[i]! < 0x80; i++) text += String.fromCharCode(bytes[i]!);
    if (i === end) return text;
  }
  return decoder.decode(bytes.subarray(start, end));
}
