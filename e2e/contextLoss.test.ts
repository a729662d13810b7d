import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { colorAt } from './colorAt';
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

/** Bytes that textures take, as far as the game knows. Once there are too many, it paints each board anew. */
const countedMemory = (page: Page): Promise<number> =>
  page.evaluate(() => (window as any).flash.__native.renderer3D.textures.WTextureBase.__vramUsed as number);

test('the game goes on when the GPU comes back, however often; when it does not, a touch starts the page anew', async () => {
  const complaints: string[] = [];
  const page = await openPage({ hasTouch: true, isDrawn: true, complaints });
  await page.waitForFunction(() => (window as any).flash.display.Stage.sFrameNumber > 5);
  const loseOnce = async (): Promise<number> => {
    await lose(page, true);
    const number = await frameNumber(page);
    await expect.poll(() => frameNumber(page)).toBeGreaterThan(number + 3);
    return countedMemory(page);
  };
  const memory = await loseOnce();
  for (let i = 0; i < 4; i++) expect(await loseOnce()).toBeLessThan(1.5 * memory);
  expect([complaints, await page.locator('h1').count()]).toEqual([[], 0]);

  await lose(page, false);
  const last = await frameNumber(page);
  const message = page.getByText('WebGL is not available. Please restart your browser.');
  await message.waitFor();
  expect(await frameNumber(page)).toBe(last);
  await Promise.all([page.waitForEvent('load'), page.touchscreen.tap(100, 100)]);
  await page.waitForFunction(() => (window as any).flash.display.Stage.sFrameNumber > 5);
  await page.close();
});

test('the border beside the game is drawn when the GPU was away while the page started', async () => {
  const prepare = (opened: Page): Promise<unknown> =>
    opened.addInitScript(() => {
      // oxlint-disable-next-line typescript/unbound-method -- it is called on the canvas that was asked
      const { getContext } = HTMLCanvasElement.prototype;
      HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...args: [string]) {
        const context = Reflect.apply(getContext, this, args) as WebGLRenderingContext | null;
        if (!args[0].startsWith('webgl') || !context || 'gpu' in window) return context;
        const gpu = context.getExtension('WEBGL_lose_context')!;
        Object.assign(window, { gpu });
        setTimeout(() => gpu.loseContext());
        return context;
      } as typeof getContext;
    });
  const page = await openPage({ viewport: { width: 1200, height: 500 }, isDrawn: true, prepare });
  // The game, and the border around it.
  await page.waitForFunction(() => (window as any).flash?.display.Stage.current?.numChildren === 2);
  await page.evaluate(() => (window as any).gpu.restoreContext());
  const violet = '46,26,75';
  await expect.poll(() => colorAt(page, 40, 200, violet)).toBe(violet);
  await page.close();
});
