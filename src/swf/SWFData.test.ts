import { beforeAll, describe, expect, test } from 'vitest';
import { codecReady } from '../kernel/codec/start';
import { bitmap, linear, radial } from './author/styles';
import { SWFColorTransform, SWFColorTransformWithAlpha } from './data/colorTransforms';
import { SWFMatrix } from './data/SWFMatrix';
import { SWFRectangle } from './data/SWFRectangle';
import { SWFData } from './SWFData';

beforeAll(codecReady);

const written = (write: (data: SWFData) => void): string => {
  const data = new SWFData();
  write(data);
  return [...data.__data()].map(byte => byte.toString(16).padStart(2, '0')).join(' ');
};
const reader = (...bytes: number[]): SWFData => {
  const data = new SWFData();
  data.__write(Uint8Array.from(bytes));
  data.position = 0;
  return data;
};
const matrix = (a: number, b: number, c: number, d: number, tx: number, ty: number): SWFMatrix =>
  new SWFMatrix().__setTo(a, b, c, d, tx, ty);
const color = <C extends SWFColorTransform>(record: C, members: Partial<C>): C => Object.assign(record, members);

test.each<[string, (data: SWFData) => void, string]>([
  ['a short header', data => data.writeTagHeader(2, 62), 'be 00'],
  ['a long header', data => data.writeTagHeader(2, 63), 'bf 00 3f 00 00 00'],
  ['a header that must be long', data => data.writeTagHeader(2, 10, true), 'bf 00 0a 00 00 00'],
  ['a number in groups of seven bits', data => data.writeEncodedU32(0xffffffff), 'ff ff ff ff 0f'],
  ['bit fields, then a byte', data => (data.writeUB(3, 5), data.writeUI8(1)), 'a0 01'],
  ['fixed points', data => (data.writeFIXED(-1.5), data.writeFIXED8(-1.5)), '00 80 fe ff 80 fe'],
  ['a half', data => data.writeFLOAT16(-1.5), '00 be'],
  ['the identity', data => data.writeMATRIX(matrix(1, 0, 0, 1, 0, 0)), '00'],
  // 1 00001 0 0, 0 00000: a scale of one bit, no rotation, no translation.
  ['a matrix of zeros', data => data.writeMATRIX(matrix(0, 0, 0, 0, 0, 0)), '84 00'],
  ['a translation in twips', data => data.writeMATRIX(matrix(1, 0, 0, 1, -2, 3)), '0f 61 e0'],
  ['a translation of -1 twip', data => data.writeMATRIX(matrix(1, 0, 0, 1, -0.05, 0)), '03 00'],
  ['an empty box', data => data.writeRECT(new SWFRectangle().__setTwips(0, 0, 0, 0)), '00'],
  ['a colour transform that says nothing', data => data.writeCXFORM(new SWFColorTransform()), '00'],
  ['the same with alpha', data => data.writeCXFORMWITHALPHA(new SWFColorTransformWithAlpha()), '04'],
])('%s', (_, write, hex) => expect(written(write)).toBe(hex));

test.each<(data: SWFData) => void>([
  data => data.writeUI8(256),
  data => data.writeUI16(65536),
  data => data.writeUI16(undefined as never),
  data => data.writeSI16(32768),
  data => data.writeUB(3, 8),
  data => data.writeSB(3, 4),
  data => data.writeSB(0, 1),
  data => data.writeFIXED8(128),
  data => data.writeString('a\0b'),
])('%s is refused', write => {
  const data = new SWFData();
  expect(() => write(data)).toThrow(/does not fit|cannot hold/);
  expect(data.length).toBe(0);
});

test('colour terms are stored in 256ths, cut off', () => {
  const transform = color(new SWFColorTransform(), { redMultiplier: 0.999, greenMultiplier: -0.5, hasMultTerms: true });
  const data = new SWFData();
  data.writeCXFORM(transform);
  data.position = 0;
  const back = data.readCXFORM();
  expect([back.redMultiplier, back.greenMultiplier, back.blueMultiplier]).toEqual([255 / 256, -0.5, 1]);
  expect([back.hasMultTerms, back.isIdentical()]).toEqual([true, false]);
});

test('a box in twips is a box in pixels', () => {
  // 00110 and four fields of six bits: -20, 30, 5, 15.
  const data = reader(0x35, 0x8f, 0x0a, 0x78);
  const { xmin, xmax, ymin, ymax, x, y, width, height } = data.readRECT();
  expect([xmin, xmax, ymin, ymax, x, y, width, height]).toEqual([-20, 30, 5, 15, -1, 0.25, 2.5, 0.5]);
});

test('a copy of a fill is written like the fill itself', () => {
  for (const fill of [
    radial([0, 0xff], [5, 5], 9, { focus: 0.5 }),
    linear([0, [0xff, 0.5]], [0, 0], [9, 9]),
    bitmap({ id: 5 }, { matrix: matrix(2, 0.3, 0, 2, 1, 1) }),
  ])
    expect(written(data => data.writeFILLSTYLE(fill.clone(), 3))).toBe(written(data => data.writeFILLSTYLE(fill, 3)));
});

test('texts end with a zero or with their tag', () => {
  const data = reader(0x61, 0x62, 0, 0x63, 0x64, 0);
  expect(data.readString()).toBe('ab');
  const outer = data.enterTag(1);
  expect([data.readString(), data.position]).toEqual(['c', 4]);
  data.tagEnd = outer;
  expect(data.readString()).toBe('d');
  expect(() => reader(0x61).readString()).toThrow('End of file');
});

test('a list ends where its tag has no room for its end', () => {
  const data = reader(0, 0, 0, 1, 2, 3);
  data.enterTag(3);
  expect(data.readCLIPACTIONRECORD(8)).toBeNull();
});

describe('whole movies', () => {
  const body = Uint8Array.from({ length: 500 }, (_, i) => i % 7);

  test('come back from zlib behind their first eight bytes', () => {
    const data = new SWFData();
    data.__write(new Uint8Array(8).fill(9));
    data.__write(body);
    data.position = 8;
    data.swfCompress('zlib');
    expect([data.length < 100, data.position]).toEqual([true, data.length]);
    data.position = 8;
    data.swfUncompress('zlib', 508);
    expect([data.position, data.length]).toEqual([8, 508]);
    expect(data.__data(8)).toEqual(body);
  });

  test('come back from LZMA, whose header lies apart', async () => {
    const { compress } = await import('../kernel/codec/compress');
    // The settings, the length in eight bytes and the stream.
    const packed = compress(body, 'lzma')!;
    const data = new SWFData();
    data.__write(new Uint8Array(12).fill(9));
    data.__write(packed.subarray(0, 5));
    data.__write(packed.subarray(13));
    data.position = 8;
    data.swfUncompress('lzma', 508);
    expect(data.__data(8)).toEqual(body);
    expect(() => data.swfCompress('lzma')).toThrow("Can't publish LZMA compressed SWFs");
    expect(() => data.swfUncompress('rar')).toThrow('Unknown compression method: rar');
  });
});
