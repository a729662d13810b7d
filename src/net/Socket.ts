import { IOError } from '../core/errors/IOError';
import { ByteArray } from '../core/utils/ByteArray';
import { IDataInput } from '../core/utils/IDataInput';
import { IDataOutput } from '../core/utils/IDataOutput';
import { utf8Length } from '../core/utils/text/utf8';
import type { Stage } from '../display/Stage';
import { Event } from '../events/Event';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { ProgressEvent } from '../events/loading/ProgressEvent';
import { as3, definitionOf } from '../kernel/class';
import { Error, RangeError, SecurityError, TypeError } from '../kernel/errors';
import { sends } from '../kernel/metaTags';
import { scheduler } from '../kernel/scheduler';
import { as, strict } from '../kernel/types';
import { ReceivedData } from './ReceivedData';

const MAX_UTF_BYTES = 0xffff;
/** The scheme if there is one, the host, perhaps in brackets, and the path. */
const ADDRESS = /^(?:(.*):\/\/)?\[?([a-z\d.:-]+)\]?\/?(.*)$/is;
const isIPv6 = (host: string): boolean => host.indexOf(':') !== host.lastIndexOf(':');

/**
 * A stream of bytes to a server and back. Pages have WebSockets only: each flush is one message, and the bytes of all messages
 * that come form one stream.
 *
 * Every connection ends with one "close" or "ioError", unless `close` or another `connect` ends it: then nothing more is heard
 * of it.
 */
export class Socket extends ReceivedData implements IDataInput, IDataOutput {
  static {
    as3(this, 'flash.net::Socket', {
      implements: [IDataInput, IDataOutput],
      meta: [
        sends('securityError', 'SecurityErrorEvent'),
        sends('outputProgress', 'OutputProgressEvent'),
        sends('socketData', 'ProgressEvent'),
        sends('ioError', 'IOErrorEvent'),
        sends('connect', 'Event'),
        sends('close', 'Event'),
      ],
    });
  }

  /** The AMF version of objects that are read and written. */
  objectEncoding: uint = ByteArray.defaultObjectEncoding;
  /** How many milliseconds a server may take to answer; any number with 0. */
  timeout: uint = 20_000;
  /** What was written and not yet sent. */
  private _output = new ByteArray();
  private _socket: WebSocket | null = null;
  private _timer: uint = 0;

  constructor(host: string | null = null, port: int = 0) {
    super();
    if (host && port) this.connect(host, port);
  }

  get connected(): boolean {
    return this._socket?.readyState === WebSocket.OPEN;
  }

  get bytesPending(): uint {
    return this._output.length;
  }

  get endian(): string {
    return this._input.endian;
  }
  set endian(value) {
    this._input.endian = this._output.endian = value;
  }

  /** The host may come with a scheme, of which "wss" asks for a connection that nobody can listen to, and with a path. */
  connect(host: string, port: int): void {
    const address = as(host, String);
    const number = port | 0;
    if (number <= 0 || number >= 0xffff) Error.throwError(SecurityError, 2003);
    this.close();
    this._input = new ByteArray();
    this._output = new ByteArray();
    const [, scheme = '', name, path] = ADDRESS.exec(address ?? '') ?? Error.throwError(TypeError, 2085, 'host');
    const isSecure = this.__isSecure() || location.protocol === 'https:' || /^wss$/i.test(scheme);
    const server = `${isIPv6(name!) ? `[${name}]` : name}:${number}`;
    const socket = new WebSocket(`${isSecure ? 'wss' : 'ws'}://${server}/${path}`);
    socket.binaryType = 'arraybuffer';
    this._socket = socket;
    this.__listen(socket, server);
    stage()?.__addNetworkObject(this);
  }

  /** Drops the connection, and what was written and not yet sent. */
  close(): void {
    const socket = this._socket;
    if (!socket) return;
    this.__leave(socket);
    this._socket = null;
    socket.close();
  }

  /** Sends what was written, as one message. */
  flush(): void {
    this.__checkSocket();
    if (this._output.length === 0) return;
    // Browsers take data for a connection that has ended, and lose them.
    if (!this.connected) throw new IOError('Operation attempted on invalid socket.');
    this._socket!.send(this._output.__data());
    this._output.clear();
  }

