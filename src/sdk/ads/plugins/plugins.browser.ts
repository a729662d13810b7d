import { beforeEach, describe, expect, test, vi } from 'vitest';
import { startProvider } from '../../testing/adProvider';
import { recorder } from '../../testing/makeSdk';
import { adColony } from '../../testing/strangers/adColony';
import { adMob } from '../../testing/strangers/adMob';
import { chartboost } from '../../testing/strangers/chartboost';
import { ironSource } from '../../testing/strangers/ironSource';
import { AD_MS, REFUSAL_MS, type PhoneAds } from '../../testing/strangers/phoneAds';
import type { AdConfig } from '../provider';
import { pluginProviders } from './rows';

const calls: string[] = [];
const record = recorder(calls);
/** How long the next ads take to come; `null` for one that doesn't. */
let stock: (number | null)[] = [];
const askedFor: string[] = [];
let canShow = true;
const ads: PhoneAds = {
  canShow: () => canShow,
  hear: (name, ...values) => void record(name)(...values),
  comesAfter(place) {
    askedFor.push(place);
    return stock.shift() ?? undefined;
  },
};
const countShown = (): number => calls.filter(call => call === 'on screen()').length;

interface Plugin {
  name: string;
  object: string;
  make: () => object;
  accounts?: Record<string, string>;
  channel?: AdConfig;
  /** What it's asked: at first, for an interstitial ad, for a rewarded one. */
  asked: [opening: string[], interstitial: string[], rewarded: string[]];
  /** How a show of each kind ends where there is no ad. */
  failures: [interstitial: string, rewarded: string];
  /** It doesn't say so. */
  isSilent?: true;
  /** It says that an ad couldn't be shown. */
  saysFailure?: true;
  /** An ad that comes too late is there for the next show. */
  keepsAds?: true;
  /** It has looked for a rewarded video before anybody asks. */
  isAhead?: true;
}

const makeAdMob = (version: '1.0' | '1.28' | '2.0'): Plugin => ({
  name: 'admob',
  object: 'admob',
  make: () => adMob({ ...ads, version }),
  channel: { plname: 'place' },
  asked: [['start()'], ['load("interstitial", "TEST/place", "npa=1")'], ['load("rewarded", "TEST/place", "npa=1")']],
  failures: ['LOAD_FAILED', 'LOAD_FAILED'],
  saysFailure: true,
  keepsAds: true,
});

const plugins: Record<string, Plugin> = {
  'admob 1.0': makeAdMob('1.0'),
  'admob 1.28': makeAdMob('1.28'),
  'admob 2.0': makeAdMob('2.0'),
  chartboost: {
    name: 'chartboost',
    object: 'chartboost',
    make: () => chartboost(ads),
    accounts: { appId: 'app', appSecret: 'secret' },
    channel: { plname: 'place' },
    asked: [
      ['setUp("app", "secret")'],
      ['preloadInterstitialAd("place")', 'showInterstitialAd("place")'],
      ['preloadRewardedVideoAd("place")', 'showRewardedVideoAd("place")'],
    ],
    failures: ['NOT_AVAILABLE', 'NOT_AVAILABLE'],
    isSilent: true,
    keepsAds: true,
  },
  supersonic: {
    name: 'supersonic',
    object: 'IronSourceAds',
    make: () => ironSource(ads),
    asked: [['init("TEST")', 'validateIntegration()'], ['loadInterstitial()'], []],
    failures: ['NOT_AVAILABLE', 'LOAD_FAILED'],
    saysFailure: true,
    isAhead: true,
  },
  adcolony: {
    name: 'adcolony',
    object: 'AdColony',
    make: () => adColony(ads),
    accounts: { appId: 'app' },
    channel: { zoneId: 'zone' },
    asked: [
      ['configure("app", "zone", [{"confirmation_enabled":false,"results_enabled":false}])'],
      ['request("zone")'],
      ['request("zone")'],
    ],
    failures: ['NOT_AVAILABLE', 'NOT_AVAILABLE'],
  },
};

/** Lets promises settle, and the clock run. */
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

async function start(plugin: Plugin, options: Parameters<typeof startProvider>[1] = {}) {
  const { accounts = { appId: 'TEST' }, channel, make, name, object } = plugin;
  vi.stubGlobal(object, make());
  const row = pluginProviders.find(row => row.name === name)!;
  const { show, ...rest } = startProvider(row, { accounts, channels: channel && [channel], ...options });
  await wait();
  return { ...rest, show: (type = 'interstitial', more = channel) => show('pause', type, more) };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('phoneBridge', {});
  calls.length = 0;
  stock = [];
  canShow = true;
  askedFor.length = 0;
});

test('plugins wait until the phone is ready, and are not there without a phone', async () => {
  stock = [0];
  const { results, show } = await start(plugins['admob 2.0']!);
  show();
  await wait(1000);
  expect(calls).toEqual([]);
  document.dispatchEvent(new Event('deviceready'));
  await wait(AD_MS);
  expect(results).toEqual(['CLOSED']);
  vi.stubGlobal('phoneBridge', undefined);
  for (const row of pluginProviders) {
    const { results, show } = startProvider(row);
    show();
    await wait();
    expect(results).toEqual(['INIT_FAILED']);
  }
});

