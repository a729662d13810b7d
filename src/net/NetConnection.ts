import { EventDispatcher } from '../events/EventDispatcher';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { as3, closure } from '../kernel/class';
import { native, sends } from '../kernel/metaTags';
import { scheduler } from '../kernel/scheduler';
import { surface } from '../kernel/surface';

/** To a media server, which a page can't reach: every attempt ends with an error. */
export class NetConnection extends surface(EventDispatcher, {
  methods: {
    addHeader: ['void', 'String', 'Boolean?', 'Object?'],
    call: ['void', 'String', 'flash.net::Responder', '...'],
    close: ['void'],
  },
  accessors: {
    connected: 'readonly Boolean',
    connectedProxyType: 'readonly String',
    farID: 'readonly String',
    farNonce: 'readonly String',
    nearID: 'readonly String',
    nearNonce: 'readonly String',
    protocol: 'readonly String',
    uri: 'readonly String',
    unconnectedPeerStreams: 'readonly Array',
    usingTLS: 'readonly Boolean',
  },
}) {
  static {
    as3(this, 'flash.net::NetConnection', {
      meta: [
        native('NetConnectionObject', 'NetConnectionClass'),
        sends('netStatus', 'NetStatusEvent'),
        sends('securityError', 'SecurityErrorEvent'),
        sends('ioError', 'IOErrorEvent'),
        sends('asyncError', 'AsyncErrorEvent'),
      ],
    });
  }

  static defaultObjectEncoding: uint = 3;

  client: any = this;
  httpIdleTimeout: number = 0;
  maxPeerConnections: uint = 8;
  objectEncoding: uint = NetConnection.defaultObjectEncoding;
  proxyType: string = 'none';

  constructor() {
    super();
  }

  connect(command: string | null, ...values: unknown[]): void {
    scheduler.setTimeout(closure(this, '__fail'));
  }

  /** @internal */
  __fail(): void {
    this.dispatchEvent(new IOErrorEvent(IOErrorEvent.IO_ERROR));
  }
}
