/*
 * Checks the classes that work on or beside `ByteArray`: windows onto a parent's bytes, fields of
 * single bits, and the hex dump. In the arrays from `filled` each byte equals its index, so an
 * expected number also tells from where it was read.
 */
import { expect, test } from 'vitest';
import { BitArray } from './BitArray';
import { ByteArray } from './ByteArray';
import { SubByteArray } from './SubByteArray';
import { HexUtils } from './text/HexUtils';

const filled = (length: number): ByteArray => new ByteArray().__wrap(new Uint8Array(length).map((_, i) => i));

test('a window reads and writes its stretch of the parent', () => {
  const parent = filled(30);
  parent.endian = 'littleEndian';
  parent.position = 5;
  const window = new SubByteArray(parent, 10, 20);
  // Bytes 10 and 11, read in the parent's little-endian order, give 0x0b0a; then comes 12.
  expect([window.length, window.__get(0), window.readUnsignedShort(), window.readByte()]).toEqual([10, 10, 0x0b0a, 12]);
  expect([window.position, parent.position]).toEqual([3, 5]);
  window.writeByte(99);
  expect(parent.__get(13)).toBe(99);
  expect(new Uint8Array(window.buffer)).toEqual(parent.__data(10, 20));

  // A window onto a window: its bytes 4 and 5 are the parent's 14 and 15.
  const inner = new SubByteArray(window, 4, 6);
  const copy = new ByteArray();
  copy.writeBytes(inner);
  expect([...copy.__data()]).toEqual([14, 15]);
});

test('a window ends where it ends', () => {
  const parent = filled(30);
  const window = new SubByteArray(parent, 28, 4000);
  expect(window.length).toBe(2);
  expect(() => window.writeInt(1)).toThrow('out of bounds');
  expect(() => window.readInt()).toThrow('End of file');
  window.position = 2;
  expect(window.readMultiByte(0, 'utf-8')).toBeNull();
  // At the end `writeBytes` leaves the parent as it was, where `writeInt` throws.
  window.writeBytes(filled(4));
  expect([...parent.__data(27)]).toEqual([27, 28, 29]);
});

test('bit fields cross bytes, the highest bit first', () => {
  const bits = new BitArray();
  const fields = [
    [3, 5],
    [5, 1],
    [12, 0xabc],
    [32, 0xdeadbeef],
    [0, 9],
    [1, 1],
  ] as const;
  for (const [count, value] of fields) bits.writeBits(count, value);
  // The fields take 3 + 5 + 12 + 32 + 0 + 1 = 53 bits, so 3 zero bits fill up the seventh byte.
  // The first two, 101 and 00001, make 0xa1.
  expect([...bits.__data()]).toEqual([0xa1, 0xab, 0xcd, 0xea, 0xdb, 0xee, 0xf8]);
  expect(bits.bitsPending).toBe(3);
  bits.position = 0;
  bits.resetBitsPending();
  for (const [count, value] of fields) expect(bits.readBits(count)).toBe(count && value);
  // The second argument ends up above the bits read: 1 moved up by 3, with three zero bits below,
  // is 8.
  expect(bits.readBits(3, 1)).toBe(8);
  expect(() => bits.readBits(1)).toThrow('End of file');
});

for (const [signed, values, width] of [
  [false, [5, 2], 3],
  [false, [0], 0],
  [true, [3], 3],
  [true, [-4, 3], 3],
  [true, [0, 0], 0],
  [true, [-1, 0], 1],
  [true, [-0.4, 65536.5], 18],
] as const)
  test(`${values.join(' and ')} fit into ${width} bits, ${signed ? 'signed' : 'unsigned'}`, () => {
    // Signed values need room for the sign: 3 takes 3 bits as 011, and 65536.5 takes 17 for its
    // whole part and one more.
    expect(new BitArray().calculateMaxBits(signed, values)).toBe(width);
  });

test('a hex dump aligns its text column', () => {
  const bytes = filled(17);
  bytes.__set(16, 0x41);
  expect(HexUtils.dumpByteArray(bytes)).toBe(
    '00000000  00 01 02 03  04 05 06 07  08 09 0a 0b  0c 0d 0e 0f  ................\n' +
      `00000010  41 ${' '.repeat(49)}A\n`,
  );
  expect(() => HexUtils.dumpByteArray(bytes, 5, 3)).toThrow('End Index Is Out of Bounds');
  expect(() => HexUtils.dumpByteArray(bytes, 18)).toThrow('Start Index Is Out of Bounds');
});
