import { parseDocument, valueAt, type Json } from '../../core/DocumentStore';
import { fetchReply } from '../../core/SdkLoader';
import { LIMIT_MS } from '../../core/withLimit';
import type { Sdk } from '../../Sdk';
import { below } from '../../settings';
import { getConfigValue, PlacementType, type AdConfig } from '../provider';
import { readReply } from '../readReply';
import { getPromoPlatform } from './requests';

/** What a channel is and whom it belongs to is said by the ad configuration alone. */
const fixedKeys = new Set([
  'gamePlacementChannelID',
  'gamePlacementName',
  'gamePlacementType',
  'name',
  'prob',
  '__proto__',
  'constructor',
  'prototype',
]);

/** Fetches what the partner's placements show, and keeps it for this start and the next ones. */
export async function fetchSetup({ settings, storage }: Sdk): Promise<void> {
  const address = below(settings.ads.hosts.Corvane?.setup ?? '', '/setup/viewer_ad_settings_web.sj');
  // One that has come from an earlier address would count for ever.
  if (!address) return storage.setCrossPromoConfigText('');
  const reply = await fetchReply({ url: `${address}?r=${50_000 + Math.random() * 100_000}` }, LIMIT_MS);
  const text = reply && readReply(reply as ArrayBuffer);
  if (text) storage.setCrossPromoConfigText(text);
}

/** The last setup that came, or else the one that the SDK carries. One without a date is none. */
export function readSetup({ storage }: Sdk): Json | null {
  const setup = parseDocument(storage.getCrossPromoConfigText());
  return setup && 'date' in setup ? setup : null;
}

/** What the setup has for placements of the channel's type, by their names. */
function entriesFor(setup: Json, { gamePlacementType: type }: AdConfig): Map<string, Json> {
  const kind = type === PlacementType.REWARDED ? PlacementType.INTERSTITIAL : String(type);
  const entries = Object.entries(valueAt(setup, 'pl') ?? {}).map(([name, place]) => [name, valueAt(place, kind)]);
  return new Map(entries.filter((entry): entry is [string, Json] => !!entry[1]));
}

/** What a channel can have as its "plname". */
export const namesFor = (setup: Json, channel: AdConfig): string[] => [...entriesFor(setup, channel).keys()];

/** A channel with what the setup says for its placement on this platform. Nothing where it says nothing. */
export function applySetup(setup: Json, channel: AdConfig): AdConfig | null {
  const entry = entriesFor(setup, channel).get(getConfigValue(channel, 'plname'));
  if (!entry) return null;
  const parts = ['generic', getPromoPlatform()].map(name => valueAt(entry, name) ?? {});
  const values = parts.flatMap(part => Object.entries(part)).filter(([key]) => !fixedKeys.has(key));
  return { ...channel, ...Object.fromEntries(values) };
}
