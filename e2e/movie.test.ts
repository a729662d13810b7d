import type { Page } from 'playwright';
import { beforeAll, expect, test } from 'vitest';
import { openPage } from './openPage';

let page: Page;
const complaints: string[] = [];

beforeAll(async () => {
  page = await openPage({ viewport: { width: 700, height: 470 }, complaints });
});

/** Waits until the watchman does something. */
const waitFor = (label: string): Promise<unknown> =>
  page.waitForFunction(expected => {
    const { stage } = (window as any).flash.display.Stage.current;
    return stage?.getChildAt(0)?.getChildAt(0)?.watchman.currentLabel === expected;
  }, label);

test('the page plays its movie; a click on the button sends the watchman on', async () => {
  await waitFor('walk');
  const before = await page.screenshot();
  await page.mouse.click(648, 414);
  await waitFor('run');
  await page.mouse.click(648, 414);
  await waitFor('stand');
  expect((await page.screenshot()).equals(before)).toBe(false);
  expect(complaints).toEqual([]);
});

test('a damaged movie is reported, and the page goes on', async () => {
  const found = await page.evaluate(async () => {
    const { flash } = window as any;
    const { Loader, Stage } = flash.display;
    const load = (...bytes: number[]): Promise<string> =>
      new Promise(resolve => {
        const data = new flash.utils.ByteArray();
        for (const byte of bytes) data.writeByte(byte);
        const loader = new Loader();
        loader.contentLoaderInfo.addEventListener('ioError', ({ text }: { text: string }) => resolve(text));
        loader.contentLoaderInfo.addEventListener('complete', () => resolve('complete'));
        try {
          loader.loadBytes(data);
        } catch (error) {
          resolve(String(error));
        }
      });
    const header = [0x57, 0x53, 8, 90, 0, 0, 0];
    const frame = Stage.sFrameNumber;
    const results = [await load(0x43, ...header, 1, 2, 3)];
    await new Promise(resolve => setTimeout(resolve, 500));
    return [...results, Stage.sFrameNumber > frame];
  });
  expect(found).toEqual([expect.stringContaining('There was an error decompressing the data.'), true]);
});
