import { intAt, parseDocument, type Json } from '../../core/DocumentStore';
import type { Sdk } from '../../Sdk';
import type { Shows } from './showRules';

/** In the player's document, which other tabs don't hear of at once. */
const SHOWS = 'stats.ads';

const keyOf = ({ adapter, storage }: Sdk): string => `QuillfenSDK/${adapter.name}/${storage.getAppId()}/ads`;

/** What all tabs of the browser have shown. Some private windows have no store for it. */
function readShared(sdk: Sdk): Json {
  try {
    return parseDocument(localStorage.getItem(keyOf(sdk))) ?? {};
  } catch {
    return {};
  }
}

/** When and how often a placement was shown. */
export function readShows(sdk: Sdk, name: string): Shows {
  const [mine, shared] = [sdk.storage.getValue<Json>(SHOWS, {}), readShared(sdk)].map(shows => {
    const entry = new Map(Object.entries(shows)).get(name) as Json | undefined;
    return { at: intAt(entry ?? {}, 'at'), count: intAt(entry ?? {}, 'count') };
  }) as [Shows, Shows];
  return mine.at > shared.at ? mine : shared;
}

export function writeShows(sdk: Sdk, name: string, shows: Shows): void {
  const entry = { [name]: shows };
  sdk.storage.setValue(SHOWS, { ...sdk.storage.getValue<Json>(SHOWS, {}), ...entry });
  try {
    localStorage.setItem(keyOf(sdk), JSON.stringify({ ...readShared(sdk), ...entry }));
  } catch {
    // The document has it.
  }
}
