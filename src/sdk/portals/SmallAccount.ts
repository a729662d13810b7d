import { utf8Decode, utf8Encode } from '../core/ByteUtils';
import { parseDocument, textAt, valueAt, type Json } from '../core/DocumentStore';
import { pack, unpack } from './pack';

/** In bytes. Of a longer text only the beginning is kept. */
const ROOM = 2048;
/** Nothing longer gets so short. */
const MOST_PACKED = 16 * ROOM;

const fits = (text: string): boolean => utf8Encode(text).length <= ROOM;

const bytesOf = (binary: string): Uint8Array => Uint8Array.from(binary, letter => letter.charCodeAt(0));
const binaryOf = (bytes: Uint8Array): string => Array.from(bytes, byte => String.fromCharCode(byte)).join('');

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

function packText(text: string): Packed | null {
  const kind = isBase64(text) ? 'base64' : 'text';
  const bytes = kind === 'base64' ? bytesOf(atob(text)) : utf8Encode(text);
  return bytes.length > MOST_PACKED ? null : [kind, bytes.length, btoa(binaryOf(pack(bytes)))];
}

/** Nothing where it's damaged: then the account gets a new one. */
function unpackText(text: unknown): string {
  try {
    const [kind, length, packed] = text as Packed;
    const bytes = unpack(bytesOf(atob(packed)), Math.min(length, MOST_PACKED));
    return kind === 'base64' ? btoa(binaryOf(bytes)) : utf8Decode(bytes);
  } catch {
    return '';
  }
}

/** The document that somebody meant by what an account has. */
function expand(text: string | null): string | null {
  const document = parseDocument(text);
  const { packed, ...user } = Object(document?.user) as Json;
  // Earlier versions may have taken the packed text along beside a newer one.
  return packed && !('data' in user)
    ? JSON.stringify({ ...document, user: { ...user, data: unpackText(packed) } })
    : text;
}

/**
 * An account that may be too small for the player's document. Then it has who he is, always whole, and what he has reached if that fits when
 * it's packed. As soon as it has given back more than that, it gets the documents as they are.
 */
export class SmallAccount {
  private isSmall = true;
  /** What it has, as far as is known. */
  private kept = '';
  /** The document that it means by that. Every save asks, and cheap phones take a tenth of a second to unpack one. */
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
    const packed = packText(textAt(document, 'user.data'));
    const all = JSON.stringify({ user: { uid, player, savedAt, packed }, stats: { install } });
    if (packed && fits(all)) {
      this.meant = text;
      return all;
    }
    // What he has there already is better than nothing.
    const isHis = textAt(parseDocument(this.kept) ?? {}, 'user.uid') === uid;
    const rest = isHis ? this.kept.trimEnd() : (this.meant = JSON.stringify({ user: { uid, player } }));
    // Whoever gives back all the spaces has more room.
    return rest.padEnd(ROOM + 1);
  }
}
