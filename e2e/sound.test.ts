import type { ConsoleMessage, Page } from 'playwright';
import { expect, test } from 'vitest';
import { silentMP3 } from '../src/media/testing/mp3';
import { hidePage } from './hidePage';
import { openPage } from './openPage';

/** What the test uses of the page's global object. */
interface Globals {
  flash: { display: any; media: any; utils: any };
  music: { position: number };
}

const isMuted = (page: Page): Promise<boolean> =>
  page.evaluate(() => (window as unknown as Globals).flash.media.SoundMixer.__getMute());

test('music begins with the first tap on the stage, and falls silent while the page is hidden', async () => {
  let report: Promise<ConsoleMessage>;
  // From within the page: what a test evaluates counts as a gesture.
  const prepare = (opened: Page): Promise<unknown> => {
    report = opened.waitForEvent('console', message => message.text().startsWith('music: '));
    return opened.addInitScript(
      file => {
        const globals = window as unknown as Globals;
        const start = (): void => {
          const { display, media, utils } = globals.flash;
          if (!(display.Stage.sFrameNumber > 2)) return;
          clearInterval(timer);
          const bytes = new utils.ByteArray();
          for (const byte of file) bytes.writeByte(byte);
          const sound = new media.Sound();
          sound.loadCompressedDataFromByteArray(bytes, bytes.length);
          globals.music = sound.play(0, 100);
          sound.addEventListener('complete', () => console.log(`music: ${media.Sound.__getCtx().state}`));
        };
        const timer = setInterval(() => globals.flash && start(), 50);
      },
      [...silentMP3(200)],
    );
  };
  const page = await openPage({ hasTouch: true, isMobile: true, viewport: { width: 800, height: 400 }, prepare });
  expect((await report!).text()).toBe('music: suspended');
  await page.touchscreen.tap(300, 200);
  await page.waitForFunction(() => (window as unknown as Globals).music.position > 0);
  for (const isHidden of [true, false]) {
    await hidePage(page, isHidden);
    await expect.poll(() => isMuted(page)).toBe(isHidden);
  }
});
