import { vi } from 'vitest';
import { AdOverlay } from '../ads/AdOverlay';
import type { AdProviderRow } from '../ads/engine';
import { EngineProvider } from '../ads/EngineProvider';
import { AdResult, type AdConfig } from '../ads/provider';
import type { Sdk } from '../Sdk';
import defaults from '../settings.json';
import type { Settings } from '../settings';
import { makeSdk } from './makeSdk';

interface Options {
  hosts?: Record<string, string>;
  accounts?: Record<string, string>;
  ads?: Partial<Settings['ads']>;
  /** The provider's entry in the ad configuration. */
  config?: AdConfig;
  channels?: AdConfig[];
}

interface AdTest {
  sdk: Sdk;
  overlay: AdOverlay;
  provider: EngineProvider;
  /** What is reported, as "complete_ad: User closed ad". */
  reports: string[];
  /** The results of all shows. */
  results: string[];
  /** Shows an ad, and writes down the result. */
  readonly show: (placement?: string, type?: string, more?: AdConfig) => void;
}

const nameOf = (result: AdResult): string => Object.entries(AdResult).find(([, value]) => value === result)![0];

/** Nobody waits for an ad, or looks at one, for longer. */
export const giveUp = (): void => void vi.advanceTimersByTime(300_000);

/** A configured provider on a page of its own. */
export function startProvider(
  row: AdProviderRow,
  { hosts = {}, accounts = {}, ads, config = {}, channels = [] }: Options = {},
): AdTest {
  const settings = { ...defaults.ads, hosts: { [row.name]: hosts }, accounts: { [row.name]: accounts }, ...ads };
  const sdk = makeSdk({ settings: { ads: settings } });
  sdk.layers.attachToBody();
  const overlay = new AdOverlay(sdk);
  const reports: string[] = [];
  vi.spyOn(sdk.stats, 'reportAdEvent').mockImplementation((type, message, name) => {
    if (name !== (row.reportsAs ?? row.name)) throw new Error(`${row.name} reports as ${name}`);
    reports.push(message ? `${type}: ${String(message)}` : type);
  });
  const provider = new EngineProvider(sdk, overlay, row);
  provider.setChannels(channels);
  provider.configure(config);
  const results: string[] = [];
  const show = (placement = 'midroll', type = 'interstitial', more: AdConfig = {}): void =>
    provider.show(
      { gamePlacementName: placement, gamePlacementType: type, ...more },
      { limitMs: 10_000, onScreen: () => {}, done: result => void results.push(nameOf(result)) },
    );
  return { sdk, overlay, provider, reports, results, show };
}
