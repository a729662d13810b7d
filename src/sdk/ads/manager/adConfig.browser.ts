import { expect, test, vi } from 'vitest';
import { text } from '../../core/EmbeddedFiles';
import defaults from '../../settings.json';
import { fakeServer } from '../../testing/fakeServer';
import { makeSdk } from '../../testing/makeSdk';
import { scramble } from '../../testing/scramble';
import { fetchConfig, readConfig } from './adConfig';

vi.mock('../../core/EmbeddedFiles', { spy: true });

const configOf = (type: string): string => JSON.stringify({ type, providers: [], placements: [] });
const ofPortal = 'https://ads.example/aol';
const ofAll = 'https://ads.example/all';

test.each<[string, Record<string, string>, string[]]>([
  [ofPortal, { aol: ofPortal, other: ofAll }, ['aol', 'default']],
  ['aol', { aol: '', other: ofAll }, ['aol', 'default']],
  [ofAll, { other: ofAll }, ['default']],
  // The owner has emptied the address from which the earlier one came.
  ['default', { other: '' }, ['default']],
])("a portal's ad configuration is the one of %s, whatever came earlier", async (expected, configs, carried) => {
  vi.mocked(text).mockImplementation(path => {
    const name = carried.find(each => path === `ad/config/${each}.json`);
    return name ? configOf(name) : null;
  });
  const sent = fakeServer({ '': scramble(configOf('fetched')) });
  const sdk = makeSdk({ portal: 'aol', settings: { ads: { ...defaults.ads, configs } } });
  sdk.storage.setAdConfigText(configOf('earlier'));
  await fetchConfig(sdk);
  const { type } = readConfig(sdk);
  expect(type === 'fetched' ? sent[0]!.url.split('?')[0] : type).toBe(expected);
});
