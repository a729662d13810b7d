import { utf8Decode, utf8Encode, xorWithKey } from '../core/ByteUtils';

/** A text as the owner's servers send it: combined with its own length. Works for plain letters. */
export function scramble(text: string): string {
  const bytes = utf8Encode(text);
  xorWithKey(bytes, String(bytes.length));
  return utf8Decode(bytes);
}
