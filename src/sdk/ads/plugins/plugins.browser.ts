import { beforeEach, expect, test, vi } from 'vitest';
import { giveUp, startProvider } from '../../testing/adProvider';
import { recorder } from '../../testing/makeSdk';
import type { AdConfig } from '../provider';
import { pluginProviders } from './rows';

const calls: string[] = [];
const record = recorder(calls);
const send = (target: EventTarget, name: string, more = {}): unknown =>
  target.dispatchEvent(Object.assign(new Event(name), more));

/** Events that an AdMob ad tells itself. */
let adEvents: Record<string, () => void> = {};
const adClass = (kind: string) =>
  class {
    load = record(`${kind}.load`);
    show = record(`${kind}.show`);
    constructor(options: object) {
      record(kind)(options);
    }
    on(name: string, listener: () => void): void {
      adEvents[name] = listener;
    }
  };

interface Plugin {
  object: string;
  make: () => object;
  settings?: Record<string, string>;
  channel?: AdConfig;
  /** What it's asked: at first, for an interstitial ad, for a rewarded one. */
  asked: [opening: string[], interstitial: string[], rewarded: string[]];
  /** Its events for both kinds: an ad is there, can't be had, is on the screen if that's told, is over. */
  says: Record<'loads' | 'fails' | 'closes', [interstitial: () => unknown, rewarded: () => unknown]> & {
    opens?: [interstitial: () => unknown, rewarded: () => unknown];
  };
  failures?: [interstitial: string, rewarded: string];
}

const chartboost = (): Record<string, () => void> => (window as any).chartboost;
const admob = (name: string) => () => {
  send(document, `admob.${name}`);
  // It tells twice.
  if (name.startsWith('interstitial')) adEvents[name.slice(13)]!();
};
const both = (say: () => unknown): [() => unknown, () => unknown] => [say, say];
const has =
  (name: string) =>
  ({ onSuccess }: { onSuccess: (isThere: boolean) => void }): void => {
    record(name)();
    onSuccess(true);
  };

const plugins: Record<string, Plugin> = {
  admob: {
    object: 'admob',
    make: () => ({ start: record('start'), InterstitialAd: adClass('Interstitial'), RewardedAd: adClass('Rewarded') }),
    channel: { plname: 'place' },
    asked: [
      ['start()'],
      ['Interstitial({"adUnitId":"TEST/place","npa":1})', 'Interstitial.load()', 'Interstitial.show()'],
      ['Rewarded({"adUnitId":"TEST/place","npa":1})', 'Rewarded.load()', 'Rewarded.show()'],
    ],
    says: {
      loads: [admob('interstitial.load'), admob('rewarded.load')],
      fails: [admob('interstitial.loadfail'), admob('rewarded.loadfail')],
      closes: [admob('interstitial.dismiss'), admob('rewarded.dismiss')],
    },
  },
  chartboost: {
    object: 'chartboost',
    make: () => {
      const names = 'setUp preloadInterstitialAd preloadRewardedVideoAd showInterstitialAd showRewardedVideoAd';
      return Object.fromEntries(names.split(' ').map(name => [name, record(name)]));
    },
    settings: { appId: 'app', appSecret: 'secret' },
    channel: { plname: 'place' },
    asked: [
      ['setUp("app", "secret")'],
      ['preloadInterstitialAd("place")', 'showInterstitialAd("place")'],
      ['preloadRewardedVideoAd("place")', 'showRewardedVideoAd("place")'],
    ],
    says: {
      loads: [() => chartboost().onInterstitialAdLoaded!(), () => chartboost().onRewardedVideoAdLoaded!()],
      fails: [() => chartboost().didFailToLoadInterstitial!(), () => chartboost().didFailToLoadRewardedVideo!()],
      closes: [() => chartboost().onInterstitialAdHidden!(), () => chartboost().onRewardedVideoAdHidden!()],
    },
  },
  supersonic: {
    object: 'IronSourceAds',
    make: () => ({
      init({ appKey, onSuccess }: { appKey: string; onSuccess: () => void }) {
        record('init')(appKey);
        onSuccess();
      },
      validateIntegration: record('validateIntegration'),
      loadInterstitial: record('loadInterstitial'),
      hasInterstitial: has('hasInterstitial'),
      hasRewardedVideo: has('hasRewardedVideo'),
      showInterstitial: record('showInterstitial'),
      showRewardedVideo: record('showRewardedVideo'),
    }),
    asked: [
      ['init("TEST")', 'validateIntegration()'],
      ['loadInterstitial()', 'hasInterstitial()', 'showInterstitial()'],
      ['hasRewardedVideo()', 'showRewardedVideo()'],
    ],
    says: {
      loads: [() => send(window, 'interstitialLoaded'), () => {}],
      fails: [() => send(window, 'interstitialFailedToLoad'), () => send(window, 'rewardedVideoFailed')],
      // Not every network behind it tells of the beginning.
      opens: [() => send(window, 'interstitialShown'), () => {}],
      closes: [() => send(window, 'interstitialClosed'), () => send(window, 'rewardedVideoClosed')],
    },
    failures: ['NOT_AVAILABLE', 'LOAD_FAILED'],
  },
  adcolony: {
    object: 'AdColony',
    make: () => ({
      configureWithAppID(...values: unknown[]) {
        record('configure')(...values);
        send(document, 'ConfigureSuccess');
      },
      requestInterstitialInZone: record('request'),
      showWithPresentingViewController: record('show'),
    }),
    settings: { appId: 'app' },
    channel: { zoneId: 'zone' },
    asked: [
      ['configure("app", "zone", [{"confirmation_enabled":false,"results_enabled":false}])'],
      ['request("zone")', 'show()'],
      ['request("zone")', 'show()'],
    ],
    says: {
      loads: both(() => send(document, 'AdColonyRequestFilled')),
      fails: both(() => send(document, 'AdColonyRequestNotFilled')),
      opens: both(() => send(document, 'AdColonyRequestOpened')),
      closes: both(() => send(document, 'AdColonyRequestClosed')),
    },
    failures: ['NOT_AVAILABLE', 'NOT_AVAILABLE'],
  },
};

