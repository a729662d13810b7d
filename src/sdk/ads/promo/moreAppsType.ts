import { getConfigValue, type AdConfig } from '../provider';

const windowTypes = ['blank', 'window', 'self'] as const;

/** Where a page of the partner is to open: over the game, in a window of its own or in place of the game. */
export function typeOf(config: AdConfig): 'iframe' | (typeof windowTypes)[number] {
  const type = getConfigValue(config, 'more_apps_type');
  return windowTypes.find(known => known === type) ?? 'iframe';
}
