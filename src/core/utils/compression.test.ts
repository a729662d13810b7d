/*
 * Takes one repetitive text of 1200 bytes through the codecs of `ByteArray`, with failures and
 * copies to codec memory. The codecs must be ready before the first test, which `beforeAll` waits
 * for.
 */
import { beforeAll, expect, test } from 'vitest';
import { ASM } from '../../kernel/codec/ASM';
import { ASMMemOwner } from '../../kernel/codec/ASMMemOwner';
import { codecReady } from '../../kernel/codec/start';
import { IOError } from '../errors/IOError';
import { ByteArray } from './ByteArray';

beforeAll(codecReady);

const text = 'for whom the bell tolls '.repeat(50);
const textBytes = (): ByteArray => {
  const bytes = new ByteArray();
  bytes.writeUTFBytes(text);
  return bytes;
};

for (const algorithm of ['zlib', 'deflate', 'lzma'])
  test(`${algorithm} and back`, () => {
    const bytes = textBytes();
    bytes.compress(algorithm);
    expect(bytes.length).toBeLessThan(100);
    // After compressing, the position is at the end; after uncompressing it is back at 0.
    expect(bytes.position).toBe(bytes.length);
    bytes.uncompress(algorithm);
    expect([String(bytes), bytes.position]).toEqual([text, 0]);
  });

test('what cannot be decompressed stays, with an error', () => {
  const bytes = textBytes();
  for (const algorithm of ['zlib', 'deflate', 'lzma', 'rar']) {
    expect(() => bytes.uncompress(algorithm)).toThrow(IOError);
    expect([String(bytes), bytes.position]).toEqual([text, 0]);
  }
  new ByteArray().uncompress();
  // An unknown algorithm is an error for `uncompress`, but leaves `compress` without effect.
  bytes.compress('rar');
  expect(String(bytes)).toBe(text);
});

test('the runtime copies to and from the memory of the codecs', () => {
  const bytes = textBytes();
  bytes.position = 4;
  const address = ASM.getBuffer(bytes.length, ASMMemOwner.OWNER_TMP);
  // Copying starts at the position, 4, where `whom` begins, and does not move it.
  bytes.__readBytesToCPPMem(address);
  expect(String(new ByteArray().__fromCPPMem(address, 4))).toBe('whom');
  expect(bytes.position).toBe(4);
  ASM.freeBuffer(address);
});
