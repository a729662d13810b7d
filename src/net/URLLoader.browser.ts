/*
 * Runs real loads against a test server in a browser and checks which events come, in what order,
 * and what data they leave. `request` builds the request, `hear` logs the events of a loader or
 * stream, and `load` joins both, waits for the end and returns what the table tests compare. The
 * later tests drive `URLLoader` and `URLStream` themselves, because they cut in between the steps:
 * closing, replacing, pausing or loading synchronously.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import type { Event } from '../events/Event';
import { scheduler } from '../kernel/scheduler';
import { sendToURL } from './sendToURL';
import { URLLoader } from './URLLoader';
import { URLRequest } from './URLRequest';
import { URLRequestHeader } from './URLRequestHeader';
import { URLStream } from './URLStream';
import { URLVariables } from './URLVariables';

// Loads begin in a timeout of the scheduler, so it has to run before the first test.
scheduler.__start();
// The flag is static and so shared by all streams. It is reset here even when the test that set it
// fails.
afterEach(() => void (URLStream.sync = false));

const server = `${location.origin}/test-server/`;
/**
 * `Object.assign` assigns, so the setters of the request run as they would for a caller.
 */
const request = (path: string, rest: Partial<URLRequest> = {}) => Object.assign(new URLRequest(server + path), rest);
const ends = ['complete', 'ioError', 'securityError'];

/** The types of all events of a loader, in their order. */
function hear(loader: URLLoader | URLStream): string[] {
  const log: string[] = [];
  for (const type of ['open', 'httpStatus', 'progress', ...ends])
    loader.addEventListener(type, ({ type: heard, target }: Event) => {
      // The loader passes on events of its inner stream. Listeners must still see the loader as
      // target, not that stream.
      expect(target).toBe(loader);
      log.push(heard);
    });
  return log;
}
/**
 * This returns at once if the log already holds an end, so a log that is used again has to be
 * emptied first.
 */
const end = (log: string[]) => vi.waitUntil(() => log.some(type => ends.includes(type)));
/** Long enough for a second end to show itself. */
const pause = () => new Promise(resolve => setTimeout(resolve, 100));

/**
 * Runs one load to its end and asserts on the way that nothing is heard before `load` returns and
 * that exactly one end comes.
 */
async function load(asked: URLRequest, dataFormat = 'text') {
  const loader = new URLLoader();
  loader.dataFormat = dataFormat;
  const log = hear(loader);
  const statuses: any[] = [];
  loader.addEventListener('httpStatus', (event: unknown) => statuses.push(event));
  loader.load(asked);
  expect(log).toEqual([]);
  await end(log);
  await pause();
  expect(log.filter(type => ends.includes(type))).toHaveLength(1);
  // The last "httpStatus" is the one that carries the response headers. A request that fails
  // before it is opened has none, hence the empty object.
  const { status, responseHeaders } = statuses[statuses.length - 1] ?? {};
  return { loader, log, end: log[log.length - 1], status, responseHeaders, data: loader.data };
}

const variables = Object.assign(new URLVariables(), { a: '1 2' });
const header = (name: string, value: string) => new URLRequestHeader(name, value);
const FORM = 'application/x-www-form-urlencoded';

// The echo answers with a JSON text of what it received. `toMatchObject` looks only at the fields
// named here. In the second row the variables go behind "x=1" and "#top" is not sent.
test.each<[string, URLRequest, object]>([
  ['variables in the address', request('echo', { data: variables }), { method: 'GET', query: 'a=1%202', body: '' }],
  ['variables behind others', request('echo?x=1#top', { data: variables }), { query: 'x=1&a=1%202' }],
  [
    'a form',
    request('echo', { method: 'POST', data: variables }),
    { method: 'POST', body: 'a=1%202', headers: { 'content-type': FORM } },
  ],
  ['an object', request('echo', { method: 'PUT', data: { n: [1] } }), { method: 'PUT', body: '{"n":[1]}' }],
  ['bytes', request('echo', { method: 'POST', data: bytesOf('né') }), { body: 'né' }],
  [
    'headers',
    request('echo', {
      method: 'POST',
      data: 'x',
      contentType: 'text/html',
      requestHeaders: [header('content-TYPE', 'text/css'), header('X-HTTP-Method-override', 'PUT'), header('', 'x')],
    }),
    { headers: { 'content-type': 'text/css' } },
  ],
  ['a redirection', request('redirect'), { query: 'redirected' }],
])('%s reaches the server', async (_, asked, expected) => {
  const { end: last, data } = await load(asked);
  expect(last).toBe('complete');
  expect(JSON.parse(data)).toMatchObject(expected);
  // The comparison above would let an additional header pass, so the raw text is searched for the
  // override header in any case of letters.
  expect(data).not.toMatch(/override/i);
});

/**
 * Writing leaves the position behind the last byte, yet the request must carry all three bytes of
 * "né".
 */
function bytesOf(text: string): ByteArray {
  const bytes = new ByteArray();
  bytes.writeUTFBytes(text);
  return bytes;
}

