import { expect, test, vi } from 'vitest';
import { getPromoPlatform } from './requests';

test.each([
  ['Linux; Android 13; SM-S918B', 'android'],
  // A tablet that asks for the pages of computers.
  ['X11; Linux x86_64', 'android'],
  ['Windows NT 10.0; Win64; x64', 'html5'],
])("Samsung's browser on %s is shown games for %s", (system, platform) => {
  const appVersion = `5.0 (${system}) AppleWebKit/537.36 (KHTML, like Gecko) SamsungBrowser/30.0 Chrome/136.0.0.0 Safari/537.36`;
  vi.stubGlobal('navigator', { appVersion, userAgent: `Mozilla/${appVersion}`, platform: '', maxTouchPoints: 0 });
  expect(getPromoPlatform()).toBe(platform);
});
