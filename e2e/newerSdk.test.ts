import { expect, test } from 'vitest';
import { buildSdk } from './buildSdk';
import { openBrowser } from './openPage';

const html =
  '<body style="margin:0"><div id="game" style="width:800px;height:600px"></div><script src="sdk.js"></script>';

/** What a game does at its start, with what it then sees. */
async function start(): Promise<unknown> {
  const { Quillfen } = window as any;
  const heard: string[] = [];
  Quillfen.on('pause', () => heard.push('pause'));
  Quillfen.setRoot(document.getElementById('game'));
  Quillfen.ui.animateTo(
    { x: 0, y: 0, width: 400, height: 300 },
    (_: number, isOver?: boolean) => isOver && heard.push('shrunk'),
  );
  await Quillfen.initializeAsync('game');
  const loaders = Array.from(document.querySelectorAll('#game > #sdk_root_div > div'), ({ id }) => id);
  await Quillfen.startGameAsync();
  const { cloneObj } = (window as any).__Quillfen;
  cloneObj?.ui?.setTheme('light');
  const before = Quillfen.user.getData();
  Quillfen.user.setData(`${before}+`);
  return {
    heard,
    loaders,
    left: document.querySelectorAll('#sdk_root_div > div').length,
    before,
    theme: Quillfen.ui.getStyle().theme,
    state: Quillfen.game.getState(),
  };
}

test('a newer copy of the SDK takes over the game with its progress, and gives it back', async () => {
  const clone = { script: 'https://new.example/[ver]/sdk.js?game=1', hosts: ['new.example'] };
  const crashService = { address: 'https://crashes.example', applicationId: 'app', restKey: 'key' };
  const sdk = await buildSdk({ clone, crashService });
  const context = await (await openBrowser()).newContext();
  const asked: string[] = [];
  let newer: string | null = await buildSdk({ crashService });
  const devices = new Set<string>();
  await context.route(/^https:/, route => {
    const { hostname, pathname, search } = new URL(route.request().url());
    if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: html });
    if (hostname === 'crashes.example') {
      const report = route.request().postDataJSON() as { user: { udid: string } } | null;
      if (report) devices.add(report.user.udid);
      return route.fulfill({ headers: { 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': '*' } });
    }
    if (hostname === 'new.example') asked.push(pathname + search.replace(/\d+$/, ''));
    const body = hostname === 'new.example' ? newer : sdk;
    return body === null ? route.abort() : route.fulfill({ contentType: 'text/javascript', body });
  });
  const page = await context.newPage();
  const seen = { heard: ['shrunk'], left: 0, state: 'idle' };
  await page.goto('https://game.example/');
  expect(await page.evaluate(start)).toEqual({ ...seen, loaders: ['sdk_loader_div_new'], before: '', theme: 'light' });
  expect(devices.size).toBe(1);
  await page.reload();
  expect(await page.evaluate(start)).toMatchObject({ before: '+', theme: 'light' });
  for (const [broken, before] of [
    [null, '++'],
    ['__Quillfen = { cloneObj: { user: {} } }', '+++'],
  ] as const) {
    newer = broken;
    await page.reload();
    expect(await page.evaluate(start)).toEqual({ ...seen, loaders: ['sdk_loader_div'], before, theme: 'dark' });
  }
  expect(new Set(asked)).toEqual(new Set(['/1.2/sdk.js?game=1&r=']));
  await context.close();
});
