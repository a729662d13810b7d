import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Browser, type BrowserContext, type Page } from 'playwright';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { findChromium } from '../tools/chromium.mjs';
import { buildSdk } from './buildSdk';
import { startPortal, type PortalServer } from './portalServer';

let portal: PortalServer;
let browser: Browser;

beforeAll(async () => {
  portal = await startPortal(await buildSdk({ portalHosts: { localhost: 'shockwave' } }));
  browser = await chromium.launch({ executablePath: findChromium() });
});
beforeEach(() => void Object.assign(portal, { stored: '', state: 'up' }));
afterAll(async () => {
  await browser.close();
  portal.close();
});

/** Busy machines take their time, and saves that follow each other wait three seconds. */
const eventually = <T>(value: () => T): ReturnType<typeof expect.poll<T>> => expect.poll(value, { timeout: 20_000 });

/** A page on which the game has started. */
async function start(context: BrowserContext): Promise<Page> {
  const page = await context.newPage();
  await page.goto(portal.address);
  await page.evaluate(async () => {
    const since = performance.now();
    await (window as any).Quillfen.initializeAsync('game');
    performance.measure('started', { start: since });
  });
  return page;
}

const read = (page: Page): Promise<string> => page.evaluate(() => (window as any).Quillfen.user.getData());
const save = (page: Page, ...texts: string[]): Promise<void> =>
  page.evaluate(list => list.forEach(text => (window as any).Quillfen.user.setData(text)), texts);
const hosted = (): string | undefined => JSON.parse(portal.stored || '{}').user?.data;

/** Plays on a device until the page is closed. */
async function play(context: BrowserContext, ...texts: string[]): Promise<string> {
  const page = await start(context);
  const before = await read(page);
  await save(page, ...texts);
  await page.goto('about:blank');
  await page.close();
  // The last save may still be on its way.
  if (portal.state === 'up') await eventually(hosted).toBe(texts[texts.length - 1] ?? before);
  return before;
}

/** What the device keeps beside the document. */
const kept = (page: Page): Promise<Record<string, string>> =>
  page.evaluate(
    () =>
      new Promise<Record<string, string>>(resolve => {
        indexedDB.open('QuillfenSDK/shockwave/game').onsuccess = ({ target }) => {
          const store = (target as IDBOpenDBRequest).result.transaction('users').objectStore('users');
          store.getAll().onsuccess = event => {
            const entries = (event.target as IDBRequest<{ key: string; value: string }[]>).result;
            resolve(Object.fromEntries(entries.map(({ key, value }) => [key, value])));
          };
        };
      }),
  );

