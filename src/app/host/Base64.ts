import { toBase64 } from '../../kernel/base64';

const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
/** The value of each letter by its character code; 0 for everything else. */
const values = new Uint8Array(256);
for (let i = 0; i < alphabet.length; i++) values[alphabet.charCodeAt(i)] = i;

/** Writes three bytes for each group of four characters, up to the end. */
function decodeInto(text: string, target: Uint8Array, offset: number, end: number): void {
  const value = (at: number): number => values[text.charCodeAt(at)] ?? 0;
  let to = offset;
  for (let from = 0; to < end; from += 4) {
    const group = (value(from) << 18) | (value(from + 1) << 12) | (value(from + 2) << 6) | value(from + 3);
    for (let shift = 16; shift >= 0 && to < end; shift -= 8) target[to++] = group >> shift;
  }
}

/** Base64 for scripts. Characters that don't belong to it count as zeros; our own code uses kernel/base64, which is stricter. */
export const Base64 = {
  encode: toBase64,
  decode(text: string): Uint8Array {
    const padding = text.endsWith('==') ? 2 : text.endsWith('=') ? 1 : 0;
    const bytes = new Uint8Array(Math.max(0, Math.floor(text.length * 0.75) - padding));
    decodeInto(text, bytes, 0, bytes.length);
    return bytes;
  },
};

/** Base64 into memory that is already there. */
export const Base64ASM = {
  /** The room that a text needs, padding included. */
  decodedSize: (text: string): number => text.length * 0.75,
  /** False when the text doesn't fit; then nothing is written. */
  decode(text: string, target: Uint8Array, offset: number, room: number): boolean {
    const size = Base64ASM.decodedSize(text);
    if (size > room) return false;
    decodeInto(text, target, offset, offset + Math.ceil(size));
    return true;
  },
};
