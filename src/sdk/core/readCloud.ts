import { phone } from '../phone';
import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { utf8Decode } from './ByteUtils';
import { isObject, parseDocument, valueAt, type Json } from './DocumentStore';
import { fetchReply, SdkMethod } from './SdkLoader';
import { LIMIT_MS } from './withLimit';

const KEY = 'user_id';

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

/** The document of the player whom a link names. Anybody may have made the link, so it brings nothing but what is the player's. */
export async function readCloud({ settings }: Sdk, player: string): Promise<Json | null> {
  const reply = await fetchReply(
    {
      url: below(settings.partnerCloud, '/get/'),
      method: SdkMethod.POST,
      contentType: 'application/x-www-form-urlencoded',
      data: new URLSearchParams({ [KEY]: player }).toString(),
    },
    LIMIT_MS,
  );
  const { result, user_data: text } = parseDocument(reply && utf8Decode(reply as ArrayBuffer)) ?? {};
  const found = result === 'ok' && parseDocument(typeof text === 'string' ? text : JSON.stringify(text));
  if (!found) return null;
  const [user, install, numLaunches] = ['user', 'stats.install', 'stats.numLaunches'].map(key => valueAt(found, key));
  return { user: { ...(isObject(user) && user), uid: player }, stats: { install, numLaunches } };
}
