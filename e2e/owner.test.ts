import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import defaults from '../src/sdk/settings.json' with { type: 'json' };
import { buildSdk } from './buildSdk';
import { openGame, type GamePage } from './openGame';

/** What an owner's servers get, by path. */
type Heard = [path: string, body: any][];

/** The game of an owner whose servers are all at one address, which the settings get. */
async function openOwnersGame(
  settings: (address: string) => Parameters<typeof buildSdk>[0],
  replies: Record<string, string>,
  prepare?: (page: Page) => unknown,
): Promise<GamePage & { heard: Heard }> {
  const heard: Heard = [];
  const server = createServer(async (request, response) => {
    const path = request.url!.split('?')[0]!;
    let body = '';
    for await (const part of request) body += String(part);
    if (request.method !== 'OPTIONS') heard.push([path, body && JSON.parse(body)]);
    response.setHeader('Access-Control-Allow-Origin', '*').setHeader('Access-Control-Allow-Headers', '*');
    response.end(replies[path] ?? '{}');
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  onTestFinished(() => void server.close());
  const sdk = await buildSdk(settings(`http://127.0.0.1:${(server.address() as AddressInfo).port}`));
  const game = await openGame({
    prepare: async page => {
      await prepare?.(page);
      await page.route('**/assets/sdk-*.js', route => route.fulfill({ contentType: 'text/javascript', body: sdk }));
    },
  });
  return { ...game, heard };
}

/** Runs on the page: the game has a fault in each place where one can be. */
function failEverywhere(): void {
  const { display, utils } = (window as any).flash;
  const findClip = (object: any): any => {
    if (object.totalFrames > 1 && object.parent !== stage) return object;
    for (let i = 0; i < (object.numChildren ?? 0); i++) {
      const found = findClip(object.getChildAt(i));
      if (found) return found;
    }
    return null;
  };
  const stage = display.Stage.current;
  const fail = (place: string) => () => {
    throw new Error(`in a ${place}`);
  };
  stage.addEventListener('enterFrame', fail('listener'));
  utils.setInterval(fail('timer'), 0);
  const clip = findClip(stage);
  for (let frame = 0; frame < clip.totalFrames; frame++) clip.addFrameScript(frame, fail('frame script'));
  clip.play();
  void Promise.resolve().then(fail('promise'));
}

test('the crash service hears of each fault of the game once, and the game goes on', async () => {
  const { page, see, heard } = await openOwnersGame(
    address => ({ crashService: { address, applicationId: 'app', restKey: 'key' } }),
    {},
  );
  await see('btn_newgame');
  await page.evaluate(failEverywhere);
  const frame = (): Promise<number> => page.evaluate(() => (window as any).flash.display.Stage.sFrameNumber as number);
  const end = (await frame()) + 50;
  await expect.poll(frame).toBeGreaterThan(end);
  const crashes = heard.filter(([path]) => path === '/functions/crash').map(([, { details }]) => details);
  const places = new Set(crashes.map(({ message }) => message.replace(/.*in a /, '')));
  expect(places).toEqual(new Set(['listener', 'timer', 'frame script', 'promise']));
  expect(crashes).toHaveLength(places.size);
  for (const { stack } of crashes) expect(stack).toMatch(/^Error: in a .*\n +at /);
  await page.close();
});

test('ads come again after the clock was put right', async () => {
  const placement = (name: string): object => ({ name, channels: [{ name: 'yandexgames', prob: 1 }] });
  const config = { providers: [{ name: 'yandexgames', active: 1 }], placements: ['preroll', 'midroll'].map(placement) };
  // An editor has put a byte order mark before it.
  const replies = { '/ads.json': `\ufeff${JSON.stringify(config)}` };
  const settings = (address: string): object => ({
    statistics: address,
    ads: {
      ...defaults.ads,
      configs: { other: `${address}/ads.json` },
      hosts: { yandexgames: { script: 'https://vendor.example/ads.js' } },
    },
  });
  const { page, see, heard } = await openOwnersGame(settings, replies, page =>
    page.addInitScript(() => {
      const callbacksOf = ({ callbacks }: any): void => {
        callbacks.onOpen();
        callbacks.onClose(true);
      };
      const YaGames = { init: () => Promise.resolve({ adv: { showFullscreenAdv: callbacksOf } }) };
      const now = Date.now.bind(Date);
      let isWrong = true;
      Date.now = () => now() + (isWrong ? 1e11 : 0);
      Object.assign(window, { YaGames, putClockRight: () => (isWrong = false) });
    }),
  );
  const ads = (): number => heard.filter(([path]) => path === '/set/').length;
  await see('btn_newgame');
  expect(ads()).toBe(1);
  await page.evaluate(async () => {
    const { Quillfen, putClockRight } = window as any;
    putClockRight();
    await Quillfen.game.endAsync('win');
  });
  await expect.poll(ads).toBe(2);
  await page.close();
});
