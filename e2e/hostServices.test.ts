import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openPage } from './openPage';

/** What the tests use of the page's global object. */
interface Globals {
  asc: Record<string, any>;
  flash: Record<string, any>;
  chosen?: boolean;
}

/** The built page with an empty stage, a panel in its right corner and a context menu. */
async function openPanel(deviceScaleFactor: number): Promise<Page> {
  const viewport = { width: 960, height: 540 };
  const page = await openPage({ startsProject: false, viewport, deviceScaleFactor, hasTouch: true });
  await start(page);
  await page.waitForFunction(() => (window as unknown as Globals).flash.display.Stage.sFrameNumber > 2);
  return page;
}

const start = (page: Page): Promise<void> =>
  page.evaluate(async () => {
    const { asc, flash } = window as unknown as Globals;
    await asc.kernel();
    const panel = { align: 'right', buttons: ['displayState', 'sound'] };
    class Scene extends flash.display.Sprite {
      constructor() {
        super();
        const menu = new flash.ui.ContextMenu();
        const item = new flash.ui.ContextMenuItem('Choose me');
        item.addEventListener('menuItemSelect', () => ((window as unknown as Globals).chosen = true));
        menu.customItems.push(item);
        Object.assign(this, { contextMenu: menu });
        (this as any).addChild(new flash.display.Bitmap(new flash.display.BitmapData(700, 470, false, 0x5a8f69)));
      }
    }
    new flash.display.Stage(Scene, 700, 470, null, { parent: document.body, autoSize: 300, panel });
  });

const panelState = (page: Page): Promise<unknown> =>
  page.evaluate(() => {
    const { instance } = (window as unknown as Globals).asc.panel.DUZOvezi;
    return [instance.showed, instance.getSavedState('sound')];
  });

for (const ratio of [1, 2])
  for (const input of ['mouse', 'touch'])
    test(`the panel and the menu take ${input} input at a pixel ratio of ${ratio}`, async () => {
      const page = await openPanel(ratio);
      const press = (x: number, y: number): Promise<void> =>
        input === 'mouse' ? page.mouse.click(x, y) : page.touchscreen.tap(x, y);
      await press(936, 30);
      expect(await panelState(page)).toEqual([true, 0]);
      await page.waitForFunction(() => !(window as unknown as Globals).asc.panel.DUZOvezi.instance.__transition);
      await press(840, 40);
      expect(await panelState(page)).toEqual([true, 1]);
      await press(400, 400);
      expect(await panelState(page)).toEqual([false, 1]);

      await page.mouse.click(200, 200, { button: 'right' });
      const item = page.getByText('Choose me');
      const { x, y, height } = (await item.boundingBox())!;
      await press(x + 5, y + height / 2);
      expect(await page.evaluate(() => (window as unknown as Globals).chosen)).toBe(true);

      // Who has muted the sound finds it muted the next time.
      await page.reload();
      await start(page);
      expect(await panelState(page)).toEqual([false, 1]);
      await page.close();
    });

test('a save survives a reload where the platform has no string storage', async () => {
  const deny = (): void => {
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('Access is denied for this document.', 'SecurityError');
      },
    });
  };
  const page = await openPage({ startsProject: false, prepare: opened => opened.addInitScript(deny) });
  const run = (value?: string): Promise<unknown> =>
    page.evaluate(async text => {
      const { asc } = window as unknown as Globals;
      await asc.kernel();
      const store = asc.getLocalStorage();
      if (text) store.setItem('save', text);
      return store.getItem('save');
    }, value);
  // On a busy machine the game begins before the database has answered, both times.
  await expect.poll(() => run('level 7')).toBe('level 7');
  await page.reload();
  await expect.poll(() => run()).toBe('level 7');
  await page.close();
});
