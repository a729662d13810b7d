import type { Sdk } from '../Sdk';

/** The site on which the player sees the game: that of the outermost frame, or the one that led here. */
export function domainOf(sdk: Sdk): string {
  if (sdk.adapter.name === 'yandex') return sdk.settings.yandexDomain;
  // Some browsers don't tell of the frames around a page.
  const origins = location.ancestorOrigins as DOMStringList | undefined;
  const outermost = origins?.[origins.length - 1];
  return outermost ? outermost.replace(/https?:\/\//g, '') : (sdk.storage.getReferrerHost() ?? '');
}
