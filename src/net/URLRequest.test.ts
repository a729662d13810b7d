/*
 * Checks how addresses are resolved against the page or a base, how they are shortened again, and
 * what a request accepts. The base belongs to a module and would outlast a test, so the class is
 * imported afresh before each one, after the page's address has been stubbed. The import of the
 * type above loads nothing.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { URLRequest as Request } from './URLRequest';

const page = 'https://game.example/play/index.html?level=2';
const base = 'https://cdn.example/v7';
let URLRequest: typeof Request;
beforeEach(async () => {
  vi.stubGlobal('location', { href: page });
  vi.stubGlobal('document', { baseURI: page });
  vi.resetModules();
  // Each test has its own base.
  ({ URLRequest } = await import('./URLRequest'));
});

// A base is put in front as text, so "/hero.png" keeps its slash and gets two. Drive letters,
// "www" and "data:" count as complete and ignore the base.
test.each([
  ['art\\hero.png', 'https://game.example/play/art/hero.png', `${base}/art/hero.png`],
  ['/hero.png', 'https://game.example/hero.png', `${base}//hero.png`],
  ['//other.example/x', 'https://other.example/x', `${base}///other.example/x`],
  ['', '', `${base}/`],
  ['C:\\art\\hero.png', 'C:/art/hero.png', 'C:/art/hero.png'],
  ['WWW.game.example', 'WWW.game.example', 'WWW.game.example'],
  ['data:,x', 'data:,x', 'data:,x'],
])('%s lies at %s, and with a base at %s', (url, fromPage, fromBase) => {
  expect(URLRequest.__absoluteURL(url)).toBe(fromPage);
  // An empty base counts as none.
  URLRequest.__setBaseURL('');
  expect(URLRequest.__base).toBe(null);
  URLRequest.__setBaseURL(base);
  expect(URLRequest.__absoluteURL(url)).toBe(fromBase);
});

test('the way back leads to the base or the folder of the page', () => {
  expect(URLRequest.__relativeURL('https://game.example/play/art/hero.png')).toBe('art/hero.png');
  expect(URLRequest.__relativeURL('https://other.example/hero.png')).toBe('https://other.example/hero.png');
  URLRequest.__setBaseURL(base);
  // The additional slash goes and the backslash is turned.
  expect(URLRequest.__relativeURL(`${base}//art\\hero.png`)).toBe('art/hero.png');
  expect(URLRequest.__relativeURL('art/hero.png')).toBe('art/hero.png');
});

test('a base below the address of the page is refused', () => {
  // "art" would resolve to a folder below this address, which is what the check refuses.
  vi.stubGlobal('location', { href: 'https://game.example/play/' });
  expect(() => URLRequest.__setBaseURL('art')).toThrow('Base address cannot be part of the current location');
});

test('a request', () => {
  const request = new URLRequest(7 as never);
  expect(request).toMatchObject({ url: '7', method: null, data: null, contentType: null, digest: null });
  // Each request needs a list of its own, or a header added to one would show up in others.
  expect(request.requestHeaders).not.toBe(new URLRequest().requestHeaders);
  request.digest = 'x';
  expect(request.digest).toBe(null);
  expect(() => (request.requestHeaders = {} as never)).toThrow(expect.objectContaining({ errorID: 1034 }));
  expect(() => request.useRedirectedURL({} as never)).toThrow(expect.objectContaining({ errorID: 1034 }));
});
