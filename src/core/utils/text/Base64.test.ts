/*
 * Checks both directions of Base64 for every length of the last group, and where decoding stops.
 */
import { expect, test } from 'vitest';
import { ByteArray } from '../ByteArray';
import { Base64 } from './Base64';

const cases: [bytes: number[], text: string][] = [
  [[], ''],
  [[0xfb], '+w=='],
  [[0xfb, 0xff], '+/8='],
  [[0xfb, 0xff, 0], '+/8A'],
];
for (const [bytes, text] of cases)
  test(`Base64 "${text}"`, () => {
    expect(Base64.encode(new ByteArray().__fromSubUint8Array(new Uint8Array(bytes)))).toBe(text);
    const decoded = Base64.decode(text);
    expect([[...decoded.__data()], decoded.position]).toEqual([bytes, 0]);
  });

test('Base64 ends at the first foreign character', () => {
  // Padding may be missing: six characters carry 36 bits, which give four whole bytes. A padding
  // sign ends the data, even in front.
  for (const [text, length] of [
    ['AAAA\nAAAA', 3],
    ['AAAAAé', 3],
    ['AAAAAA', 4],
    ['=AAA', 0],
    ['AA==AAAA', 1],
  ] as const)
    expect([text, Base64.decode(text).length]).toEqual([text, length]);
});
