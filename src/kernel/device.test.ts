import { beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => void vi.resetModules());

const flash = (description: string, enabledPlugin: object | null = {}) => ({
  plugins: { 'Shockwave Flash': { description } },
  mimeTypes: { 'application/x-shockwave-flash': { enabledPlugin } },
});

test.each([
  ['no plug-in', {}, undefined, 'no check'],
  ['a plug-in', flash('Shockwave Flash 32.0 r12'), undefined, '32.0 r12'],
  ['one that is switched off', flash('Shockwave Flash 32.0 r0', null), undefined, 'no check'],
  ['a control', {}, 'WIN 11,2,202,0', '11.2 r202'],
])('the version of Flash with %s', async (_, navigator, control, version) => {
  vi.stubGlobal('navigator', { cookieEnabled: true, ...navigator });
  if (control)
    vi.stubGlobal(
      'ActiveXObject',
      class {
        GetVariable = () => control;
      },
    );
  const { device } = await import('./device');
  expect([device.flashVersion, device.cookies]).toEqual([version, true]);
});

test.each([
  ['kept', 'a=1; testcookie', true],
  ['lost', '', false],
])('where the page does not say whether cookies work, one is tried and %s', async (_, cookie, cookies) => {
  vi.stubGlobal('navigator', {});
  vi.stubGlobal('document', {
    get cookie() {
      return cookie;
    },
    set cookie(_text) {},
  });
  expect((await import('./device')).device.cookies).toBe(cookies);
});
