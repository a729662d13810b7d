import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { domainOf } from './domain';
import type { Size } from './LayerManager';
import { ParseClient } from './ParseClient';

const BUILD_NUMBER = '429';
const MAX_REPORTS = 5;
/** Of other scripts on the page. The others are kept for the game and the SDK. */
const MAX_STRANGERS = 2;
/** So many lines of a stack tell where something was thrown, also behind a helper that throws for many. */
const PLACE_LINES = 4;

/** By these, objects that aren't errors tell what went wrong. Of others only the names are reported: they may be secrets. */
const telling = ['type', 'code', 'status', 'statusText', 'reason', 'error', 'errorCode', 'errorMessage'];
const MOST_MEMBERS = 20;

/** Any thrown value, as somebody can read it. */
function messageOf(reason: unknown): string {
  const value = Object(reason) as Record<string, unknown>;
  if (value !== reason || 'message' in value) return String(value.message || reason);
  const names = new Set([...telling.filter(name => name in value), ...Object.keys(value)]);
  const members = Array.from(names, name =>
    telling.includes(name) && typeof value[name] !== 'object' ? `${name}: ${String(value[name])}` : name,
  );
  const kind = Object.prototype.toString.call(value).slice('[object '.length, -1);
  return `${kind} { ${members.slice(0, MOST_MEMBERS).join(', ')} }`;
}

const markets: Record<string, string> = { Android: 'android', iOS: 'ios' };

function getGpuRenderer(): string {
  try {
    const canvas = document.createElement('canvas');
    const options = { antialias: false };
    const gl = (canvas.getContext('webgl', options) ??
      canvas.getContext('experimental-webgl', options)) as WebGLRenderingContext | null;
    const info = gl?.getExtension('WEBGL_debug_renderer_info');
    const name = info ? String(gl!.getParameter(info.UNMASKED_RENDERER_WEBGL)) : 'unknown';
    // The game needs the few contexts that a page may have.
    gl?.getExtension('WEBGL_lose_context')?.loseContext();
    return name;
  } catch {
    return 'unknown';
  }
}

/** Tells the crash service of each start, and of errors that nobody has caught. */
export class CrashReporter {
  private client: ParseClient | null = null;
  private userName = 'unknown';
  private device = '';
  private renderer = '';
  private appId = 'all';
  private frameRate = 0;
  /** What has been reported, each with its place. */
  private readonly reported = new Set<string>();
  private strangers = 0;
  /** Stacks name it. The game comes from the page's own server, a newer SDK maybe not. */
  private readonly ownScript = (document.currentScript as HTMLScriptElement | null)?.src;

  constructor(private readonly sdk: Sdk) {}

  init(): void {
    const { address, applicationId, restKey } = this.sdk.settings.crashService;
    if (!address) return;
    this.device = `${location.protocol}//${domainOf(this.sdk).replace('www.', '')}`;
    this.renderer = getGpuRenderer();
    this.client = new ParseClient(applicationId, restKey, below(address, '/'));
    if (this.sdk.isLive) this.send('session', { device: this.device });
    window.addEventListener('error', ({ message, error, filename }) =>
      this.report(
        message || 'unknown error',
        (error as Error | null)?.stack || 'no stack',
        !filename || this.isOurs(filename),
      ),
    );
    window.addEventListener('unhandledrejection', ({ reason }) =>
      this.reportReason(reason, this.isOurs(String(Object(reason).stack))),
    );
    this.measureFrames();
  }

  setUserName(name: string): void {
    this.userName = name;
  }

  /** The second report of a start: from here on it's known which game this is. */
  sendAppSession(): void {
    this.appId = this.sdk.storage.getAppId();
    if (!this.sdk.clone) this.send('session', { device: this.device });
  }

  /** A fault that comes back in every frame is reported once. */
  report(message: string, stack: string, isOurs = true): void {
    const { reported } = this;
    if (!this.client || this.sdk.clone || reported.size === MAX_REPORTS) return;
    if (!isOurs && this.strangers === MAX_STRANGERS) return;
    const fault = [message, ...stack.split('\n', PLACE_LINES)].join('\n');
    if (reported.has(fault)) return;
    reported.add(fault);
    if (!isOurs) this.strangers++;
    const { layers, stats, storage } = this.sdk;
    const time = storage.getSessionTime();
    const size = ({ width, height }: Size): string => `${width}x${height}`;
    this.send('crash', {
      message,
      subject: 'Unhandled error',
      device: this.device,
      stack,
      driver: this.renderer,
      viewport: `${size(layers.getRootSize())} / ${size(layers.getScreenSize())}`,
      fullscreen: !!document.fullscreenElement,
      locale: storage.getLanguage(),
      time,
      avgfps: time > 1000 ? this.frameRate : 60,
      screen: storage.getCurrentScreen(),
      log: stats.getErrorLog(),
      rest: JSON.stringify(this.describe()),
    });
  }

  /** Reports why a promise is rejected, if it says so, and hands it on. */
  watch<T>(promise: Promise<T>): Promise<T> {
    promise.catch(reason => this.reportReason(reason));
    return promise;
  }

  private reportReason(reason: unknown, isOurs = true): void {
    if (reason) this.report(messageOf(reason), (reason as Partial<Error>).stack ?? 'no stack', isOurs);
  }

  /** Whether a stack or an address leads to a script of the game or the SDK. */
  private isOurs(place: string): boolean {
    return place.includes(location.origin) || (!!this.ownScript && place.includes(this.ownScript));
  }

  private describe(): object {
    const { userAgent, appVersion, appName } = navigator;
    const page = { bundle: this.appId, userAgent, appVersion, appName };
    if (!/^(midroll|preroll)$/.test(this.sdk.storage.getCurrentScreen())) return page;
    const { providerName, providerShowTime, waterFallTime } = this.sdk.adManager!;
    return { ...page, providerName, providerShowTime, waterFallTime };
  }

  private send(name: 'session' | 'crash', details: object): void {
    const { common, isPhoneBuild, storage } = this.sdk;
    const os = storage.getOsName();
    void this.client?.callFunction(name, {
      user: { udid: common.getUserId(), name: this.userName },
      details: {
        appId: this.appId,
        market: (isPhoneBuild && markets[os]) || 'html5',
        // "1.2" and the build make 1.2429.
        version: parseFloat(this.sdk.face.getSDKVersion() + BUILD_NUMBER),
        os,
        browser: storage.getBrowserName(),
        ...details,
      },
    });
  }

  private measureFrames(): void {
    let last = performance.now();
    const measure = (now: number): void => {
      if (now > last) this.frameRate = Math.min(Math.round(1000 / (now - last)), 60);
      last = now;
      requestAnimationFrame(measure);
    };
    requestAnimationFrame(measure);
  }
}
