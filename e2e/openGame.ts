import type { Page } from 'playwright';
import { openPage } from './openPage';

export interface GamePage {
  page: Page;
  /** Waits until something with these instance names, from the outside in, can be seen: "save2 info". */
  see: (path: string) => Promise<void>;
  /** Clicks in its middle, with a finger where the page is a phone's, until nothing is in the way. */
  click: (path: string) => Promise<void>;
  /** Turns pages, with a button or by clicks on the middle of the screen, until something else can be seen. */
  turnTo: (path: string, button?: string) => Promise<void>;
  /** The text of a field, once it is this one. */
  read: (path: string, text: string) => Promise<void>;
}

/** Runs in the page: what can be seen under these names, with its middle on the page. Clicks on it are counted from then on. */
function find(path: string): { x: number; y: number; text?: string } | null {
  const stage = (window as any).flash.display.Stage.current;
  const names = path.split(' ');
  const search = (object: any, index: number): any => {
    if (!object.visible) return null;
    const found = object.name === names[index];
    if (found && index === names.length - 1) return object;
    // What is in front comes first.
    for (let i = (object.numChildren ?? 0) - 1; i >= 0; i--) {
      const result = search(object.getChildAt(i), found ? index + 1 : index);
      if (result) return result;
    }
    return null;
  };
  const object = stage && search(stage, 0);
  if (!object) return null;
  (window as any).count ??= () => ((window as any).clicks = ((window as any).clicks ?? 0) + 1);
  object.addEventListener('click', (window as any).count);
  const { x, y, width, height } = object.getBounds(stage);
  const canvas = document.querySelector('canvas')!.getBoundingClientRect();
  return {
    x: canvas.x + ((x + width / 2) / stage.stageWidth) * canvas.width,
    y: canvas.y + ((y + height / 2) / stage.stageHeight) * canvas.height,
    text: object.text,
  };
}

/** The built page with the game, and a player's eyes and hand. */
export async function openGame(options: Parameters<typeof openPage>[0] = {}): Promise<GamePage> {
  const page = await openPage({ viewport: { width: 1000, height: 600 }, ...options });
  const see = async (path: string): Promise<void> => {
    await page.waitForFunction(find, path);
  };
  const press = (x: number, y: number): Promise<void> =>
    options.hasTouch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y, { delay: 50 });
  const clicks = (): Promise<number> => page.evaluate(() => (window as any).clicks ?? 0);
  const click = async (path: string): Promise<void> => {
    const before = await clicks();
    // Transitions cover everything for a second.
    while ((await clicks()) === before) {
      await see(path);
      const { x, y } = (await page.evaluate(find, path))!;
      await press(x, y);
    }
  };
  return {
    page,
    see,
    click,
    async turnTo(path, button) {
      const { width, height } = page.viewportSize()!;
      while (!(await page.evaluate(find, path))) await (button ? click(button) : press(width / 2, height / 2));
    },
    async read(path, text) {
      await see(path);
      // In vain it fails with the text that is there.
      for (let tries = 100; ; tries--) {
        const found = (await page.evaluate(find, path))?.text;
        if (found === text) return;
        if (!tries) throw new Error(`${path} shows "${found}", not "${text}"`);
        await page.waitForTimeout(50);
      }
    },
  };
}
