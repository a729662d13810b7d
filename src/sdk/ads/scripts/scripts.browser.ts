import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { InternalEvent } from '../../core/events';
import { FBInstantAdapter } from '../../portals/FBInstantAdapter';
import { startProvider } from '../../testing/adProvider';
import { fakeServer } from '../../testing/fakeServer';
import { recorder } from '../../testing/makeSdk';
import { scriptProviders } from './rows';

const calls: string[] = [];
const record = recorder(calls);
/** What the vendor was given to call, by name. */
let heard: Record<string, (...values: any[]) => unknown> = {};
const on = (name: string, listener: () => void): void => void (heard[name] = listener);
const say =
  (...names: string[]) =>
  (): void =>
    names.forEach(name => heard[name]!({}));

/** Answers with what it is, where a vendor's functions are members of a record. */
const take = (options: Record<string, unknown>): void => {
  for (const [name, value] of Object.entries(options))
    if (typeof value === 'function') heard[name] = value as () => void;
};

interface Vendor {
  accounts?: Record<string, string>;
  /** Where its script comes from. */
  script?: string;
  /** What it puts on the page. */
  objects?: () => Record<string, unknown>;
  /** What it's asked for one ad. */
  asked: string[];
  /** What it may say then, how the show ends, and what is reported. */
  endings: [say: () => unknown, result: string, report?: string][];
  closeReport?: string;
  isQuiet?: true;
}

const shown = 'ad shown succesfully';
const closed = 'User closed ad';
const frame = (): HTMLIFrameElement => document.querySelector('#hyprmxDiv iframe')!;
const post = (origin: string, source: Window | null = frame().contentWindow): unknown =>
  window.dispatchEvent(new MessageEvent('message', { origin, source }));

const player = {
  hasAds: true,
  on,
  play: record('play'),
  pause: record('pause'),
  resize: () => {},
  skipAd: record('skipAd'),
};

