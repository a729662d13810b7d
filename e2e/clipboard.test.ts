import { expect, test } from 'vitest';
import { openPage } from './openPage';

interface Globals {
  asc: { kernel(): Promise<void> };
  flash: Record<'desktop' | 'display' | 'text', Record<string, any>>;
  field: { text: string };
}

test('long texts go from the page into a field of the movie, and from there back to the page', async () => {
  const page = await openPage({ startsProject: false, viewport: { width: 400, height: 400 } });
  await page.evaluate(async () => {
    const { asc, flash } = window as unknown as Globals;
    class Form extends flash.display.Sprite {
      constructor() {
        super();
        const field = Object.assign(new flash.text.TextField(), { type: 'input', width: 400, height: 200 });
        Object.assign(window, { field });
        this.addChild(field);
      }
    }
    await asc.kernel();
    const [parent, area] = [document.createElement('div'), document.createElement('textarea')];
    parent.style.cssText = 'position: absolute; left: 0; top: 0; width: 400px; height: 200px';
    area.style.cssText = 'position: absolute; left: 0; top: 200px; width: 400px; height: 200px';
    area.id = 'area';
    document.body.append(parent, area);
    new flash.display.Stage(Form, 400, 200, null, { parent, autoSize: 300 });
  });
  const text = 'Grüße '.repeat(25_000);
  const area = page.locator('#area');
  await area.fill(text);
  await page.keyboard.press('Control+A');
  await page.keyboard.press('Control+C');
  await page.mouse.click(200, 100);
  await page.keyboard.press('Control+V');
  await page.waitForFunction(() => (window as unknown as Globals).field.text);
  expect(await page.evaluate(value => (window as unknown as Globals).field.text === value, text)).toBe(true);

  const answer = 'Danke '.repeat(25_000);
  await page.evaluate(value => void ((window as unknown as Globals).field.text = value), answer);
  await page.keyboard.press('Control+A');
  await page.keyboard.press('Control+C');
  await page.waitForFunction(value => {
    const { Clipboard } = (window as unknown as Globals).flash.desktop;
    return Clipboard.generalClipboard.getData('air:text') === value;
  }, answer);
  await area.fill('');
  await page.keyboard.press('Control+V');
  expect((await area.inputValue()) === answer).toBe(true);
  await page.close();
});
