import { expect, test } from 'vitest';
import { readUserAgent, type UserAgent } from './userAgent';

const webKit = 'AppleWebKit/537.36 (KHTML, like Gecko)';
const iPhone = 'Mozilla/5.0 (iPhone; CPU iPhone OS 16_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko)';
const mac = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)';
const macSafari = `${mac} AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.1 Safari/605.1.15`;
const oldIPad = 'Mozilla/5.0 (iPad; CPU OS 12_5_7 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko)';

const devices: [
  userAgent: string,
  browser: string,
  engine: UserAgent['browserEngine'],
  os: string,
  mobile: boolean,
  platform?: string,
  touches?: int,
][] = [
  [
    `Mozilla/5.0 (Linux; Android 13; Pixel 7) ${webKit} Chrome/116.0.0.0 Mobile Safari/537.36`,
    'Chrome 116.0.0.0', 'Chromium', 'Android 13', true,
  ], // prettier-ignore
  [
    `Mozilla/5.0 (Linux; Android 8.1.0; SM-T580; wv) ${webKit} Version/4.0 Chrome/80.0.3987.99 Safari/537.36`,
    'Chrome 80.0.3987.99', 'Chromium', 'Android 8.1.0', true,
  ], // prettier-ignore
  [
    'Mozilla/5.0 (Android 14; Mobile; rv:121.0) Gecko/121.0 Firefox/121.0',
    'Firefox 121.0',
    'Monkey',
    'Android 14',
    true,
  ],
  [`${iPhone} Version/16.5 Mobile/15E148 Safari/604.1`, 'Safari 16.5', 'WebKit', 'iOS 16.5', true],
  [`${iPhone} CriOS/120.0.6099.119 Mobile/15E148 Safari/604.1`, 'Safari 604.1', 'WebKit', 'iOS 16.5', true],
  // A web view inside an application.
  [`${iPhone} Mobile/15E148`, 'Mobile 15E148', 'WebKit', 'iOS 16.5', true],
  [`${oldIPad} Version/12.1.2 Mobile/15E148 Safari/604.1`, 'Safari 12.1.2', 'WebKit', 'iOS 12.5', true, 'iPad', 5],
  [macSafari, 'Safari 13.0', 'WebKit', 'iOS 13.0', true, 'MacIntel', 5],
  [macSafari, 'Safari 17.1', 'WebKit', 'Mac OS X 10_15_7', false, 'MacIntel', 0],
  [
    `${mac} ${webKit} Chrome/120.0.0.0 Safari/537.36`,
    'Chrome 120.0.0.0',
    'WebKit',
    'Mac OS X 10_15_7',
    false,
    'MacIntel',
  ],
  [
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10.15; rv:121.0) Gecko/20100101 Firefox/121.0',
    'Firefox 121.0', 'WebKit', 'Mac OS X 10.15', false, 'MacIntel',
  ], // prettier-ignore
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webKit} Chrome/120.0.0.0 Safari/537.36`,
    'Chrome 120.0.0.0', 'Chromium', 'Windows 10', false,
  ], // prettier-ignore
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webKit} Chrome/120.0.0.0 Safari/537.36 Edg/120.0.2210.91`,
    'Chrome 120.0.0.0', 'Chromium', 'Windows 10', false,
  ], // prettier-ignore
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webKit} Chrome/70.0.3538.102 Safari/537.36 Edge/18.19045`,
    'Microsoft Edge 18.19045', 'Chakra', 'Windows 10', false,
  ], // prettier-ignore
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webKit} Chrome/118.0.0.0 Safari/537.36 OPR/104.0.0.0`,
    'Opera 104.0.0.0', 'Chromium', 'Windows 10', false,
  ], // prettier-ignore
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webKit} SamsungBrowser/30.0 Chrome/136.0.0.0 Safari/537.36`,
    'Chrome 136.0.0.0', 'Chromium', 'Windows 10', false,
  ], // prettier-ignore
  [
    'Mozilla/5.0 (Windows NT 6.3; Trident/7.0; rv:11.0) like Gecko',
    'Microsoft Internet Explorer 11.0',
    'Chakra',
    'Windows 8.1',
    false,
  ],
  [
    'Mozilla/5.0 (X11; Linux x86_64; rv:121.0) Gecko/20100101 Firefox/121.0',
    'Firefox 121.0',
    'Monkey',
    'Linux -',
    false,
  ],
  ['SomeBot/2.1', 'SomeBot 2.1', 'Chromium', '- -', false],
  ['x/1.0 (y)', 'Netscape 1', 'Chromium', '- -', false],
  ['', 'Netscape ', 'Chromium', '- -', false],
];

test.each(devices)('%s is %s', (userAgent, browser, engine, os, mobile, platform = '', maxTouchPoints = 0) => {
  const appVersion = userAgent.replace(/^\w+\//, '');
  const found = readUserAgent({ userAgent, appVersion, appName: 'Netscape', platform, maxTouchPoints });
  expect([
    `${found.browser} ${found.browserVersion}`,
    found.browserEngine,
    `${found.os} ${found.osVersion}`,
    found.mobile,
  ]).toEqual(
    [browser, engine, os, mobile], // prettier-ignore
  );
});

test.each([
  ['Windows NT 10.0', 'Segoe UI'],
  ['Windows NT 6.3', 'Times New Roman'],
  ['Macintosh', '-apple-system'],
  ['Android', 'Roboto'],
  ['QNX', '_sans'],
])('%s writes in %s', (userAgent, font) =>
  expect(readUserAgent({ userAgent, appVersion: '', appName: '', platform: '', maxTouchPoints: 0 }).font).toBe(font),
);
