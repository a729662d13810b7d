import type { Sdk } from '../Sdk';

/** The host of the outermost frame around the game, or of the page that led here. */
export function outermostHost(sdk: Sdk): string {
  // Some browsers don't tell of the frames around a page.
  const origins = location.ancestorOrigins as DOMStringList | undefined;
  const outermost = origins?.[origins.length - 1];
  return outermost ? outermost.replace(/https?:\/\//g, '') : (sdk.storage.getReferrerHost() ?? '');
}

/** The site on which the player sees the game. */
export function domainOf(sdk: Sdk): string {
  const { domainSetting } = sdk.adapter.portal;
  return (domainSetting && sdk.settings[domainSetting]) || outermostHost(sdk);
}
