import { devices, type Page } from 'playwright';
import { expect, test } from 'vitest';
import { fingersOn, type Fingers } from './fingersOn';
import { hidePage } from './hidePage';
import { openPage } from './openPage';

interface Pad {
  page: Page;
  touch: Fingers;
  /** What the game has heard since the last call, each thing once. */
  news: () => Promise<string[]>;
  complaints: string[];
}

/** The page to try the controls on, as a phone of 802 × 293 shows it. */
async function openPad(query: string): Promise<Pad> {
  const complaints: string[] = [];
  const phone = { ...devices['Pixel 5 landscape'], deviceScaleFactor: 1 };
  const page = await openPage({ ...phone, file: `gamepad.html?${query}`, complaints });
  await page.waitForFunction(() => (globalThis as any).heard.includes('start'));
  return {
    page,
    complaints,
    touch: await fingersOn(page),
    news: () => page.evaluate(() => [...new Set<string>((globalThis as any).heard.splice(0))]),
  };
}

test.each(['beside', 'over'])('fingers on the keys %s the game', async look => {
  const { page, touch, news, complaints } = await openPad(`controls=keys&look=${look}`);
  await news();
  const right = look === 'beside' ? 122 : 124;
  await touch([right, 146]);
  await touch([right, 146], [740, 215]);
  await touch([78, 190], [740, 215]);
  expect(await news()).toEqual(['keyDown 39', 'keyDown 88', 'keyUp 39', 'keyDown 40']);
  await touch(null, [740, 215]);
  expect(await news()).toEqual(['keyUp 40']);
  await touch([78, 190], [740, 215]);
  expect(await news()).toEqual(['keyDown 40']);
  // Turning the phone takes the controls from under the fingers, which then take what they meet.
  const insets = { top: 50, left: 0, bottom: 30, right: 0 };
  await (await page.context().newCDPSession(page)).send('Emulation.setSafeAreaInsetsOverride', { insets });
  await page.setViewportSize({ width: 293, height: 802 });
  await page.waitForFunction(() => (globalThis as any).heard.includes('viewport'));
  expect((await news()).filter(type => type.startsWith('keyUp')).sort()).toEqual(['keyUp 40', 'keyUp 88']);
  const { x, y, width, height } = await page.evaluate<DOMRect>(`(() => {
    const { x, y, width, height } = com.quillfenlab.Gamepad.getControl('arrows').model.controlBounds;
    return { x, y, width, height };
  })()`);
  expect(y + height).toBeLessThan(802 - insets.bottom);
  await touch([x + 0.9 * width, y + height / 2], [150, 10]);
  expect(await news()).toEqual(['keyDown 39']);
  await touch();
  expect(await news()).toEqual(['keyUp 39']);
  await page.waitForTimeout(600);
  expect([await news(), complaints]).toEqual([[], []]);
  await page.close();
});

test('controls stand equally far in on both sides, wherever the camera is', async () => {
  const { page, complaints } = await openPad('controls=keys&look=over');
  const session = await page.context().newCDPSession(page);
  for (const [width, left, right] of [
    [700, 47, 0],
    [750, 0, 47],
  ] as const) {
    await session.send('Emulation.setSafeAreaInsetsOverride', { insets: { left, right } });
    await page.evaluate('heard.length = 0');
    await page.setViewportSize({ width, height: 293 });
    await page.waitForFunction(() => (globalThis as any).heard.includes('viewport'));
    const [onLeft, onRight] = await page.evaluate<[number, number]>(`['arrows', 'shooter_fire'].map(type => {
      const { x, right } = com.quillfenlab.Gamepad.getControl(type).model.controlBounds;
      return Math.min(x, innerWidth - right);
    })`);
    expect(onLeft).toBeGreaterThan(47);
    expect(onRight).toBeCloseTo(onLeft);
  }
  expect(complaints).toEqual([]);
  await page.close();
});

test('a finger that slides off a key has let go of it until it is back', async () => {
  const { page, touch, news, complaints } = await openPad('controls=keys&look=over');
  await news();
  await touch([740, 215]);
  await touch([500, 215]);
  expect(await news()).toEqual(['keyDown 88', 'keyUp 88']);
  await touch([740, 215]);
  await touch();
  expect([await news(), complaints]).toEqual([['keyDown 88', 'keyUp 88'], []]);
  await page.close();
});

