import { devices, type Page } from 'playwright';
import { expect, test } from 'vitest';
import { buildSdk } from './buildSdk';
import { openGame } from './openGame';
import { saveProgress } from './saveProgress';
import { openBrowser, openPage } from './openPage';

/** Uses everything once. */
async function useAll(): Promise<string[]> {
  const { Quillfen } = window as any;
  const states: string[] = [];
  Quillfen.on('game.state.changed', () => states.push(Quillfen.game.getState()));
  await Quillfen.initializeAsync('game');
  Quillfen.user.setData('progress');
  await Quillfen.startGameAsync();
  await Quillfen.game.startAsync();
  Quillfen.moreGames();
  for (const element of ['moregames', 'logo', 'leaderboards']) Quillfen.ui.openElement(element);
  await Quillfen.game.endAsync('win');
  window.dispatchEvent(new ErrorEvent('error', { message: 'A crash' }));
  return states;
}

test('without settings the SDK serves a whole game, and no request leaves the page', async () => {
  const requests: string[] = [];
  const listen = (page: Page): void => void page.on('request', request => requests.push(request.url()));
  const page = await openPage({ startsProject: false, prepare: listen });
  expect(await page.evaluate(useAll)).toEqual(['load', 'idle', 'play', 'idle']);
  expect(requests.filter(address => !address.startsWith('file:'))).toEqual([]);
  await page.close();
});

const server = 'https://silent.example/';
const crashService = { address: server, applicationId: 'app', restKey: 'key' };
const clone = { script: `${server}sdk.js`, hosts: ['silent.example'] };

test('the phone application can ask a page with the SDK alone for what was saved, and nobody else hears of it', async () => {
  const body = await buildSdk({ clone, crashService, statistics: server, secondPage: 'saves.html' });
  const requests: string[] = [];
  const prepare = async (opened: Page): Promise<void> => {
    opened.on('request', request => requests.push(request.url()));
    await opened.route('**/assets/sdk-*', route => route.fulfill({ contentType: 'text/javascript', body }));
  };
  const page = await openPage({ file: 'saves.html', prepare });
  const ask = async (script: string): Promise<unknown> => {
    await page.evaluate("Quillfen.initializeAsync('game');");
    return page.evaluate(script);
  };
  await ask("Quillfen.user.setData('progress');");
  await page.reload();
  expect(await ask('Quillfen.user.getData();')).toBe('progress');
  expect(requests.filter(address => !address.startsWith('file:'))).toEqual([]);
  await page.close();
});

test.each([
  ['without the SDK', null],
  ['when no server answers the SDK', { clone, crashService, statistics: server, partnerCloud: server }],
])('the game starts and saves %s', async (_, settings) => {
  const asked = new Set<string>();
  const sdk = settings ? await buildSdk(settings) : '';
  const prepare = async (page: Page): Promise<void> => {
    await page.route('**/assets/sdk-*', route => route.fulfill({ contentType: 'text/javascript', body: sdk }));
    await page.route(`${server}**`, route => void asked.add(new URL(route.request().url()).pathname));
  };
  const { page, click, read } = await openGame({ prepare });
  await click('btn_newgame');
  await read('save1 info', 'Empty');
  await saveProgress(page, { saveFileName: 'TWCH_SAVE2', stat_total_battle: 7 });
  await page.reload();
  await click('btn_continue');
  await read('save2 info', 'Total Battles 7');
  expect([...asked].sort()).toEqual(settings ? ['/functions/session', '/get-country/', '/sdk.js'] : []);
  await page.close();
});

/** A phone's application: gets ready, and its back key is pressed in the game. */
async function useOnPhone(): Promise<string[]> {
  const { Quillfen, seen } = window as any;
  document.dispatchEvent(new Event('deviceready'));
  await Quillfen.initializeAsync('game');
  await Quillfen.startGameAsync();
  const isLeft = document.dispatchEvent(new Event('backbutton', { cancelable: true }));
  return [...seen, isLeft ? 'leaves' : document.querySelector('#screen > div > div')!.textContent];
}

test.each([
  ['phone', 'android', ['awake', 'Would you like to quit the game?']],
  ['web', 'html5', ['leaves']],
] as const)('the build for a %s does what belongs there', async (kind, market, expected) => {
  const script = await buildSdk({ crashService }, kind);
  const page = await (await openBrowser()).newPage(devices['Pixel 5']);
  const markets: string[] = [];
  await page.route(/^https:/, route => {
    const body = route.request().postDataJSON() as { details: { market: string } } | null;
    if (body) markets.push(body.details.market);
    return route.fulfill({ contentType: 'text/html', body: '<body>', headers: { 'Access-Control-Allow-Origin': '*' } });
  });
  await page.goto('https://game.example/');
  await page.evaluate(() => {
    const seen: string[] = [];
    Object.assign(window, { seen, phoneBridge: { keepAwake: { keepAwake: () => seen.push('awake') } } });
  });
  await page.addScriptTag({ content: script });
  expect(await page.evaluate(useOnPhone)).toEqual(expected);
  await expect.poll(() => markets).toContain(market);
  expect(new Set(markets).size).toBe(1);
  await page.close();
});
