const codes = new Uint8Array(128);
for (let i = 0; i < 64; i++)
  codes['ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/'.charCodeAt(i)] = i;

const native = (Uint8Array as { fromBase64?: (text: string) => Uint8Array<ArrayBuffer> }).fromBase64;

/** Decodes embedded files: well-formed text of the build's own making. */
export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  if (native) return native.call(Uint8Array, text);
  const padding = text.endsWith('==') ? 2 : text.endsWith('=') ? 1 : 0;
  const bytes = new Uint8Array((text.length / 4) * 3 - padding);
  for (let from = 0, to = 0; from < text.length; from += 4) {
    const group =
      (codes[text.charCodeAt(from)]! << 18) |
      (codes[text.charCodeAt(from + 1)]! << 12) |
      (codes[text.charCodeAt(from + 2)]! << 6) |
      codes[text.charCodeAt(from + 3)]!;
    // Writes behind the end, where the text ends with padding, go nowhere.
    bytes[to++] = group >> 16;
    bytes[to++] = group >> 8;
    bytes[to++] = group;
  }
  return bytes;
}
