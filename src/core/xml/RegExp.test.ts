/*
 * Checks how the RegExp subclass treats flags, blanks and named groups, and that the platform's
 * text methods still work with it. Patterns are built from texts, numbers and other patterns, then
 * run through exec, test or a method of String.
 */
import { expect, test } from 'vitest';
import { RegExp } from './RegExp';

test('blanks in the flags, and with "x" in the pattern, mean nothing', () => {
  const extended = new RegExp('a b', ' g\nix ');
  expect([extended.source, extended.global, extended.ignoreCase, extended.extended]).toEqual(['a b', true, true, true]);
  expect([extended.test('xAB'), String(extended)]).toEqual([true, '/ab/gix']);
  expect(new RegExp('a b', 's').dotall).toBe(true);
  // Only the first "x" is taken out, so the platform meets the second one and refuses it.
  expect(() => new RegExp('a', 'xx')).toThrow();
});

test('named groups are properties of the match', () => {
  const match: any = new RegExp('(?P<year>\\d+)(?P<rest>-\\d+)?(?P<length>x)?').exec('in 2024');
  // The group named length is not copied, so length stays 4: the whole match and three groups.
  expect([match.year, match.rest, match.index, match.length]).toEqual(['2024', '', 3, 4]);
});

test('one made from another', () => {
  const first = new RegExp('a b', 'gx');
  const second = new RegExp(first, '');
  expect([String(second), second.source]).toEqual(['/ab/gx', 'a b']);
  expect(String(new RegExp(/a/i))).toBe('/a/i');
  expect(() => new RegExp(first, 'g')).toThrow('Cannot supply flags when constructing one RegExp from another.');
  expect(new RegExp(5).exec('abc')!.index).toBe(0);
});

test('texts take them', () => {
  const pattern = new RegExp('(?P<letter> [a-c] )', 'gx');
  expect('1a2b3'.replace(pattern, '<$1>')).toBe('1<a>2<b>3');
  expect('1a2b3'.replace(pattern, found => found.toUpperCase())).toBe('1A2B3');
  expect(['1a2b3'.match(pattern), '1a2b3'.search(pattern)]).toEqual([['a', 'b'], 1]);
  expect('1,2;3'.split(new RegExp('[,;]'))).toEqual(['1', '2', '3']);
  const indexes: number[] = [];
  // The flag "g" makes exec go on from lastIndex, and the final null ends the loop.
  while (pattern.exec('1a2b3')) indexes.push(pattern.lastIndex);
  expect(indexes).toEqual([2, 4]);
});
