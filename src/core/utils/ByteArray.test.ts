/*
 * Checks `ByteArray` through the exact bytes it stores: numbers in both byte orders, growth of the
 * storage, copies, texts in several character sets and access by index. Most tests fill an array,
 * compare its data as hex, then rewind and read it back.
 */
import { expect, test } from 'vitest';
import { RangeError } from '../../kernel/errors';
import { EOFError } from '../errors/EOFError';
import { ByteArray } from './ByteArray';

/**
 * The array holds a copy of the bytes, with the position at 0.
 */
const filled = (...bytes: number[]): ByteArray => new ByteArray().__fromSubUint8Array(new Uint8Array(bytes));
const hex = (array: ByteArray): string =>
  Array.from(array.__data(), byte => byte.toString(16).padStart(2, '0')).join(' ');

/**
 * Each row holds the ending of the method names, a value, and its bytes in big and little endian.
 * The values survive the round trip exactly; 1.5, for one, fits a 32-bit float without rounding.
 */
const numbers = [
  ['Byte', -2, 'fe', 'fe'],
  ['Short', -2, 'ff fe', 'fe ff'],
  ['Int', -2, 'ff ff ff fe', 'fe ff ff ff'],
  ['UnsignedInt', 0x80000001, '80 00 00 01', '01 00 00 80'],
  ['Float', 1.5, '3f c0 00 00', '00 00 c0 3f'],
  ['Double', -1.1, 'bf f1 99 99 99 99 99 9a', '9a 99 99 99 99 99 f1 bf'],
] as const;
for (const [name, value, big, little] of numbers)
  for (const [endian, expected] of [
    ['bigEndian', big],
    ['littleEndian', little],
  ] as const)
    test(`${name} in ${endian}`, () => {
      const array = new ByteArray();
      array.endian = endian;
      array[`write${name}`](value);
      expect(hex(array)).toBe(expected);
      array.position = 0;
      expect(array[`read${name}`]()).toBe(value);
      // The first read left the position at the end, so the same read now finds no bytes.
      expect(() => array[`read${name}`]()).toThrow(EOFError);
    });

test('unsigned reads keep the top bit', () => {
  const array = filled(0xff, 0xff, 0xfe);
  expect([array.readUnsignedByte(), array.readUnsignedShort()]).toEqual([0xff, 0xfffe]);
});

test('storage grows by doubling, a fixed array to the byte', () => {
  const capacity = (array: ByteArray): number => array.buffer.byteLength;
  const growing = new ByteArray();
  growing.__setLength(1);
  expect(capacity(growing)).toBe(ByteArray.DEFAULT_ARRAY_BUFFER_LENGTH);
  // The storage of 8 bytes doubles until 100 fit: 16, 32, 64, 128.
  growing.__fromSubUint8Array(new Uint8Array(8)).__setLength(100);
  expect(capacity(growing)).toBe(128);

  const fixed = new ByteArray().__fixed(true);
  for (const length of [5, 6]) {
    fixed.__setLength(length);
    expect(capacity(fixed)).toBe(length);
  }
  fixed.clear();
  expect([fixed.length, capacity(fixed)]).toEqual([0, 0]);
});

test('bytes cut off stay for the runtime, but scripts find zeros', () => {
  const array = filled(1, 2, 3, 4);
  // `__setLength` moves only the end, so 2, 3 and 4 come back. The `length` setter below clears
  // what it uncovers.
  array.__setLength(1);
  array.__setLength(4);
  expect(hex(array)).toBe('01 02 03 04');
  array.length = 1;
  array.length = 3;
  expect(hex(array)).toBe('01 00 00');
  array.length = 1;
  // Writing behind the end leaves a gap at 1 and 2, which is cleared because old bytes may lie
  // there.
  array.position = 3;
  array.writeByte(9);
  expect(hex(array)).toBe('01 00 00 09');
});

test('copies between arrays, an array and itself included', () => {
  const source = filled(1, 2, 3, 4);
  const target = filled(9, 9);
  source.position = 1;
  // Length 0 means all that is left, here three bytes. The target grows to 4 bytes and keeps its
  // position.
  source.readBytes(target, 1);
  expect([hex(target), target.position, source.bytesAvailable]).toEqual(['09 02 03 04', 0, 0]);
  target.position = 4;
  // Of the 100 bytes asked for, only the two from offset 2 on exist, so 03 04 is appended.
  target.writeBytes(target, 2, 100);
  expect(hex(target)).toBe('09 02 03 04 03 04');
  expect(() => source.readBytes(target, 0, 1)).toThrow(EOFError);
});

/**
 * An unknown character set falls back to UTF-8, as the last row shows.
 */
const texts = [
  ['ascii', 'utf-8', '61 73 63 69 69'],
  ['é€😀', 'utf-8', 'c3 a9 e2 82 ac f0 9f 98 80'],
  ['é', 'iso-8859-1', 'e9'],
  ['Жук', 'windows-1251', 'c6 f3 ea'],
  ['a日本', 'shift_jis', '61 93 fa 96 7b'],
  ['日本', 'euc-jp', 'c6 fc cb dc'],
  ['中文', 'gb2312', 'd6 d0 ce c4'],
  ['ÿ中', 'gb18030', '81 30 8b 37 d6 d0'],
  ['中', 'big5', 'a4 a4'],
  ['한', 'euc-kr', 'c7 d1'],
  ['a😀', 'unicode', '61 00 3d d8 00 de'],
  ['é', 'no-such-set', 'c3 a9'],
] as const;
for (const [text, charSet, expected] of texts)
  test(`"${text}" in ${charSet}`, () => {
    const array = new ByteArray();
    array.writeMultiByte(text, charSet);
    expect(hex(array)).toBe(expected);
    array.position = 0;
    expect(array.readMultiByte(array.length, charSet)).toBe(text);
  });

test('short and long UTF-8 texts agree with the platform', () => {
  // The two lone surrogates cannot be encoded; each becomes U+FFFD, three bytes.
  const piece = 'aé€😀\ud800!\udc00';
  for (const text of [piece, piece.repeat(50), '']) {
    const array = new ByteArray();
    array.writeUTF(text);
    // Skips the two bytes of the length that `writeUTF` puts first; they also limit a text to
    // 65535 bytes.
    expect(array.__data(2)).toEqual(new TextEncoder().encode(text));
    array.position = 0;
    expect(array.readUTF()).toBe(new TextDecoder().decode(new TextEncoder().encode(text)));
  }
  expect(() => new ByteArray().writeUTF('x'.repeat(65536))).toThrow(RangeError);
  expect(String(filled(0xfe, 0xff, 0, 0x61))).toBe('a');
});

test('access by index does not move the position', () => {
  const array = filled(1, 2);
  // The index arrives as text and lies behind the end: the array grows to 4 bytes, and 0x1ff is
  // cut to 0xff.
  array.__set('3' as any, 0x1ff);
  expect([hex(array), array.position, array.__get(3), array.__get(4), array.__has(4)]).toEqual([
    '01 02 00 ff',
    0,
    255,
    undefined,
    false,
  ]);
});
