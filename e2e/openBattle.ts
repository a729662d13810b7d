import { openGame, type GamePage } from './openGame';
import { saveProgress } from './saveProgress';

/** The same with a first battle, whose first soldier is on the field. */
export async function openBattle(options: Parameters<typeof openGame>[0]): Promise<GamePage> {
  const game = await openGame(options);
  const { page, see, click, goToBattle } = game;
  await see('btn_continue');
  await saveProgress(page, { saveFileName: 'TWCH_SAVE2', help_world: 1 });
  await page.reload();
  await click('btn_continue');
  await click('save2');
  await click('btn_start');
  await goToBattle();
  return game;
}
