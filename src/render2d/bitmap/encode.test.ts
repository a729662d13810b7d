/*
 * Encodes a tiny bitmap with each options class, decodes the file and compares its signature, its
 * size and one pixel. Two more tests cover the size of JPEG files at two qualities and input that
 * gives no file. The codecs have to be ready first, which `beforeAll` waits for.
 */
import { beforeAll, expect, test } from 'vitest';
import { Rectangle } from '../../core/geom/Rectangle';
import { ByteArray } from '../../core/utils/ByteArray';
import { decodeImage } from '../../kernel/codec/image';
import { codecReady } from '../../kernel/codec/start';
import { BitmapData } from './BitmapData';
import { JPEGEncoderOptions, JPEGXREncoderOptions, PNGEncoderOptions } from './encoderOptions';

beforeAll(codecReady);

const bitmap = new BitmapData(3, 2, true, 0x80ff0000);
bitmap.setPixel32(2, 1, 0xff00ff00);

// For JPEG the tolerance of 255 admits every byte, so there the signature and the size decide.
test.each([
  ['PNG', new PNGEncoderOptions(true), [0x89, 0x50], 2],
  ['JPEG', new JPEGEncoderOptions(100), [0xff, 0xd8], 255],
  ['JPEG XR', new JPEGXREncoderOptions(1), [0x49, 0x49], 2],
])('%s files hold the whole bitmap', (_, options, signature, tolerance) => {
  const bytes = new ByteArray();
  // The rectangle makes no difference.
  expect(bitmap.encode(new Rectangle(1, 1, 1, 1), options, bytes)).toBe(bytes);
  expect([...bytes.__data(0, 2)]).toEqual(signature);
  const { width, height, pixels } = decodeImage(bytes.__data())!;
  expect([width, height]).toEqual([3, 2]);
  // Pixel 5 is (2, 1) in rows of 3, the opaque green one.
  for (const [i, value] of [0, 255, 0, 255].entries())
    expect(Math.abs(pixels[4 * 5 + i]! - value)).toBeLessThanOrEqual(tolerance);
});

test('a lower quality gives a smaller file', () => {
  const picture = new BitmapData(64, 64, false);
  // Neighbours get colours far apart, detail that a low quality drops.
  for (let i = 0; i < 4096; i++) picture.setPixel(i % 64, i >> 6, (i * 40503) & 0xffffff);
  const size = (quality: uint): uint => picture.encode(picture.rect, new JPEGEncoderOptions(quality))!.length;
  expect(size(20)).toBeLessThan(size(90) / 2);
});

test('unknown options and disposed bitmaps', () => {
  expect(bitmap.encode(bitmap.rect, {})).toBeNull();
  const gone = new BitmapData(1, 1);
  gone.dispose();
  expect(() => gone.encode(gone.rect, new PNGEncoderOptions())).toThrow(/^Invalid BitmapData\.$/);
});
