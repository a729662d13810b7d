import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import defaults from '../src/sdk/settings.json' with { type: 'json' };
import { scramble } from '../src/sdk/testing/scramble';
import { buildSdk } from './buildSdk';
import { openGame } from './openGame';

const channels = [{ name: 'yandexgames', prob: 1 }];
const config = {
  providers: [{ name: 'yandexgames', active: 1 }],
  placements: ['preroll', 'midroll'].map(name => ({ name, channels })),
};

/** Runs on the page: a vendor whose ads end when somebody clicks on them. */
function addVendor(): void {
  interface Callbacks {
    onOpen(): void;
    onClose(wasShown: boolean): void;
  }
  const showFullscreenAdv = ({ callbacks }: { callbacks: Callbacks }): void => {
    const ad = document.createElement('div');
    ad.id = 'vendors_ad';
    ad.style.cssText = 'position:fixed;left:0;top:0;width:100%;height:100%;background:teal';
    ad.onclick = () => {
      ad.remove();
      callbacks.onClose(true);
    };
    document.body.append(ad);
    callbacks.onOpen();
  };
  Object.assign(window, { YaGames: { init: () => Promise.resolve({ adv: { showFullscreenAdv } }) } });
}

/** Runs on the page: wins the battle on the screen. */
function win(): boolean {
  const search = (object: any): any => {
    if (object.bSys) return object.bSys;
    for (let i = 0; i < (object.numChildren ?? 0); i++) {
      const found = search(object.getChildAt(i));
      if (found) return found;
    }
    return null;
  };
  const battle = search((window as any).flash.display.Stage.current);
  if (battle) battle.battleEvent = 'win';
  return !!battle;
}

test('the game begins after an ad, and goes on after one between two battles', async () => {
  const asked: string[] = [];
  const server = createServer((request, response) => {
    asked.push(`${request.method} ${request.url!.split('?')[0]}`);
    response.setHeader('Access-Control-Allow-Origin', '*').setHeader('Access-Control-Allow-Headers', '*');
    response.end(scramble(JSON.stringify(config)));
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const configs = { other: `http://127.0.0.1:${(server.address() as AddressInfo).port}/[appID]` };
  const hosts = { yandexgames: { script: 'https://vendor.example/ads.js' } };
  const sdk = await buildSdk({ ads: { ...defaults.ads, configs, hosts } });
  const complaints: string[] = [];
  const prepare = async (page: Page): Promise<void> => {
    await page.addInitScript(addVendor);
    await page.route('**/assets/sdk-*.js', route => route.fulfill({ contentType: 'text/javascript', body: sdk }));
  };
  const { page, click, see } = await openGame({ complaints, prepare });
  await page.click('#vendors_ad');
  await see('btn_newgame');
  await page.evaluate(() => {
    const { DataManager } = (window as any).__318ade40bc7865bd40725ee67b03f772.Game.Manager;
    const record = new DataManager();
    record.resetGameData();
    Object.assign(record, { saveFileName: 'TWCH_SAVE2', stat_total_battle: 7, hero_type: 1 }).saveData();
  });
  await page.reload();
  await page.click('#vendors_ad');
  await click('btn_continue');
  await click('save2');
  await click('btn_start');
  await click('btn_mission');
  await click('quest1 info');
  await click('btn_go');
  await page.waitForFunction(win);
  await page.click('#vendors_ad');
  await click('btn_close');
  await see('btn_mission');
  expect(asked.filter(request => request.startsWith('POST'))).toHaveLength(2);
  expect(complaints).toEqual([]);
  await page.close();
  server.close();
}, 120_000);
