/*
 * Stores settings for the whole application and gives them back; nothing here applies them to a
 * request. Each accessor first calls `requireApplication`. The five flags are defined in a loop,
 * while `idleTimeout` and `userAgent` are written out because they check or replace values.
 */
import { as3, type Accessor } from '../kernel/class';
import { Error, RangeError } from '../kernel/errors';
import { as } from '../kernel/types';
import { requireApplication } from '../system/requireApplication';

const flags = ['followRedirects', 'manageCookies', 'authenticate', 'useCache', 'cacheResponse'] as const;

/** What an application wants of all its requests. The browser goes by its own rules. */
export class URLRequestDefaults {
  static {
    as3(this, 'flash.net::URLRequestDefaults');
    for (const name of flags) {
      // Declared inside the loop, so each flag has a variable of its own that its getter and
      // setter share.
      let isOn = true;
      Object.defineProperty(this, name, {
        get() {
          requireApplication();
          return isOn;
        },
        set(value: unknown) {
          requireApplication();
          isOn = !!value;
        },
      });
    }
  }

  /**
   * `declare` emits no field, which would otherwise clash with the accessors defined above.
   */
  declare static followRedirects: Accessor<boolean>;
  declare static manageCookies: Accessor<boolean>;
  declare static authenticate: Accessor<boolean>;
  declare static useCache: Accessor<boolean>;
  declare static cacheResponse: Accessor<boolean>;

  private static _idleTimeout: number = 0;
  private static _userAgent: string | null = null;

  static get idleTimeout(): number {
    requireApplication();
    return URLRequestDefaults._idleTimeout;
  }
  static set idleTimeout(value: number) {
    const timeout = Number(value);
    requireApplication();
    // Zero is allowed. For -1 this throws, and the old value stays.
    if (timeout < 0) Error.throwError(RangeError, 2006);
    URLRequestDefaults._idleTimeout = timeout;
  }

  static get userAgent(): string {
    requireApplication();
    // Null or an empty text brings back the browser's own name.
    return URLRequestDefaults._userAgent || navigator.userAgent;
  }
  static set userAgent(value: string | null) {
    const text = as(value, String);
    requireApplication();
    URLRequestDefaults._userAgent = text;
  }

  /** The browser asks for passwords itself, so none are kept. */
  static setLoginCredentialsForHost(hostname: string, user: string, password: string): any {
    requireApplication();
  }
}
