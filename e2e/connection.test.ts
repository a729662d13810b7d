import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { hidePage } from './hidePage';
import { openGame, type GamePage } from './openGame';
import { openBrowser, openPage, viewport } from './openPage';
import { faults, serveBuild, type BuildServer, type Fault } from './serveBuild';

let server: BuildServer;
beforeAll(async () => {
  server = await serveBuild();
});
beforeEach(() => {
  server.asked.length = 0;
});
afterAll(() => server.close());

const FAILED = 'The connection failed. Trying again; tap to try now.';
const QUIET = 'Nothing has come for a while. Tap to try again.';
const { cut, login, missing, short, silence, whole } = faults;

test.each<[string, Record<string, Fault[]>, string]>([
  ['the files come half', { first: [cut, short] }, FAILED],
  ['a Wi-Fi wants a login', { main: [login, login], first: [login] }, FAILED],
  ['the application is missing', { main: [missing] }, FAILED],
  ['nothing comes', { index: [whole, silence], main: [silence], first: [silence] }, QUIET],
])('the player is told that %s, and the game starts all the same', async (_, faulty, told) => {
  Object.assign(server.faults, faulty);
  const { page, see } = await openGame({ file: server.address, waitUntil: 'commit' });
  await expect.poll(() => page.textContent('[role=status]')).toBe(told);
  await page.mouse.click(5, 5);
  await see('btn_newgame');
  expect(server.asked.filter(path => path.includes('fallback'))).toEqual([]);
  await page.close();
});

test.each<[string, Fault]>([
  ['an error page', missing],
  ['a login', login],
])('%s that the browser keeps for years slows no later start', async (_, fault) => {
  const context = await (await openBrowser()).newContext({ viewport });
  const open = (): Promise<GamePage> => openGame({ file: server.address, context, waitUntil: 'commit' });
  Object.assign(server.faults, { sdk: [fault], main: [fault, fault], first: [fault, fault] });
  const broken = await open();
  await broken.see('btn_newgame');
  /** What has been fetched once more. */
  const countCopies = (): number =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).filter(
      ({ name, initiatorType }) => initiatorType === 'fetch' && /(sdk|main|first)-/.test(name),
    ).length;
  await expect.poll(() => broken.page.evaluate(countCopies)).toBe(3);
  await broken.page.close();
  server.asked.length = 0;
  const { see } = await open();
  await see('btn_newgame');
  expect(server.asked.filter(path => /(sdk|main|first)-/.test(path))).toEqual([]);
  await context.close();
});

test('the loading screen shows how much has come, and stays until the game has started', async () => {
  let goOn: () => void;
  server.faults.first = [
    (response, content) => {
      // Without a length, as where servers compress.
      response.write(content.subarray(0, content.length / 2));
      goOn = () => response.end(content.subarray(content.length / 2));
    },
  ];
  const prepare = (opened: Page): Promise<void> => opened.clock.install();
  const { page, see } = await openGame({ file: server.address, prepare });
  // It runs ahead at first.
  await expect.poll(() => page.textContent('#progressText')).toBe('75');
  await page.clock.fastForward(60_000);
  expect(await page.isVisible('#progressText')).toBe(true);
  goOn!();
  await see('btn_newgame');
  expect(await page.locator('#sdk_loader_div').count()).toBe(0);
  await page.close();
});

test.each([
  ['begins anew', false],
  ['goes on', true],
])('what has come is not taken back when the connection breaks, and the server %s', async (_, canGoOn) => {
  let cutOff: () => void;
  let start = 0;
  server.faults.first = [
    (response, content) => {
      response.write(content.subarray(0, content.length / 2));
      cutOff = () => response.destroy();
    },
    (response, content) => {
      if (canGoOn) start = Number(/\d+/.exec(response.req.headers.range!));
      const next = start + content.length / 10;
      response.writeHead(canGoOn ? 206 : 200).write(content.subarray(start, next));
      // The page has time to see that it is less.
      setTimeout(() => response.end(content.subarray(next)), 1000);
    },
  ];
  const watch = (): void => {
    const shown: number[] = ((window as any).shown = []);
    const look = (): void => {
      const text = document.querySelector('#progressText');
      if (text) shown.push(Number(text.textContent));
    };
    new MutationObserver(look).observe(document, { childList: true, subtree: true });
  };
  const { page, see } = await openGame({ file: server.address, prepare: opened => opened.addInitScript(watch) });
  await expect.poll(() => page.textContent('#progressText')).toBe('75');
  cutOff!();
  await see('btn_newgame');
  const shown = await page.evaluate<number[]>('shown');
  expect(shown).toEqual(shown.slice().sort((a, b) => a - b));
  expect(start > 0).toBe(canGoOn);
  await page.close();
});