const faults: [string, (device: BrowserContext, other: BrowserContext) => Promise<void>][] = [
  [
    'the page is closed right after a save',
    async device => {
      await play(device, '1', '2', '3');
      expect(await play(device)).toBe('3');
    },
  ],
  [
    'the portal is down while the player goes on',
    async device => {
      await play(device, 'old');
      portal.state = 'down';
      expect(await play(device, 'new')).toBe('old');
      expect(hosted()).toBe('old');
      portal.state = 'up';
      expect(await play(device)).toBe('new');
    },
  ],
  [
    'the portal is down when a new device starts',
    async (device, other) => {
      await play(device, 'long game');
      portal.state = 'down';
      const page = await start(other);
      await save(page, 'just begun');
      portal.state = 'up';
      await save(page, 'a little further');
      await page.close();
      expect(hosted()).toBe('long game');
      const next = await start(other);
      expect(await read(next)).toBe('long game');
      expect((await kept(next))['default.replaced']).toContain('a little further');
    },
  ],
  [
    'the text on the portal is damaged',
    async device => {
      await play(device, 'good');
      await play(device);
      const damaged = (portal.stored = portal.stored.slice(0, -9));
      const page = await start(device);
      expect(await read(page)).toBe('good');
      await eventually(() => portal.stored !== damaged && hosted()).toBe('good');
      expect((await kept(page))['default.damaged']).toBe(damaged);
    },
  ],
  [
    'the portal has lost everything',
    async device => {
      await play(device, 'good');
      portal.stored = '{}';
      expect(await play(device)).toBe('good');
    },
  ],
  [
    'the player goes on with another device, and then back',
    async (device, other) => {
      await play(device, '1');
      expect(await play(other, '2')).toBe('1');
      expect(await play(device, '3')).toBe('2');
      expect(await play(other)).toBe('3');
    },
  ],
  [
    'two devices are in use at once',
    async (device, other) => {
      await play(device, '1');
      const page = await start(device);
      const seesOther = page.waitForResponse(
        async reply => reply.request().method() === 'GET' && (await reply.text()).includes('"data":"2"'),
      );
      expect(await play(other, '2')).toBe('1');
      await save(page, '1 and a bit');
      await seesOther;
      // The reply to this comes after the one that the SDK waits for.
      await page.evaluate(() => fetch('/datastore').then(reply => reply.text()));
      await page.close();
      expect(hosted()).toBe('2');
      // Then the longer game counts, for both.
      expect(await play(other, '3', '4')).toBe('2');
      expect(await play(device)).toBe('4');
    },
  ],
  [
    'the device that was left behind has played longer',
    async (device, other) => {
      await play(device, '1');
      await play(other);
      portal.state = 'down';
      await play(device, 'a', 'b', 'c');
      portal.state = 'up';
      await play(other, '2');
      expect(await play(device)).toBe('c');
      expect(await play(other)).toBe('c');
    },
  ],
  [
    'a device that was only left open is closed last',
    async (device, other) => {
      await play(device, '1');
      portal.requests = [];
      const page = await start(device);
      // Else both devices might write at once.
      await eventually(() => portal.requests.join()).toContain('POST /datastore');
      await play(other, '2');
      await page.goto('about:blank');
      await page.evaluate(() => 0);
      expect(await play(device)).toBe('2');
      expect(hosted()).toBe('2');
    },
  ],
  [
    'a page goes on while the next one waits for the portal',
    async device => {
      const page = await start(device);
      Object.assign(portal, { state: 'silent', requests: [] });
      const next = start(device);
      await eventually(() => portal.requests.join()).toContain('SWConfig.json,GET /datastore');
      await save(page, '1', '2');
      await page.close();
      expect(await read(await next)).toBe('2');
    },
  ],
  [
    'an older page of the device is closed last',
    async device => {
      portal.state = 'down';
      const older = await start(device);
      await save(older, '1');
      await play(device, '2', '3');
      await older.goto('about:blank');
      expect(await play(device)).toBe('3');
    },
  ],
];

test.each(faults)('no progress is lost when %s', async (_, happen) => {
  const devices = [await browser.newContext(), await browser.newContext()] as const;
  await happen(...devices);
  for (const device of devices) await device.close();
});

test('no progress is lost when the browser is killed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'killed-'));
  const open = (): Promise<BrowserContext> =>
    chromium.launchPersistentContext(folder, { executablePath: findChromium() });
  const first = await open();
  portal.state = 'down';
  const page = await start(first);
  await save(page, '1', '2', '3');
  await eventually(async () => (await kept(page)).default).toContain('"3"');
  const closed = first.waitForEvent('close');
  const session = await first.browser()!.newBrowserCDPSession();
  session.send('Browser.crash').catch(() => {});
  await closed;
  const second = await open();
  expect(await play(second)).toBe('3');
  await second.close();
  rmSync(folder, { recursive: true });
});

test('a portal that never answers delays the start by ten seconds at most', async () => {
  const context = await browser.newContext();
  portal.state = 'silent';
  const page = await start(context);
  const waited = await page.evaluate(() => performance.getEntriesByName('started')[0]!.duration);
  expect(waited).toBeLessThan(12_000);
  await context.close();
});
