import { devices } from 'playwright';
import { expect, test } from 'vitest';
import { openGame } from './openGame';
import { saveProgress } from './saveProgress';

test('what a player buys on a phone, and how he dresses his army, is there after a reload', async () => {
  const complaints: string[] = [];
  const phone = { ...devices['Galaxy S5 landscape'], deviceScaleFactor: 1 };
  const { page, see, click, read } = await openGame({ complaints, ...phone });
  await see('btn_continue');
  await saveProgress(page, { stat_money: 9000, help_world: 1, help_upgrade: 1, help_formation: 1 });
  await page.reload();
  const toTheMap = async (): Promise<void> => {
    await click('btn_continue');
    await click('save1');
    await click('btn_start');
  };
  await toTheMap();
  await click('btn_formation');
  await click('boost_1');
  await click('btn_buy');
  await read('money', '7000 gold');
  await click('btn_edit_troops');
  await click('skin_tab');
  await click('slot_id_13');
  await read('slot_id_01 value', '5');
  await click('btn_close');
  await click('btn_close');
  await click('btn_save');
  await page.reload();
  await toTheMap();
  await click('btn_formation');
  await read('money', '7000 gold');
  await click('btn_edit_troops');
  await click('skin_tab');
  await read('slot_id_01 value', '5');
  expect(complaints).toEqual([]);
  await page.close();
});

test('the second half of a double click presses nothing that the first has opened, and buys nothing', async () => {
  const { page, see, click, read } = await openGame({ clickCount: 2 });
  await see('btn_continue');
  await saveProgress(page, { stat_money: 9500, help_world: 1, help_upgrade: 1 });
  await page.reload();
  for (const path of ['btn_continue', 'save1', 'btn_start', 'btn_formation', 'boost_1']) await click(path);
  await read('money', '7500 gold');
  await page.close();
});