  writeBoolean(value: boolean): void {
    this.__writable().writeBoolean(value);
  }

  writeByte(value: int): void {
    this.__writable().writeByte(value);
  }

  writeBytes(bytes: ByteArray, offset: uint = 0, length: uint = 0): void {
    const source = strict(bytes, ByteArray) ?? Error.throwError(TypeError, 2007, 'bytes');
    this.__writable().writeBytes(source, offset, length);
  }

  writeDouble(value: number): void {
    this.__writable().writeDouble(value);
  }

  writeFloat(value: number): void {
    this.__writable().writeFloat(value);
  }

  writeInt(value: int): void {
    this.__writable().writeInt(value);
  }

  writeMultiByte(value: string, charSet: string): void {
    this.__writable().writeMultiByte(value, charSet);
  }

  writeObject(value: any): void {
    const output = this.__writable();
    output.objectEncoding = this.objectEncoding;
    output.writeObject(value);
  }

  writeShort(value: int): void {
    this.__writable().writeShort(value);
  }

  writeUnsignedInt(value: uint): void {
    this.__writable().writeUnsignedInt(value);
  }

  writeUTF(value: string): void {
    const output = this.__writable();
    if (utf8Length(String(value)) > MAX_UTF_BYTES) throw new RangeError('The length is larger than 65535.');
    output.writeUTF(value);
  }

  writeUTFBytes(value: string): void {
    this.__writable().writeUTFBytes(value);
  }

  override readObject(): any {
    this._input.objectEncoding = this.objectEncoding;
    return super.readObject();
  }

  /** @internal What was written is on its way by the end of the frame, flushed or not. */
  __frameNetwork(): void {
    if (this.connected) this.flush();
  }

  /** Whether nobody may listen to the connection, whatever the address says. */
  protected __isSecure(): boolean {
    return false;
  }

  private __checkSocket(): void {
    if (!this._socket) throw new IOError('An I/O error occurred on the socket, or the socket is not open.');
  }

  private __writable(): ByteArray {
    this.__checkSocket();
    return this._output;
  }

  private __listen(socket: WebSocket, server: string): void {
    // What the page hears while it is hidden waits, and is passed over if the connection has been given up meanwhile.
    const tell = scheduler.handler((message: () => void) => {
      if (this._socket === socket) message();
    });
    const fail = (text: string): void => {
      this.__leave(socket);
      this.dispatchEvent(new IOErrorEvent(IOErrorEvent.IO_ERROR, false, false, text));
    };
    let wasOpen = false;
    socket.onopen = () =>
      tell(() => {
        wasOpen = true;
        scheduler.clearTimeout(this._timer);
        this.dispatchEvent(new Event(Event.CONNECT));
      });
    socket.onmessage = ({ data }) => tell(() => this.__receive(data as string | ArrayBuffer));
    // Comes after errors too, which tell nothing more.
    socket.onclose = () =>
      tell(() => {
        if (!wasOpen) return fail(`No connection to ${server}.`);
        this.__leave(socket);
        this.dispatchEvent(new Event(Event.CLOSE));
      });
    const { timeout } = this;
    if (timeout > 0)
      this._timer = scheduler.setTimeout(() => {
        fail(`No connection to ${server} within ${timeout} ms.`);
        socket.close();
      }, timeout);
  }

  private __receive(data: string | ArrayBuffer): void {
    const { _input: input } = this;
    if (input.bytesAvailable === 0) input.clear();
    const { position } = input;
    input.position = input.length;
    if (typeof data === 'string') input.writeUTFBytes(data);
    else input.__write(new Uint8Array(data));
    input.position = position;
    const { bytesAvailable } = input;
    if (bytesAvailable) this.dispatchEvent(new ProgressEvent(ProgressEvent.SOCKET_DATA, false, false, bytesAvailable));
  }

  /** Nothing more is heard of the connection. */
  private __leave(socket: WebSocket): void {
    socket.onopen = socket.onmessage = socket.onclose = null;
    scheduler.clearTimeout(this._timer);
    stage()?.__removeNetworkObject(this);
  }
}

const stage = (): typeof Stage | undefined => definitionOf<typeof Stage>('flash.display::Stage');
