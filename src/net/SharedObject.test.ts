/*
 * Checks what saved data look like in the page's storage and what becomes of them on loading,
 * clearing and failing. The tests look at `entries` directly, beside what `SharedObject` tells, so
 * that the stored bytes count as well as the round trip. Each test starts with a new storage, a
 * stopped clock and a project's name; those that empty the name try the keys of pages without a
 * project. Events of a flush come only when `clock.frame` runs.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fromBase64, toBase64 } from '../kernel/base64';
import { project } from '../kernel/project';
import { clock } from '../kernel/testing/clock';
import { pageStorage } from '../testing/pageStorage';
import { SharedObject } from './SharedObject';

let entries: Map<string, string>;
beforeEach(() => {
  clock.stop();
  entries = pageStorage();
  project.name = '17Thornwatch';
});
afterEach(() => void (project.name = ''));

/** What a listener hears that comes after the flush. */
function statusOf(shared: SharedObject): unknown[] {
  const heard: unknown[] = [];
  shared.addEventListener('netStatus', ({ info }: any) => heard.push(info));
  // `flush` only schedules its event, so a listener added afterwards still hears it, and nothing
  // may come before the frame.
  expect(heard).toEqual([]);
  clock.frame();
  return heard;
}
const KEY = '17Thornwatch-TWCH_SAVE';
const hex = (text: string): string =>
  Array.from(fromBase64(text), byte => byte.toString(16).padStart(2, '0')).join(' ');
const entryOf = (bytes: string): string => toBase64(Uint8Array.from(bytes.split(' '), byte => parseInt(byte, 16)));

test('an entry is the Base64 text of one AMF3 value', () => {
  const shared = SharedObject.getLocal('TWCH_SAVE');
  // Four bytes are what an empty object takes, and `size` gives 0 for them.
  expect([shared.data, shared.objectEncoding, shared.size]).toEqual([{}, 3, 0]);
  expect(shared.flush()).toBe('flushed');
  expect(hex(entries.get(KEY)!)).toBe('0a 0b 01 01');
  expect(statusOf(shared)).toEqual([{ code: 'SharedObject.Flush.Success', level: 'status' }]);
  shared.data = { hero: 'Zoë', level: 7 };
  // Each text has its length in UTF-8 bytes doubled, plus one, before it: "hero" and "Zoë" both
  // take 4 bytes, hence 09, and "level" takes 5, hence 0b. With the markers, the number and the
  // closing 01 that makes 23.
  expect(shared.size).toBe(23);
  shared.flush();
  expect(hex(entries.get(KEY)!)).toBe('0a 0b 01 09 68 65 72 6f 06 09 5a 6f c3 ab 0b 6c 65 76 65 6c 04 07 01');
});

test.each([3, 0])('data come back as they were, in version %i', objectEncoding => {
  const shared = SharedObject.getLocal('TWCH_SAVE');
  // `JSON.parse` and the spread make "__proto__" an ordinary member of its own here; written in
  // the literal, it would set the prototype instead.
  const data = {
    hero: { name: 'Zoë 龍 🗡', skills: ['slash', { power: 2.5 }], since: new Date(1_700_000_000_000) },
    done: [true, null, -1],
    ...JSON.parse('{ "__proto__": { "gold": 1 }, "constructor": 1, "toString": 2 }'),
  };
  Object.assign(shared, { data, objectEncoding });
  expect(shared.flush()).toBe('flushed');
  const stored = entries.get(KEY);
  const again = SharedObject.getLocal('TWCH_SAVE');
  expect(again).not.toBe(shared);
  expect([again.data, again.objectEncoding]).toEqual([data, objectEncoding]);
  // A reader that assigned "__proto__" plainly would change the prototype, and `gold` would be
  // found through it.
  expect([Object.getPrototypeOf(again.data), again.data.gold]).toEqual([Object.prototype, undefined]);
  // The encoding was learnt from the entry, so a save in version 0 is written in version 0 again,
  // byte for byte.
  again.flush();
  expect(entries.get(KEY)).toBe(stored);
});

