import { unzlibSync, zlibSync } from 'fflate';
import { fromBase64, toBase64, utf8Decode, utf8Encode } from '../core/ByteUtils';
import { isObject, parseDocument, textAt, type Json } from '../core/DocumentStore';
import { MARK, typicalDocument } from './typicalDocument';

/** In characters, without the quotes around it. */
const ROOM = 2000 - 2;
/** Longer texts don't fit, however they are packed, and cheap phones would take their time to find out. */
const MOST = 32 * ROOM;

/** Games that keep bytes write them as base64, which hides from the packer how alike they are. */
function isBase64(text: string): boolean {
  try {
    return btoa(atob(text)) === text;
  } catch {
    return false;
  }
}

const dictionary = (): Uint8Array => unzlibSync(fromBase64(typicalDocument));

/** A player's document for an account with little room: what he has reached, and whose it is. Nothing where even that doesn't fit. */
export function packDocument(text: string): string | null {
  const { user, stats } = parseDocument(text) as { user: Json; stats?: Json };
  const data = textAt({ user }, 'user.data');
  if (data.length > MOST) return null;
  const bytes = isBase64(data) ? fromBase64(data) : null;
  const kept = {
    user: { ...user, unread: undefined, data: bytes ? undefined : data },
    stats: { install: stats?.install },
  };
  // JSON has no zeros: the game's bytes follow the first one.
  const all = [...utf8Encode(JSON.stringify(kept)), ...(bytes ? [0, ...bytes] : [])];
  const packed = toBase64(zlibSync(Uint8Array.from(all), { level: 9, dictionary: dictionary() }));
  return packed.length > ROOM ? null : packed;
}

/**
 * The document in such an account, however the portal tells what was put there; nothing where that is empty. Throws where there is anything else: a
 * later release may have packed it in another way, and what isn't understood must not be taken for nothing.
 */
export function unpackDocument(found: unknown): string | null {
  if (!found) return null;
  if (isObject(found)) {
    // Earlier releases have put it there as it was.
    if ('user' in found) return JSON.stringify(found);
    if ('data' in found) return unpackDocument(found.data);
    if (!Object.keys(found).length) return null;
  }
  if (typeof found === 'string') {
    if (found.startsWith(MARK)) return unpack(found);
    const told = parseJson(found);
    if (told !== undefined) return unpackDocument(told);
    // It was longer than the account, and the beginning is nothing to anybody.
    if (/^["{]/.test(found)) return null;
  }
  throw new Error(`The account has ${JSON.stringify(found).slice(0, 20)}…, and should begin with ${MARK}`);
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function unpack(packed: string): string {
  const bytes = unzlibSync(fromBase64(packed), { dictionary: dictionary() });
  const end = bytes.indexOf(0);
  if (end < 0) return utf8Decode(bytes);
  const { user, ...rest } = JSON.parse(utf8Decode(bytes.subarray(0, end))) as { user: Json };
  return JSON.stringify({ ...rest, user: { ...user, data: toBase64(bytes.subarray(end + 1)) } });
}
