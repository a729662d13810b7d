import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openPage } from './openPage';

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
