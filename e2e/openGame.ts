import type { Page } from 'playwright';
import { openPage } from './openPage';
import { playerOf } from './player.mjs';

export type GamePage = { page: Page } & ReturnType<typeof playerOf>;

interface Options extends NonNullable<Parameters<typeof openPage>[0]> {
  /** 2 for somebody who clicks on everything twice, as on a desktop. */
  clickCount?: number;
}

/** The built page with the game, and somebody who plays it, with a finger where the page is a phone's. */
export async function openGame({ clickCount, ...options }: Options = {}): Promise<GamePage> {
  const page = await openPage(options);
  const player = playerOf({
    run: (script, value) => page.evaluate(script, value),
    press: (x, y) =>
      options.hasTouch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y, { delay: 50, clickCount }),
  });
  return { page, ...player };
}
