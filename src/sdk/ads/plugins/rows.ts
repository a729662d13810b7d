import type { AdProviderRow, EngineHost } from '../engine';
import type { VendorEngine } from '../VendorEngine';
import { AdColonyEngine } from './AdColonyEngine';
import { AdMobEngine } from './AdMobEngine';
import { ChartboostEngine } from './ChartboostEngine';
import { IronSourceEngine } from './IronSourceEngine';

const rows: [name: string, engine: new (host: EngineHost) => VendorEngine, needs: string[]][] = [
  ['admob', AdMobEngine, ['appId']],
  ['chartboost', ChartboostEngine, ['appId', 'appSecret']],
  ['supersonic', IronSourceEngine, ['appId']],
  ['adcolony', AdColonyEngine, ['appId']],
];

/** The ad plugins of the phone application. */
export const pluginProviders: readonly AdProviderRow[] = rows.map(([name, Engine, needs]) => ({
  name,
  needs,
  wayOutMs: 3000,
  makeEngine: host => new Engine(host),
}));