describe.each(Object.entries(plugins))('%s', (_, plugin) => {
  test.each(['interstitial', 'rewarded'] as const)(
    'shows one %s ad after the other, while there are any',
    async type => {
      const kind = type === 'interstitial' ? 0 : 1;
      stock = [1000, 1000, 1000, 1000];
      if (plugin.isAhead && !kind) stock.unshift(null);
      const { reports, results, show } = await start(plugin);
      expect(calls.splice(0)).toEqual(plugin.asked[0]);
      // Some fetch their first one unasked.
      await wait(1000);
      for (let times = 1; times <= 4; times++) {
        show(type);
        await wait(500);
        show(type);
        expect(results.splice(0)).toEqual(['LOAD_FAILED']);
        await wait(500);
        expect(countShown()).toBe(times);
        await wait(AD_MS);
        expect(results.splice(0)).toEqual(['CLOSED']);
        if (times === 1) expect(calls.filter(call => call !== 'on screen()')).toEqual(plugin.asked[kind + 1]);
      }
      expect(reports).toEqual([]);
      show(type);
      await wait(plugin.isSilent ? 10_000 : REFUSAL_MS);
      expect([results, countShown()]).toEqual([[plugin.failures[kind]], 4]);
    },
  );

  test('may end an ad that the player has closed while the next one is on its way', async () => {
    stock = [0, AD_MS + 2000];
    if (plugin.isAhead) stock.unshift(null);
    const { provider, results, show } = await start(plugin);
    show();
    await wait(1000);
    provider.abort();
    show();
    await wait(AD_MS);
    expect([results.splice(0), countShown()]).toEqual([['CLOSED'], 1]);
    await wait(2000 + AD_MS);
    expect([results, countShown()]).toEqual([['CLOSED'], 2]);
  });

  if (plugin.keepsAds)
    test('keeps an ad that nobody has seen for the next show of its kind', async () => {
      stock = [12_000, null];
      const { results, show } = await start(plugin);
      show();
      await wait(12_000);
      show('rewarded', { plname: 'prize' });
      await wait(10_000);
      show();
      await wait(AD_MS);
      expect(results).toEqual(['NOT_AVAILABLE', plugin.failures[1], 'CLOSED']);
      expect(askedFor).toHaveLength(2);
    });

  if (plugin.saysFailure)
    test.each(['interstitial', 'rewarded'] as const)('says that it could not show its %s ad', async type => {
      stock = [0, 0];
      canShow = false;
      const { results, show } = await start(plugin);
      show(type);
      await wait();
      expect([results, countShown()]).toEqual([['LOAD_FAILED'], 0]);
    });

  test('is asked nothing without an account', async () => {
    const { results, show } = await start(plugin, { accounts: {} });
    show();
    await wait();
    expect([calls, results]).toEqual([[], ['INIT_FAILED']]);
  });
});

test.each(['1.28', '2.0'] as const)(
  'admob %s shows what has come, though it was asked for another after it',
  async version => {
    stock = [12_000, 13_000];
    const { results, show } = await start(makeAdMob(version));
    show('interstitial', { plname: 'dear' });
    await wait(10_000);
    show('interstitial', { plname: 'cheap' });
    await wait(2000 + AD_MS);
    expect([results, countShown()]).toEqual([['NOT_AVAILABLE', 'CLOSED'], 1]);
  },
);

test.each(['1.0', '1.28', '2.0'] as const)('admob %s may say under an ad that there is no other one', async version => {
  stock = [12_000, null];
  const { results, show } = await start(makeAdMob(version));
  show();
  await wait(11_900);
  show();
  await wait(100 + REFUSAL_MS);
  expect([results, countShown()]).toEqual([['NOT_AVAILABLE'], 1]);
  await wait(AD_MS);
  expect(results).toEqual(['NOT_AVAILABLE', 'CLOSED']);
});

test.each(['1.0', '1.28', '2.0'] as const)('admob %s refuses an ad without a unit at once', async version => {
  const { results, show } = await start(makeAdMob(version));
  show('interstitial', {});
  await wait();
  expect(results).toEqual(['LOAD_FAILED']);
});

test('admob chooses no ads by what is known of the player, on iPhones either', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  const make = (): object => adMob({ ...ads, version: '2.0', isIPhone: true });
  const { show } = await start({ ...makeAdMob('2.0'), make });
  show();
  await wait();
  expect(calls).toContain('load("interstitial", "TEST/place", "npa=1")');
});

test('chartboost may say that there is no ad, too', async () => {
  const { results, show } = await start(plugins.chartboost!);
  const page = globalThis as unknown as { chartboost: Record<string, () => void> };
  show();
  page.chartboost.didFailToLoadInterstitial!();
  show('rewarded');
  page.chartboost.didFailToLoadRewardedVideo!();
  expect(results).toEqual(['LOAD_FAILED', 'LOAD_FAILED']);
});

test('supersonic has no rewarded videos before the plugin says so', async () => {
  const { results, show } = await start(plugins.supersonic!);
  show('rewarded');
  expect(results).toEqual(['NOT_AVAILABLE']);
});

test.each([
  [[{ zoneId: 'a' }, { zoneId: 'b' }, { zoneId: 'a' }], '["a","b"]'],
  [[{ zoneId: 'a' }, {}], null],
  [[], null],
])('adcolony needs a zone for each channel: %j', async (channels, zones) => {
  const { results, show } = await start(plugins.adcolony!, { channels });
  show();
  await wait();
  if (zones) expect(calls[0]).toContain(`configure("app", ${zones}, `);
  else expect([calls, results]).toEqual([[], ['INIT_FAILED']]);
});
