import { EventDispatcher } from '../events/EventDispatcher';
import { getHostName } from '../kernel/addresses';
import { as3 } from '../kernel/class';
import { native, sends } from '../kernel/metaTags';
import { surface } from '../kernel/surface';

/** To other movies on the device, of which a page sees none. */
export class LocalConnection extends surface(EventDispatcher, {
  methods: {
    allowDomain: ['void', '...'],
    allowInsecureDomain: ['void', '...'],
    close: ['void'],
    connect: ['void', 'String'],
    send: ['void', 'String', 'String', '...'],
  },
  static: { accessors: { isSupported: 'readonly Boolean' } },
}) {
  static {
    as3(this, 'flash.net::LocalConnection', {
      meta: [
        native('LocalConnectionObject', 'LocalConnectionClass', { gc: 'exact' }),
        sends('status', 'StatusEvent'),
        sends('securityError', 'SecurityErrorEvent'),
        sends('asyncError', 'AsyncErrorEvent'),
      ],
    });
  }

  client: any = null;
  isPerUser: boolean = false;
  private readonly _domain: string | null = getHostName(globalThis.location?.href);

  constructor() {
    super();
  }

  /** The host of the page. */
  get domain(): string | null {
    return this._domain;
  }
}
