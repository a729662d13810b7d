/*
 * Sends and receives texts over a `Socket` that each `connect` creates anew. Connection and error
 * events of the socket are dispatched again from here, and incoming bytes become "data" events.
 * `send` and `close` need an earlier `connect` and throw error 2002 without one.
 */
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { DataEvent } from '../events/loading/DataEvent';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { ProgressEvent } from '../events/loading/ProgressEvent';
import { SecurityErrorEvent } from '../events/loading/SecurityErrorEvent';
import { as3, closure } from '../kernel/class';
import { Error } from '../kernel/errors';
import { sends } from '../kernel/metaTags';
import { Socket } from './Socket';

const FORWARDED = [Event.CLOSE, Event.CONNECT, IOErrorEvent.IO_ERROR, SecurityErrorEvent.SECURITY_ERROR];

/** Exchanges texts with a server. A zero byte ends each one that is sent. */
export class XMLSocket extends EventDispatcher {
  static {
    as3(this, 'flash.net::XMLSocket', {
      meta: [
        sends('securityError', 'SecurityErrorEvent'),
        sends('ioError', 'IOErrorEvent'),
        sends('data', 'DataEvent'),
        sends('connect', 'Event'),
        sends('close', 'Event'),
      ],
    });
  }

  /**
   * Null until the first `connect`. `close` leaves the socket in place, so the check in
   * `__checked` passes afterwards as well.
   */
  private _socket: Socket | null = null;
  private _timeout: uint = 20_000;

  constructor(host: string | null = null, port: int = 80) {
    super();
    // Without a host or with a port of 0 or less, the object waits for a call of `connect`.
    if (host && port > 0) this.connect(host, port);
  }

  get connected(): boolean {
    return this._socket?.connected ?? false;
  }

  /** How many milliseconds a server may take to answer, from the next `connect` on. */
  get timeout(): uint {
    return this._timeout;
  }
  set timeout(value) {
    this._timeout = value >>> 0;
  }

  connect(host: string, port: int): void {
    // The old socket loses its listeners here, so its late events can't mix with those of the new
    // one.
    if (this._socket) this.close();
    const socket = (this._socket = new Socket());
    socket.timeout = this._timeout;
    // Listeners are added before connecting, so that no event is missed.
    for (const type of FORWARDED) socket.addEventListener(type, closure(this, 'dispatchEvent'));
    socket.addEventListener(ProgressEvent.SOCKET_DATA, closure(this, '__onSocketData'));
    socket.connect(host, port);
  }

  close(): void {
    const socket = this.__checked();
    // Done before closing: whatever the socket still reports reaches nobody.
    socket.removeEventListeners();
    socket.close();
  }

  /** Sends the value's text. */
  send(object: any): void {
    const socket = this.__checked();
    // "hi" goes out as three bytes, 0x68, 0x69 and the closing zero. Null has no `toString` and
    // throws before anything is written.
    socket.writeUTFBytes(object.toString());
    socket.writeByte(0);
    socket.flush();
  }

  /** @internal Hands on all that has come, however many texts it holds. */
  __onSocketData(): void {
    const text = this._socket!.readUTFBytes(this._socket!.bytesAvailable);
    this.dispatchEvent(new DataEvent(DataEvent.DATA, false, false, text));
  }

  private __checked(): Socket {
    return this._socket ?? Error.throwError(Error, 2002);
  }
}
