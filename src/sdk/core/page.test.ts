import { expect, test } from 'vitest';
import { hostOf, isListed, isSafeLink, parseQuery, siteDomainOf } from './addresses';
import { readBrowser } from './BrowserInfo';
import { decode, uuid, xorWithKey } from './ByteUtils';

const chrome = 'AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0 Safari/537.36';

test.each<[string, string, string, string, number?]>([
  [`Mozilla/5.0 (Windows NT 10.0; Win64) ${chrome} OPR/106`, 'Opera', 'Windows', 'windows'],
  [`Mozilla/5.0 (Windows NT 10.0; Win64) ${chrome} Edge/18`, 'Microsoft Edge', 'Windows', 'windows'],
  [`Mozilla/5.0 (Windows NT 10.0; Win64) ${chrome} Edg/120`, 'Chrome', 'Windows', 'windows'],
  [
    'Mozilla/5.0 (Windows NT 6.1; Trident/7.0; rv:11.0) like Gecko',
    'Microsoft Internet Explorer',
    'Windows',
    'windows',
  ],
  [`Mozilla/5.0 (Linux; Android 10; K) ${chrome}`, 'Chrome', 'Android', 'android'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 13_0 like Mac OS X) Version/13.0 Safari/604.1', 'Safari', 'iOS', 'ios'],
  // An iPad calls itself a Mac.
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Version/17.0 Safari/605.1.15', 'Safari', 'iOS', 'ios', 5],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Version/17.0 Safari/605.1.15', 'Safari', 'Mac OS X', 'ios'],
  ['Googlebot/2.1', 'Googlebot', 'Search Bot', 'unknown'],
  ['Some words Nonesuch/3.1', 'Nonesuch', '-', 'unknown'],
  ['Some words 123/3.1', 'Netscape', '-', 'unknown'],
])('%s is known', (userAgent, browserName, osName, platform, maxTouchPoints = 0) => {
  const device = { platform: userAgent.includes('Macintosh') ? 'MacIntel' : '', appVersion: '', maxTouchPoints };
  const page = { ...device, userAgent, appName: 'Netscape', language: '', languages: [] };
  expect(readBrowser(page)).toEqual({ browserName, osName, platform, language: 'en-US' });
});

test.each([
  ['https://www.games.example.com:8080/a', 'games.example.com', 'example.com'],
  ['https://www2.play.games.co.uk/', 'play.games.co.uk', 'games.co.uk'],
  ['http://localhost/', 'localhost', 'localhost'],
  ['https://good.example:x@bad.example/', 'bad.example', 'bad.example'],
  ['file:///app/index.html', 'localhost', 'localhost'],
  ['about:blank', null, null],
])('the host of %s is %s', (address, host, domain) => {
  expect([hostOf(address), siteDomainOf(hostOf(address))]).toEqual([host, domain]);
});

test('a host is listed with and without "www", and nothing else is', () => {
  const hosts = ['www.files.example', 'other.example', ''];
  const addresses = [
    'https://files.example/a.js',
    'https://www.other.example/',
    'https://evil.test/other.example',
    'https://more.files.example/',
    'https://evil.test\\@files.example/',
    'http://files.example/a.js',
    'data:text/javascript,"://files.example/"',
  ];
  expect(addresses.filter(address => isListed(hosts, address))).toEqual(addresses.slice(0, 2));
});

test('a query is read, whatever is in it', () => {
  const values = parseQuery('?a=1&b&c=x=y&d=100%&__proto__=z&e=%C3%A9%26');
  expect(Object.entries(values)).toEqual([
    ['a', '1'],
    ['c', 'x=y'],
    ['d', '100%'],
    ['__proto__', 'z'],
    ['e', 'é%26'],
  ]);
  expect(Object.keys(parseQuery('?'))).toEqual([]);
});

test('only links to pages are followed', () => {
  const links = ['https://a.example', 'HTTP://a.example', 'javascript:alert(1)', ' https://a', 'market://a', null];
  expect(links.map(link => isSafeLink(link))).toEqual([true, true, false, false, false, false]);
});

test('scrambled texts are read', () => {
  expect(decode([80, 81, 82])).toBe('abc');
  const bytes = new Uint8Array(5);
  xorWithKey(bytes, '12');
  expect(String.fromCharCode(...bytes)).toBe('12121');
});

test('ids are random, of version 4', () => {
  expect(uuid()).toMatch(/^[0-9a-f]{12}4[0-9a-f]{3}[89ab][0-9a-f]{15}$/);
  expect(uuid()).not.toBe(uuid());
});
