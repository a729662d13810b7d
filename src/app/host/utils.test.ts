import { describe, expect, test, vi } from 'vitest';
import { getAbsoluteURL, getDomain, getHostName, getRelativeURL } from '../../kernel/addresses';
import { Base64, Base64ASM } from './Base64';
import { EReg } from './EReg';
import { MapSimple } from './MapSimple';
import { forbiddenCharacters } from '../../core/utils/text/restriction';

test('a simple map finds keys that are loosely equal, and keeps their places', () => {
  const map = new MapSimple();
  map.set(1, 'a');
  map.set(undefined, 'b');
  map.set('1', 'c');
  expect([map.get('1'), map.get(null), map.has({}), map.get('x')]).toEqual(['c', 'b', false, undefined]);
  expect([map.keys, map.values]).toEqual([
    [1, undefined],
    ['c', 'b'],
  ]);
  expect([map.delete(2), map.delete('1'), map.keys]).toEqual([false, true, [undefined]]);
});

describe('EReg', () => {
  test('tells what it has matched, and throws when it has nothing to tell', () => {
    const word = new EReg('a(b)?');
    expect(() => word.matchedLeft()).toThrow('No string matched');
    expect(word.match('xacd')).toBe(true);
    expect([word.matched(0), word.matched(1), word.matchedLeft(), word.matchedRight()]).toEqual([
      'a',
      undefined,
      'x',
      'cd',
    ]);
    expect(() => word.matched(2)).toThrow('EReg::matched');
  });

  test.each(['', 'g'])('with flags "%s" positions refer to the whole text', flags => {
    const a = new EReg('a', flags);
    expect([a.matchSub('xxabxa', 2), a.matchedPos(), a.matchedLeft()]).toEqual([true, { pos: 2, len: 1 }, 'xx']);
    expect([a.matchSub('xxabxa', 3, 2), a.matchSub('xxabxa', 3, 3), a.matchedRight()]).toEqual([false, true, '']);
  });

  test.each([
    [',', 'g', 'a,b,,c', ['a', 'b', '', 'c']],
    [',', '', 'a,b,,c', ['a', 'b,,c']],
    ['(x)', 'g', '#__delim__#x1', ['#__delim__#', '1']],
    ['x', '', 'abc', ['abc']],
  ])('splits at /%s/%s: %s', (pattern, flags, text, pieces) =>
    expect(new EReg(pattern, flags).split(text)).toEqual(pieces),
  );

  test.each([
    ['x*', 'g', 'ab', '-a-b'],
    ['\\d', 'g', 'a1b22', 'a-b--'],
    ['\\d', '', 'a1b2', 'a-b2'],
    ['\\d', '', 'ab', 'ab'],
  ])('maps /%s/%s over %s', (pattern, flags, text, mapped) =>
    expect(new EReg(pattern, flags).map(text, () => '-')).toBe(mapped),
  );

  test('escapes what a pattern would read', () => {
    const text = '.*+?^${}()|[]\\';
    expect(new EReg(`^${EReg.escape(text)}$`).match(text)).toBe(true);
  });
});

test('Base64 never writes beyond the room that it is given', () => {
  expect([...Base64.decode('QUJD')]).toEqual([65, 66, 67]);
  expect([...Base64.decode('QUI=')]).toEqual([65, 66]);
  expect([...Base64.decode('=')]).toEqual([]);
  const memory = new Uint8Array(8).fill(9);
  expect([Base64ASM.decode('QUI=', memory, 2, 2), memory[2]]).toEqual([false, 9]);
  expect([Base64ASM.decode('QUI=', memory, 2, 3), ...memory]).toEqual([true, 9, 9, 65, 66, 0, 9, 9, 9]);
  // Five characters begin a second group, of which one byte has room.
  expect([Base64ASM.decode('QUJDR', memory, 0, 4), ...memory.subarray(0, 5)]).toEqual([true, 65, 66, 67, 68, 0]);
});

test.each([
  ['https://www2.play.example.com:8080/a', 'play.example.com', 'example.com'],
  ['http://a.b.example.co.uk/', 'a.b.example.co.uk', 'example.co.uk'],
  ['http://localhost/x', 'localhost', 'localhost'],
  ['file:///home/a.html', 'localhost', 'localhost'],
  ['a/b.txt', null, null],
  [5, null, null],
])('the host and domain of %s', (url, host, domain) =>
  expect([getHostName(url), getDomain(url)]).toEqual([host, domain]),
);

test('addresses are relative to the page', () => {
  vi.stubGlobal('document', { baseURI: 'https://example.com/game/index.html?a=1' });
  expect(getAbsoluteURL('a/b.swf')).toBe('https://example.com/game/a/b.swf');
  expect(getRelativeURL('https://example.com/game/a/b.swf')).toBe('a/b.swf');
  expect([getRelativeURL('https://example.org/a'), getAbsoluteURL('')]).toEqual(['https://example.org/a', '']);
  vi.unstubAllGlobals();
});

test.each([
  ['0-9', 'a1b2', '12'],
  ['^0-9', 'a1b2', 'ab'],
  ['a-z^q', 'quiz', 'uiz'],
  ['', 'a1', 'a1'],
  ['a\\-c\\]\\\\', 'abc-]\\^', 'ac-]\\'],
  ['[]', 'a[]', '[]'],
  ['\\^a', '^ab', '^a'],
  ['z-aA', 'zmaA', 'A'],
  ['z-a', 'zm', 'zm'],
  ['a^', 'a^b', 'a^'],
  ['😀-😂', '😀x😁', '😀😁'],
])('the restriction %s makes of %s', (restrict, text, allowed) => {
  const forbidden = forbiddenCharacters(restrict);
  expect(forbidden ? text.replace(forbidden, '') : text).toBe(allowed);
});
