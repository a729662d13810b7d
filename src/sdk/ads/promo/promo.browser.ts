import { expect, test, vi } from 'vitest';
import type { Sdk } from '../../Sdk';
import defaults from '../../settings.json';
import type { Settings } from '../../settings';
import { fakeServer } from '../../testing/fakeServer';
import { makeSdk, readLog, settle } from '../../testing/makeSdk';
import { scramble } from '../../testing/scramble';
import { AdOverlay, CLOSE_ID } from '../AdOverlay';
import { AdResult, type AdConfig } from '../provider';
import { CrossPromoProvider } from './CrossPromoProvider';
import { applySetup, fetchSetup } from './setup';

/** The browser really loads it, whatever comes behind. */
const server = `${location.origin}/src/sdk/files/ad/close.svg?page=`;
const hosts = { server, setup: 'https://setup.example:8443', logo: 'https://logo.example/?' };

interface PromoTest {
  sdk: Sdk;
  provider: CrossPromoProvider;
  results: string[];
  show: () => void;
  frame: () => HTMLIFrameElement | null;
}

/** The partner's provider with one channel of this type. */
function startPromo(type: string, more: AdConfig = {}, settings: Partial<Settings> = {}): PromoTest {
  const ads = { ...defaults.ads, hosts: { Corvane: hosts }, accounts: { Corvane: { logoLink: 'https://a.example/' } } };
  const sdk = makeSdk({ settings: { ads, ...settings } });
  sdk.layers.attachToBody();
  const overlay = new AdOverlay(sdk);
  overlay.show();
  const provider = new CrossPromoProvider(sdk, overlay);
  const channel = { gamePlacementChannelID: 0, gamePlacementType: type, plname: 'default', ...more };
  provider.setChannels([channel]);
  provider.configure({});
  const results: string[] = [];
  const show = (): void =>
    provider.show(channel, {
      limitMs: 10_000,
      onScreen: () => {},
      done: result => void results.push(Object.keys(AdResult).find(key => AdResult[key as 'CLOSED'] === result)!),
    });
  return { sdk, provider, results, show, frame: () => overlay.adContainer.querySelector('iframe') };
}

const player = `platform=html5&bundle=.desktop.dm&language=en`;
const domain = encodeURIComponent(location.host);

test('the page with more games closes on the way back, and when a link is followed', async () => {
  const sent = fakeServer({});
  const { frame, results, sdk, show } = startPromo('more_apps', {}, { partnerCloud: 'https://cloud.example' });
  sdk.storage.setUserData('a+b&c');
  const address = location.href;
  for (const leave of [() => history.back(), () => (frame()!.src = `${server}/other`)]) {
    show();
    await vi.waitUntil(() => frame()?.style.visibility === 'visible');
    const user = sdk.storage.getUserId();
    expect(frame()!.src).toBe(
      `${server}/?${player}&more_apps_type=iframe&market=html5&domain=${domain}&logo=quillfen&user_id=${user}`,
    );
    leave();
    await vi.waitUntil(() => !frame());
    await settle(50);
  }
  expect([results, location.href]).toEqual([['CLOSED', 'CLOSED'], address]);
  expect(sent[0]!.url).toBe('https://cloud.example/set/');
  const body = new URLSearchParams(sent[0]!.body);
  expect(JSON.parse(body.get('user_data')!)).toMatchObject({ user: { data: 'a+b&c' } });
});

test.each([
  ['that has no entry in the setup', server, {}],
  ["that can't be reached", 'http://localhost:9', { plname: 'default' }],
])('a page %s can be closed, each time that it opens', async (_, address, { plname }: AdConfig) => {
  fakeServer({});
  const ads = { ...defaults.ads, hosts: { Corvane: { server: address } } };
  const { frame, results, sdk, show } = startPromo('more_apps', { gamePlacementName: 'more_apps', plname }, { ads });
  for (const count of [1, 2]) {
    show();
    await vi.waitUntil(() => document.getElementById(CLOSE_ID));
    expect(frame()!.style.visibility).toBe('visible');
    document.getElementById(CLOSE_ID)!.click();
    expect([results.length, frame()]).toEqual([count, null]);
    await settle(50);
  }
  const mistake = 'has the plname undefined for Corvane in the placement "more_apps"; known are default';
  expect(readLog(sdk).includes(mistake)).toBe(!plname);
});

