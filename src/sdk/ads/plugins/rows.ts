import type { AdProviderRow, EngineHost } from '../engine';
import type { VendorEngine } from '../VendorEngine';
import { AdColonyEngine } from './AdColonyEngine';
import { AdMobEngine } from './AdMobEngine';
import { ChartboostEngine } from './ChartboostEngine';
import { IronSourceEngine } from './IronSourceEngine';

const rows: [name: string, engine: new (host: EngineHost) => VendorEngine, needs: string[], isSilent?: true][] = [
  ['admob', AdMobEngine, ['appId'], true],
  ['chartboost', ChartboostEngine, ['appId', 'appSecret'], true],
  ['supersonic', IronSourceEngine, ['appId']],
  ['adcolony', AdColonyEngine, ['appId']],
];

/** The ad plugins of the phone application. */
export const pluginProviders: readonly AdProviderRow[] = rows.map(([name, Engine, needs, isSilent]) => ({
  name,
  needs,
  isSilent,
  makeEngine: host => new Engine(host),
}));
