import { isIPad, type DeviceFacts } from '../../kernel/isMobile';

export const DevicePlatform = {
  WINDOWS: 'windows',
  MACOS: 'macos',
  IOS: 'ios',
  ANDROID: 'android',
  LINUX: 'linux',
  UNKNOWN: 'unknown',
} as const;

export interface BrowserInfo {
  browserName: string;
  osName: string;
  platform: string;
  language: string;
}

/** In this order: many browsers also name others, so as to be sent the same pages. */
const browsers: [RegExp, string][] = [
  [/Opera| OPR/, 'Opera'],
  [/MSIE/, 'Microsoft Internet Explorer'],
  [/Edge/, 'Microsoft Edge'],
  [/Chrome/, 'Chrome'],
  [/Safari/, 'Safari'],
  [/Firefox/, 'Firefox'],
  [/Trident\//, 'Microsoft Internet Explorer'],
];

const systems: [RegExp, string, string][] = [
  [/Windows (10\.0|8|7|XP|2000|ME|98|95|CE|NT)|Win 9x 4.90|Win98|Win95|Windows_95|WinNT|Win16/, 'Windows', 'windows'],
  [/Android/, 'Android', 'android'],
  [/OpenBSD/, 'Open BSD', 'unknown'],
  [/SunOS/, 'Sun OS', 'unknown'],
  [/Linux|X11/, 'Linux', 'linux'],
  [/iPhone|iPad|iPod/, 'iOS', 'ios'],
  [/Mac OS X/, 'Mac OS X', 'ios'],
  [/MacPPC|MacIntel|Mac_PowerPC|Macintosh/, 'Mac OS', 'ios'],
  [/QNX/, 'QNX', 'unknown'],
  [/UNIX/, 'UNIX', 'unknown'],
  [/BeOS/, 'BeOS', 'unknown'],
  [/OS\/2/, 'OS/2', 'unknown'],
  [/nuhk|Googlebot|Yammybot|Openbot|Slurp|MSNBot|Ask Jeeves\/Teoma|ia_archiver/, 'Search Bot', 'unknown'],
];

/** The last product that an unknown browser names: "Nonesuch" of "… Nonesuch/1.0". */
function lastProduct(userAgent: string): string | undefined {
  const name = /(?:^| )([^ ]*)\/[^ /]*$/.exec(userAgent)?.[1];
  return name && name.toLowerCase() !== name.toUpperCase() ? name : undefined;
}

type BrowserFacts = DeviceFacts & Pick<Navigator, 'userAgent' | 'appName' | 'language' | 'languages'>;

export function readBrowser(page: BrowserFacts): BrowserInfo {
  const { userAgent } = page;
  const system = isIPad(page) ? 'iPad' : userAgent;
  const [, osName, platform] = systems.find(([pattern]) => pattern.test(system)) ?? [null, '-', 'unknown'];
  return {
    browserName: browsers.find(([pattern]) => pattern.test(userAgent))?.[1] ?? lastProduct(userAgent) ?? page.appName,
    osName,
    platform,
    language: page.languages?.[0] || page.language || 'en-US',
  };
}

/** What the phone's own browsers are told apart by. */
export function getPlatform(): 'android' | 'ios' | 'html5' {
  if (/android/i.test(navigator.userAgent)) return 'android';
  const isApple = isIPad(navigator) || /iPad|iPhone|iPod/.test(navigator.userAgent);
  return isApple && !('MSStream' in window) ? 'ios' : 'html5';
}