const vendors: Record<string, Vendor> = {
  aniview: {
    accounts: { publisherId: 'pub', channelId: 'chan' },
    script: '/script/6.1/player.js?v=1&type=s&pid=pub',
    objects: () => ({
      avPlayer: class {
        on = on;
        setAdVolume = record('setAdVolume');
        play = record('play');
        pause = record('pause');
        close = record('close');
      },
    }),
    asked: [
      'setAdVolume(0)',
      'play({"publisherId":"pub","channelId":"chan","ref1":"","width":WIDTH,"height":HEIGHT,"autoPlay":true,"loop":false,"vastRetry":3,"errorLimit":5,"soundButton":true,"pauseButton":true,"preloader":{"type":"","link":"","clickthrough":""},"midRollTime":2,"position":"aniviewDiv"})',
    ],
    endings: [
      [say('AdImpression', 'AdVideoComplete', 'AdError'), 'CLOSED', shown],
      [say('AdError', 'AdVideoComplete'), 'LOAD_FAILED', 'unknown'],
    ],
  },
  adsbygoogle: {
    accounts: { client: 'ca-1', channel: 'c' },
    script: '/pagead/js/adsbygoogle.js?client=ca-1',
    objects: () => ({
      adsbygoogle: {
        push(entry: Record<string, unknown>) {
          take(entry);
          record('push')(entry);
        },
      },
    }),
    asked: ['push({"preloadAdBreaks":"on"})', 'push({"type":"preroll"})'],
    endings: [[say('adBreakDone', 'adBreakDone'), 'CLOSED', "Unknown(googleads doesn't return error or success)"]],
  },
  crazygames: {
    script: '/crazygames-sdk-v1.js',
    objects: () => {
      const sdk = { addEventListener: on, init: () => heard.initialized!(), requestAd: record('requestAd') };
      return { CrazyGames: { CrazySDK: { getInstance: () => sdk } } };
    },
    asked: ['requestAd()'],
    endings: [
      [say('adStarted', 'adFinished', 'adError'), 'CLOSED', shown],
      [() => heard.adError!({ error: 'no fill' }), 'LOAD_FAILED', 'no fill'],
    ],
  },
  yolla: {
    accounts: { tag: 'ab12' },
    script: '/storage/tag/ab12.js',
    objects: () => ({
      YMPB: {
        preroll(id: string, done: () => void) {
          heard.done = done;
          record('preroll')(id);
        },
      },
    }),
    asked: ['preroll("yollaDiv")'],
    endings: [
      [() => heard.done!({ error: { code: 0 } }), 'CLOSED', shown],
      [() => heard.done!({ error: { code: 7 } }), 'CLOSED', "ad isn't available"],
    ],
  },
  mintegral: {
    accounts: { unitid: '123456', appid: 'app', sign: 'sign', setADKeys: 'unit, ready, a, b, failed, done' },
    script: '/vendor.js',
    objects: () => ({
      Vijs: {
        init: (script: HTMLScriptElement) => record('init')(script.getAttribute('sign'), script.getAttribute('appid')),
        setAD(options: Record<string, unknown>) {
          take(options);
          record('setAD')(options);
          return { show: record('show') };
        },
      },
    }),
    asked: ['init("sign", "app")', 'setAD({"unit":"123456"})'],
    endings: [
      [say('ready', 'a', 'b', 'done', 'failed'), 'CLOSED', shown],
      [() => heard.failed!({ msg: 'no fill' }), 'CLOSED', 'no fill'],
    ],
  },
  streamrail: {
    accounts: { playerId: 'general', apiKey: 'a/b' },
    asked: ['/js/a%2Fb/general/player.js?t=bladex&callback=streamMidrollCallback&c=player-midroll'],
    endings: [
      [() => (heard.streamMidrollCallback!(null, player), say('AdImpression', 'AdVideoComplete')()), 'CLOSED', shown],
      [() => (heard.streamMidrollCallback!(null, player), say('AdSkipped', 'AdError')()), 'CLOSED', closed],
      [() => (heard.streamMidrollCallback!(null, player), say('AdError')()), 'NOT_AVAILABLE', 'Unknown error'],
      [() => heard.streamMidrollCallback!(null, { ...player, hasAds: false }), 'NOT_AVAILABLE', ''],
      [() => heard.streamMidrollCallback!('no fill'), 'NOT_AVAILABLE', 'no fill'],
    ],
  },
  lifestreet_html5: {
    accounts: { site_id: '1', slot_id: '2', adkey: 'key' },
    script: '/getad?site=1',
    objects: () => ({
      LSM_Slot(options: Record<string, unknown>) {
        take(options);
        record('LSM_Slot')(options);
        return { state: () => 'ready', show: record('show'), destroy: record('destroy') };
      },
    }),
    asked: ['LSM_Slot({"adkey":"key","slot":"slot2","_render_div_id":"lifestreet_html5Div","_preload":"wait"})'],
    endings: [
      [say('_onhide', '_onnobid'), 'CLOSED', shown],
      [say('_onnobid', '_onhide'), 'CLOSED', "ad isn't available"],
    ],
  },
  yandexgames: {
    script: '/vendor.js',
    objects: () => {
      const showFullscreenAdv = ({ callbacks }: { callbacks: Record<string, unknown> }): void => {
        take(callbacks);
        record('showFullscreenAdv')();
      };
      return { YaGames: { init: async () => ({ adv: { showFullscreenAdv } }) } };
    },
    asked: ['showFullscreenAdv()'],
    endings: [
      [() => (heard.onOpen!(), heard.onClose!(true), heard.onClose!(false)), 'CLOSED', shown],
      [() => heard.onClose!(false), 'CLOSED', 'Unknown error'],
      [() => heard.onError!('no fill'), 'CLOSED', 'no fill'],
      [say('onOffline'), 'CLOSED', "ad isn't available"],
    ],
    closeReport: '',
  },
  ok: {
    accounts: { showMs: '20000' },
    objects: () => ({ FAPI: { initialized: true, invokeUIMethod: record('invokeUIMethod') } }),
    asked: ['invokeUIMethod("showAd")'],
    endings: [[() => vi.advanceTimersByTime(20_000), 'CLOSED']],
    closeReport: '',
  },
  fbinstant: {
    accounts: { placementId: 'place', placementIdRewarded: 'other' },
    objects: () => {
      const showAsync = () => new Promise((resolve, reject) => take({ resolve, reject }));
      const getInterstitialAdAsync = async (id: string) => {
        record('getInterstitialAdAsync')(id);
        return { loadAsync: async () => {}, showAsync };
      };
      return { FBInstant: { getSupportedAPIs: () => ['getInterstitialAdAsync'], getInterstitialAdAsync } };
    },
    asked: ['getInterstitialAdAsync("place")'],
    endings: [
      [say('resolve'), 'CLOSED'],
      [say('reject'), 'LOAD_FAILED'],
    ],
    closeReport: '',
    isQuiet: true,
  },
  arkadium: {
    script: '/vendor.js',
    objects: () => ({
      __ark_ads__: {
        AdVideo: class {
          render(options: Record<string, unknown>) {
            take(options);
            record('render')(options);
          }
        },
      },
    }),
    asked: ['render({"element":"ark_pre-roll","type":"mid-roll","product":"arena"})'],
    endings: [[say('finalCallback'), 'CLOSED', "Unknown(arkadium doesn't return error or success)"]],
  },
  iwin: {
    objects: () => ({ iConsole: { ads: { show: record('show') } } }),
    asked: ['show({"type":"interstitial"})'],
    endings: [[() => vi.advanceTimersByTime(15_000), 'CLOSED']],
    closeReport: '',
    isQuiet: true,
  },
  hyprmx: {
    accounts: { site: 'a&b', distributorid: '7' },
    asked: [],
    endings: [[() => (frame().onload!(new Event('load')), post('https://www.localhost:8080')), 'CLOSED', shown]],
  },
  applixir: {
    accounts: { zoneId: '2050' },
    script: '/applixir.sdk3.0m.js',
    objects: () => ({
      invokeApplixirVideoUnit(options: Record<string, unknown>) {
        take(options);
        record('invoke')(options);
      },
    }),
    asked: ['invoke({"zoneId":2050,"fallback":1})'],
    endings: [
      [() => (heard.adStatusCb!('ad-watched'), heard.adStatusCb!('network-error')), 'CLOSED'],
      [() => heard.adStatusCb!('ads-unavailable'), 'NOT_AVAILABLE'],
    ],
    closeReport: '',
    isQuiet: true,
  },
  cpmstar: {
    accounts: { poolid: '12345' },
    script: '/cached/js/global_v100.pack.js?poolid=12345',
    objects: () => ({ cpmstar_instreamAd: { initAd: record('initAd'), addEventListener: on } }),
    asked: ['initAd()'],
    endings: [
      [() => (heard.ready!({ showAd: () => {} }), say('closed', 'error')()), 'CLOSED', shown],
      [say('closed'), 'LOAD_FAILED', 'Unknown'],
      [() => heard.ready!(), 'LOAD_FAILED', 'Unknown'],
      [say('error', 'closed'), 'LOAD_FAILED', 'Unknown error'],
      [() => vi.advanceTimersByTime(10_000), 'LOAD_FAILED', 'timeout for loading ad(our) 10000'],
    ],
  },
};

