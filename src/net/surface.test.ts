/*
 * Tests the network classes where no server, peer or resolver answers, and the plain functions
 * beneath them. Connections must fail late, while wrong arguments must fail at once and before a
 * hook is reached. Address encoding, digests and reverse lookup names are compared with worked
 * results or with the browser's own SHA-256. Some tests change timers, globals or static defaults
 * that others could see.
 */
import { expect, test, vi } from 'vitest';
import { scheduler } from '../kernel/scheduler';
import { DNSResolver } from './dns/DNSResolver';
import { getPtrHost } from './dns/getPtrHost';
import { ARecord, PTRRecord, ResourceRecord } from './dns/records';
import { hex, inet_ptohex4, inet_ptohex6 } from './groups/addresses';
import { GroupSpecifier } from './groups/GroupSpecifier';
import { NetGroup, NetGroupInfo, NetMonitor } from './groups/NetGroup';
import { sha256 } from './groups/sha256';
import { LocalConnection } from './LocalConnection';
import { NetConnection } from './NetConnection';
import { InterfaceAddress, NetworkInfo, NetworkInterface } from './networkInterfaces';
import { DatagramSocket, ServerSocket } from './serverSockets';
import { URLRequestDefaults } from './URLRequestDefaults';

test('every connection to a server fails, a frame later', () => {
  vi.useFakeTimers();
  // Started after the fake timers are in place, so that its frames follow the advanced clock and
  // not real time.
  scheduler.__start();
  const connection = new NetConnection();
  let errors = 0;
  connection.addEventListener('ioError', () => errors++);
  connection.connect(null);
  connection.connect('rtmp://server.example/');
  // Closing doesn't take back the failures already on their way: both connects still report one
  // each.
  connection.close();
  // Nothing has been dispatched yet, which leaves a caller time to add listeners after connect.
  expect([errors, connection.client]).toEqual([0, connection]);
  vi.advanceTimersByTime(200);
  vi.useRealTimers();
  expect([errors, connection.connected, connection.proxyType]).toEqual([2, false, 'none']);
  expect(() => connection.call('a', connection)).toThrow('cannot convert');
  // The default is read when a connection is made: the existing one stays at 3 and only the new
  // one gets 0. It is set back below for the tests that follow.
  NetConnection.defaultObjectEncoding = 0;
  expect([connection.objectEncoding, new NetConnection().objectEncoding]).toEqual([3, 0]);
  NetConnection.defaultObjectEncoding = 3;
  expect([LocalConnection.isSupported, new LocalConnection().send('a', 'b', 1)]).toEqual([false, undefined]);
});

test('groups check their arguments', () => {
  const group = new NetGroup(null, 'G:');
  // Still accepted, whereas 2 ** 53 is refused below. From there on a double can no longer tell
  // every integer from its neighbour.
  group.addHaveObjects(0, 2 ** 53 - 2);
  group.removeWantObjects(NaN, NaN);
  for (const name of ['addHaveObjects', 'removeHaveObjects', 'addWantObjects', 'removeWantObjects'] as const) {
    expect(() => group[name](-1, 0)).toThrow('The supplied index is out of bounds.');
    expect(() => group[name](0, 2 ** 53)).toThrow('The supplied index is out of bounds.');
  }
  group.receiveMode = 'nearest';
  expect([group.post('a'), group.receiveMode, group.info, group.convertPeerIDToGroupAddress('a')]).toEqual([
    undefined,
    undefined,
    null,
    null,
  ]);
  expect(() => new NetGroup(group as never, '')).toThrow('cannot convert');
  expect(String(new NetGroupInfo(1, 2, 3, 4, 5, 6, 7, 8))).toMatch(
    /^postingSendDataBytesPerSecond=1 .* objectReplicationReceiveBytesPerSecond=8$/,
  );
  expect(new NetMonitor().listStreams()).toBe(null);
});

/** As the browser works it out. */
const digestOf = async (bytes: Uint8Array<ArrayBuffer>): Promise<string> =>
  hex(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)));

