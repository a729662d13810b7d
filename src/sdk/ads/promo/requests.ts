import { isMobile } from '../../../kernel/isMobile';
import { getPlatform } from '../../core/BrowserInfo';
import { bundleOf } from '../../core/bundle';
import { utf8Decode } from '../../core/ByteUtils';
import { parseDocument, type Json } from '../../core/DocumentStore';
import { domainOf } from '../../core/domain';
import { fetchReply } from '../../core/SdkLoader';
import { LIMIT_MS } from '../../core/withLimit';
import type { Sdk } from '../../Sdk';

/** The partner also counts Samsung's own browsers as Android, unless they run on a computer. */
export const getPromoPlatform = (): string =>
  /samsung/i.test(navigator.userAgent) && isMobile(navigator) ? 'android' : getPlatform();

/** What the partner's servers are told of the player, in the order in which they expect it. */
export const describePlayer = (sdk: Sdk, more: Record<string, string> = {}): Record<string, string> => ({
  platform: getPromoPlatform(),
  bundle: bundleOf(sdk, ''),
  language: sdk.storage.getLanguage().slice(0, 2),
  market: 'html5',
  domain: domainOf(sdk),
  ...more,
});

export const toQuery = (values: Record<string, string>, keys: readonly string[] = Object.keys(values)): string =>
  keys.map(key => `${key}=${encodeURIComponent(values[key]!)}`).join('&');

/** The JSON object at an address. Nothing where there is none, or no address. */
export async function fetchDocument(url: string): Promise<Json | null> {
  const reply = url && (await fetchReply({ url }, LIMIT_MS));
  return reply ? parseDocument(utf8Decode(reply as ArrayBuffer)) : null;
}
