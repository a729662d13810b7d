import type { Browser, BrowserContext, Page } from 'playwright';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { Base64 } from '../src/core/utils/text/Base64';
import { buildSdk } from './buildSdk';
import { openBrowser } from './openPage';
import { startPortal, type PortalServer } from './portalServer';

let portal: PortalServer;
let browser: Browser;

beforeAll(async () => {
  portal = await startPortal(await buildSdk({ portalHosts: { localhost: 'shockwave' } }));
  browser = await openBrowser();
});
beforeEach(() => void Object.assign(portal, { stored: '', state: 'up' }));
afterAll(() => portal.close());

/** A page on which the SDK has started, and the player's record is there. */
async function start(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  // A busy machine takes minutes for what players do in seconds. What the page has heard from the portal would be too old when it closes.
  await page.addInitScript(() => {
    const { now } = Date;
    Date.now = () => Math.trunc(now() / 10);
  });
  await page.goto(portal.address);
  // What the page reads itself comes after it has loaded.
  await page.waitForFunction(() => 'asc' in window && 'Quillfen' in window);
  await page.evaluate(async () => {
    const { asc, Quillfen } = window as any;
    let tenths = 0;
    const timer = setInterval(() => tenths++, 100);
    await Promise.all([asc.kernel(), Quillfen.initializeAsync('game')]);
    clearInterval(timer);
    Object.assign(window, { tenths });
    const game = Object.values(window as any).find((value: any) => value?.Game?.Manager?.DataManager) as any;
    (window as any).record = new game.Game.Manager.DataManager();
  });
  return page;
}

/** The money in a slot. */
const read = (page: Page, slot = ''): Promise<number> =>
  page.evaluate(name => {
    const { record } = window as any;
    record.saveFileName = `TWCH_SAVE${name}`;
    return record.loadData() ? record.stat_money : 0;
  }, slot);
const save = (page: Page, ...money: number[]): Promise<void> =>
  page.evaluate(list => {
    const { record } = window as any;
    for (const stat_money of list) Object.assign(record, { stat_money }).saveData();
  }, money);

/** The money that the portal has in the first slot. */
function hosted(): number | undefined {
  const { user } = JSON.parse(portal.stored || '{}');
  return user?.data && (Base64.decode(user.data).readObject() as any).TWCH_SAVE?.stat_money;
}

/** Plays on a device until the page is closed. Answers what the player found there. */
async function play(context: BrowserContext, ...money: number[]): Promise<number> {
  const page = await start(context);
  const before = await read(page);
  await save(page, ...money);
  await page.goto('about:blank');
  await page.close();
  return before;
}

/** The last save may still be on its way to the portal. */
async function playAndSend(context: BrowserContext, ...money: number[]): Promise<number> {
  const before = await play(context, ...money);
  await expect.poll(hosted).toBe(money.at(-1) ?? before);
  return before;
}