test('a page with more games that is late leaves the press to a window, and is there with a later one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The server itself is there.
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response());
  const hosts = { Corvane: { server: `${location.origin}/test-server/hang?` } };
  const ads = { ...defaults.ads, hosts, moreGames: 'https://games.example' };
  const { frame, results, show } = startPromo('more_apps', {}, { ads });
  show();
  vi.advanceTimersByTime(4000);
  // A window opens only while the press is handled.
  show();
  expect(results).toEqual(['NOT_AVAILABLE', 'NOT_AVAILABLE']);
  vi.useRealTimers();
  frame()!.src = `${server}/?`;
  await vi.waitUntil(() => (show(), frame()!.style.visibility === 'visible'));
});

test.each([
  ['at once', 'http://localhost:9', 0],
  ['after the browser has loaded a page of its own', 'http://localhost:9', 300],
  ['while the browser loads nothing', `${location.origin}/test-server/hang?`, 0],
])("a server that can't be reached, which shows %s, leaves each press to a window", async (_, server, lateMs) => {
  const ads = { ...defaults.ads, hosts: { Corvane: { server } }, moreGames: 'https://games.example' };
  const { frame, results, show } = startPromo('more_apps', {}, { ads });
  const { fetch } = globalThis;
  vi.spyOn(window, 'fetch').mockImplementation(() => settle(lateMs).then(() => fetch('http://localhost:9')));
  for (const count of [1, 2]) {
    show();
    await vi.waitUntil(() => results.length === count);
    expect([results[count - 1], frame()]).toEqual(['NOT_AVAILABLE', null]);
  }
});

test.each([
  ['a page', '{ "available": "1" }', 'visible', 'ABORTED'],
  ['no page', '{ "available": 0 }', undefined, 'NOT_AVAILABLE'],
  ['a broken answer', '{', undefined, 'NOT_AVAILABLE'],
])('between two rounds the partner has %s', async (_, reply, visibility, result) => {
  const query = `${player}&market=html5&domain=${domain}`;
  const sent = fakeServer({ [query]: reply });
  const setTimeout = vi.spyOn(window, 'setTimeout');
  const { frame, provider, results, show } = startPromo('rewarded');
  show();
  await vi.waitUntil(() => results.length || frame()?.style.visibility === 'visible');
  expect(sent.map(({ url }) => url)).toEqual([`${server}/check_interstitial.php?${query}`]);
  expect(frame()?.style.visibility).toBe(visibility);
  // Nobody knows whether it has a way out.
  if (visibility) expect(setTimeout).toHaveBeenCalledWith(expect.any(Function), 5000);
  provider.abort();
  expect([results, frame()]).toEqual([[result], null]);
  await settle(50);
});

test('the logo leads where the service says, and nowhere else than to a page', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const query = `${player}&domain=${domain}`;
  for (const reply of ['{ "logourl": "https://b.example/" }', '{}', '{ "logourl": "javascript:alert()" }', '']) {
    fakeServer({ [`/?${query}`]: reply });
    const { results, show } = startPromo('logo_url');
    await settle();
    show();
    expect(results).toEqual([reply ? 'CLOSED' : 'NOT_AVAILABLE']);
  }
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://b.example/', 'https://a.example/']);
});

const picture = (width: number, height: number): string =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"/>`)}`;

