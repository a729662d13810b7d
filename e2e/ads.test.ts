/*
 * Plays the game in a browser page whose ad vendors are faked, and checks that it starts, stops
 * and goes on around their ads. The setup shared by the tests serves an ad configuration from a
 * local server, builds an SDK that asks there, and answers the page's request for its SDK with
 * that build. Functions marked as running on the page are sent there as source text, so they can
 * use nothing of this module but its types. A battle is reached by storing progress, reloading and
 * clicking through the menus, in that order. Each test ends by expecting no complaints.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { BrowserContextOptions, Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import defaults from '../src/sdk/settings.json' with { type: 'json' };
import { scramble } from '../src/sdk/testing/scramble';
import { buildSdk } from './buildSdk';
import { openGame, type GamePage } from './openGame';
import { saveProgress } from './saveProgress';

/** What the tests use of the page's global object. */
interface Globals {
  /**
   * The promise settles when the break after a battle is over, so a test that has to click on the
   * ad first must not await it before that click.
   */
  Quillfen: { game: { endAsync(result: string): Promise<void> } };
  flash: { display: any; media: any };
  openAd: () => void;
  [name: string]: any;
}

/** Runs on the page: a vendor whose ads end when somebody clicks on them. A late one opens them when the test wants it. */
function addVendor(isLate: boolean): void {
  interface Callbacks {
    onOpen(): void;
    onClose(wasShown: boolean): void;
  }
  // Reports the opening once the ad is on the page, and the closing only from a click. Removing
  // the element by other means tells the game nothing, which forgetAd relies on.
  const showFullscreenAdv = ({ callbacks }: { callbacks: Callbacks }): void => {
    const openAd = (): void => {
      const ad = document.createElement('div');
      ad.id = 'vendors_ad';
      ad.style.cssText = 'position:fixed;left:0;top:0;width:100%;height:100%;background:teal;z-index:2000';
      ad.onclick = () => {
        ad.remove();
        callbacks.onClose(true);
      };
      document.body.append(ad);
      callbacks.onOpen();
    };
    // A late vendor only leaves the function on the window. Until the game has asked for an ad,
    // there is no openAd to call.
    if (isLate) Object.assign(window, { openAd });
    else openAd();
  };
  Object.assign(window, { YaGames: { init: () => Promise.resolve({ adv: { showFullscreenAdv } }) } });
}

/** Runs on the page: the rules of the battle on the screen. */
function findBattle(): any {
  // Goes depth first through the display tree and returns the first bSys it meets. Objects without
  // children count as having none. The null at the end lets waitForFunction go on polling until a
  // battle is there.
  const search = (object: any): any => {
    if (object.bSys) return object.bSys;
    for (let i = 0; i < (object.numChildren ?? 0); i++) {
      const found = search(object.getChildAt(i));
      if (found) return found;
    }
    return null;
  };
  return search((window as unknown as Globals).flash.display.Stage.current);
}

interface Options {
  /** Where the vendors show ads. */
  placements: string[];
  /** The first one is asked first. */
  vendors?: string[];
  isLate?: boolean;
  settings?: object;
  prepare?: (page: Page) => unknown;
}