/** Lets promises settle, and the clock run. */
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

/** Each test has a server of its own: scripts come once. */
let server = '';
let count = 0;
let scripts: string[] = [];

/** Runs scripts in the vendor's place. */
function serve(objects: () => Record<string, unknown> = () => ({})): void {
  vi.spyOn(document.head, 'append').mockImplementation(node => {
    const script = node as HTMLScriptElement;
    scripts.push(script.src.replace(server, ''));
    queueMicrotask(() => {
      for (const [name, value] of Object.entries(objects())) vi.stubGlobal(name, value);
      script.onload!(new Event('load'));
    });
  });
}

function start(name: string, options: Parameters<typeof startProvider>[1] = {}): ReturnType<typeof startProvider> {
  const row = scriptProviders.find(row => row.name === name)!;
  const { accounts = {}, objects, script } = vendors[name]!;
  serve(script ? objects : undefined);
  if (!script) for (const [name, value] of Object.entries(objects?.() ?? {})) vi.stubGlobal(name, value);
  const hosts = row.needs.includes('script') ? { script: `${server}/vendor.js` } : { server };
  const test = startProvider(row, { hosts, accounts, ...options });
  const adapter = Object.create(FBInstantAdapter.prototype, { console: { value: { gameStarted: true } } });
  if (name === 'fbinstant') Object.assign(test.sdk, { adapter });
  return test;
}

beforeEach(() => {
  vi.useFakeTimers();
  fakeServer({ 'distributorid=7': 'videosAvailable(1);' });
  vi.stubGlobal('google', { ima: {} });
  server = `https://ads${count++}.example`;
  heard = {};
  scripts = [];
  calls.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  for (const name of ['cpmstarinstream', 'cpmstar_instreamAd']) Reflect.deleteProperty(window, name);
  document.getElementById('sdk_root_div')?.remove();
});

test.each(Object.entries(vendors))('%s ends each show once', async (name, vendor) => {
  const { provider, reports, results, show } = start(name);
  const { asked, closeReport = closed, endings, isQuiet, script } = vendor;
  const request = isQuiet ? [] : ['request_ad'];
  const begin = async (): Promise<void> => {
    show();
    await wait();
    // A script of its own for each ad.
    if (name === 'streamrail') heard.streamMidrollCallback = (window as any).streamMidrollCallback;
  };
  await begin();
  if (script) expect(scripts).toEqual([script]);
  else calls.push(...scripts);
  expect(calls).toEqual(
    asked.map(call => call.replace('WIDTH', String(innerWidth)).replace('HEIGHT', String(innerHeight))),
  );
  for (const [say, result, report] of endings) {
    await say();
    await wait();
    expect(results.splice(0)).toEqual([result]);
    expect(reports.splice(0)).toEqual([
      ...request,
      ...(report === undefined ? [] : [report ? `complete_ad: ${report}` : 'complete_ad']),
    ]);
    await begin();
  }
  provider.abort();
  expect(results.splice(0)).toEqual(['CLOSED']);
  expect(reports.splice(0)).toEqual([...request, ...(closeReport && [`complete_ad: ${closeReport}`])]);
  await begin();
  await wait(400_000);
  expect(results).toHaveLength(1);
});

test.each(scriptProviders)('without settings a provider loads nothing: $name', async row => {
  serve();
  vi.stubGlobal('google', undefined);
  const { reports, results, show } = startProvider(row);
  show();
  await wait();
  expect([results, reports, scripts]).toEqual([['INIT_FAILED'], [], []]);
});
