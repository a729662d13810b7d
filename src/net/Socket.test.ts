import { beforeEach, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import type { Event } from '../events/Event';
import { getClassInfo } from '../kernel/classInfo';
import { scheduler } from '../kernel/scheduler';
import { clock } from '../kernel/testing/clock';
import { SecureSocket } from './SecureSocket';
import { Socket } from './Socket';
import { XMLSocket } from './XMLSocket';

/** A connection whose other end is the test. */
class Connection {
  /**
   * `Socket` compares `readyState` with `WebSocket.OPEN`, which is this field once the global is
   * replaced.
   */
  static readonly OPEN = 1;
  readyState = 0;
  readonly sent: string[] = [];
  declare onopen: (() => void) | null;
  declare onmessage: ((event: { data: unknown }) => void) | null;
  declare onclose: (() => void) | null;

  constructor(readonly url: string) {
    connections.push(this);
  }
  send(bytes: Uint8Array): void {
    // One character for each byte, so "é" shows as "\xc3\xa9". The text is a copy: the socket
    // empties its output right after sending.
    this.sent.push(String.fromCharCode(...bytes));
  }
  close(): void {
    this.end();
  }
  open(): void {
    this.readyState = 1;
    this.onopen?.();
  }
  end(): void {
    this.readyState = 3;
    // The socket takes its handlers off before it closes a connection, so there may be none to
    // call.
    this.onclose?.();
  }
}

let connections: Connection[];
beforeEach(() => {
  connections = [];
  vi.stubGlobal('WebSocket', Connection);
  vi.stubGlobal('location', { protocol: 'http:' });
  clock.stop();
});

function hear(socket: Socket | XMLSocket): string[] {
  const log: string[] = [];
  for (const type of ['connect', 'close', 'ioError', 'securityError', 'socketData', 'data'])
    socket.addEventListener(type, (event: Event & { bytesLoaded?: number; data?: string }) => {
      // Gives "socketData 3" or "data one". Missing parts are left out, or "connect" would end in
      // a space.
      log.push([event.type, event.bytesLoaded ?? event.data].filter(part => part !== undefined).join(' '));
    });
  return log;
}

// The port is cut to an integer, an "http" scheme is dropped, and a host with more than one colon
// gets brackets.
test.each([
  ['game.example', 80, 'ws://game.example:80/'],
  ['game.example/a/b?c', 80.9, 'ws://game.example:80/a/b?c'],
  ['http://Game.example', 65534, 'ws://Game.example:65534/'],
  ['wss://game.example/x', 443, 'wss://game.example:443/x'],
  ['::1', 80, 'ws://[::1]:80/'],
  ['ws://[::1]/x', 80, 'ws://[::1]:80/x'],
])('%s, port %d: %s', (host, port, url) => {
  new Socket(host, port).close();
  new SecureSocket().connect(host, port);
  vi.stubGlobal('location', { protocol: 'https:' });
  new Socket().connect(host, port);
  // "wss:" doesn't contain "ws:", so an address that is already secure stays as it is.
  const secure = url.replace('ws:', 'wss:');
  expect(connections.map(connection => connection.url)).toEqual([url, secure, secure]);
});

test('what is no address', () => {
  const socket = new Socket('game.example', 80);
  connections[0]!.open();
  // The port is checked before the old connection is closed, so that one survives. The host is
  // checked after it, and a bad one leaves the socket unconnected.
  for (const port of [0, -1, 65535, 70000])
    expect(() => socket.connect('x', port)).toThrow(expect.objectContaining({ errorID: 2003 }));
  expect(socket.connected).toBe(true);
  for (const host of [null, '', '%'])
    expect(() => socket.connect(host!, 80)).toThrow(expect.objectContaining({ name: 'TypeError' }));
  expect([socket.connected, connections.length]).toEqual([false, 1]);
});

test('written bytes wait until the connection is open, and stay when it has ended', () => {
  const socket = new Socket();
  const refuses = (message: string, ...calls: (() => void)[]): void => {
    for (const call of calls) expect(call).toThrow(expect.objectContaining({ message, errorID: 0 }));
  };
  const flush = (): void => socket.flush();
  const notOpen = 'An I/O error occurred on the socket, or the socket is not open.';
  // The missing connection is reported before the length, even for a text that is too long.
  refuses(notOpen, flush, () => socket.writeByte(1), () => socket.writeUTF('x'.repeat(65536))); // prettier-ignore
  socket.connect('game.example', 80);
  // With nothing written, a flush passes even before the connection is open.
  flush();
  socket.writeUTF('é');
  const invalid = 'Operation attempted on invalid socket.';
  refuses(invalid, flush);
  // The limit counts bytes: 40,000 characters take 80,000. Nothing of the text is written, as the
  // count of pending bytes below shows.
  refuses('The length is larger than 65535.', () => socket.writeUTF('é'.repeat(40_000)));
  const [connection] = connections;
  connection!.open();
  socket.writeShort(0x4142);
  // Two bytes of length, two for "é" and two for the short.
  expect(socket.bytesPending).toBe(6);
  flush();
  // Nothing is left to send, and no empty message goes out.
  flush();
  expect([connection!.sent, socket.bytesPending]).toEqual([['\0\x02\xc3\xa9AB'], 0]);
  socket.writeUTFBytes('C');
  socket.__frameNetwork();
  socket.writeUTFBytes('D');
  connection!.end();
  // The frame skips a connection that has ended, where a flush would throw. "D" stays pending.
  socket.__frameNetwork();
  refuses(invalid, flush);
  expect([connection!.sent.slice(1), socket.bytesPending]).toEqual([['C'], 1]);
  socket.close();
  refuses(notOpen, flush);
});

test('each connection ends once, and says nothing when it was given up', () => {
  const socket = new Socket();
  const log = hear(socket);
  const connect = (): Connection => {
    socket.connect('game.example', 80);
    return connections[connections.length - 1]!;
  };
  connect().end();
  expect(log.splice(0)).toEqual(['ioError']);
  const first = connect();
  first.open();
  // Longer than the timeout of 20,000 ms, which opening has stopped.
  clock.frame(30_000);
  first.end();
  expect(log.splice(0)).toEqual(['connect', 'close']);
  // The time of one that was given up doesn't count for the next.
  connect();
  clock.now += 15_000;
  const last = connect();
  // The second connection has waited 15 of its 20 seconds; counted from the first it would be 30,
  // and too late.
  clock.frame(15_000);
  expect([log, last.readyState]).toEqual([[], 0]);
  clock.frame(15_000);
  // Only one "ioError": the handlers are gone before the timeout closes the connection.
  expect([log, last.readyState]).toEqual([['ioError'], 3]);
});

test('what comes while the page is hidden waits for it', () => {
  const socket = new XMLSocket('game.example');
  const log = hear(socket);
  const [connection] = connections;
  expect(connection!.url).toBe('ws://game.example:80/');
  connection!.open();
  scheduler.pause();
  for (const data of ['one', '', 'two']) connection!.onmessage!({ data });
  expect(log.splice(0)).toEqual(['connect']);
  clock.frame();
  expect(log.splice(0)).toEqual(['data one', 'data two']);
  scheduler.pause();
  connection!.onmessage!({ data: 'late' });
  // The message still waits when its connection is given up, and must not be told as if it came
  // from the new one.
  socket.connect('game.example', 80);
  clock.frame();
  expect([log, connection!.readyState]).toEqual([[], 3]);
  expect(() => new XMLSocket('', 80).send('x')).toThrow(expect.objectContaining({ errorID: 2002 }));
  expect(() => new XMLSocket('x', 0).close()).toThrow(expect.objectContaining({ errorID: 2002 }));
});

test('bytes of all messages are one stream', () => {
  const socket = new Socket('game.example', 80);
  const log = hear(socket);
  const [connection] = connections;
  connection!.open();
  connection!.onmessage!({ data: 'aé' });
  connection!.onmessage!({ data: Uint8Array.of(0, 7, 1, 2).buffer });
  // The event counts all unread bytes: 3 for "aé", then 4 more.
  expect(log).toEqual(['connect', 'socketData 3', 'socketData 7']);
  expect([socket.readUTFBytes(3), socket.readUnsignedShort()]).toEqual(['aé', 7]);
  // The order applies to reading, so it also holds for bytes that have already come: 1, 2 now
  // gives 0x201.
  socket.endian = 'littleEndian';
  const rest = new ByteArray();
  expect([socket.readShort(), socket.bytesAvailable]).toEqual([0x201, 0]);
  expect(() => socket.readBytes(rest, 0, 1)).toThrow('End of file');
});

test('reflection lists what sockets and streams share, each member once', () => {
  const { v, m, a } = getClassInfo('flash.net::Socket')!.fa.tr;
  const names = [v, m, a].flatMap(members => members!.map(({ n }) => n));
  expect(names).toEqual(expect.arrayContaining(['readUTF', 'writeUTF', 'bytesAvailable', 'objectEncoding', 'endian']));
  // `readObject` is declared in `ReceivedData` and again in `Socket`, and must still be listed
  // once.
  expect(new Set(names).size).toBe(names.length);
});