/** The game on a page where a vendor shows ads. */
async function openGameWithAds({
  placements,
  vendors = ['yandexgames'],
  isLate = false,
  settings,
  prepare,
  ...context
}: Options & BrowserContextOptions) {
  // Only the first vendor gets a probability: two names give 1 and 0, so the second has its turn
  // only when the first one has no ad.
  const channels = vendors.map((name, i) => ({ name, prob: i ? 0 : 1 }));
  const config = {
    providers: vendors.map(name => ({ name, active: 1 })),
    placements: placements.map(name => ({ name, channels })),
  };
  const asked: string[] = [];
  const server = createServer((request, response) => {
    // Every method gets the same answer and is noted without its query, as in "POST /path".
    // Preflight requests may be among them, so a test has to filter by method.
    asked.push(`${request.method} ${request.url!.split('?')[0]}`);
    response.setHeader('Access-Control-Allow-Origin', '*').setHeader('Access-Control-Allow-Headers', '*');
    response.end(scramble(JSON.stringify(config)));
  });
  // Port 0 lets the system pick a free one. It is known only once the server listens, and the SDK
  // needs it in its settings, hence the wait before the build.
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  // Registered right away, so the server is closed even if the build or the test fails.
  onTestFinished(() => void server.close());
  const configs = { other: `http://127.0.0.1:${(server.address() as AddressInfo).port}/[appID]` };
  const hosts = { yandexgames: { script: 'https://vendor.example/ads.js' } };
  // The test's settings come last and replace whole entries: hosts given there take the place of
  // the one above instead of being merged with it.
  const sdk = await buildSdk({ ads: { ...defaults.ads, configs, hosts, ...settings } });
  const complaints: string[] = [];
  const game = await openGame({
    ...context,
    complaints,
    prepare: async page => {
      // On a busy machine a battle takes its time to end.
      page.setDefaultTimeout(120_000);
      // Init scripts run before the page's own, and again after each reload, so the vendor is also
      // there when openWithSave loads the game anew. The flag goes along as an argument, since the
      // function can't see variables from here.
      await page.addInitScript(addVendor, isLate);
      await prepare?.(page);
      await page.route('**/assets/sdk-*.js', route => route.fulfill({ contentType: 'text/javascript', body: sdk }));
    },
  });
  return { ...game, asked, complaints };
}

/** The game opens again for somebody who has played before. */
async function openWithSave({ page, see }: GamePage): Promise<void> {
  // The title must have come before progress is stored, and only the reload lets the game start
  // with it. The buttons that goToBattle clicks first depend on this.
  await see('btn_newgame');
  await saveProgress(page, { saveFileName: 'TWCH_SAVE2', stat_total_battle: 7, hero_type: 1 });
  await page.reload();
}

async function goToBattle({ page, click }: GamePage): Promise<void> {
  for (const name of ['btn_continue', 'save2', 'btn_start', 'btn_mission', 'quest1 info', 'btn_go']) await click(name);
  await page.waitForFunction(findBattle);
}

test('the game begins after an ad, and goes on after one between two battles', async () => {
  const game = await openGameWithAds({ placements: ['preroll', 'midroll'] });
  const { page, click, see, asked, complaints } = game;
  // This ad belongs to the first load. The reload in openWithSave brings another, which has to be
  // clicked away as well.
  await page.click('#vendors_ad');
  await openWithSave(game);
  await page.click('#vendors_ad');
  await goToBattle(game);
  const battle = await page.evaluateHandle(findBattle);
  // Without void the assigned value would be sent back from the page for no use.
  await battle.evaluate(rules => void (rules.battleEvent = 'win'));
  await page.click('#vendors_ad');
  await click('btn_close');
  await see('btn_mission');
  expect(asked.filter(request => request.startsWith('POST'))).toHaveLength(2);
  expect(complaints).toEqual([]);
  await page.close();
});

/** Runs on the page: everything that moves in the game, and how far its sounds have got. */
function look(): string {
  // The result is a string, so that two moments can be compared as a whole: frame number,
  // positions of the sounds, and place and frame of each object in the tree.
  const { display, media } = (window as unknown as Globals).flash;
  const places: unknown[] = [];
  const walk = (object: any): void => {
    places.push([object.x, object.y, object.currentFrame]);
    for (let i = 0; i < (object.numChildren ?? 0); i++) walk(object.getChildAt(i));
  };
  walk(display.Stage.current);
  const sounds = Array.from(media.SoundMixer.__channels, (channel: any) => channel.position as number);
  return JSON.stringify([display.Stage.sFrameNumber, sounds, places]);
}

/** Runs on the page: an ad goes without a word, and the player thinks about it for ten seconds. */
function forgetAd(): void {
  // Bound, because the browser's now fails without its performance object. The ten seconds stay
  // added to every later reading, so time never jumps back.
  const now = performance.now.bind(performance);
  performance.now = () => now() + 10_000;
  document.getElementById('vendors_ad')!.remove();
}

