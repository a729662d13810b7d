import type { Sdk } from '../Sdk';
import type { AdOverlay } from './AdOverlay';
import { EngineProvider } from './EngineProvider';
import { pluginProviders } from './plugins/rows';
import { CrossPromoProvider } from './promo/CrossPromoProvider';
import type { AdProvider } from './provider';
import { scriptProviders } from './scripts/rows';
import { videoProviders } from './video/rows';

const rows = new Map([...videoProviders, ...scriptProviders, ...pluginProviders].map(row => [row.name, row]));

/** As the ad configuration can have them. */
export const providerNames: readonly string[] = ['Corvane', ...rows.keys()];

/** A new provider for a name of the ad configuration. Nothing for a name that nobody has. */
export function create(sdk: Sdk, overlay: AdOverlay, name: string): AdProvider | null {
  if (name === 'Corvane') return new CrossPromoProvider(sdk, overlay);
  const row = rows.get(name);
  return row ? new EngineProvider(sdk, overlay, row) : null;
}
