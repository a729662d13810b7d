/** Base64 as everybody writes it: the standard alphabet, padded, without line breaks. */
const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const letters = Uint8Array.from(alphabet, letter => letter.charCodeAt(0));
/** The value of each letter by its character code; −1 for everything else. */
const values = new Int8Array(128).fill(-1);
letters.forEach((code, value) => (values[code] = value));
const PADDING = 0x3d;

// Newer browsers bring both ways with them, many times faster.
const fast = Uint8Array as unknown as { fromBase64?: (text: string) => Uint8Array<ArrayBuffer> };
const ascii = new TextDecoder();

/** The bytes that a text stands for, up to its first character that is no Base64. */
export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const padding = text.endsWith('==') ? 2 : text.endsWith('=') ? 1 : 0;
  const length = ((text.length - padding) * 3) >> 2;
  if (fast.fromBase64)
    try {
      const bytes = fast.fromBase64(text);
      // The platform passes over blanks. One of them may not show in the length, but then a letter seems to stand alone.
      if (bytes.length === length && (text.length - padding) % 4 !== 1) return bytes;
    } catch {
      // Not well-formed: read what there is.
    }
  const bytes = new Uint8Array(length);
  let size = 0;
  let bits = 0;
  let pending = 0;
  for (let i = 0; i < text.length; i++) {
    const value = values[text.charCodeAt(i)] ?? -1;
    if (value < 0) break;
    bits = (bits << 6) | value;
    pending += 6;
    if (pending < 8) continue;
    pending -= 8;
    bytes[size++] = bits >> pending;
  }
  return size === length ? bytes : bytes.slice(0, size);
}

export function toBase64(bytes: Uint8Array): string {
  const native = bytes as { toBase64?: () => string };
  if (native.toBase64) return native.toBase64();
  const codes = new Uint8Array(Math.ceil(bytes.length / 3) * 4);
  let to = 0;
  for (let from = 0; from < bytes.length; from += 3) {
    // Behind the end there are zeros.
    const group = (bytes[from]! << 16) | (bytes[from + 1]! << 8) | bytes[from + 2]!;
    codes[to++] = letters[group >> 18]!;
    codes[to++] = letters[(group >> 12) & 63]!;
    codes[to++] = letters[(group >> 6) & 63]!;
    codes[to++] = letters[group & 63]!;
  }
  const missing = codes.length - Math.ceil((bytes.length * 4) / 3);
  return ascii.decode(codes.fill(PADDING, codes.length - missing));
}