test('a specifier tells of passwords by their digests', async () => {
  expect(() => new GroupSpecifier('')).toThrow('Name can not be empty');
  const group = new GroupSpecifier('chess');
  const open = group.groupspecWithoutAuthorizations();
  // 6368657373 is 'chess' in hexadecimal, one byte for each letter.
  expect(open).toMatch(/^G:027f02.*0e6368657373.*00$/);
  group.setPublishPassword('secret', 'salt');
  // The salt goes in front of the password before hashing; the other order would give a different
  // digest.
  const digest = await digestOf(new TextEncoder().encode('saltsecret'));
  expect(group.groupspecWithoutAuthorizations()).toContain(`05${digest}`);
  // 736563726574 is 'secret' in hexadecimal. The text without authorizations carries only the
  // digest, but the full text carries the password itself, as the next line shows.
  expect(group.groupspecWithoutAuthorizations()).not.toContain('736563726574');
  expect(String(group)).toContain('15736563726574');
  group.setPublishPassword('');
  expect(String(group)).toBe(open);
  group.postingEnabled = true;
  // Posting changes the text but doesn't switch routing on.
  expect([group.postingEnabled, group.routingEnabled, String(group) === open]).toEqual([true, false, false]);
});

// The lengths surround the padding limits of SHA-256, which adds one byte and an 8-byte length to
// fill blocks of 64. 55 + 1 + 8 = 64 just fits one block, 56 needs a second, and 64 fills one
// before padding starts.
test.each([0, 3, 55, 56, 64, 200])('the digest of %i bytes', async length => {
  // The array keeps the low byte of each product: i = 37 gives 259, stored as 3.
  const bytes = Uint8Array.from({ length }, (_, i) => i * 7);
  expect(hex(sha256(bytes))).toBe(await digestOf(bytes));
});

// Four address bytes, then the port in two: 80 is 0050. The separate port wins over the one in the
// text, so 99 gives way to 80. With neither, the address is refused.
test.each([
  ['1.2.3.4:80', null, '010203040050'],
  ['[1.2.3.4]:80', null, '010203040050'],
  ['1.2.3.4:99', 80, '010203040050'],
  ['1.2.3.4', null, 'Invalid address'],
])('IPv4 %s with port %s', (address, port, result) => {
  // Hexadecimal digits can't begin with I, so that letter marks the rows that expect an error.
  if (result.startsWith('I')) expect(() => inet_ptohex4(address, port)).toThrow(result);
  else expect(inet_ptohex4(address, port)).toBe(result);
});

const zeros = (bytes: number): string => '00'.repeat(bytes);
// Sixteen address bytes and two for the port. For the ffff rows that is 10 zero bytes, 2 of ffff
// and 4 from the IPv4 part. Unlike with IPv4, a port in the text together with a different one as
// argument is an error. Values too large, such as 10000 in hexadecimal or port 65536, give a
// RangeError.
test.each([
  ['[::1]:80', null, `${zeros(15)}010050`],
  ['::1', 80, `${zeros(15)}010050`],
  ['::ffff:1.2.3.4', 80, `${zeros(10)}ffff010203040050`],
  ['0:0:0:0:0:ffff:1.2.3.4', 80, `${zeros(10)}ffff010203040050`],
  ['[::1]:80', 81, 'ArgumentError'],
  ['0:0:0:0:0:0:ffff:1.2.3.4', 80, 'ArgumentError'],
  ['1.2.3.4::', 80, 'ArgumentError'],
  ['', 80, 'ArgumentError'],
  ['::1', null, 'ArgumentError'],
  ['1::2::3', 80, 'RangeError'],
  ['::10000', 80, 'RangeError'],
  ['1:2:3:4:5:6:7:8:9', 80, 'RangeError'],
  ['::1', 65536, 'RangeError'],
])('IPv6 %s with port %s', (address, port, result) => {
  // Returns the error's name in place of the bytes, so one column of the table can hold both
  // outcomes.
  const convert = (): string => {
    try {
      return inet_ptohex6(address, port);
    } catch (error) {
      return (error as Error).name;
    }
  };
  expect(convert()).toBe(result);
});

test.each([
  ['224.0.0.1:80', 'e00000010050'],
  ['ff02:0:0:0:0:0:1.2.3.4', `ff02${zeros(10)}010203040050`],
  ['[ff02::1.2.3.4]', `ff02${zeros(10)}010203040050`],
])('a group may speak to all at %s', (address, bytes) => {
  // The two dots let one leading byte pass unchecked. The port 80 given here serves the rows that
  // have none of their own.
  expect(GroupSpecifier.encodeIPMulticastAddressSpec(address, 80)).toMatch(new RegExp(`^..0a${bytes}$`));
});

