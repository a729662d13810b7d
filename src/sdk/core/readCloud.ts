import { phone } from '../phone';
import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { utf8Decode } from './ByteUtils';
import { intAt, isObject, parseDocument, textAt, valueAt, type Json } from './DocumentStore';
import { copyIn, LEVEL, SCORE } from './joinCopies';
import { fetchReply, SdkMethod } from './SdkLoader';
import { LIMIT_MS } from './withLimit';

const KEY = 'user_id';
/** Whoever plays every day for years has a document of half as much. */
const MOST_BYTES = 1 << 21;

/** Whom a link names, on pages where links let games go on. */
export const linkedPlayer = ({ adapter, settings }: Sdk): string | null =>
  settings.partnerCloud && adapter.portal.isPartners && !phone() ? new URLSearchParams(location.search).get(KEY) : null;

/** Takes the player out of the page's address: whoever has that has his game. */
export function forgetLink(): void {
  const address = new URL(location.href);
  const parts = address.search.slice(1).split('&');
  address.search = parts.filter(part => !new URLSearchParams(part).has(KEY)).join('&');
  history.replaceState(history.state, '', address.href);
}

/**
 * The document of the player whom a link names. Anybody may have made the link, so it brings nothing but what is the player's, and what can
 * be read without a wait, today and at every later start.
 */
export async function readCloud({ settings }: Sdk, player: string): Promise<Json | null> {
  const reply = (await fetchReply(
    {
      url: below(settings.partnerCloud, '/get/'),
      method: SdkMethod.POST,
      contentType: 'application/x-www-form-urlencoded',
      data: new URLSearchParams({ [KEY]: player }).toString(),
    },
    LIMIT_MS,
  )) as ArrayBuffer | null;
  if (!reply || reply.byteLength > MOST_BYTES) return null;
  const { result, user_data: data } = parseDocument(utf8Decode(reply)) ?? {};
  const found = result === 'ok' && (isObject(data) ? data : parseDocument(data));
  if (!found) return null;
  const copy = copyIn(found);
  return {
    user: {
      uid: player,
      name: textAt(found, 'user.name'),
      photo: textAt(found, 'user.photo'),
      ...copy,
      // A date far in the future would win against everything that is saved later.
      savedAt: Math.min(copy.savedAt, Date.now()),
    },
    stats: {
      install: {
        date: intAt(found, 'stats.install.date'),
        playTime: intAt(found, 'stats.install.playTime'),
        level: intAt(found, LEVEL, -1),
        score: intAt(found, SCORE, -1),
        level_auto_increment: !!valueAt(found, 'stats.install.level_auto_increment'),
      },
      numLaunches: intAt(found, 'stats.numLaunches'),
    },
  };
}
