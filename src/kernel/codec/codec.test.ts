/*
 * Puts the codec module through the same tests in each of its forms: packed data, pictures, fonts,
 * video and the allocator. beforeAll starts a form once, so its tests share one heap, and some
 * note heapUsageSize first and expect the same number at the end. Inputs reach the module through
 * withBlock; results are compared with pictures computed from Paint functions, with fixed values
 * and snapshots, or with the input itself. The table at the end needs no running module.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { ASM } from './ASM';
import { ASMMemOwner } from './ASMMemOwner';
import { compress, uncompress, type Packing } from './compress';
import { wasmAvailable } from './forms';
import { decodeImage, encodeImage } from './image';
import { ModuleCPP } from './ModuleCPP';
import { fixtures, forms, mixedBytes, videoFile, videoFrame } from './testing/fixtures';
import { withBlock } from './withBlock';

const { OWNER_FONT, OWNER_IMAGE, OWNER_TMP, OWNER_VIDEO } = ASMMemOwner;
const packings: Packing[] = ['zlib', 'deflate', 'lzma'];

/**
 * Neither side is a multiple of 8, so JPEG's blocks are cut at the right and lower edges.
 */
const WIDTH = 31;
const HEIGHT = 23;
type Paint = (x: number, y: number) => number[];
/**
 * Stays within a byte up to the last pixel: 30 * 8 = 240 and 22 * 10 = 220.
 */
const smooth: Paint = (x, y) => [x * 8, y * 10, 128, 255];
/**
 * Tiles of 4 by 4 pixels share a colour, which leaves 8 * 6 = 48 colours, few enough for a palette
 * of 256.
 */
const steps: Paint = (x, y) => smooth(x - (x % 4), y - (y % 4));
/**
 * Only the index counts, as the array's own values wrap at 256: i = 32 is x 1, y 1 and fills bytes
 * 128 to 131. Storing cuts fractions off.
 */
const draw = (paint: Paint): Uint8Array =>
  Uint8Array.from({ length: WIDTH * HEIGHT }, (_, i) => i).reduce(
    (pixels, _, i) => {
      pixels.set(paint(i % WIDTH, Math.floor(i / WIDTH)), i * 4);
      return pixels;
    },
    new Uint8Array(WIDTH * HEIGHT * 4),
  );

/** The largest difference of a colour or alpha byte. */
const difference = (a: Uint8Array, b: Uint8Array): number =>
  a.length === b.length ? a.reduce((most, byte, i) => Math.max(most, Math.abs(byte - b[i])), 0) : Infinity;