test('on a phone a picture has its buttons where the setup says', async () => {
  vi.stubGlobal('phoneBridge', {});
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const values = { url: 'https://shop.example/', pos_btn_url_x: 0, pos_btn_url_y: 50, pos_btn_cancel_x: 150, pos_btn_cancel_y: -80 }; // prettier-ignore
  const pictures = { img: picture(400, 200), img_btn_url: picture(40, 20), img_btn_cancel: picture(20, 20) };
  const setup = { date: 1, pl: { main: { interstitial: { generic: { ...pictures, url: '' }, html5: values } } } };
  const sent = fakeServer({ '': scramble(JSON.stringify(setup)) });
  const { results, sdk, show } = startPromo('interstitial', { plname: 'main' });
  await settle();
  show();
  await vi.waitUntil(() => document.getElementById('CorvaneInterstitialDiv'));
  const box = document.getElementById('CorvaneInterstitialDiv')!;
  const [back, link, cancel] = Array.from(box.children, child => child.getBoundingClientRect()) as [DOMRect, DOMRect, DOMRect]; // prettier-ignore
  const scale = back.width / 400;
  expect(back.width).toBeCloseTo(0.9 * Math.min(innerWidth, innerHeight), -1);
  expect((link.top + link.height / 2 - back.top) / scale).toBeCloseTo(150, 0);
  expect((cancel.left + cancel.width / 2 - back.left) / scale).toBeCloseTo(350, 0);
  (box.children[1] as HTMLElement).click();
  expect([open.mock.calls[0]![0], results]).toEqual([values.url, []]);
  (box.children[2] as HTMLElement).click();
  expect([results, box.isConnected]).toEqual([['CLOSED'], false]);
  expect(sent[0]!.url).toMatch(/^https:\/\/setup.example:8443\/setup\/viewer_ad_settings_web.sj\?r=\d+/);
  expect(sdk.storage.getCrossPromoConfigText()).toBe(JSON.stringify(setup));
  fakeServer({});
  const broken = startPromo('interstitial', { ...values, ...pictures, img_btn_cancel: 'data:,' });
  await settle();
  broken.show();
  await vi.waitUntil(() => broken.results.length);
  expect(broken.results).toEqual(['NOT_AVAILABLE']);
});

test('without settings or a placement there is nothing to see, and nothing is sent', async () => {
  const sent = fakeServer({});
  const empty = startPromo('more_apps', {}, { ads: defaults.ads });
  const banner = startPromo('banner_top');
  for (const { show } of [empty, banner]) show();
  expect([empty.results, banner.results, sent]).toEqual([['INIT_FAILED'], ['CLOSED'], []]);
  await settle();
});

test('the setup from an address that the owner has emptied no longer counts', async () => {
  const sdk = makeSdk({ settings: { ads: defaults.ads } });
  const { storage } = sdk;
  const carried = storage.getCrossPromoConfigText();
  storage.setCrossPromoConfigText('{ "date": 1 }');
  await fetchSetup(sdk);
  expect(storage.getCrossPromoConfigText()).toBe(carried);
});

test('the setup can say what a placement shows, but not what it is', () => {
  const values = JSON.parse('{ "img": "a", "url": "b", "name": "aol", "gamePlacementType": "video", "__proto__": { "c": 1 } }'); // prettier-ignore
  const setup = {
    date: 1,
    pl: { main: { interstitial: { generic: values, html5: { url: 'c' }, ios: { url: 'd' } } } },
  };
  const channel = { name: 'Corvane', gamePlacementType: 'rewarded', plname: 'main' };
  expect(applySetup(setup, channel)).toEqual({ ...channel, img: 'a', url: 'c' });
  expect(applySetup(setup, { ...channel, plname: 'constructor' })).toBeNull();
});

const store = (name: string): object => ({ image: picture(420, 126), url: `https://${name}.example/` });

test('the panel with the stores slides open and shut', async () => {
  const list = { name: '<b>Thornwatch', icon: picture(9, 9), stores: [store('android'), store('ios')] };
  const sent = fakeServer({ [player]: JSON.stringify(list) });
  const { results, sdk, show } = startPromo('store_buttons');
  const events = vi.spyOn(sdk.stats, 'sendEvent').mockReturnValue();
  show();
  await vi.waitUntil(() => results.length);
  const find = (id: string): HTMLElement => document.querySelector(`#qfStoreButtonsParentNode #${id}`)!;
  const bottom = (): number => Math.round(find('btn_panel').getBoundingClientRect().bottom);
  await vi.waitUntil(() => bottom() > 0 && find('btn_panel').getAnimations().length === 0);
  expect(find('btn_panel').getBoundingClientRect().top).toBe(0);
  expect(find('game_name').textContent).toBe('<b>Thornwatch');
  find('google').dispatchEvent(new MouseEvent('mousedown'));
  await settle(500);
  find('drop_btn').click();
  find('drop_btn').click();
  await vi.waitUntil(() => bottom() < 0);
  expect(events.mock.calls).toEqual([['store_button_show'], ['store_button_tap', 'android']]);
  sdk.storeButtons.disable();
  await vi.waitUntil(() => getComputedStyle(find('btn_panel')).visibility === 'hidden');
  sdk.storeButtons.enable();
  expect(getComputedStyle(find('btn_panel')).visibility).toBe('visible');
  expect(sent).toHaveLength(1);
});
