import { expect, test } from 'vitest';
import { openPage } from './openPage';

test('a damaged movie is reported, and the page goes on', async () => {
  const page = await openPage();
  await page.waitForFunction(() => (window as any).flash.display.Stage.current);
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
    return [await load(0x43, ...header, 1, 2, 3), frame];
  });
  expect(found[0]).toContain('There was an error decompressing the data.');
  await page.waitForFunction(last => (window as any).flash.display.Stage.sFrameNumber > last + 5, found[1]);
  await page.close();
});