/** Lets promises settle, and the clock run. */
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

function start(name: string, options: Parameters<typeof startProvider>[1] = {}) {
  const row = pluginProviders.find(row => row.name === name)!;
  const { channel, make, object, settings = { appId: 'TEST' } } = plugins[name]!;
  vi.stubGlobal(object, make());
  return startProvider(row, { accounts: settings, channels: channel && [channel], ...options });
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('phoneBridge', {});
  adEvents = {};
  calls.length = 0;
});

test('plugins wait until the phone is ready, and are not there without a phone', async () => {
  const { results, show } = start('admob');
  show();
  await wait(1000);
  expect(calls).toEqual([]);
  send(document, 'deviceready');
  await wait();
  expect(calls).toEqual(['start()', 'Interstitial({"npa":1})', 'Interstitial.load()']);
  admob('interstitial.load')();
  admob('interstitial.dismiss')();
  expect(results).toEqual(['CLOSED']);
  vi.stubGlobal('phoneBridge', undefined);
  for (const row of pluginProviders) {
    const { results, show } = startProvider(row);
    show();
    await wait();
    expect(results).toEqual(['INIT_FAILED']);
  }
});

test.each(Object.entries(plugins))('%s ends each show once', async (name, plugin) => {
  const { asked, channel, failures = ['LOAD_FAILED', 'LOAD_FAILED'], says } = plugin;
  const { provider, reports, results, show } = start(name);
  await wait();
  send(window, 'rewardedVideoAvailabilityChanged', { available: true });
  expect(calls.splice(0)).toEqual(asked[0]);
  for (const [kind, type] of ['interstitial', 'rewarded'].entries()) {
    const say = (what: keyof Plugin['says']): unknown => says[what]?.[kind as 0 | 1]();
    const begin = (): void => show(type, type, channel);
    begin();
    say('loads');
    begin();
    expect(results.splice(0)).toEqual(['LOAD_FAILED']);
    say('opens');
    say('closes');
    say('closes');
    expect(results.splice(0)).toEqual(['CLOSED']);
    expect(calls.splice(0)).toEqual(asked[1 + kind]);
    begin();
    say('fails');
    expect(results.splice(0)).toEqual([failures[kind]]);
    begin();
    say('loads');
    provider.abort();
    expect(results.splice(0)).toEqual([kind ? 'ABORTED' : 'CLOSED']);
    begin();
    // The ad that was given up.
    if (type === 'interstitial') say('closes');
    expect(results).toEqual([]);
    giveUp();
    expect(results.splice(0)).toHaveLength(1);
    calls.length = 0;
  }
  expect(reports).toEqual(Array(2).fill(expect.stringMatching(/^complete_ad: timeout for \w+ ad\(our\) \d+$/)));
});

test.each(Object.entries(plugins))('%s may say of the next ad that there is none', async (name, { channel, says }) => {
  const { results, show } = start(name);
  await wait();
  show('pause', 'interstitial', channel);
  says.loads[0]();
  says.opens?.[0]();
  says.fails[0]();
  expect(results).toEqual([]);
  says.closes[0]();
  expect(results).toEqual(['CLOSED']);
});

test.each(['admob', 'chartboost'])('%s keeps an ad that nobody has seen for the next show of its kind', async name => {
  const { asked, channel, says } = plugins[name]!;
  const { provider, results, show } = start(name);
  await wait();
  show('pause', 'interstitial', channel);
  provider.abort();
  says.loads[0]();
  calls.length = 0;
  show('prize', 'rewarded', channel);
  says.fails[1]();
  show('pause', 'interstitial', channel);
  says.closes[0]();
  expect(results).toEqual(['CLOSED', 'LOAD_FAILED', 'CLOSED']);
  expect(calls).toEqual([...asked[2].slice(0, -1), ...asked[1].slice(-1)]);
});

test('rewarded videos of supersonic are there once the plugin says so', async () => {
  const { results, show } = start('supersonic');
  await wait();
  const ask = (): void => show('prize', 'rewarded');
  ask();
  send(window, 'rewardedVideoAvailabilityChanged', { available: false });
  ask();
  send(window, 'rewardedVideoAvailabilityChanged', { available: true });
  const { IronSourceAds } = window as any;
  IronSourceAds.hasRewardedVideo = ({ onSuccess }: { onSuccess: (isThere: boolean) => void }) => onSuccess(false);
  ask();
  expect(results).toEqual(['NOT_AVAILABLE', 'NOT_AVAILABLE', 'LOAD_FAILED']);
});

test.each(Object.keys(plugins))('%s asks nothing of its plugin without an account', async name => {
  const { results, show } = start(name, { accounts: {} });
  show();
  await wait();
  expect([calls, results]).toEqual([[], ['INIT_FAILED']]);
});

test.each([
  [[{ zoneId: 'a' }, { zoneId: 'b' }, { zoneId: 'a' }], '["a","b"]'],
  [[{ zoneId: 'a' }, {}], null],
  [[], null],
])('adcolony needs a zone for each channel: %j', async (channels, zones) => {
  const { results, show } = start('adcolony', { channels });
  show();
  await wait();
  if (zones) expect(calls[0]).toContain(`configure("app", ${zones}, `);
  else expect([calls, results]).toEqual([[], ['INIT_FAILED']]);
});
