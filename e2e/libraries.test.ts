import { readFileSync } from 'node:fs';
import type { Page } from 'playwright';
import { beforeAll, expect, test } from 'vitest';
import { openPage } from './openPage';

let page: Page;

beforeAll(async () => {
  page = await openPage();
  await page.waitForFunction(() => (window as any).flash.display.Stage.current?.numChildren);
});

const stick = ['bg', 'btnJoystic'];
/** What scripts look for in a control; without parts the control itself has the states. */
const parts: Record<string, string[]> = {
  ArrowsModel: ['btnUp', 'btnLeft', 'btnRight', 'btnDown'],
  JoystickModel: stick,
  CameraModel: stick,
  WhellRotateModel: ['bg', 'btnWheel'],
  PedalGasModel: ['bg', 'btnArrow'],
};

type Theme = Record<string, string | number>;
const read = (name: string): Theme => JSON.parse(readFileSync(`art/libraries/Gamepad/${name}.json`, 'utf8')) as Theme;

test.each(['default', 'transparent'])('theme "%s": each control has its states and fits its area', async name => {
  const theme = { ...read('default'), ...read(name) };
  const models = Object.keys(theme).flatMap(key => /^(.*)_graphicClass$/.exec(key)?.[1] ?? []);
  expect(models).toHaveLength(11);
  for (const model of models) {
    const found = await page.evaluate(
      ([symbol, names]) => {
        const pairs = { source: '{controls}/component/library.swf', symbol };
        const Control = (window as any).asc.getMeta(
          'Embed',
          Object.entries(pairs).map(([key, value]) => ({ key, value })),
        );
        const control = new Control();
        const clips = names.length ? names.map(part => control[part]) : [control];
        return { width: control.width, height: control.height, states: clips.map(clip => clip.totalFrames) };
      },
      [theme[`${model}_graphicClass`] as string, parts[model] ?? []] as const,
    );
    const isPair = model === 'PedalModel';
    expect(found.states, model).toEqual((parts[model] ?? ['']).map(() => (isPair ? 1 : 3)));
    for (const [side, size] of [
      [found.width, theme[`${model}_minAreaWidth`] as number],
      [found.height, theme[`${model}_minAreaHeight`] as number],
    ] as const) {
      expect(side, model).toBeLessThanOrEqual(size);
      expect(side, model).toBeGreaterThan(0.9 * size);
    }
  }
});

test('the fonts are loaded before the game starts, and its movies have found theirs', async () => {
  const found = await page.evaluate(() => {
    const { asc, flash } = window as any;
    const { FontManager, FontDefferedParams } = flash.__native.text;
    const fonts: any[] = flash.text.Font.enumerateFonts(true);
    const loaded = fonts.filter(font => FontManager.getFontID(font.__getWebFontName()) >= 0);
    return [Object.keys(asc.builtin.fonts).length - loaded.length, ...FontDefferedParams._params.keys()];
  });
  expect(found).toEqual([0]);
});
