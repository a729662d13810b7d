import { fromBase64, toBase64, utf8Decode, utf8Encode } from '../core/ByteUtils';
import { parseDocument, textAt, valueAt, type Json } from '../core/DocumentStore';
import { newMemory, pack, unpack, type Memory } from './pack';
import { rememberSave } from './typicalSave';

/** In bytes. Of a longer text only the beginning is kept. */
const ROOM = 2048;
/** In bytes. Longer texts don't fit, however they are packed. */
const MOST_PACKED = 16 * ROOM;

const fits = (text: string): boolean => utf8Encode(text).length <= ROOM;

/** Games that keep bytes write them as base64. */
function isBase64(text: string): boolean {
  try {
    return btoa(atob(text)) === text;
  } catch {
    return false;
  }
}

/** A text as it stands in a small account: what it was, how long, and its bytes. */
type Packed = [kind: 'base64' | 'text', length: number, packed: string];

/**
 * The members of the account's `user` that can hold such a text, and the memory with which it's packed. They are tried in this order: earlier
 * versions of the SDK read only the first one, and find no text in the others.
 */
const memories: Readonly<Record<string, () => Memory>> = { packed: newMemory, packedSave: rememberSave };

function packText(text: string, memory: Memory): Packed | null {
  const kind = isBase64(text) ? 'base64' : 'text';
  const bytes = kind === 'base64' ? fromBase64(text) : utf8Encode(text);
  return bytes.length > MOST_PACKED ? null : [kind, bytes.length, toBase64(pack(bytes, memory))];
}

/** Nothing where it's damaged: then the account gets a new one. */
function unpackText(text: unknown, memory: Memory): string {
  try {
    const [kind, length, packed] = text as Packed;
    const bytes = unpack(fromBase64(packed), Math.min(length, MOST_PACKED), memory);
    return kind === 'base64' ? toBase64(bytes) : utf8Decode(bytes);
  } catch {
    return '';
  }
}

/** The document as it was before it was made to fit into an account. */
function expand(text: string | null): string | null {
  const document = parseDocument(text);
  const user = Object(document?.user) as Json;
  const name = Object.keys(memories).find(each => user[each]);
  // Earlier versions may have taken the packed text along beside a newer one.
  if (!name || 'data' in user) return text;
  const data = unpackText(user[name], memories[name]!());
  return JSON.stringify({ ...document, user: { ...user, [name]: undefined, data } });
}

/**
 * An account that may be too small for the player's document. Then it gets who he is, and what he has reached if that fits when it's packed. One
 * that has ever given back more than fits isn't small, and gets the documents as they are.
 */
export class SmallAccount {
  private isSmall = true;
  /** What it has, as far as is known. */
  private kept = '';
  /** The same as a whole document. Every save asks for it, and cheap phones take a tenth of a second to unpack one. */
  private meant: string | null = null;

  read(text: string | null): string | null {
    if (text !== this.kept) this.meant = expand(text);
    this.kept = text || '';
    if (!fits(this.kept)) this.isSmall = false;
    return this.meant;
  }

  /** What it is to get for a document. */
  write(text: string): string {
    return (this.kept = this.isSmall && !fits(text) ? this.shrink(text) : (this.meant = text));
  }

  private shrink(text: string): string {
    const document = parseDocument(text)!;
    const [uid, player, savedAt, install] = ['user.uid', 'user.player', 'user.savedAt', 'stats.install'].map(key =>
      valueAt(document, key),
    );
    for (const [name, memory] of Object.entries(memories)) {
      const packed = packText(textAt(document, 'user.data'), memory());
      const all = JSON.stringify({ user: { uid, player, savedAt, [name]: packed }, stats: { install } });
      if (packed && fits(all)) {
        this.meant = text;
        return all;
      }
    }
    // What he has there already is better than nothing.
    const isHis = textAt(parseDocument(this.kept) ?? {}, 'user.uid') === uid;
    const rest = isHis ? this.kept.trimEnd() : (this.meant = JSON.stringify({ user: { uid, player } }));
    // An account that gives back all these spaces isn't small.
    return rest.padEnd(ROOM + 1);
  }
}
