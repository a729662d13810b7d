import { readFile } from 'node:fs/promises';
import type { Download, FileChooser } from 'playwright';
import { expect, test } from 'vitest';
import { openPage } from './openPage';

interface Globals {
  asc: { kernel(): Promise<void>; async: { setTimeout(handler: () => void): number } };
  flash: { net: Record<string, new (...values: any[]) => any> };
  /** What the next click does, a frame later. */
  act(): void;
  heard: unknown[];
}

test('players pick files, close the picker, and are given files', async () => {
  const page = await openPage({ startsProject: false });
  await page.evaluate(async () => {
    const globals = window as unknown as Globals;
    const { asc, flash } = globals;
    await asc.kernel();
    globals.heard = [];
    const file = new flash.net.FileReference();
    const list = new flash.net.FileReferenceList();
    const pictures = new flash.net.FileFilter('Pictures', '*.png;*.jpg');
    const browse = () => file.browse();
    const steps = [() => file.browse([pictures]), () => list.browse(), browse, browse, () => file.save(file.data)];
    for (const type of ['select', 'cancel', 'complete', 'ioError'])
      for (const picker of [file, list])
        picker.addEventListener(type, () => {
          globals.heard.push(type, picker === file ? file.name : list.fileList.map(({ name }: any) => name).join());
          if (picker === file && type === 'select') file.load();
        });
    // The game's buttons, too, act in the frame after the click.
    document.addEventListener('click', () => asc.async.setTimeout(() => steps.shift()!()));
  });
  const heard = async (count: number): Promise<unknown[]> => {
    await page.waitForFunction(length => (window as unknown as Globals).heard.length >= length, 2 * count);
    return page.evaluate(() => (window as unknown as Globals).heard.splice(0));
  };
  const click = (): Promise<void> => page.mouse.click(5, 5);
  const choose = async (...names: string[]): Promise<FileChooser> => {
    const picker = page.waitForEvent('filechooser');
    // A click may overtake the wish to be told of pickers.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    await click();
    const chooser = await picker;
    await chooser.setFiles(names.map(name => ({ name, mimeType: 'image/png', buffer: Buffer.from(`héro ${name}`) })));
    return chooser;
  };
  const one = await choose('a.png');
  expect([one.isMultiple(), await one.element().getAttribute('accept')]).toEqual([false, '.png,.jpg']);
  expect(await heard(2)).toEqual(['select', 'a.png', 'complete', 'a.png']);
  expect((await choose('b.png', 'c.png')).isMultiple()).toBe(true);
  expect(await heard(1)).toEqual(['select', 'b.png,c.png']);
  // Nobody answers this picker, so the browser closes it.
  await click();
  expect(await heard(1)).toEqual(['cancel', 'a.png']);
  // Phones may fetch the file when the page has long had the focus again.
  const late = page.waitForEvent('filechooser');
  await page.evaluate(() => new Promise(requestAnimationFrame));
  await click();
  const chooser = await late;
  await page.evaluate(() => dispatchEvent(new Event('focus')));
  expect(await heard(1)).toEqual(['cancel', 'a.png']);
  await chooser.setFiles({ name: 'd.png', mimeType: 'image/png', buffer: Buffer.from('héro a.png') });
  expect(await heard(2)).toEqual(['select', 'd.png', 'complete', 'd.png']);
  const [download] = await Promise.all([page.waitForEvent('download') as Promise<Download>, click()]);
  expect([download.suggestedFilename(), await readFile(await download.path(), 'utf8')]).toEqual([
    'd.png',
    'héro a.png',
  ]);
  expect(await heard(1)).toEqual(['complete', 'd.png']);
  await page.close();
});
