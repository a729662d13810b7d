/** Sockets that wait for others. A page can't open any. */
import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { sends } from '../kernel/metaTags';
import { defineSurface, surface } from '../kernel/surface';
import { as } from '../kernel/types';

/**
 * Members under empty simply answer undefined, but a hook throws until it is implemented. A new
 * socket can therefore be made and inspected, and fails at the first real operation.
 */
export class ServerSocket extends surface(EventDispatcher, {
  empty: { localAddress: 'readonly String', localPort: 'readonly int' },
  hooks: {
    internalBind: ['void', 'int', 'String'],
    internalClose: ['void'],
    internalListen: ['void', 'int'],
    internalListening: ['Boolean'],
    internalBound: ['Boolean'],
  },
  static: { empty: { isSupported: 'readonly Boolean' } },
}) {
  static {
    as3(this, 'flash.net::ServerSocket', {
      meta: [sends('connect', 'ServerSocketConnectEvent'), sends('close', 'Event')],
    });
  }

  constructor() {
    super();
  }

  /**
   * Without arguments this asks for port 0 on 0.0.0.0. The | 0 turns the port into a 32-bit
   * integer: 80.9 becomes 80 and NaN becomes 0.
   */
  bind(localPort: int = 0, localAddress: string = '0.0.0.0'): void {
    this.internalBind(localPort | 0, as(localAddress, String));
  }

  close(): void {
    this.internalClose();
  }

  listen(backlog: int = 0): void {
    this.internalListen(backlog | 0);
  }

  /**
   * Asks the hook on each read and keeps no state, so even reading it throws while the hook has no
   * implementation.
   */
  get listening(): boolean {
    return this.internalListening();
  }

  get bound(): boolean {
    return this.internalBound();
  }
}

/**
 * Its methods stand under missing, not hooks: reading one already throws, before any call. The
 * properties answer undefined, as in ServerSocket.
 */
export const DatagramSocket = defineSurface(
  'flash.net::DatagramSocket',
  EventDispatcher,
  {
    missing: {
      bind: ['void', 'int?', 'String?'],
      connect: ['void', 'String', 'int'],
      receive: ['void'],
      close: ['void'],
      send: ['void', 'flash.utils::ByteArray', 'uint?', 'uint?', 'String?', 'int?'],
    },
    empty: {
      connected: 'readonly Boolean',
      bound: 'readonly Boolean',
      localAddress: 'readonly String',
      localPort: 'readonly int',
      remoteAddress: 'readonly String',
      remotePort: 'readonly int',
    },
    static: { empty: { isSupported: 'readonly Boolean' } },
  },
  {
    meta: [sends('ioError', 'IOErrorEvent'), sends('data', 'DatagramSocketDataEvent'), sends('close', 'Event')],
  },
);