describe.each(Object.keys(forms))('%s form', name => {
  beforeAll(async () => ModuleCPP.__start(await forms[name]()));

  test.each(packings)('%s gives back a mebibyte and reads in spite of wrong hints', packing => {
    const bytes = mixedBytes(1 << 20);
    const packed = compress(bytes, packing)!;
    expect(packed.length).toBeLessThan(700_000);
    // No hint, the right one, one far too small and the largest uint must all lead to the same
    // bytes.
    for (const expected of [0, bytes.length, 10, 0xffffffff])
      expect(difference(uncompress(packed, packing, expected)!, bytes)).toBe(0);
    // Twenty bytes are more than zlib's checksum of four, so the data itself is cut, too.
    expect(uncompress(packed.subarray(0, -20), packing)).toBeNull();
    expect(uncompress(compress(new Uint8Array(), packing)!, packing)).toHaveLength(0);
  });

  test('zlib streams and raw deflate data are what others write and read', async () => {
    const bytes = mixedBytes(5000);
    const through = async (data: Uint8Array<ArrayBuffer>, stream: CompressionStream): Promise<Uint8Array> =>
      new Uint8Array(await new Response(new Blob([data]).stream().pipeThrough(stream)).arrayBuffer());
    // The streams use other names: their 'deflate' means data with zlib's header and checksum,
    // 'deflate-raw' the data alone.
    for (const [packing, format] of [
      ['zlib', 'deflate'],
      ['deflate', 'deflate-raw'],
    ] as const) {
      expect(await through(compress(bytes, packing)!, new DecompressionStream(format))).toEqual(bytes);
      expect(uncompress(await through(bytes, new CompressionStream(format)), packing)).toEqual(bytes);
    }
  });

  test('LZMA data of another program is read, with its length in the header or without', () => {
    const text = 'The quick brown fox. '.repeat(40);
    const file = fixtures['text.lzma'].slice();
    expect(new TextDecoder().decode(uncompress(file, 'lzma')!)).toBe(text);
    // Bytes 5 to 12 of the header hold the unpacked length, lowest byte first: 21 * 40 = 840 here.
    // The slice above keeps this write out of the shared fixture.
    new DataView(file.buffer).setBigUint64(5, BigInt(text.length), true);
    expect(new TextDecoder().decode(uncompress(file, 'lzma')!)).toBe(text);
  });

  test.each<[string, Paint, number]>([
    ['alpha.png', (x, y) => [...smooth(x, y).slice(0, 3), x * 8], 0],
    ['palette-interlaced.png', steps, 0],
    ['deep.png', smooth, 0],
    ['interlaced.gif', (x, y) => (x < 4 && y < 4 ? [0, 0, 0, 0] : steps(x, y)), 0],
    ['baseline.jpg', smooth, 3],
    ['progressive.jpg', smooth, 12],
    ['cmyk.jpg', smooth, 4],
    ['rgb.jxr', smooth, 0],
    ['alpha.jxr', (x, y) => [...smooth(x, y).slice(0, 3), x * 8], 0],
  ])('%s decodes to its pixels', (file, paint, tolerance) => {
    // Taken before the first decoding, so that the comparison at the end covers the good file and
    // the cut one: neither may leave a block behind.
    const used = ModuleCPP.heapUsageSize();
    const head = withBlock(fixtures[file], OWNER_IMAGE, (address, length) => ModuleCPP.decodeHead(address, length));
    expect(head).toEqual({ decodedHeadResult: true, width: WIDTH, height: HEIGHT });
    const image = decodeImage(fixtures[file])!;
    expect(image).toMatchObject({ width: WIDTH, height: HEIGHT });
    expect(difference(image.pixels, draw(paint))).toBeLessThanOrEqual(tolerance);

    // A file cut at 70 % must give null rather than the rows read so far.
    const cut = fixtures[file].slice(0, fixtures[file].length * 0.7);
    expect(decodeImage(cut)).toBeNull();
    expect(ModuleCPP.heapUsageSize()).toBe(used);
  });

  test('JPEG pictures of a movie decode with shared tables in front, or markers too many', () => {
    const file = fixtures['baseline.jpg'];
    const shared: number[] = [];
    const own: number[] = [];
    // Skips the start marker FF D8. A segment is a two-byte marker and a big-endian length that
    // counts itself but not the marker: a length of 67 moves on by 69. The loop ends at the start
    // of scan, FF DA, from where the rest is copied as it stands.
    let at = 2;
    for (; file[at + 1] !== 0xda; at += 2 + (file[at + 2] << 8) + file[at + 3]) {
      const segment = file.subarray(at, at + 2 + (file[at + 2] << 8) + file[at + 3]);
      // DB marks quantization tables and C4 Huffman tables; these move into a stream of their own
      // in front of the picture.
      (segment[1] === 0xdb || segment[1] === 0xc4 ? shared : own).push(...segment);
    }
    const start = [0xff, 0xd8];
    const end = [0xff, 0xd9];
    const joined = Uint8Array.from([...start, ...shared, ...end, ...start, ...own, ...file.subarray(at)]);
    const { pixels } = decodeImage(file)!;
    expect(decodeImage(joined)!.pixels).toEqual(pixels);
    // The file brings its own start marker, so an end and a second start stand in front of it
    // here.
    expect(decodeImage(Uint8Array.from([...end, ...start, ...file]))!.pixels).toEqual(pixels);
    // Start, tables and end alone, shared.length + 4 bytes, hold no picture.
    expect(decodeImage(joined.slice(0, shared.length + 4))).toBeNull();
  });

  test.each([
    ['PNG', 0, 0],
    ['JXR', 1, 0],
    ['JXR', 30, 16],
    ['JPEG', 95, 6],
  ] as const)('a bitmap encoded as %s (%i) loses its premultiplication and little else', (format, level, tolerance) => {
    const opaque = format === 'JPEG';
    // The left 16 columns get alpha 51, a fifth of 255; JPEG has no alpha and stays opaque.
    const alpha = (x: number): number => (opaque || x > 15 ? 255 : 51);
    // The alpha of 255 from smooth goes through the same formula and becomes alpha(x). At alpha
    // 51, blue 128 becomes 25.6, is stored as 25 and comes back as about 125, within the rounding
    // of 4.
    const stored = draw((x, y) => smooth(x, y).map(color => (color * alpha(x)) / 255));
    const image = decodeImage(encodeImage(format, stored, WIDTH, HEIGHT, level)!)!;
    const expected = draw((x, y) => [...smooth(x, y).slice(0, 3), alpha(x)]);
    // A fifth of a colour keeps only every fifth value.
    const rounding = opaque ? 0 : 4;
    expect(difference(image.pixels, expected)).toBeLessThanOrEqual(tolerance + rounding);
    // One column more asks for 32 * 23 * 4 = 2944 bytes where 2852 are given.
    expect(encodeImage(format, stored, WIDTH + 1, HEIGHT, level)).toBeNull();
  });

  test('an alpha plane is joined into decoded pixels', () => {
    const pixels = withBlock(draw(smooth), OWNER_IMAGE, (image, size) => {
      const plane = new Uint8Array(WIDTH * HEIGHT).fill(7);
      withBlock(plane, OWNER_IMAGE, (alpha, length) => ModuleCPP.imageAlphaJoin(image, size, alpha, length));
      // The join writes into the image's own block, so the pixels are copied out before withBlock
      // ends.
      return ModuleCPP.HEAPU8.slice(image, image + size);
    });
    expect(
      difference(
        pixels,
        draw((x, y) => [...smooth(x, y).slice(0, 3), 7]),
      ),
    ).toBe(0);
  });

  test('a TrueType face gives metrics, kerning and smooth glyphs under any matrix', () => {
    withBlock(fixtures['sans.ttf'], OWNER_FONT, file => {
      const font = new ModuleCPP.CPPFont(1);
      font.load(file);
      expect(font).toMatchObject({
        numGlyphs: 9,
        unitsPerEm: 2048,
        usWinAscent: 1854,
        usWinDescent: 434,
        advanceWidthMax: 2240,
        typoAscent: 1491,
        typoDescent: -431,
        typoLineGap: 307,
        underlinePos: -67,
        underlineThickness: 150,
        ySubscriptYSize: 1331,
        ySubscriptYOffset: 283,
        ySuperscriptYSize: 1331,
        ySuperscriptYOffset: 977,
        yStrikeoutSize: 102,
        yStrikeoutPosition: 530,
      });
      // In font units, with y pointing down from the baseline: the T reaches from -1409 to 0.
      const glyph = font.getGlyph(0x54);
      expect(glyph).toEqual({ found: true, index: 3, advanceWidth: 1251, leftSideBearing: 46, y1: -1409, y2: 0 });
      expect(font.getGlyph(0xe9)).toMatchObject({ found: true, y1: -1508, y2: 20 });
      expect(font.getGlyph(0x7a)).toMatchObject({ found: false, index: 0 });
      // An "o" after the "T" moves closer by 227 units, about 2.2 pixels at a size of 20.
      expect(font.kernAdvance(glyph.index, font.getGlyph(0x6f).index)).toBe(-227);

      // A "T" of 20 pixels: the bar spans the top, the stem the middle. Turned by a right angle it lies on its side.
      const scale = 20 / 2048;
      // Renders the glyph and turns it into text, one character per pixel. Its box gets a margin
      // of 2 pixels on each side, hence the 4 added here and the 2 passed on: 1409 units make 14
      // rows, 18 with the margins.
      const covered = (a: number, b: number, c: number, d: number): string[] => {
        const { x1, y1, x2, y2 } = font.getGlyphScaleMatrix(glyph.index, a, b, c, d);
        const width = x2 - x1 + 4;
        const height = y2 - y1 + 4;
        // The target is full of 99 beforehand; any of it left in the alpha would show as ':',
        // since ceil(99 / 85) is 2.
        return withBlock(new Uint8Array(width * height * 4).fill(99), OWNER_FONT, target => {
          const picture = font.renderGlyphMatrix(target, glyph.index, a, b, c, d, width, height, 2);
          const alpha = (x: number, y: number): number => ModuleCPP.HEAPU8[picture + (y * width + x) * 4 + 3];
          return Array.from({ length: height }, (_, y) =>
            Array.from({ length: width }, (__, x) => ' .:#'[Math.ceil(alpha(x, y) / 85)]).join(''),
          );
        });
      };
      expect(covered(scale, 0, 0, scale)).toMatchInlineSnapshot(`
        [
          "                ",
          "                ",
          "  :##########:  ",
          "  :##########:  ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "       ##.      ",
          "                ",
          "                ",
        ]
      `);
      // With b at half the scale the bar shrinks: its 12 pixels become 6 rows, while the height of
      // 14 becomes 14 columns.
      expect(covered(0, scale / 2, -scale, 0)).toMatchInlineSnapshot(`
        [
          "                  ",
          "                  ",
          "              ::  ",
          "              ##  ",
          "  ::::::::::::##  ",
          "  ::::::::::::##  ",
          "              ##  ",
          "              ##  ",
          "                  ",
          "                  ",
        ]
      `);
      // A picture of 2000 by 2000 takes 16 million bytes, but the target is the font file's block:
      // the answer is 0 instead of an address.
      expect(font.renderGlyphMatrix(file, glyph.index, 1, 0, 0, 1, 2000, 2000, 2)).toBe(0);
      font.delete();
    });
  });

  test.each([4, 5])('video frames of codec %i decode into luma, chromas and alpha', codec => {
    const decoder = new ModuleCPP.CPPVideoDecoderFFmpeg();
    expect(decoder.initWithData(codec)).toBe(0);
    // With alpha a second picture follows, whose luma is the alpha; the first bytes tell where.
    const frame = codec === 4 ? videoFrame : Uint8Array.from([0, 0, videoFrame.length, ...videoFrame, ...videoFrame]);
    // The offset's lowest byte alone is filled in, which holds as long as videoFrame is shorter
    // than 256 bytes.
    withBlock(frame, OWNER_VIDEO, (address, length) => {
      expect(decoder.pushFrameFromData(address, length)).toBe(0);
      expect(decoder.keyFrame).toBe(1);
      expect(decoder.decodeFrame()).toBe(0);
      decoder.popFrame();
      // After popFrame nothing is left to decode, which gives a negative number.
      expect(decoder.decodeFrame()).toBeLessThan(0);
    });
    expect([decoder.width, decoder.height]).toEqual([32, 16]);
    // Rows have room for 64 pixels while the picture has 32, so that writing beyond its width
    // would show.
    const stride = 64 * 4;
    const picture = withBlock(new Uint8Array(stride * 16), OWNER_VIDEO, (target, length) => {
      // A target one row short is refused, and the picture must still be there for the next call.
      expect(decoder.receiveFrame(target, stride * 15, stride)).toBeLessThan(0);
      expect(decoder.receiveFrame(target, length, stride)).toBe(0);
      return ModuleCPP.HEAPU8.slice(target, target + length);
    });
    const row = Array.from({ length: 33 }, (_, x) => [...picture.subarray(stride * 9 + x * 4, stride * 9 + x * 4 + 4)]);
    expect(row[32]).toEqual([0, 0, 0, 0]);
    // Codec 4 has no alpha and gives 255. For codec 5 the same frame went in as picture and as
    // alpha, so alpha equals luma.
    expect(row.slice(0, 32).map(([luma, , , alpha]) => alpha - (codec === 4 ? 255 : luma))).toEqual(Array(32).fill(0));
    expect(row.filter((_, x) => x % 8 === 0).map(([luma, cb, cr]) => [luma, cb, cr].join(' '))).toMatchInlineSnapshot(`
      [
        "128 255 255",
        "150 255 255",
        "149 255 54",
        "128 255 255",
        "0 0 0",
      ]
    `);
    decoder.delete();
  });

  test('a video file gives its size, its rate and its frames in turn', () => {
    withBlock(videoFile, OWNER_VIDEO, (file, length) => {
      const decoder = new ModuleCPP.CPPVideoDecoderFFmpeg();
      expect(decoder.initWithFile(file, length)).toBe(0);
      // The file crops 4 columns and 2 rows.
      expect(decoder).toMatchObject({ userCodecID: 4, width: 28, height: 14, fps: 25 });
      // The file holds three frames; the fourth push fails, and && then skips the decoding.
      const frames = [0, 1, 2, 3].map(() => decoder.pushFrameFromFile() === 0 && decoder.decodeFrame() === 0);
      expect(frames).toEqual([true, true, true, false]);
      decoder.delete();
      expect(new ModuleCPP.CPPVideoDecoderFFmpeg().initWithFile(file, 20)).toBeLessThan(0);
    });
  });

  test('blocks stay in place while the memory grows, and the report lists them', () => {
    const before = ModuleCPP.heapUsageSize();
    // The spy still calls through and records the sizes asked for.
    const growth = vi.spyOn(ModuleCPP, 'origRealloc');
    const bytes = mixedBytes(1000);
    withBlock(bytes, OWNER_TMP, (address, length) => {
      // As large as the whole heap, so it can't fit beside what is there and the memory has to
      // grow.
      const big = new Uint8Array(ASM.heapSize());
      const packed = compress(big)!;
      expect(uncompress(packed)).toHaveLength(big.length);
      expect(ModuleCPP.HEAPU8.slice(address, address + length)).toEqual(bytes);
      expect(growth).toHaveBeenLastCalledWith(ASM.heapSize());
      // 1.5 MiB and 4 KiB add up to 1.50390625 MiB, which the report cuts to 1.503, as it cuts the
      // 1000 bytes of TMP to 0. The last allocations stand newest first.
      const blocks = [1536 * 1024, 4096].map(size => ASM.getBuffer(size, OWNER_IMAGE));
      const report = ASM.toString();
      expect(report).toContain(
        '\t\tIMAGE: size: \t1.503MB, max: \t1.5MB, cnt: 2\n\t\tTMP: size: \t0MB, max: \t0MB, cnt: 1\n',
      );
      expect(report).toContain('\tlast allocations:\n\t\t0.003 MB - IMAGE\n\t\t1.5 MB - IMAGE\n\t\t0 MB - TMP\n');
      // Freeing a block twice does nothing.
      for (const block of [...blocks, ...blocks]) ASM.freeBuffer(block);
    });
    // This would be off, too, if freeing a block twice were counted twice.
    expect(ModuleCPP.heapUsageSize()).toBe(before);
    // 2 GiB is four times the 8192 pages that the WebAssembly form may grow to.
    expect(() => ASM.getBuffer(2 ** 31, OWNER_TMP)).toThrow('Not enough c++ memory to allocate 2147483648 bytes');
  });
});

// Only Android together with Chrome 91 or 92 is turned down. The rows with true also need a
// runtime that has WebAssembly, as that is tested before the browser's name.
test.each([
  ['Mozilla/5.0 (Linux; Android 11; Pixel 5) AppleWebKit/537.36 Chrome/90.0.4430.91 Mobile Safari/537.36', true],
  ['Mozilla/5.0 (Linux; Android 11; Pixel 5) AppleWebKit/537.36 Chrome/91.0.4472.77 Mobile Safari/537.36', false],
  ['Mozilla/5.0 (Linux; Android 11; Pixel 5) AppleWebKit/537.36 Chrome/92.0.4515.115 Mobile Safari/537.36', false],
  ['Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/91.0.4472.77 Safari/537.36', true],
])('%s: WebAssembly %s', (userAgent, available) => expect(wasmAvailable(userAgent)).toBe(available));
