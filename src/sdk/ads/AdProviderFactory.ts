import type { Sdk } from '../Sdk';
import type { AdOverlay } from './AdOverlay';
import { EngineProvider } from './EngineProvider';
import { pluginProviders } from './plugins/rows';
import { CrossPromoProvider } from './promo/CrossPromoProvider';
import type { AdProvider } from './provider';
import { scriptProviders } from './scripts/rows';
import { videoProviders } from './video/rows';

const rows = new Map([...videoProviders, ...scriptProviders, ...pluginProviders].map(row => [row.name, row]));

/** A new provider for a name of the ad configuration. Nothing for a name that nobody has. */
export function create(sdk: Sdk, overlay: AdOverlay, name: string): AdProvider | null {
  if (name === 'Corvane') return new CrossPromoProvider(sdk, overlay);
  const row = rows.get(name);
  if (row) return new EngineProvider(sdk, overlay, row);
  sdk.log.log(`The ad configuration names the provider "${name}"; known are Corvane, ${[...rows.keys()].join(', ')}`);
  return null;
}
