import { unscramble, utf8Decode } from '../core/ByteUtils';
import { parseDocument } from '../core/DocumentStore';

/** The text of a JSON object from the owner's server, which may send it scrambled. Empty where it's something else. */
export const readReply = (reply: ArrayBuffer): string =>
  [utf8Decode(reply), unscramble(reply)].find(text => parseDocument(text)) ?? '';
