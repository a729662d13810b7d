import type { Sdk } from '../Sdk';
import type { ServiceProviderAdapter } from './adapter';
import { ConsoleAdapter } from './ConsoleAdapter';
import { FBInstantAdapter } from './FBInstantAdapter';
import { GameDistributionConsole } from './GameDistributionConsole';
import { IWinConsole } from './IWinConsole';
import { MSNConsole } from './MSNConsole';
import { OtherAdapter } from './OtherAdapter';
import { ShockwaveConsole } from './ShockwaveConsole';

const adapters = new Map<string | undefined, (sdk: Sdk) => ServiceProviderAdapter>([
  ['iwin', sdk => new ConsoleAdapter(sdk, 'iwin', new IWinConsole())],
  ['msn', sdk => new ConsoleAdapter(sdk, 'msn', new MSNConsole())],
  ['gamedistribution', sdk => new ConsoleAdapter(sdk, 'gamedistribution', new GameDistributionConsole(sdk))],
  ['shockwave', sdk => new ConsoleAdapter(sdk, 'shockwave', new ShockwaveConsole(sdk))],
  ['fbinstant', sdk => new FBInstantAdapter(sdk)],
]);

/** The adapter for the page's host, or else for its domain: the settings tell which portals these are. */
export function chooseAdapter(sdk: Sdk): ServiceProviderAdapter {
  const { settings, storage } = sdk;
  const find = (table: Record<string, string>, key: string | null): ReturnType<typeof adapters.get> =>
    adapters.get(new Map(Object.entries(table)).get(key ?? ''));
  const make =
    find(settings.portalHosts, storage.getPageHost()) ?? find(settings.portalDomains, storage.getSiteDomain());
  return make ? make(sdk) : new OtherAdapter(sdk);
}
