/*
 * Runs sockets in a real browser against an echo server at the page's own host and port. Each test
 * is driven by events: it writes on "connect", reads when data come, and waits on a promise for
 * the event that ends it.
 */
import { expect, test, vi } from 'vitest';
import { Stage } from '../display/Stage';
import { scheduler } from '../kernel/scheduler';
import { Socket } from './Socket';
import { XMLSocket } from './XMLSocket';

scheduler.__start();
const { hostname, port } = location;
/**
 * `connect` puts the port between the host and this path.
 */
const server = `${hostname}/test-server/echo`;

test('objects go to a server and back', async () => {
  const [add, remove] = [vi.spyOn(Stage, '__addNetworkObject'), vi.spyOn(Stage, '__removeNetworkObject')];
  const socket = new Socket(server, +port);
  const received: unknown[] = [];
  socket.addEventListener('connect', () => {
    socket.writeObject({ name: 'Arn', lives: [1, 2] });
    socket.flush();
  });
  // One flush is one message, so the object comes back whole. The server must answer "bye" by
  // closing: an echo would run this listener again.
  socket.addEventListener('socketData', () => {
    received.push(socket.readObject());
    socket.writeUTFBytes('bye');
    socket.flush();
  });
  // "close" is heard only if the other end closes; the socket's own `close` is silent.
  await new Promise(resolve => socket.addEventListener('close', resolve));
  expect([received, socket.connected]).toEqual([[{ name: 'Arn', lives: [1, 2] }], false]);
  expect([add.mock.calls, remove.mock.lastCall]).toEqual([[[socket]], [socket]]);
});

test('texts go there and back; a server that is not there is an "ioError"', async () => {
  const socket = new XMLSocket(server, +port);
  socket.addEventListener('connect', () => socket.send('<hé/>'));
  const { data } = await new Promise<{ data: string }>(resolve => socket.addEventListener('data', resolve));
  expect(data).toBe('<hé/>\0');
  socket.connect('127.0.0.1', 1);
  await new Promise(resolve => socket.addEventListener('ioError', resolve));
  expect(socket.connected).toBe(false);
});