/** Lets three quarters of a file come, packed or not, until the test cuts the line. */
function cutAfterMost(prepare: (content: Buffer) => Buffer = content => content): () => void {
  let cutOff = (): void => {};
  server.faults.first = [
    (response, content) => {
      const file = prepare(content);
      if (file !== content) response.setHeader('Content-Encoding', 'gzip');
      response.write(file.subarray(0, (file.length * 3) / 4));
      cutOff = () => response.destroy();
    },
  ];
  return () => cutOff();
}
/** The loading screen runs ahead: this is more than half. */
const seeMost = (page: Page): Promise<void> =>
  expect.poll(async () => Number(await page.textContent('#progressText'))).toBeGreaterThan(80);

test.each<[string, (packed: Buffer, start: number) => [number, Buffer]]>([
  ['the whole file', packed => [200, packed]],
  ['a piece of it', (packed, start) => [206, packed.subarray(start % packed.length)]],
  ['nothing', () => [416, Buffer.of()]],
])('a game that broke off comes from a server that always packs, and answers with %s', async (_, answer) => {
  const cutOff = cutAfterMost(content => gzipSync(content, { level: 1 }));
  const pack: Fault = (response, content) => {
    server.faults.first!.push(pack);
    const { range } = response.req.headers;
    const packed = gzipSync(content, { level: 1 });
    const [status, body] = range ? answer(packed, Number(/\d+/.exec(range))) : [200, packed];
    response.writeHead(status, { 'Content-Encoding': 'gzip' }).end(body);
  };
  server.faults.first!.push(pack);
  const { page, see } = await openGame({ file: server.address, waitUntil: 'commit' });
  await seeMost(page);
  cutOff();
  await see('btn_newgame');
  server.faults.first = [];
  await page.close();
});

test('no page that is asked for in vain keeps a connection from the game', async () => {
  let hanging = 0;
  const hang: Fault = response => {
    hanging++;
    response.on('close', () => hanging--);
  };
  Object.assign(server.faults, { index: [whole, hang, hang], main: [missing, missing] });
  const { page, see } = await openGame({ file: server.address, waitUntil: 'commit' });
  await expect.poll(() => hanging).toBe(1);
  await see('btn_newgame');
  await expect.poll(() => hanging).toBe(0);
  server.faults.index = [];
  await page.close();
});

test('whoever was in a tunnel goes on with what had come', async () => {
  const cutOff = cutAfterMost();
  const ranges: (string | undefined)[] = [];
  const { page, see } = await openGame({ file: server.address, waitUntil: 'commit' });
  await seeMost(page);
  const lose: Fault = response => response.destroy();
  // Each script that has failed asks for the page, and browsers ask once more by themselves.
  server.faults.index = Array<Fault>(9).fill(lose);
  // The line comes back while the game is asked for, which browsers then give up.
  server.faults.first = [
    response => {
      ranges.push(response.req.headers.range);
      response.destroy();
    },
    (response, content) => {
      const { range } = response.req.headers;
      ranges.push(range);
      server.faults.index = [];
      response.writeHead(206).end(content.subarray(Number(/\d+/.exec(range!))));
    },
  ];
  cutOff();
  await see('btn_newgame');
  expect(ranges).toEqual([expect.stringMatching(/^bytes=[1-9]/), ranges[0]]);
  await page.close();
});

/** Opens the game in a frame that may run scripts but not read them. */
async function openLocked(prepare?: (page: Page) => unknown): Promise<Page> {
  const page = await openPage({ file: `${server.address}bridge.js`, prepare });
  await page.setContent(`<iframe sandbox="allow-scripts" src="${server.address}">`, { waitUntil: 'commit' });
  return page;
}
const seeStage = (page: Page): Promise<void> =>
  expect.poll(() => page.frames()[1]!.evaluate('!!window.flash?.display.Stage.current')).toBe(true);

