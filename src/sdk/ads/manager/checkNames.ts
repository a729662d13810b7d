import type { Sdk } from '../../Sdk';
import { providerNames } from '../AdProviderFactory';
import { PlacementType } from '../provider';
import type { AdSetup } from './adConfig';

/** The placements that the game and its page ask for. */
export const placementNames = ['preroll', 'midroll', 'more_apps', 'logo_url'] as const;
export type PlacementName = (typeof placementNames)[number];

/** Whoever misspells a name in the ad configuration sees no ads, and learns here why. */
export function checkNames({ log }: Sdk, { placements, providers }: AdSetup): void {
  const active = providers.map(({ name }) => String(name));
  const channels = placements.flatMap(placement => placement.channels.map(({ provider }) => provider));
  // The provider finds its buttons by their type.
  const places = placements.filter(({ type }) => type !== PlacementType.STORE_BUTTONS).map(({ name }) => name);
  const check = (kind: string, names: readonly string[], right: string, known: readonly string[]): void => {
    for (const name of new Set(names))
      if (!known.includes(name))
        log.log(`The ad configuration names the ${kind} "${name}"; ${right} are ${known.join(', ') || 'missing'}`);
  };
  check('provider', active, 'known', providerNames);
  check('placement', places, 'known', placementNames);
  check('channel', channels, 'its active providers', active);
}
