import { md5 } from './md5';

/** "__" and 32 hex digits: the name of a movie, and of the namespace of its classes. */
export const isHashName = (text: string): boolean => /^__[0-9a-f]{32}$/.test(text);

/** The hash name of a movie's content: its length, its first 256 bytes and, backwards, its last 255. */
export function contentHash(bytes: Uint8Array): string {
  const head = bytes.subarray(0, 256).join('');
  const tail = bytes
    .slice(Math.max(0, bytes.length - 256) + 1)
    .reverse()
    .join('');
  return `__${md5(bytes.length + head + tail)}`;
}
