/*
 * Checks what the class reports about device, screen, languages and sound. Each test puts a
 * browser's globals in place and then loads the class anew, since part of its answers are settled
 * on loading. Modules that work with it, such as the one holding the stage, must be imported after
 * that, or the test would hold another instance of them.
 */
import { expect, test, vi } from 'vitest';

const android =
  'Mozilla/5.0 (Linux; Android 10; SM-A205U) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/96.0.4664.45 Mobile Safari/537.36';
const windows =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36';
const windowsFirefox = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64; rv:121.0) Gecko/20100101 Firefox/121.0';
const mac =
  'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.1 Safari/605.1.15';

/** The class as a page of its own finds it: it looks at the device once. */
async function on(userAgent: string, page: object = {}, facts: object = {}) {
  // Cutting 8 characters takes off "Mozilla/", which browsers leave out of appVersion as well.
  // Facts come last, so that a test can replace the touch points.
  vi.stubGlobal('navigator', { userAgent, appVersion: userAgent.slice(8), maxTouchPoints: 0, ...facts });
  for (const [name, value] of Object.entries(page)) vi.stubGlobal(name, value);
  // Without the reset the import would return the class made for an earlier device. The globals
  // must be in place by then.
  vi.resetModules();
  return (await import('./Capabilities')).Capabilities;
}

// The iPad and the Mac send the same user agent and platform; only the touch points, 5 against 0,
// tell them apart.
test.each([
  ['an Android phone', android, {}, 'Android 10', 'AND', 'ARM', 'finger', 269],
  ['an iPad that passes for a Mac', mac, { platform: 'MacIntel' }, 'iOS 13.0', 'IOS', 'ARM', 'finger', 269],
  ['a Mac', mac, { platform: 'MacIntel', maxTouchPoints: 0 }, 'Mac OS X 10_15_7', 'MAC', 'x86', 'none', 227],
  ['Windows', windows, { maxTouchPoints: 0 }, 'Windows 10', 'WIN', 'x86', 'none', 96],
  ['something unknown', 'x', { maxTouchPoints: 0 }, '-', 'UNK', 'x86', 'none', 96],
])('%s', async (_, userAgent, facts, os, platform, cpu, touchscreen, dpi) => {
  // Every device has 5 touch points unless its row says otherwise.
  const device = await on(userAgent, { devicePixelRatio: 2 }, { maxTouchPoints: 5, ...facts });
  expect([device.os, device.manufacturer, device.version]).toEqual([os, `Vantry ${os}`, `${platform} 33,0,2,288`]);
  expect([device.cpuArchitecture, device.touchscreenType, device.screenDPI]).toEqual([cpu, touchscreen, dpi]);
  expect([device.isMobile, device.CONSTS.platform]).toEqual([cpu === 'ARM', platform]);
  expect(Object.isFrozen(device.CONSTS)).toBe(true);
});

const screen = { width: 1920, height: 1080 };
// The columns after the screen are the outer size of the window, the pixel ratio and the expected
// resolution. Firefox's 1920 by 1080 at 1.5 gives 2880 by 1620, while the other browser's stays as
// it is. The phone counts its window, 740 × 3 = 2220, and falls back to the screen, 800 × 3 =
// 2400, when the window says 0. Without a ratio, 192 dots per inch against the usual 96 double the
// size.
test.each([
  ['a screen in pixels of the page', windows, screen, [1600, 900], 1.5, [1920, 1080]],
  ['a window that is taller than wide', windows, screen, [800, 900], 1, [1080, 1920]],
  ['a screen on its side', windows, { width: 1080, height: 1920 }, [800, 900], 1, [1080, 1920]],
  ['a screen in device pixels', windowsFirefox, screen, [1600, 900], 1.5, [2880, 1620]],
  ['a phone: its window', android, { width: 360, height: 800 }, [360, 740], 3, [1080, 2220]],
  ['a phone whose window does not tell', android, { width: 360, height: 800 }, [0, 0], 3, [1080, 2400]],
  ['an old browser', windowsFirefox, { ...screen, deviceXDPI: 192, deviceYDPI: 192 }, [0, 0], undefined, [3840, 2160]],
])('%s', async (_, userAgent, size, [outerWidth, outerHeight], devicePixelRatio, resolution) => {
  const device = await on(userAgent, { screen: size, outerWidth, outerHeight, devicePixelRatio });
  expect([device.screenResolutionX, device.screenResolutionY]).toEqual(resolution);
});

test('the stage tells how large it is shown and whether it is turned', async () => {
  const device = await on(windows, { screen, outerWidth: 0, outerHeight: 0 });
  expect(device.pixelAspectRatio).toBe(1);
  // Imported only now, to get the same instance that the fresh class uses.
  const { current: own } = await import('../kernel/current');
  own.stage = { __getTransformScale: () => 1.25, __isNeedFixedOrientationCalc: () => true } as never;
  // The answers change after the first reading, so they must not be kept. The turned stage swaps
  // 1920 and 1080.
  expect([device.pixelAspectRatio, device.screenResolutionX, device.screenResolutionY]).toEqual([1.25, 1080, 1920]);
});

// Each row lacks what the one before it was answered by: the list, the single language, the older
// property, and at last "en".
test.each([
  [{ languages: ['de-AT', 'en'], language: 'fr' }, 'de-AT', ['de-AT', 'en']],
  [{ languages: [], language: 'fr' }, 'fr', ['fr']],
  [{ userLanguage: 'pl' }, 'pl', ['pl']],
  [{}, 'en', ['en']],
])('a page with %j speaks %s', async (facts, language, languages) => {
  const device = await on(windows, {}, facts);
  expect([device.language, device.languages]).toEqual([language, languages]);
  // Callers get a copy, so changing it leaves the browser's list alone.
  expect(device.languages).not.toBe((facts as { languages?: unknown }).languages);
});

test('there is sound when the page opens its audio', async () => {
  const device = await on(windows);
  // The definitions of the freshly loaded modules, in which no sound class is registered yet.
  const { definitions: own } = await import('../kernel/class');
  expect(device.hasAudio).toBe(false);
  const __getCtx = vi.fn(() => ({}));
  own.set('flash.media.Sound', { __getCtx });
  // Registering the class must not open the audio; that waits until an answer is asked for.
  expect(__getCtx).not.toHaveBeenCalled();
  expect([device.hasMP3, device.hasAudioEncoder, device.hasMultiChannelAudio('x')]).toEqual([true, true, true]);
});