// A complaint is due only where `decode` gives nothing at all. 04 07 is read as the number 7, and
// 02 as `false` with bytes left over: both are entries, though without an object, and pass
// silently.
test.each([
  ['no text', '', 0],
  ['a number', entryOf('04 07'), 0],
  ['a text of the older version', entryOf('02 00 01 61'), 0],
  ['half a save', entryOf('0a 0b 01 09 68 65'), 1],
  ['no Base64', '{"level":7}', 1],
])('an entry with %s counts as empty until the next save', (_, text, complaints) => {
  entries.set(KEY, text);
  const shared = SharedObject.getLocal('TWCH_SAVE');
  // Loading writes nothing: the unreadable text stays until a flush replaces it.
  expect([shared.data, shared.objectEncoding, entries.get(KEY)]).toEqual([{}, 3, text]);
  expect(vi.mocked(console.error).mock.calls).toHaveLength(complaints);
  vi.mocked(console.error).mockClear();
});

test.each<[string, (shared: SharedObject) => void]>([
  ['the data have no form', shared => (shared.objectEncoding = 1)],
  [
    'the storage is full',
    () =>
      vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
        throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
      }),
  ],
])('where %s the earlier save stands, and the caller hears of it', (_, spoil) => {
  const shared = SharedObject.getLocal('TWCH_SAVE');
  shared.data.level = 7;
  shared.flush();
  // Lets the event of the first flush pass; otherwise the later call would hear the success before
  // the failure.
  statusOf(shared);
  spoil(shared);
  shared.data.level = 8;
  expect(shared.flush()).toBe('pending');
  expect(statusOf(shared)).toEqual([{ code: 'SharedObject.Flush.Failed', level: 'error' }]);
  // A new object reads the storage again, and finds 7 although `shared` holds 8.
  expect(SharedObject.getLocal('TWCH_SAVE').data).toEqual({ level: 7 });
  vi.mocked(console.error).mockClear();
});

// An empty path counts like none, so the project's name is used. With no name and no page's path
// either, the key is the bare "b".
test('names and paths make the key, and clearing removes it', () => {
  for (const [name, path] of [
    ['a', null],
    ['a', 'duel'],
    ['asc.panel-data', ''],
  ] as const)
    SharedObject.getLocal(name, path).flush();
  project.name = '';
  SharedObject.getLocal('b').flush();
  expect([...entries.keys()]).toEqual(['17Thornwatch-a', 'duel-a', '17Thornwatch-asc.panel-data', 'b']);
  const shared = SharedObject.getLocal('a', 'duel');
  shared.data.x = 1;
  shared.clear();
  expect([shared.data, entries.has('duel-a')]).toEqual([{}, false]);
  // Even if the storage refuses, `clear` doesn't throw and the data are empty.
  vi.spyOn(localStorage, 'removeItem').mockImplementation(() => {
    throw new Error('locked');
  });
  shared.clear();
  shared.setProperty('a', 1);
  expect(shared.data).toEqual({});
});

test('pages without a project save apart from each other and from their site, and go on from older saves', () => {
  project.name = '';
  const site = '{"volume":1}';
  const older = entryOf('0a 0b 01 0b 6c 65 76 65 6c 04 07 01');
  entries.set('settings', site).set('game', older);
  const visit = (pathname: string): unknown => vi.stubGlobal('location', { pathname });
  const level = (name: string): unknown => SharedObject.getLocal(name).data.level;
  visit('/duel/');
  // Both bare entries are looked at, but the site's JSON is no whole AMF object and is passed
  // over; only the older save gives its level.
  expect([level('settings'), level('game')]).toEqual([undefined, 7]);
  for (const name of ['settings', 'game']) {
    const shared = SharedObject.getLocal(name);
    shared.data.level = 8;
    shared.flush();
  }
  // The folder and its index page share the prefix "/duel/index", so both see the 8.
  visit('/duel/index.html');
  expect([level('settings'), level('game')]).toEqual([8, 8]);
  expect(SharedObject.getLocal('game', '/duel/').data).toEqual({});
  // The bare "game" still holds 7, so an empty object is stored here to hide it. "settings" has no
  // older save behind it, and its entry is simply removed.
  SharedObject.getLocal('game').clear();
  SharedObject.getLocal('settings').clear();
  expect([level('settings'), level('game')]).toEqual([undefined, undefined]);
  visit('/race.html');
  expect([level('settings'), level('game')]).toEqual([undefined, 7]);
  expect([...entries.keys()]).toEqual(['settings', 'game', '/duel/index-game']);
  expect([entries.get('settings'), entries.get('game')]).toEqual([site, older]);
});
