import { phone } from '../phone';
import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { utf8Decode } from './ByteUtils';
import { parseDocument, type Json } from './DocumentStore';
import { fetchReply, SdkMethod } from './SdkLoader';
import { LIMIT_MS } from './withLimit';

/** Whom a link names, on pages where links let games go on. */
export const linkedPlayer = ({ adapter, settings }: Sdk): string | null =>
  settings.partnerCloud && adapter.portal.isPartners && !phone()
    ? new URLSearchParams(location.search).get('user_id')
    : null;

/** The document of the player whom a link names. */
export async function readCloud({ settings }: Sdk, player: string): Promise<Json | null> {
  const reply = await fetchReply(
    {
      url: below(settings.partnerCloud, '/get/'),
      method: SdkMethod.POST,
      contentType: 'application/x-www-form-urlencoded',
      data: new URLSearchParams({ user_id: player }).toString(),
    },
    LIMIT_MS,
  );
  const { result, user_data: found } = parseDocument(reply && utf8Decode(reply as ArrayBuffer)) ?? {};
  if (result !== 'ok') return null;
  return parseDocument(typeof found === 'string' ? found : JSON.stringify(found));
}
