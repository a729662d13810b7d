/*
 * Lets a page place, focus, close and title the native window it is shown in, and open further
 * windows. A loader is attached first; the window is then looked up through the loader's stage at
 * each use, so a loader that moves or leaves the stage needs no update here. Requests on the
 * existing window pass through one getter and do nothing where it gives null. Opening a window
 * passes the opener's settings and title prefix on to the new loader and its host.
 */
import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import { ArgumentError, Error } from '../../kernel/errors';
import { api, native } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import type { NativeWindow } from '../window/NativeWindow';
import { NativeWindowInitOptions } from '../window/NativeWindowInitOptions';
import { HTMLLoader } from './HTMLLoader';
import { HTMLWindowCreateOptions } from './records';

/** What a window that a page opens takes over from the page's. */
const shared = [
  'runtimeApplicationDomain',
  'paintsDefaultBackground',
  'userAgent',
  'manageCookies',
  'useCache',
  'cacheResponse',
  'authenticate',
] as const;

/** Carries out what a page wants of its window. */
export class HTMLHost extends surface(Object, {
  static: { hooks: { samePageGroup: ['void', 'flash.html::HTMLLoader', 'flash.html::HTMLLoader'] } },
}) {
  static {
    as3(this, 'flash.html::HTMLHost', {
      meta: [api('661'), native('HTMLHostObject', 'HTMLHostClass', { construct: 'check' })],
    });
  }

  private static readonly kInvalidParamError: uint = 2004;

  private _htmlLoader: HTMLLoader | null = null;
  /**
   * When false, window requests do nothing and createWindow gives null.
   */
  private readonly _defaultBehaviors: boolean;
  /** @internal Stands before the titles of pages that are not the application's. */
  _titlePrefix: string | null = null;

  constructor(defaultBehaviors: boolean = true) {
    super();
    this._defaultBehaviors = !!defaultBehaviors;
  }

  get htmlLoader(): HTMLLoader | null {
    return this._htmlLoader;
  }

  /** @internal */
  setHTMLControl(loader: HTMLLoader | null): void {
    const next = strict(loader, HTMLLoader);
    // A host serves one loader at a time. Attaching again fails, even with the same loader, until
    // null has detached the first.
    if (next && this._htmlLoader) Error.throwError(ArgumentError, HTMLHost.kInvalidParamError);
    this._htmlLoader = next;
  }

  private get window(): NativeWindow | null {
    return (this._htmlLoader?.stage?.nativeWindow as unknown as NativeWindow | undefined) ?? null;
  }

  /** The window, where this host may do something with it. */
  private get ownWindow(): NativeWindow | null {
    const { window } = this;
    // A closed window counts as none, so callers need no check of their own.
    return this._defaultBehaviors && window && !window.closed ? window : null;
  }

  get windowRect(): Rectangle | null {
    return this.ownWindow && this.ownWindow.bounds;
  }
  set windowRect(value: Rectangle | null) {
    // The value is checked before the window is looked up, so this happens even where the host may
    // not act.
    const rect = strict(value, Rectangle);
    if (this.ownWindow) this.ownWindow.bounds = rect!;
  }

  windowFocus(): void {
    this.ownWindow?.activate();
  }

  windowBlur(): void {
    this.ownWindow?.orderToBack();
  }

  windowClose(): void {
    this.ownWindow?.close();
  }

  updateLocation(locationURL: string): void {}

  updateStatus(status: string): void {}

  updateTitle(title: string): void {
    const { ownWindow } = this;
    if (!ownWindow) return;
    // A window was found through the loader, so the loader can't be null here.
    const isOwnPage = /^app:/i.test(this._htmlLoader!.location ?? '');
    // With the prefix "Main: ", the title "News" becomes "Main: News", but stays "News" for a page
    // at an app: address.
    ownWindow.title = (isOwnPage ? '' : (this._titlePrefix ?? '')) + (as(title, String) ?? '');
  }

  /** A page for a window that this one opens; null where it may open none. */
  createWindow(windowCreateOptions: HTMLWindowCreateOptions): HTMLLoader | null {
    const options = strict(windowCreateOptions, HTMLWindowCreateOptions)!;
    if (!this._defaultBehaviors) return null;
    const init = new NativeWindowInitOptions();
    init.resizable = options.resizable;
    // A side that is NaN leaves the new window's own value, as createRootWindow skips it.
    const bounds = new Rectangle(options.x, options.y, options.width, options.height);
    const loader = HTMLLoader.createRootWindow(true, init, options.scrollBarsVisible, bounds);
    const opener = this._htmlLoader as (HTMLLoader & { idleTimeout?: number }) | null;
    if (opener) {
      // This has to follow createRootWindow, which sets paintsDefaultBackground from the window's
      // transparency and would overwrite the copied value.
      for (const name of shared) (loader as any)[name] = opener[name];
      if (Object.prototype.hasOwnProperty.call(opener, 'idleTimeout'))
        Object.assign(loader, { idleTimeout: opener.idleTimeout });
      HTMLHost.samePageGroup(opener, loader);
    }
    const host = loader.htmlHost as HTMLHost | null;
    if (host) {
      // An inherited prefix is passed on unchanged, so it doesn't grow: a window titled "Main"
      // gives "Main: " to the one it opens, and that one gives "Main: " again.
      if (this._titlePrefix) host._titlePrefix = this._titlePrefix;
      else if (this.window) host._titlePrefix = `${this.window.title}: `;
      // An empty title lets the prefix stand alone until the page names itself.
      host.updateTitle('');
    }
    return loader;
  }
}
