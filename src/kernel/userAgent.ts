import { isIPad, isMobile, type DeviceFacts } from './isMobile';

/** What browsers tell of themselves, of their system and their device, read by one set of rules. */
export interface BrowserFacts extends DeviceFacts {
  userAgent: string;
  appName: string;
}

export interface UserAgent {
  browser: string;
  browserVersion: string;
  browserEngine: 'Chromium' | 'WebKit' | 'Monkey' | 'Chakra';
  /** A phone or tablet. */
  mobile: boolean;
  /** "-" for a system that is not in the table. */
  os: string;
  osVersion: string;
  /** The system's own typeface. */
  font: string;
}

/** Browsers claim to be older ones, so the first row that fits tells the truth. The version stands behind the last column. */
const browsers: readonly (readonly [marker: string, name: string, version?: string])[] = [
  ['Opera', 'Opera', 'Version'],
  [' OPR', 'Opera'],
  ['MSIE', 'Microsoft Internet Explorer'],
  ['Edge', 'Microsoft Edge'],
  ['Chrome', 'Chrome'],
  ['Safari', 'Safari', 'Version'],
  ['Firefox', 'Firefox'],
  ['Trident/', 'Microsoft Internet Explorer', ' rv'],
];

/** The first row that fits counts here too: Android calls itself a Linux, and iOS is "like Mac OS X". */
const systems: readonly (readonly [name: string, marker: RegExp])[] = [
  ['Windows 10', /Windows 10.0|Windows NT 10.0/],
  ['Windows 8.1', /Windows 8.1|Windows NT 6.3/],
  ['Windows 8', /Windows 8|Windows NT 6.2/],
  ['Windows 7', /Windows 7|Windows NT 6.1/],
  ['Windows Vista', /Windows NT 6.0/],
  ['Windows Server 2003', /Windows NT 5.2/],
  ['Windows XP', /Windows NT 5.1|Windows XP/],
  ['Windows 2000', /Windows NT 5.0|Windows 2000/],
  ['Windows ME', /Win 9x 4.90|Windows ME/],
  ['Windows 98', /Windows 98|Win98/],
  ['Windows 95', /Windows 95|Win95|Windows_95/],
  ['Windows NT 4.0', /WinNT|Windows NT/],
  ['Windows CE', /Windows CE/],
  ['Windows 3.11', /Win16/],
  ['Android', /Android/],
  ['Open BSD', /OpenBSD/],
  ['Sun OS', /SunOS/],
  ['Linux', /Linux|X11/],
  ['iOS', /iPhone|iPad|iPod/],
  ['Mac OS X', /Mac OS X/],
  ['Mac OS', /MacPPC|MacIntel|Mac_PowerPC|Macintosh/],
  ['QNX', /QNX/],
  ['UNIX', /UNIX/],
  ['BeOS', /BeOS/],
  ['OS/2', /OS\/2/],
  ['Search Bot', /nuhk|Googlebot|Yammybot|Openbot|Slurp|MSNBot|Ask Jeeves\/Teoma|ia_archiver/],
];

const fonts: Readonly<Record<string, string>> = {
  iOS: '-apple-system',
  'Mac OS': '-apple-system',
  'Mac OS X': '-apple-system',
  Android: 'Roboto',
};

const hasLetter = (text: string): boolean => text.toUpperCase() !== text.toLowerCase();

function browserOf({ userAgent, appVersion, appName }: BrowserFacts): [name: string, version: string] {
  const version = (text: string): string => {
    const [number] = /^[^; )]*/.exec(text)!;
    return /^\d/.test(number) ? number : String(parseFloat(appVersion) || '');
  };
  const row = browsers.find(([marker]) => userAgent.includes(marker));
  if (row) {
    const [marker, name, versionMarker = marker] = row;
    const found = userAgent.includes(versionMarker) ? versionMarker : marker;
    return [name, version(userAgent.slice(userAgent.indexOf(found) + found.length + 1))];
  }
  // The last word names the others: "Mobile/15E148".
  const start = userAgent.lastIndexOf(' ') + 1;
  const slash = userAgent.lastIndexOf('/');
  if (slash <= start) return [appName, version('')];
  const name = userAgent.slice(start, slash);
  return [hasLetter(name) ? name : appName, version(userAgent.slice(slash + 1))];
}

function systemOf({ userAgent, appVersion }: BrowserFacts): [name: string, version: string] {
  const name = systems.find(([, marker]) => marker.test(userAgent))?.[0] ?? '-';
  if (name.startsWith('Windows ')) return ['Windows', name.slice('Windows '.length)];
  if (name === 'Mac OS X' || name === 'Android')
    return [name, new RegExp(`${name} ([\\d._]+)`).exec(userAgent)?.[1] ?? '10.0'];
  if (name !== 'iOS') return [name, '-'];
  const [, major = 0, minor = 0] = /OS (\d+)_(\d+)/.exec(appVersion) ?? [];
  return [name, `${major}.${minor}`];
}

function engineOf(browser: string, os: string): UserAgent['browserEngine'] {
  if (browser === 'Safari' || os === 'iOS' || os.startsWith('Mac OS')) return 'WebKit';
  if (browser === 'Firefox') return 'Monkey';
  return browser.includes('Microsoft') ? 'Chakra' : 'Chromium';
}

export function readUserAgent(facts: BrowserFacts): UserAgent {
  let [browser, browserVersion] = browserOf(facts);
  let [os, osVersion] = systemOf(facts);
  if (os.startsWith('Mac OS') && isIPad(facts))
    [browser, browserVersion, os, osVersion] = ['Safari', '13.0', 'iOS', '13.0'];
  const windowsFont = parseFloat(osVersion) >= 10 ? 'Segoe UI' : 'Times New Roman';
  const font = os === 'Windows' ? windowsFont : (fonts[os] ?? '_sans');
  const mobile = isMobile(facts);
  return { browser, browserVersion, browserEngine: engineOf(browser, os), mobile, os, osVersion, font };
}
