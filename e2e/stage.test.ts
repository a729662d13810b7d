import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { colorAt } from './colorAt';
import { openPage } from './openPage';

/** What the test uses of the page's global object. */
interface Globals {
  asc: { kernel(): Promise<void> };
  flash: { display: Record<string, any> };
}

/** The built page with a document of the test's own: a red card that a click turns blue, or red again. */
async function openCard(pixelRatio: number, webGL: 1 | 2): Promise<Page> {
  const hideWebGL2 = (): void => {
    const prototype = HTMLCanvasElement.prototype as any;
    const original = prototype.getContext;
    prototype.getContext = function (type: string, ...rest: unknown[]) {
      return type === 'webgl2' ? null : original.call(this, type, ...rest);
    };
  };
  const page = await openPage({
    startsProject: false,
    isDrawn: true,
    viewport: { width: 700, height: 470 },
    deviceScaleFactor: pixelRatio,
    hasTouch: true,
    prepare: opened => webGL === 1 && opened.addInitScript(hideWebGL2),
  });
  await page.evaluate(async () => {
    const { asc, flash } = window as unknown as Globals;
    const { Sprite, Bitmap, BitmapData, Stage } = flash.display;
    class Card extends Sprite {
      constructor() {
        super();
        const card = new Sprite();
        const red = new Bitmap(new BitmapData(200, 100, false, 0xff0000));
        const blue = new Bitmap(new BitmapData(200, 100, false, 0x0000ff));
        card.x = card.y = 100;
        card.addChild(blue);
        card.addChild(red);
        card.addEventListener('click', () => card.swapChildren(red, blue));
        this.addChild(card);
      }
    }
    await asc.kernel();
    new Stage(Card, 700, 470, null, { parent: document.body, autoSize: 300 });
  });
  return page;
}

test('the page starts the project by itself', async () => {
  const complaints: string[] = [];
  const page = await openPage({ isDrawn: true, complaints });
  await page.waitForFunction(() => (window as unknown as Globals).flash.display.Stage.sFrameNumber > 2);
  expect(complaints).toEqual([]);
  await page.close();
});

const RED = '255,0,0';
const BLUE = '0,0,255';
const WHITE = '255,255,255';

for (const pixelRatio of [1, 2])
  for (const webGL of [2, 1] as const)
    test(`a card on the stage, clicked and tapped: pixel ratio ${pixelRatio}, WebGL ${webGL}`, async () => {
      const page = await openCard(pixelRatio, webGL);
      expect(await colorAt(page, 101, 101, RED)).toBe(RED);
      expect(await colorAt(page, 298, 198, RED)).toBe(RED);
      for (const [x, y] of [
        [98, 150],
        [301, 150],
        [200, 98],
        [200, 201],
      ] as const)
        // prettier-ignore
        expect(await colorAt(page, x, y, WHITE)).toBe(WHITE);
      await page.mouse.click(290, 190);
      expect(await colorAt(page, 200, 150, BLUE)).toBe(BLUE);
      await page.touchscreen.tap(110, 110);
      expect(await colorAt(page, 200, 150, RED)).toBe(RED);
      // Beside the card nothing happens.
      await page.touchscreen.tap(90, 110);
      expect(await colorAt(page, 200, 150, RED)).toBe(RED);
      await page.close();
    });