test('a battle is left for a question and for late ads, and found again as it was', async () => {
  const prepare = (page: Page): Promise<unknown> =>
    page.addInitScript(() => {
      Object.assign(window, { phoneBridge: {} });
      const listen = document.addEventListener.bind(document);
      // As with Capacitor, which also calls each listener by itself.
      document.addEventListener = (name: string, listener: any, options?: object) => {
        // The promise puts the call off until the code that adds the listener has run. The
        // listener is also registered as usual, so it can be called twice.
        if (name === 'deviceready') void Promise.resolve().then(listener);
        listen(name, listener, options);
      };
      window.addEventListener('load', () => document.dispatchEvent(new Event('deviceready')));
    });
  // The vendor opens nothing by itself, so this short limit is what lets endAsync settle below
  // without an ad.
  const settings = { startLimitMs: 100 };
  const game = await openGameWithAds({ placements: ['midroll'], isLate: true, settings, prepare });
  const { page, complaints } = game;
  await openWithSave(game);
  await goToBattle(game);
  const pressBack = (): Promise<unknown> =>
    page.evaluate(() => document.dispatchEvent(new Event('backbutton', { cancelable: true })));
  // Nobody waits for this ad any more when it opens.
  await page.evaluate(() => (window as unknown as Globals).Quillfen.game.endAsync('win'));
  const openAd = (): Promise<void> => page.evaluate(() => (window as unknown as Globals).openAd());
  // Each pair is a way to leave the battle and the way back: a question answered with No, an ad
  // that vanishes without closing and then a click on the page, and an ad that is closed properly.
  for (const [leave, comeBack] of [
    [pressBack, () => page.getByText('No', { exact: true }).click()],
    [openAd, () => page.evaluate(forgetAd).then(() => page.mouse.click(250, 10))],
    [openAd, () => page.click('#vendors_ad')],
  ] as const) {
    await leave();
    // The sound card plays on for a moment.
    await page.waitForFunction(() => (window as unknown as Globals).flash.media.Sound.__getCtx().state === 'suspended');
    // Taken only after the sound is suspended. Earlier, the positions of the channels could still
    // change and the comparison below would fail.
    const left = await page.evaluate(look);
    await page.keyboard.press('Space');
    await page.waitForTimeout(1000);
    expect(await page.evaluate(look)).toBe(left);
    await comeBack();
    // Built as text, since both the function and the old snapshot must reach the page.
    // Stringifying the snapshot again makes it a quoted literal.
    await page.waitForFunction(`(${look.toString()})() !== ${JSON.stringify(left)}`);
    await page.waitForFunction(() => (window as unknown as Globals).flash.media.Sound.__getCtx().state === 'running');
    expect(await page.evaluate(() => (window as unknown as Globals).flash.media.SoundMixer.soundTransform.volume)).toBe(
      1,
    );
  }
  expect(complaints).toEqual([]);
  await page.close();
});

/** Runs on the page: two vendors who have one ad each after a battle, one of them beside the game and one within. A click ends it. */
function addVendors(): void {
  const openAd = (vendor: string, parent: Element, end: () => void): void => {
    const ad = document.createElement('div');
    ad.id = `${vendor}_ad`;
    ad.style.cssText = 'position:absolute;left:0;top:0;width:100%;height:100%;background:teal;z-index:2000';
    ad.onclick = () => {
      ad.remove();
      end();
    };
    parent.append(ad);
  };
  interface Break {
    type?: 'preroll' | 'next';
    onReady?: () => void;
    beforeAd?: () => void;
    adBreakDone: (info: object) => void;
  }
  // Counts down at each break of type next: the first finds 1 and shows an ad, the second finds 0
  // and reports a cap. A preroll is refused before the count is touched.
  let ads = 1;
  const adsbygoogle = {
    push({ type, onReady, beforeAd, adBreakDone }: Break) {
      // A push without a type only asks for readiness and ends here, without adBreakDone.
      onReady?.();
      if (!type) return;
      if (type === 'preroll' || !ads--) return adBreakDone({ breakStatus: 'frequencyCapped' });
      beforeAd!();
      openAd('adsbygoogle', document.body, () => adBreakDone({ breakStatus: 'viewed' }));
    },
  };
  const invokeApplixirVideoUnit = ({ adStatusCb }: { adStatusCb: (status: string) => void }): void => {
    // The ad goes beside the vendor's div, into the same parent, and so stays within the game's
    // element. The div must exist by the time of this call.
    openAd('applixir', document.getElementById('applixir_vanishing_div')!.parentElement!, () =>
      adStatusCb('ad-watched'),
    );
    adStatusCb('ad-started');
  };
  Object.assign(window, { adsbygoogle, invokeApplixirVideoUnit, google: { ima: {} } });
}

