import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openPage } from './openPage';

/** Takes the GPU from the page, and gives it back if asked to. */
const lose = (page: Page, comesBack: boolean): Promise<void> =>
  page.evaluate(async isLent => {
    const canvas = document.querySelector('canvas')!;
    const gpu = (canvas.getContext('webgl2') ?? canvas.getContext('webgl'))!.getExtension('WEBGL_lose_context')!;
    gpu.loseContext();
    await new Promise(resolve => setTimeout(resolve, 500));
    if (isLent) gpu.restoreContext();
  }, comesBack);

const frameNumber = (page: Page): Promise<number> =>
  page.evaluate(() => (window as any).flash.display.Stage.sFrameNumber as number);

test('the game goes on when the GPU comes back; when it does not, a touch starts the page anew', async () => {
  const complaints: string[] = [];
  const page = await openPage({ hasTouch: true, complaints });
  await page.waitForFunction(() => (window as any).flash.display.Stage.sFrameNumber > 5);
  await lose(page, true);
  const number = await frameNumber(page);
  await expect.poll(() => frameNumber(page), { timeout: 30_000 }).toBeGreaterThan(number + 3);
  expect([complaints, await page.locator('h1').count()]).toEqual([[], 0]);

  await lose(page, false);
  const last = await frameNumber(page);
  const message = page.getByText('WebGL is not available. Please restart your browser.');
  await message.waitFor();
  expect(await frameNumber(page)).toBe(last);
  await Promise.all([page.waitForEvent('load'), page.touchscreen.tap(100, 100)]);
  await page.waitForFunction(() => (window as any).flash.display.Stage.sFrameNumber > 5);
  await page.close();
}, 90_000);