test.each([
  ['beside', 122],
  ['over', 124],
])('the game hears of the fingers on it, not of those on controls %s it', async (look, right) => {
  const { page, touch, news, complaints } = await openPad(`controls=keys&look=${look}`);
  await page.evaluate(() => {
    const { heard, flash } = globalThis as any;
    const { current: stage } = flash.display.Stage;
    const { parent: game } = stage
      .getObjectsUnderPoint(new flash.geom.Point(400, 146))
      .find((object: any) => object.parent.firefly);
    for (const type of ['mouseDown', 'mouseUp', 'click', 'mouseOver', 'mouseOut', 'touchBegin', 'touchEnd', 'touchTap'])
      stage.addEventListener(type, () => heard.push(type));
    for (const type of ['rollOver', 'rollOut']) game.addEventListener(type, () => heard.push(type));
  });
  await news();
  // Also not when they slide over it.
  await touch([right, 146]);
  await touch([400, 146]);
  await touch([410, 146]);
  await touch();
  expect(await news()).toEqual(['keyDown 39', 'keyUp 39']);
  await touch([400, 146]);
  await touch([right, 146]);
  await touch([400, 146]);
  await touch();
  expect((await news()).sort()).toEqual(
    ['click', 'mouseDown', 'mouseOut', 'mouseOver', 'mouseUp', 'rollOut', 'rollOver', 'touchBegin', 'touchEnd', 'touchTap'], // prettier-ignore
  );
  expect(complaints).toEqual([]);
  await page.close();
});

test('the game takes controls away, and gives them back', async () => {
  const { page, touch, news, complaints } = await openPad('controls=keys&look=beside');
  const ask = (call: string): Promise<unknown> => page.evaluate(`com.quillfenlab.Gamepad.${call}`);
  expect(await ask(`getControlList(['check_box', 'button', 'button', 5]).map(({ model }) => model.keyCode)`)).toEqual([
    90, 16,
  ]);
  await news();
  await touch([122, 146]);
  await touch([122, 146], [740, 215]);
  await ask(`setControlsVisible(false, 'arrows')`);
  await ask(`getControl('shooter_fire').enabled = false`);
  expect(await news()).toEqual(['keyDown 39', 'keyDown 88', 'keyUp 39', 'keyUp 88']);
  await touch();
  await touch([122, 146]);
  await touch();
  expect(await news()).toEqual([]);
  await ask('setControlsVisible(true)');
  await touch([122, 146]);
  await touch();
  expect([await news(), complaints]).toEqual([['keyDown 39', 'keyUp 39'], []]);
  await page.close();
});

test('whoever leaves the page holds no key any more', async () => {
  const { page, touch, news, complaints } = await openPad('controls=keys&look=beside');
  await news();
  await touch([122, 146]);
  await touch([122, 146], [740, 215]);
  await page.waitForTimeout(600);
  await hidePage(page, true);
  await page.waitForFunction(
    () => (globalThis as any).heard.filter((type: string) => type.startsWith('keyUp')).length === 2,
  );
  expect((await news()).sort()).toEqual(['keyDown 39', 'keyDown 88', 'keyUp 39', 'keyUp 88']);
  // The page never hears how those touches end.
  await hidePage(page, false);
  await page.waitForTimeout(600);
  expect(await news()).toEqual([]);
  await touch();
  await touch([122, 146]);
  await touch();
  expect([await news(), complaints]).toEqual([['keyDown 39', 'keyUp 39'], []]);
  await page.close();
});

test('the start key is pressed with the settings, and the menu of the page can be reached in full screen', async () => {
  const { page, news, complaints } = await openPad('controls=keys&look=beside');
  await news();
  await page.touchscreen.tap(775, 25);
  await expect.poll(news).toEqual(['keyDown 13', 'keyUp 13']);
  await page.touchscreen.tap(400, 150);
  await page.waitForFunction(() => document.fullscreenElement);
  await page.getByText('pedals').tap();
  await page.waitForURL(/controls=pedals/);
  expect(complaints).toEqual([]);
  await page.close();
});

test.each([
  ['sticks', [80, 146], [110, 146], ['joystickStart', 'joystickChange', 'joystickEnd']],
  ['sticks', [716, 146], [740, 146], ['cameraStart', 'cameraChange', 'cameraEnd']],
  ['car', [78, 110], [110, 146], ['rotateStart', 'rotateChange', 'rotateEnd']],
  ['car', [760, 146], [680, 160], ['keyDown 38', 'keyUp 38', 'keyDown 40', 'keyUp 40']],
  ['buttons', [745, 40], [743, 42], ['keyDown 68', 'keyUp 68']],
  ['buttons', [745, 270], [743, 272], ['keyDown 81', 'keyUp 81']],
  ['pedals', [78, 146], [80, 146], ['keyDown 83', 'keyUp 83']],
  ['pedals', [722, 146], [720, 146], ['keyDown 87', 'keyUp 87']],
] as const)('%s: a finger from %j to %j', async (controls, from, to, heard) => {
  const { page, touch, news, complaints } = await openPad(`controls=${controls}&look=beside`);
  await news();
  await touch([...from]);
  await touch([...to]);
  await touch();
  expect([await news(), complaints]).toEqual([heard, []]);
  await page.close();
});