test('on a phone, where the game fills the screen, ads of all kinds are seen between battles', async () => {
  const vendors = ['adsbygoogle', 'applixir'];
  const hosts = Object.fromEntries(vendors.map(name => [name, { server: 'https://vendor.example' }]));
  const accounts = { adsbygoogle: { client: 'ca-1' }, applixir: { zoneId: '1' } };
  const game = await openGameWithAds({
    placements: ['preroll', 'midroll'],
    vendors,
    settings: { hosts, accounts },
    prepare: page => page.addInitScript(addVendors),
    viewport: { width: 800, height: 400 },
    hasTouch: true,
    isMobile: true,
    userAgent:
      'Mozilla/5.0 (Linux; Android 13) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Mobile Safari/537.36',
  });
  const { page, click, see, complaints } = game;
  // The first vendor refuses prerolls, so the second one fills in.
  await page.tap('#applixir_ad');
  await see('btn_newgame');
  // The order matters: the first round uses up the only ad of adsbygoogle, whose cap in the second
  // round passes the break on to applixir.
  for (const vendor of vendors) {
    // Browsers grant full screen only after a user's gesture, so each round begins with a tap.
    await page.touchscreen.tap(400, 20);
    await page.waitForFunction(() => document.fullscreenElement);
    // Not awaited yet: it settles only after the ad has been tapped, so waiting here would hang.
    const isOver = page.evaluate(() => (window as unknown as Globals).Quillfen.game.endAsync('win'));
    await page.waitForSelector(`#${vendor}_ad`);
    await page.tap(`#${vendor}_ad`);
    // An ad within the game's own element has no need of a screen that changes.
    expect(await page.evaluate(() => !!document.fullscreenElement)).toBe(vendor === 'applixir');
    await isOver;
  }
  await click('btn_newgame');
  expect(complaints).toEqual([]);
  await page.close();
});

/** Runs on the page: what ad blockers and some browsers put in the place of vendors' scripts. It takes everything, and says nothing. */
function addStandIns(): void {
  // The target is a function, as a proxy can be called and constructed only if its target can. The
  // key then gives undefined, otherwise an await would take the proxy for a promise that never
  // settles.
  const standIn: object = new Proxy(function () {}, {
    get: (_, key) => (key === 'then' ? undefined : standIn),
    apply: () => standIn,
    construct: () => standIn,
  });
  for (const name of ['adsbygoogle', 'CrazyGames', 'invokeApplixirVideoUnit', 'YMPB', '__ark_ads__'])
    Object.assign(window, { [name]: standIn, google: { ima: standIn } });
}

test('the title comes, whatever has taken the place of the networks', async () => {
  const vendors = ['adsbygoogle', 'yolla', 'arkadium', 'applixir', 'crazygames', 'exoclick'];
  const address = 'https://vendor.example/ads.js';
  const game = await openGameWithAds({
    placements: ['preroll'],
    vendors,
    settings: {
      hosts: Object.fromEntries(vendors.map(name => [name, { server: address, script: address }])),
      accounts: Object.fromEntries(vendors.map(name => [name, { client: '1', tag: '1', zoneId: '1', idzone: '1' }])),
    },
    prepare: page => page.addInitScript(addStandIns),
  });
  // None of these vendors ever calls back, so the title can come only if the game doesn't wait for
  // them forever.
  await game.see('btn_newgame');
  expect(game.complaints).toEqual([]);
  await game.page.close();
});
