import { phone } from '../phone';
import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { utf8Decode } from './ByteUtils';
import { parseDocument, type Json } from './DocumentStore';
import { fetchReply, SdkMethod } from './SdkLoader';
import { LIMIT_MS } from './withLimit';

/** Whom a link names. */
export const linkedPlayer = (): string | null => new URLSearchParams(location.search).get('user_id');

/** The document of the player whom a link names: his game is to go on here. */
export async function readCloud({ adapter, settings }: Sdk): Promise<Json | null> {
  const url = below(settings.partnerCloud, '/get/');
  const player = linkedPlayer();
  if (!url || !player || phone() || !adapter.portal.isPartners) return null;
  const reply = await fetchReply(
    {
      url,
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
