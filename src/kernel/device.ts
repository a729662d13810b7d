import { readUserAgent, type UserAgent } from './userAgent';

export interface Device extends UserAgent {
  readonly cookies: boolean;
  /** "no check" where no plug-in is installed. */
  flashVersion: string;
}

// Outside a browser there is no navigator, or one that tells little.
const page = (globalThis.navigator ?? {}) as Partial<Navigator>;

function hasCookies(): boolean {
  if (typeof page.cookieEnabled === 'boolean') return page.cookieEnabled;
  if (!globalThis.document) return false;
  document.cookie = 'testcookie';
  return document.cookie.includes('testcookie');
}

declare const ActiveXObject: (new (name: string) => { GetVariable(name: string): string }) | undefined;

function findFlash(): string {
  const plugin = (page.plugins as unknown as Record<string, Plugin> | undefined)?.['Shockwave Flash'];
  const type = (page.mimeTypes as unknown as Record<string, MimeType> | undefined)?.['application/x-shockwave-flash'];
  const isDisabled = type && !type.enabledPlugin;
  // "Shockwave Flash 32.0 r0"
  let version = isDisabled ? null : /(\d+)\.(\d+) [a-z]*(\d*)$/i.exec(plugin?.description ?? '');
  try {
    // "WIN 32,0,0,0"
    if (!version && typeof ActiveXObject === 'function')
      version = /(\d+),(\d+),(\d+)/.exec(new ActiveXObject('ShockwaveFlash.ShockwaveFlash').GetVariable('$version'));
  } catch {
    // The control isn't installed.
  }
  return version ? `${+version[1]!}.${+version[2]!} r${+version[3]!}` : 'no check';
}

/** The device and browser that the page runs on, as they were when it was opened. */
export const device: Device = {
  ...readUserAgent({
    userAgent: page.userAgent ?? '',
    appVersion: page.appVersion ?? '',
    appName: page.appName ?? '',
    platform: page.platform ?? '',
    maxTouchPoints: page.maxTouchPoints ?? 0,
  }),
  /** Looked up when asked for: Chromium complains of the question in a page that was opened from a file. */
  get cookies() {
    return hasCookies();
  },
  flashVersion: findFlash(),
};