// Codes from 200 to 299 complete and the others here are errors, but the body is kept either way.
// A 204 has no body by definition, so its text is empty.
test.each([
  [200, 'complete'],
  [204, 'complete'],
  [206, 'complete'],
  [400, 'ioError'],
  [404, 'ioError'],
  [500, 'ioError'],
])('status %i ends with "%s", and what came with it can be read', async (code, type) => {
  const result = await load(request(`status?code=${code}&body=hello`));
  expect(result).toMatchObject({ status: code, end: type, data: code === 204 ? '' : 'hello' });
  expect(result.responseHeaders).toContainEqual(expect.any(URLRequestHeader));
});

// All three give the script status 0, which the stream reports as "securityError". The second row
// reaches the same server under another host name, which is another origin to the browser.
test.each([
  ['a server that is not there', 'http://127.0.0.1:1/'],
  ['a server that keeps it to itself', server.replace('localhost', '127.0.0.1') + 'echo'],
  ['an answer that breaks off', `${server}broken`],
])('%s is a "securityError"', async (_, url) => {
  expect(await load(new URLRequest(url))).toMatchObject({ end: 'securityError', status: 0 });
});

test('data without a JSON text is no empty request', async () => {
  const data: any = {};
  // An object that contains itself makes `JSON.stringify` throw. `load` of the stream catches that
  // and reports it from the timeout, before any request is opened.
  data.self = data;
  const open = vi.spyOn(XMLHttpRequest.prototype, 'open');
  expect((await load(request('echo', { method: 'POST', data }))).log).toEqual(['ioError']);
  expect(open).not.toHaveBeenCalled();
});

test('bytes come in pieces', async () => {
  const { loader, log, data } = await load(request('slow'), 'binary');
  // One progress event comes from the end of the load itself, so more than two means that at least
  // two came while bytes arrived.
  expect(log.filter(type => type === 'progress').length).toBeGreaterThan(2);
  expect(log.slice(-3)).toEqual(['httpStatus', 'progress', 'complete']);
  // The server sends each byte value from 0 to 255 once, in order, and the array is handed over
  // ready to be read from its start.
  expect([data.position, [...data.__data()]]).toEqual([0, Array.from({ length: 256 }, (_, i) => i)]);
  expect([loader.bytesLoaded, loader.bytesTotal]).toEqual([256, 256]);
});

test('variables; an empty answer leaves what was there', async () => {
  const { loader, data } = await load(request('status?code=200&body=a%3D1%26b%3D2'), 'variables');
  expect({ ...data }).toEqual({ a: '1', b: '2' });
  const log = hear(loader);
  loader.load(request('status?code=200'));
  await end(log);
  // `toBe` asks for the same object: with no bytes the loader doesn't touch `data`.
  expect(loader.data).toBe(data);
});

test('a synchronous load has all bytes when it returns', () => {
  URLStream.sync = true;
  const stream = new URLStream();
  // Set before the load, the byte order must carry over to the new array that the answer brings.
  stream.endian = 'littleEndian';
  const log = hear(stream);
  stream.load(request('slow'));
  expect(log.slice(-2)).toEqual(['progress', 'complete']);
  // After 254 bytes, 0xfe and 0xff are left. Read with the low byte first they make 0xfffe.
  stream.readBytes(new ByteArray(), 0, 254);
  expect([stream.readUnsignedShort(), stream.bytesAvailable, stream.connected]).toEqual([0xfffe, 0, false]);
  log.length = 0;
  // A synchronous `send` throws when there is no server, and what is thrown becomes "ioError". The
  // same address loaded asynchronously ends with "securityError".
  stream.load(new URLRequest('http://127.0.0.1:1/'));
  expect(log.filter(type => ends.includes(type))).toEqual(['ioError']);
});

test('a load that is closed or replaced is not heard of again', async () => {
  // The server answers with the number of requests it is holding open.
  const hanging = async () => (await fetch(`${server}hanging`)).text();
  const loader = new URLLoader();
  const log = hear(loader);
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send');
  loader.load(request('echo'));
  // The load still waits for its timeout here, so closing it must keep the request from being sent
  // at all.
  loader.close();
  await pause();
  expect(send).not.toHaveBeenCalled();
  loader.load(request('hang'));
  await vi.waitUntil(async () => (await hanging()) === '1');
  loader.load(request('status?code=200&body=second'));
  await end(log);
  // The count is back at "0" only if replacing the load has aborted the first request.
  expect([loader.data, await hanging()]).toEqual(['second', '0']);
  // What has arrived while the page was hidden, too.
  log.length = 0;
  loader.load(request('slow'));
  // The spy counted "hang" and "status" before, so the slow load is the third to be sent.
  await vi.waitUntil(() => send.mock.calls.length === 3);
  // With frames stubbed and the scheduler paused, the messages of the answer pile up. `close`
  // comes before they are delivered, and each must then find that its request is no longer the
  // current one.
  const frame = vi.spyOn(scheduler, 'frame').mockReturnValue();
  scheduler.pause();
  await new Promise(resolve => setTimeout(resolve, 300));
  loader.close();
  frame.mockRestore();
  await pause();
  expect(log.filter(type => ends.includes(type))).toEqual([]);
});

test('an answer that nobody waits for', async () => {
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send');
  // Null passes without an error, unlike the object of a wrong type below.
  sendToURL(null);
  sendToURL(request('echo'));
  await vi.waitUntil(() => send.mock.calls.length);
  expect(() => sendToURL({} as never)).toThrow(expect.objectContaining({ errorID: 1034 }));
});
