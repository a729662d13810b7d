import { expect, test, vi } from 'vitest';
import { startHostServices } from './start';
import { utils } from './utils';

const page = vi.hoisted(() => {
  const window = new EventTarget();
  vi.stubGlobal('window', window);
  vi.stubGlobal('document', { body: {} });
  vi.stubGlobal('navigator', { appVersion: '5.0 (Linux; Android 13) Mobile', userAgent: 'Android 13' });
  return window;
});

test('a phone waits for the first press of the player', () => {
  startHostServices();
  expect(utils.wasGesture).toBe(false);
  page.dispatchEvent(new globalThis.Event('mousedown'));
  expect(utils.wasGesture).toBe(true);
});