const faults: [string, (device: BrowserContext, other: BrowserContext) => Promise<void>][] = [
  [
    'the page is closed right after a save',
    async device => {
      await play(device, 1, 2, 3);
      expect(await play(device)).toBe(3);
    },
  ],
  [
    'the portal is down while the player goes on',
    async (device, other) => {
      await playAndSend(device, 1);
      portal.state = 'down';
      expect(await play(device, 2)).toBe(1);
      expect(hosted()).toBe(1);
      portal.state = 'up';
      expect(await playAndSend(device)).toBe(2);
      expect(await play(other)).toBe(2);
    },
  ],
  [
    'the portal is down when a new device starts',
    async (device, other) => {
      await playAndSend(device, 70);
      portal.state = 'down';
      const page = await start(other);
      await save(page, 1);
      portal.state = 'up';
      await save(page, 2);
      await expect.poll(hosted).not.toBe(1);
      await page.close();
      const next = await start(other);
      expect(new Set([await read(next), await read(next, '2')])).toEqual(new Set([2, 70]));
    },
  ],
  [
    'the text on the portal is damaged',
    async device => {
      await playAndSend(device, 1);
      portal.stored = portal.stored.slice(0, -9);
      expect(await playAndSend(device)).toBe(1);
    },
  ],
  [
    'the portal has lost everything',
    async device => {
      await playAndSend(device, 1);
      portal.stored = '{}';
      expect(await playAndSend(device)).toBe(1);
    },
  ],
  [
    'the player goes on with another device, and then back',
    async (device, other) => {
      await playAndSend(device, 1);
      expect(await playAndSend(other, 2)).toBe(1);
      expect(await playAndSend(device, 3)).toBe(2);
      expect(await playAndSend(other)).toBe(3);
    },
  ],
  [
    'two devices are in use at once',
    async (device, other) => {
      await playAndSend(device, 1);
      const page = await start(device);
      expect(await read(page)).toBe(1);
      expect(await playAndSend(other, 2)).toBe(1);
      await save(page, 3);
      // One has found 1 more since, and the other 2.
      await expect.poll(hosted).toBe(4);
      await page.close();
      expect(await playAndSend(other, 5)).toBe(4);
      expect(await play(device)).toBe(5);
    },
  ],
  [
    'two devices are in use at once, each with a slot of its own',
    async (device, other) => {
      const page = await start(device);
      await read(page, '2');
      await playAndSend(other, 1, 2);
      await save(page, 30);
      await page.close();
      const next = await start(other);
      expect([await read(next), await read(next, '2')]).toEqual([2, 30]);
    },
  ],
  [
    'a device that was only left open is closed last',
    async (device, other) => {
      await playAndSend(device, 1);
      const page = await start(device);
      await read(page);
      await playAndSend(other, 2);
      await page.goto('about:blank');
      expect(await play(device)).toBe(2);
      expect(hosted()).toBe(2);
    },
  ],
  [
    'a page goes on while the next one waits for the portal',
    async device => {
      const page = await start(device);
      Object.assign(portal, { state: 'silent', requests: [] });
      const next = start(device);
      await expect.poll(() => portal.requests.join()).toContain('GET /datastore');
      await save(page, 1, 2);
      await page.close();
      expect(await read(await next)).toBe(2);
    },
  ],
  [
    'two pages play in slots of their own',
    async device => {
      const pages = [await start(device), await start(device)] as const;
      await Promise.all([read(pages[0]), read(pages[1], '2')]);
      for (const money of [1, 2, 3]) for (const page of pages) await save(page, money);
      await save(pages[0], 4);
      for (const page of pages) await page.close();
      const next = await start(device);
      expect([await read(next), await read(next, '2')]).toEqual([4, 3]);
    },
  ],
  [
    'an idle page is closed after the one that was played on',
    async device => {
      for (let money = 1; money < 4; money++) {
        const idle = await start(device);
        await read(idle);
        expect(await play(device, money)).toBe(money - 1);
        await idle.close();
      }
      expect(await play(device)).toBe(3);
    },
  ],
];

test.each(faults)('no progress is lost when %s', async (_, happen) => {
  const devices = [await browser.newContext(), await browser.newContext()] as const;
  await happen(...devices);
  for (const device of devices) await device.close();
});

/** A game that only knows texts. */
const readText = (page: Page): Promise<string> => page.evaluate(() => (window as any).Quillfen.user.getData());
async function write(page: Page, ...texts: string[]): Promise<void> {
  for (const text of texts) await page.evaluate(data => (window as any).Quillfen.user.setData(data), text);
}
const hostedText = (): string => JSON.parse(portal.stored || '{}').user?.data;

test('a game whose texts nobody can join keeps the last one', async () => {
  const [device, other] = [await browser.newContext(), await browser.newContext()];
  const page = await start(device);
  await write(page, 'a', 'b', 'c');
  await expect.poll(hostedText).toBe('c');
  const elsewhere = await start(other);
  expect(await readText(elsewhere)).toBe('c');
  await write(elsewhere, 'd', 'e');
  await expect.poll(hostedText).toBe('e');
  // It was open all the time, and goes on with its own.
  await write(page, 'f');
  await expect.poll(hostedText).toBe('f');
  portal.state = 'down';
  await write(page, 'g');
  await page.close();
  const next = await start(device);
  expect(await readText(next)).toBe('g');
  portal.state = 'up';
  await write(next, 'h');
  await expect.poll(hostedText).toBe('h');
  expect(await readText(await start(other))).toBe('h');
  await Promise.all([device.close(), other.close()]);
});

test('a portal that never answers delays the start by ten seconds at most', async () => {
  const context = await browser.newContext();
  portal.state = 'silent';
  const page = await start(context);
  // Two waits, one after another, take twenty. Tenths of a second in which the page is at work, or gets no processor, don't count.
  expect(await page.evaluate(() => (window as any).tenths)).toBeLessThan(190);
  await context.close();
});
