import type { SdkLoader } from './SdkLoader';

/** Combines each byte with a character of the key, which repeats. Twice gives the bytes again. */
export function xorWithKey(bytes: Uint8Array, key: string): void {
  if (key) for (let i = 0; i < bytes.length; i++) bytes[i]! ^= key.charCodeAt(i % key.length);
}

/** Without the byte order mark that some editors put before every text. */
export const utf8Decode = (bytes: ArrayBuffer | Uint8Array): string => new TextDecoder().decode(bytes);

export const utf8Encode = (text: string): Uint8Array => new TextEncoder().encode(text);

export const fromBase64 = (text: string): Uint8Array => Uint8Array.from(atob(text), letter => letter.charCodeAt(0));

export const toBase64 = (bytes: Uint8Array): string =>
  btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''));

/** Reads a text as the owner's servers send it: combined with its own length. */
export function unscramble(reply: ArrayBuffer): string {
  const bytes = new Uint8Array(reply);
  xorWithKey(bytes, String(bytes.length));
  return utf8Decode(bytes);
}

/** Reads a text that is kept scrambled: backwards, with its own length as the key. */
export function decode(values: ArrayLike<number>): string {
  const bytes = Uint8Array.from(values);
  xorWithKey(bytes, String(bytes.length));
  return utf8Decode(bytes.reverse());
}

/** A random id of 32 hexadecimal digits, with its version and variant in their places. */
export function uuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
}

export function removeScriptElement(element?: HTMLScriptElement | null): void {
  if (!element) return;
  element.onload = element.onerror = null;
  element.remove();
}

export function disposeLoader(loader?: SdkLoader | null): void {
  loader?.dispose();
}
