import { expect, test, vi } from 'vitest';
import { ConfiguredAdManager } from '../ads/manager/ConfiguredAdManager';
import defaults from '../settings.json';
import { fakeServer } from '../testing/fakeServer';
import { makeSdk, newGame } from '../testing/makeSdk';
import { scramble } from '../testing/scramble';
import { yandex } from '../testing/strangers/yandex';
import { ServiceProvider } from './portals';

interface Promised {
  /** Whose loading screen is over the game until it starts. */
  cover: 'SDK' | 'portal';
  /** Who is asked for something, or hears of the game, before it starts; "ad" where one is shown over a silent game. */
  start: string;
  /** The same after a round. */
  round: string;
}

const usual: Promised = { cover: 'SDK', start: 'crashes clone statistics ads vendor ad', round: 'statistics ad' };

/** What each portal was promised when it took the game, even if the owner has filled in all settings. */
const promises: Record<string, Promised> = {
  corvane: usual,
  quillfen: usual,
  dunmoor: usual,
  fbinstant: { cover: 'portal', start: 'statistics ads vendor ad', round: 'statistics ad' },
  msn: { cover: 'portal', start: '', round: '' },
  aol: usual,
  gamehouse: usual,
  zylom: usual,
  iwin: usual,
  iplay: usual,
  wildtangent: usual,
  hyvesgames: usual,
  yandex: { cover: 'SDK', start: 'crashes statistics ads vendor', round: 'statistics ad' },
  shockwave: { cover: 'SDK', start: 'crashes clone', round: '' },
  gamedistribution: { cover: 'SDK', start: 'crashes clone GDConfig.json portal', round: '' },
  other: usual,
};

const channels = [{ name: 'yandexgames', prob: 1 }];
const adConfig = {
  providers: [{ name: 'yandexgames', active: 1 }],
  placements: ['preroll', 'midroll'].map(name => ({ name, channels })),
};

test.each(Object.values(ServiceProvider))(
  'what %s was promised holds, also behind an ad blocker',
  async portal => {
    const asked: string[] = [];
    const seen = (): string => [...new Set(asked.splice(0))].join(' ');
    const ask = (address: string): void => void asked.push(/\/\/(\w+)/.exec(address)?.[1] ?? address);
    const sent = fakeServer({ '.json': '{ "api_key": "key" }', '': scramble(JSON.stringify(adConfig)) });
    vi.spyOn(sent, 'push').mockImplementation(({ url }) => (ask(url), 0));

    const vendor = yandex({
      showAd({ onOpen, onClose }) {
        onOpen?.();
        asked.push(sdk.face.isMuted ? 'ad' : 'ad beside the game');
        onClose?.(true);
      },
    });
    vi.stubGlobal('YaGames', undefined);
    // The blocker knows all scripts but the vendor's.
    vi.spyOn(document.head, 'append').mockImplementation(node => {
      const script = node as HTMLScriptElement;
      const isKnown = !script.src.includes('vendor');
      ask(script.src);
      if (!isKnown) vi.stubGlobal('YaGames', vendor);
      script.dispatchEvent(new Event(isKnown ? 'error' : 'load'));
    });
    vi.spyOn(console, 'log').mockImplementation(() => {});

    const settings = {
      clone: { script: 'https://clone.example/sdk.js', hosts: ['clone.example'] },
      crashService: { address: 'https://crashes.example/', applicationId: 'app', restKey: 'key' },
      statistics: 'https://statistics.example',
      gameDistributionScript: 'https://portal.example/sdk.js',
      ads: {
        ...defaults.ads,
        configs: { other: 'https://ads.example/config' },
        hosts: { yandexgames: { script: `https://vendor.example/${portal}.js` } },
      },
    };
    const sdk = makeSdk({ portal, settings, makeAdManager: made => new ConfiguredAdManager(made) });
    // Whoever waits for somebody's time to run out waits for ever.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    sdk.start();
    const cover = sdk.layers.layerCount() ? 'SDK' : 'portal';
    // Crashes are reported as soon as there is something to see.
    if (cover === 'SDK') await vi.waitUntil(() => asked.length, { timeout: 60_000 });
    await sdk.face.initializeAsync(newGame());
    const start = seen();
    await sdk.face.startGameAsync();
    await sdk.face.game.startAsync();
    expect(seen()).toBe('');
    await sdk.face.game.endAsync('win');
    expect({ cover, start, round: seen() }, `the row of ${portal} in this table`).toEqual(promises[portal]);
  },
  60_000,
);