// IPv4 parts are reversed as text, so 010 keeps its zero. IPv6 is spelled out to 32 hexadecimal
// digits and reversed: for 2001:db8::1 that is 1, then 23 zeros, then the 8 digits of 2001 and
// 0db8 backwards. Letters keep their case, a name that is already reversed passes unchanged, and
// null marks what is refused.
test.each([
  ['192.168.1.10', '10.1.168.192.in-addr.arpa'],
  ['010.1.2.3', '3.2.1.010.in-addr.arpa'],
  ['2001:db8::1', `1.${'0.'.repeat(23)}8.b.d.0.1.0.0.2.ip6.arpa`],
  ['::1', `1.${'0.'.repeat(31)}ip6.arpa`],
  ['1::', `${'0.'.repeat(28)}1.0.0.0.ip6.arpa`],
  ['FE80::AB', `B.A.${'0.'.repeat(26)}0.8.E.F.ip6.arpa`],
  ['x.in-addr.arpa', 'x.in-addr.arpa'],
  ['1:2:3:4:5:6:7::8', null],
  ['1::2::3', null],
  ['::', null],
  ['1:2:3', null],
  ['::ffff:1.2.3.4', null],
])('the server for %s is asked for %s', (host, query) => expect(getPtrHost(host)).toBe(query));

test('what is looked up is checked first', () => {
  const resolver = new DNSResolver();
  const failure = (host: unknown, type: unknown): string => {
    try {
      resolver.lookup(host as string, type as typeof ARecord);
      return '';
    } catch (error) {
      return (error as Error).message;
    }
  };
  expect(failure(null, ARecord)).toBe('Parameter host must be non-null.');
  expect([failure('', ARecord), failure('a', ResourceRecord), failure('a', PTRRecord)]).toEqual(
    Array(3).fill('One of the parameters is invalid.'),
  );
  // These arguments pass every check, so the error now comes from the hook. That shows the earlier
  // failures were raised before it was reached.
  expect(failure('a.example', ARecord)).toBe('flash.net.dns::DNSResolver does not implement doLookup.');
});

test('what a page can’t know of the network', () => {
  const entry = new NetworkInterface();
  // Stored as a signed 32-bit integer, where 4294967295 = 2 ** 32 - 1 wraps to -1.
  entry.mtu = 4294967295;
  expect([entry.mtu, entry.parent, new InterfaceAddress().ipVersion]).toEqual([-1, null, 'IPv4']);
  expect(() => (entry.parent = new InterfaceAddress())).toThrow('cannot convert');
  expect(NetworkInfo.isSupported).toBe(false);
  expect(() => NetworkInfo.networkInfo).toThrow('does not implement getInstance');
  // Undefined and not false, because a member under empty has no value; NetworkInfo above does
  // answer false.
  expect([ServerSocket.isSupported, DatagramSocket.isSupported]).toEqual([undefined, undefined]);
  expect(() => new ServerSocket().bound).toThrow('does not implement internalBound');
  // Reading the method is enough to throw; there is no call here.
  expect(() => new DatagramSocket().send).toThrow('does not implement send');
});

test('defaults of requests are kept', () => {
  // Stubbed before the first read, because the default user agent comes from the navigator until
  // one is set.
  vi.stubGlobal('navigator', { userAgent: 'Browser/1' });
  expect([URLRequestDefaults.useCache, URLRequestDefaults.userAgent]).toEqual([true, 'Browser/1']);
  URLRequestDefaults.userAgent = 'Own/1';
  URLRequestDefaults.useCache = false;
  expect([URLRequestDefaults.useCache, URLRequestDefaults.userAgent]).toEqual([false, 'Own/1']);
  // The refused value isn't stored: idleTimeout still reads 0 afterwards.
  expect(() => (URLRequestDefaults.idleTimeout = -1)).toThrow('The supplied index is out of bounds.');
  expect(URLRequestDefaults.idleTimeout).toBe(0);
});
