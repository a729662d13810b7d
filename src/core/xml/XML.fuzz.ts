/*
 * Feeds the XML class with random trees, random scraps of markup and very long texts. Trees are
 * written and read back to compare, scraps must be read or refused with one known error, and long
 * texts must finish within a time limit. The random source is seeded anew for each run, and the
 * seed stands in the failure message so that the case can be repeated.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { TypeError } from '../../kernel/errors';
import { Random } from '../utils/Random';
import { QName } from './QName';
import { XML } from './XML';

const RUNS = 20_000;
const pick = <T>(list: readonly T[]): T => list[Random.range(0, list.length - 1)]!;

// The settings belong to the class and outlive a test. Reading must drop nothing and writing must
// add no blanks, or the comparison of both sides would fail.
beforeEach(() =>
  XML.setSettings({
    ignoreWhitespace: false,
    ignoreComments: false,
    ignoreProcessingInstructions: false,
    prettyPrinting: false,
  }),
);
afterEach(() =>
  XML.setSettings({
    ignoreWhitespace: true,
    ignoreComments: true,
    ignoreProcessingInstructions: true,
    prettyPrinting: true,
  }),
);

/**
 * These pieces have a meaning to a parser or writer: markup, ends of sections, quotes, line
 * breaks, a surrogate pair. "$1$&" would be expanded if it were ever used as a replacement text.
 */
const TEXTS = ['x', ' ', '<b>', '&amp;', ']]>', '"', "'", '\n\t', '\r', '😀', '\u0001', '--', '{}$1$&'];
/**
 * "__proto__" and "constructor" exist on plain objects, and "name" is also a method of nodes.
 */
const NAMES = ['a', 'b', 'é', '__proto__', 'constructor', 'name', 'x-1.y'];
const URIS = ['', '', 'u', 'v'];
const PREFIXES = [null, 'p', 'q'];

const text = (): string => Array.from({ length: Random.range(0, 4) }, () => pick(TEXTS)).join('');
function name(): QName {
  const result = new QName(pick(URIS), pick(NAMES));
  // A prefix needs a URI to stand for, so names without a namespace get none.
  if (result.uri) result.prefix = pick(PREFIXES);
  return result;
}

function tree(depth: number): XML {
  const element = XML.__element(name(), '');
  for (let i = Random.range(0, 2); i > 0; i--) element.__setAttribute(pick(NAMES), text());
  // Depth 0 gives no children, which ends the recursion: tree(3) is at most four elements deep.
  for (let i = depth && Random.range(0, 4); i > 0; i--) {
    const value = text();
    // The choice is among functions, so only the chosen child is built. Without ">" a text such as
    // "]]>" cannot close its comment or CDATA section early, and the "x" keeps the section from
    // being empty.
    const child = pick([
      () => tree(depth - 1),
      () => XML.__make('text', null, value),
      () => XML.__make('comment', null, value.replace(/[>\r]/g, '')),
      () => XML.__make('text', null, `<![CDATA[${value.replace(/[>\r]/g, '')}x]]>`),
    ])();
    element.insertChildBefore(null, child);
  }
  // Neighbouring texts are joined, since a reader would see them as one.
  return element.normalize();
}

test('what is written reads back the same', () => {
  for (let seed = 1; seed <= RUNS; seed++) {
    Random.seed(seed);
    const written = tree(3);
    const markup = written.toXMLString();
    const read = new XML(markup);
    // For simple content toString gives the text alone, so the length of the markup covers the
    // tags and attributes.
    expect(read.toXMLString().length, `seed ${seed}: ${markup}`).toBe(markup.length);
    expect(read.toString(), `seed ${seed}: ${markup}`).toBe(written.toString());
  }
});

/**
 * The list is split at blanks, so a dot stands for a blank within a piece and is turned back
 * afterwards.
 */
const PIECES =
  `< > </ /> <a <a> </a> <p:b·xmlns:p="u"> ·x="1" =" ' " & &lt; &#x41; ; <!-- --> <![CDATA[ ]]> <? ?> <?xml·version="1.0"?> <!DOCTYPE [ ] · text \0`
    .split(' ')
    .map(piece => piece.replace(/·/g, ' '));

test('any text is read or refused, and soon', () => {
  for (let seed = 1; seed <= RUNS * 5; seed++) {
    Random.seed(seed);
    const source = Array.from({ length: Random.range(1, 15) }, () => pick(PIECES)).join('');
    const start = performance.now();
    try {
      // What is accepted is written as something that is accepted again.
      const markup = new XML(source).toXMLString();
      // Other results are plain text and are not read a second time.
      if (markup.startsWith('<')) new XML(markup);
    } catch (error) {
      expect(error, `seed ${seed}: ${source}`).toBeInstanceOf(TypeError);
      expect((error as TypeError).errorID, `seed ${seed}: ${source}`).toBe(1090);
    }
    expect(performance.now() - start, `seed ${seed}: ${source}`).toBeLessThan(500);
  }
});

test('long texts take time in proportion', () => {
  const LENGTH = 300_000;
  for (const [start, part, end] of [
    ['<a>', '<b/>', '</a>'],
    ['<a', ' ', '/>'],
    ['<a>', '&lt;', '</a>'],
    ['<a>', ']]', '</a>'],
    ['<!DOCTYPE a ', '"<!--"', '><a/>'],
    ['<!DOCTYPE a [', '<!--', ''],
    ['<!--', '--', ''],
    ['<a>', ' ', ''],
    ['<a b="', ' ', ''],
    ['', '<![CDATA[', ''],
    ['<?xml ', ' version', '?><a/>'],
  ] as const) {
    // The repeat count is cut to a whole number: "<b/>" comes 75,000 times, "<![CDATA[" 33,333
    // times.
    const source = start + part.repeat(LENGTH / part.length) + end;
    const begin = performance.now();
    try {
      // Both success and refusal will do here; what counts is the time.
      new XML(source).toXMLString();
    } catch (error) {
      expect(error).toBeInstanceOf(TypeError);
    }
    expect(performance.now() - begin, `${start}${part} … ${end}`).toBeLessThan(3000);
  }
});