test('portals that let no page read what it loads get the game all the same', async () => {
  const page = await openLocked();
  await seeStage(page);
  await page.close();
});

test('who waits for half a minute where nobody can tell what comes may try again, as often as it takes', async () => {
  server.faults.main = [silence, silence];
  server.faults.first = [silence];
  let goOn: () => void;
  server.faults.sdk = [(response, content) => (goOn = () => response.end(content))];
  const page = await openLocked(opened => opened.clock.install());
  const frame = page.frameLocator('iframe');
  const asked = (): number => server.asked.filter(path => path.includes('/main-')).length;
  for (const tries of [1, 2]) {
    await expect.poll(asked).toBe(tries);
    // The second time something comes, which is news.
    if (tries === 2) await expect.poll(() => page.frames()[1]!.evaluate('"first" in pageLoader.parts')).toBe(true);
    expect(await frame.locator('[role=status]').isVisible()).toBe(false);
    await page.clock.runFor(31_000);
    expect(await frame.locator('[role=status]').textContent()).toBe(QUIET);
    await frame.locator('body').click({ position: { x: 5, y: 5 } });
  }
  // What was given up may come all the same. One loading screen is enough.
  goOn!();
  await seeStage(page);
  await expect.poll(() => frame.locator('#sdk_loader_div').count()).toBe(0);
  await page.close();
});

test('a game whose SDK comes too late starts without it, and stays in view', async () => {
  let goOn: () => void;
  server.faults.sdk = [(response, content) => (goOn = () => response.end(content))];
  const { page, see } = await openGame({ file: server.address });
  await see('btn_newgame');
  goOn!();
  await page.waitForFunction(() => '__Quillfen' in window);
  expect(await page.evaluate(() => 'Quillfen' in window)).toBe(false);
  expect(await page.locator('#sdk_root_div').count()).toBe(0);
  await page.close();
});

test('a browser without WebAssembly gets the other codecs, also on a bad line', async () => {
  server.faults.fallback = [login, cut];
  const prepare = (opened: Page): Promise<unknown> =>
    opened.addInitScript(() => void Reflect.deleteProperty(window, 'WebAssembly'));
  const { page, see } = await openGame({ file: server.address, waitUntil: 'commit', prepare });
  await expect.poll(() => page.textContent('[role=status]')).toBe(FAILED);
  await see('btn_newgame');
  await page.close();
});

test('music that plays before it has come begins then, and a blow stays silent', async () => {
  let goOn: () => void;
  server.faults.rest = [(response, content) => (goOn = () => response.end(content))];
  const { page, see } = await openGame({ file: server.address, waitUntil: 'commit' });
  await see('btn_newgame');
  await page.mouse.click(5, 5);
  /** Plays both, and answers how far they are whenever it is asked. */
  const play = (): void => {
    const { asc, flash } = window as any;
    const make = (name: string): any => new (asc.definition(`__318ade40bc7865bd40725ee67b03f772::${name}`))();
    flash.media.SoundMixer.stopAll();
    const [music, blow] = [make('bgm_world'), make('hit_slash')];
    music.playSoundLoop();
    blow.playSound();
    Object.assign(window, { channels: [music.sndChannel, blow.sndChannel] });
  };
  const read = (): Promise<number[]> =>
    page.evaluate(() => (window as any).channels.map((channel: any) => channel?.position ?? -1));
  await page.evaluate(play);
  expect(await read()).toEqual([0, -1]);
  goOn!();
  await expect.poll(async () => (await read())[0]).toBeGreaterThan(0);
  expect((await read())[1]).toBe(-1);
  await page.evaluate(play);
  await expect.poll(async () => (await read())[1]).toBeGreaterThan(-1);
  await page.close();
});

test('sounds that stop on their way are asked for again', async () => {
  server.faults.rest = [(response, content) => response.write(content.subarray(0, 100))];
  const prepare = (opened: Page): Promise<void> => opened.clock.install();
  const { page, see } = await openGame({ file: server.address, prepare });
  await see('btn_newgame');
  // So that nothing is drawn while the time passes.
  await hidePage(page, true);
  await expect.poll(() => server.asked.some(path => path.includes('/rest-'))).toBe(true);
  await page.clock.runFor(32_000);
  await expect.poll(() => page.evaluate('"rest" in pageLoader.parts')).toBe(true);
  await page.close();
});
