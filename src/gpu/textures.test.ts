/*
 * Checks textures, buffers, sampler states and the texture cache by the WebGL calls they cause.
 * recordContext() gives a context together with a recording, and recording.take() hands out calls
 * by name as arrays with the function's name first, so argument n stands at index n. Calls that
 * were taken do not come again, which lets a test look at one step after another. The memory
 * counters of WTextureBase are static and outlive a test, so the tests compare them with a value
 * read at the start. The tests of the cache share one context and one cache.
 */
import { describe, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { VectorNumber, VectorUint } from '../core/vector/vectors';
import { encodeImage } from '../kernel/codec/image';
import { codecReady } from '../kernel/codec/start';
import { WContext3DMipFilter, WContext3DTextureFilter, WContext3DTextureFormat, WContext3DWrapMode } from './constants';
import { collectUntil } from '../testing/garbage';
import { fill, TestBitmap } from './testing/contexts';
import { recordContext, type Device } from './testing/recording';
import type { WTexture } from './WTexture';
import { WTextureBase } from './WTextureBase';

const { BGRA } = WContext3DTextureFormat;
const { CLAMP, REPEAT } = WContext3DWrapMode;
const { NEAREST, LINEAR, ANISOTROPIC8X } = WContext3DTextureFilter;
const { MIPNONE, MIPLINEAR } = WContext3DMipFilter;
const MB = 1 << 20;
/**
 * A device with anisotropic filtering up to `most`: the extension names the parameter 0x84ff, and
 * asking for that parameter gives the limit. The sampling tests pass 4, so that ANISOTROPIC8X asks
 * for more than there is.
 */
const anisotropic = (most: int): Device => ({
  extensions: { EXT_texture_filter_anisotropic: { MAX_TEXTURE_MAX_ANISOTROPY_EXT: 0x84ff } },
  parameters: { [0x84ff]: most },
});

describe.each([2, 1] as const)('WebGL %i', version => {
  test('storage is counted once, from the first upload to the end', () => {
    const { context } = recordContext(version);
    // Reads `before` although it is declared one line below; that works because the first call
    // comes later. A difference is needed since other tests may have left storage in the static
    // counter.
    const counted = (): int => WTextureBase.__vramUsed - before;
    const before = WTextureBase.__vramUsed;
    const texture = context.createTexture(1024, 1024, BGRA, false);
    expect(counted()).toBe(0);
    texture.uploadFromTypedArray(new Uint8Array(4 * MB));
    // The same size again: the storage exists already, so the count stays at 4 MB instead of
    // rising to 8.
    texture.uploadFromTypedArray(new Uint8Array(4 * MB));
    const rectangle = context.createRectangleTexture(300, 200, BGRA, false);
    expect(counted()).toBe(4 * MB + 4 * 300 * 200);
    const most = WTextureBase.__vramUsedMax;
    texture.dispose();
    rectangle.dispose();
    // Nothing was uploaded here, so nothing was counted. If the disposal took off 4 × 64 × 64
    // bytes all the same, the count would end below zero.
    context.createTexture(64, 64, BGRA, false).dispose();
    // The current count returns to its start, while the peak does not fall with the disposals.
    expect([counted(), WTextureBase.__vramUsedMax]).toEqual([0, most]);
  });

  test('storage that is dropped without a word no longer counts', async () => {
    const before = WTextureBase.__vramUsed;
    // Neither the context nor the texture is kept in a variable, as a reference from here would
    // prevent their collection. init() is enough to make the storage count, without an upload.
    recordContext(version).context.createTexture(1024, 1024, BGRA, false).init();
    expect(WTextureBase.__vramUsed).toBe(before + 4 * MB);
    // Small ones that other tests have left may go with it.
    await collectUntil(() => expect(WTextureBase.__vramUsed).toBeLessThan(before + MB));
  });

  test('an upload leaves the unit as it was', () => {
    const bound = {};
    // The device reports `bound` as the texture of the unit. The upload binds its own texture for
    // its work and has to finish by binding this one again, or later calls would reach the wrong
    // texture.
    const { context, recording } = recordContext(version, { parameters: { TEXTURE_BINDING_2D: bound } });
    const texture = context.createTexture(256, 64, BGRA, false);
    // Eight bytes are the whole of level 7: 2 × 1 pixels of four bytes.
    texture.uploadFromTypedArray(new Uint8Array(8), 7);
    const upload = recording.take().filter(([name]) => /^tex|^bind/.test(name));
    expect(upload[upload.length - 1]).toEqual(['bindTexture', 0xde1, bound]);
    // Level 7 of 256 × 64 is 2 × ½: half a pixel counts as one.
    expect(upload[upload.length - 2]).toEqual(expect.arrayContaining([2, 1, new Uint8Array(8)]));
  });

  // A bitmap of 2 × 3 goes into a texture of 3 × 2. The column that the bitmap lacks is filled
  // with zeros, and its third row is dropped. Without the padding a row would have 8 bytes instead
  // of 12, and the rows behind it would shift.
  test('a bitmap of another size is cut or padded', () => {
    const { context, recording } = recordContext(version);
    const texture = context.createRectangleTexture(3, 2, BGRA, false);
    texture.uploadFromBitmapData(new TestBitmap(2, 3, (x, y) => [x + 1, y + 1, 0, 9]));
    // The second call is the one that carries the pixels; they are its ninth argument, hence index
    // 9 below.
    const [, upload] = recording.take('texImage2D');
    const rows = [
      [1, 1, 0, 9, 2, 1, 0, 9, 0, 0, 0, 0],
      [1, 2, 0, 9, 2, 2, 0, 9, 0, 0, 0, 0],
    ];
    expect(upload![9]).toEqual(new Uint8Array(rows.flat()));
  });

  test('cubes have six sides', () => {
    const { context, recording } = recordContext(version);
    const cube = context.createCubeTexture(2, BGRA, false);
    cube.uploadFromTypedArray(new Uint8Array(16), 5);
    // Side n sets bit n of __uploadedSides: 1 << 5 is 32.
    expect([recording.take('texImage2D')[0]![1], cube.__uploadedSides]).toEqual([0x851a, 32]);
    // Without data the call passes quietly even for side 6, though sides run from 0 to 5; with
    // data the same side throws.
    cube.uploadFromTypedArray(null, 6);
    expect(() => cube.uploadFromTypedArray(new Uint8Array(16), 6)).toThrow();
  });

  test('buffers take the part that is asked for', () => {
    const { context, recording } = recordContext(version);
    // The data of the first bufferData call since the last look, or undefined if there was none.
    const uploaded = (): unknown => recording.take('bufferData')[0]?.[2];
    const numbers = VectorNumber.from(Array.from({ length: 40 }, (_, i) => i));
    const vertices = context.createVertexBuffer(10, 4);
    // Start and count are in vertices of four numbers: 3 × 4 = 12 numbers from index 2 × 4 = 8. As
    // each number equals its index, the result shows which ones were read.
    vertices.uploadFromVector(numbers, 2, 3);
    expect(uploaded()).toEqual(new Float32Array([8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19]));
    // Vertices 8 to 10 would need 44 numbers, but there are 40.
    expect(() => vertices.uploadFromVector(numbers, 8, 3)).toThrow();

    const bytes = new ByteArray();
    bytes.length = 64;
    new Float32Array(bytes.buffer).set([0, 1, 2, 3, 4, 5, 6, 7]);
    // The arguments are an offset in bytes, the first vertex and the count. Vertex 1 begins 16
    // bytes in, at the fifth float, which holds 4.
    vertices.uploadFromByteArray(bytes, 0, 1, 1);
    expect(uploaded()).toEqual(new Float32Array([4, 5, 6, 7]));
    expect(() => vertices.uploadFromByteArray(bytes, 2, 0, 1)).toThrow('multiples of 4');
    // A thousand vertices of 16 bytes need 16000 bytes, and the array has 64.
    expect(() => vertices.uploadFromByteArray(bytes, 0, 0, 1000)).toThrow();

    // Indices are stored in 16 bits: 65535 still fits, while 65536 wraps to 0 and does not throw.
    context.createIndexBuffer(3).uploadFromVector(VectorUint.from([7, 65535, 65536]), 1, 2);
    expect(uploaded()).toEqual(new Uint16Array([65535, 0]));
  });
});

describe('sampling', () => {
  test('WebGL 2 makes one sampler object for each combination', () => {
    const { context, recording } = recordContext(2, anisotropic(4));
    const program = context.createProgram();
    program.uploadFromGLSL('', 'uniform sampler2D fs0; uniform sampler2D fs3; uniform sampler2D fs1;');
    const texture = context.createTexture(4, 4, BGRA, false);
    // The units are set out of order, and 0 and 3 get the same state, so that two sampler objects
    // have to do for three units.
    for (const [unit, filter] of [
      [0, LINEAR],
      [3, LINEAR],
      [1, ANISOTROPIC8X],
    ] as const) {
      context.setSamplerStateAt(unit, REPEAT, filter, MIPNONE);
      context.setTextureAt(unit, texture);
    }
    context.setProgram(program);
    context.drawTriangles(context.createIndexBuffer(3));
    const calls = recording.take('bindSampler', 'samplerParameterf');
    // The binds come by rising unit, not in the order of the settings above. The anisotropy is
    // written between the first bind and the second, when the sampler of unit 1 is made.
    const [[, , sampler0], anisotropy, [, , sampler1], [, , sampler3]] = calls as [any, any, any, any];
    expect([calls.length, sampler0 === sampler3, sampler0 === sampler1]).toEqual([4, true, false]);
    // Behind the name and the sampler stand the parameter and its value: eight was asked for, but
    // the device allows 4.
    expect(anisotropy.slice(2)).toEqual([0x84fe, 4]);
  });

  test('WebGL 1 writes the parameters of a texture only when they change', () => {
    const { context, recording } = recordContext(1, anisotropic(4));
    const program = context.createProgram();
    program.uploadFromGLSL('', 'uniform sampler2D fs0;');
    context.setProgram(program);
    const texture = context.createTexture(4, 4, BGRA, false);
    const indices = context.createIndexBuffer(3);
    // Draws once with the given state and returns what this wrote: the calls of the three names
    // since the last draw, without their target.
    const draw = (filter: typeof LINEAR | typeof NEAREST | typeof ANISOTROPIC8X, mip = MIPNONE): unknown[] => {
      context.setSamplerStateAt(0, CLAMP, filter, mip as typeof MIPNONE);
      context.setTextureAt(0, texture);
      context.drawTriangles(indices);
      return recording
        .take('texParameteri', 'texParameterf', 'generateMipmap')
        .map(([name, , ...rest]) => [name, ...rest]);
    };
    // The first draw has nothing to compare with and writes all parameters, the anisotropy again
    // limited to 4. The order of the calls is part of the expectation.
    expect(draw(ANISOTROPIC8X)).toEqual([
      ['texParameterf', 0x84fe, 4],
      ['texParameteri', 0x2801, 0x2601],
      ['texParameteri', 0x2800, 0x2601],
      ['texParameteri', 0x2802, 0x812f],
      ['texParameteri', 0x2803, 0x812f],
    ]);
    expect(draw(ANISOTROPIC8X)).toEqual([]);
    // The mipmaps are made when a state first needs them, ahead of the parameters that change with
    // it.
    expect(draw(LINEAR, MIPLINEAR as never)[0]).toEqual(['generateMipmap']);
    expect(draw(LINEAR, MIPLINEAR as never)).toEqual([]);
    // New content, new mipmaps.
    texture.uploadFromTypedArray(new Uint8Array(64));
    expect(draw(LINEAR, MIPLINEAR as never)).toEqual([['generateMipmap']]);
  });

  // Each row has one value out of range, and the message tells which of the three it was.
  test.each([
    [9, 0, 0, 'wrap bad enum'],
    [0, 9, 0, 'filter bad enum'],
    [0, 0, 9, 'mipfiter bad enum'],
  ] as const)('WebGL 1 refuses %i, %i, %i', (wrap, filter, mip, message) =>
    expect(() => recordContext(1).context.setSamplerStateAt(0, wrap as never, filter as never, mip as never)).toThrow(
      message,
    ),
  );
});

describe('the texture cache', () => {
  // One context for all tests of this group. Each test leaves the cache empty for the next, since
  // the sums are compared exactly, and the frame numbers rise from test to test.
  const { context } = recordContext(2);
  const cache = context.__textureCache;
  const give = (width: int, frame: number, optimized = false): WTexture => {
    context.setFrameNumber(frame);
    const texture = context.createTexture(width, width, BGRA, optimized);
    expect(context.pushTextureToCache(texture)).toBe(true);
    return texture;
  };

  test('hands a texture out in a later frame, to whom it fits', () => {
    const texture = give(256, 10);
    // Pushing the same texture twice must not count it twice, nor let it be handed out twice.
    context.pushTextureToCache(texture);
    expect(cache.vramUsed()).toBe(4 * 256 * 256);
    const take = (optimized: boolean): unknown => context.popTextureFromCache(256, 256, BGRA, optimized);
    expect(take(false)).toBeNull();
    context.setFrameNumber(11);
    expect(take(true)).toBeNull();
    // The array is filled from left to right, so the sum is read after both takes: the first
    // empties the cache, the second finds nothing.
    expect([take(false), take(false), cache.vramUsed()]).toEqual([texture, null, 0]);
  });

  test('gives a texture back at once to whom it still shows something', () => {
    const texture = give(512, 20);
    // With a picture set, the texture is kept from others even in a later frame, but can still be
    // reclaimed, once.
    texture.__picture = {};
    context.setFrameNumber(21);
    expect(context.popTextureFromCache(512, 512, BGRA, false)).toBeNull();
    expect([1, 2].map(() => context.__reclaimTexture(texture))).toEqual([true, false]);
    expect(cache.vramUsed()).toBe(0);
  });

  test('keeps what changes in each frame, however much is in use', () => {
    // This one takes 4 × 8192 × 8192 bytes, 256 MB, outside the cache. That must not push the
    // small texture out of it.
    const large = context.createTexture(8192, 8192, BGRA, false);
    large.init();
    const texture = give(256, 30);
    texture.init();
    context.setFrameNumber(31);
    context.createTexture(512, 512, BGRA, false);
    expect(context.popTextureFromCache(256, 256, BGRA, false)).toBe(texture);
    for (const made of [large, texture]) made.dispose();
  });

  test('refuses the content of page elements', () => {
    const texture = context.createTexture(8, 8, BGRA, false);
    texture.uploadFromElement({ width: 8, height: 8 } as HTMLCanvasElement);
    expect([context.pushTextureToCache(texture), cache.vramUsed()]).toEqual([false, 0]);
  });

  test('disposes idle textures when it holds too much, down to half', () => {
    context.setFrameRate(24);
    // Eight textures of 16 MB each. At 24 frames a second five seconds are 120 frames, so in frame
    // 1000 those of 879 have been idle for 121, just too long, and the one of 880 for exactly 120.
    const textures = Array.from({ length: 8 }, () => give(2048, 879));
    const disposed = vi.fn();
    for (const texture of textures) texture.dispose = disposed;
    // Used five seconds ago, not longer.
    const recent = give(16, 880);
    recent.dispose = disposed;
    context.setFrameNumber(1000);
    const ninth = context.createTexture(2048, 2048, BGRA, false);
    // From here on the disposals of the last push alone are counted.
    disposed.mockClear();
    context.pushTextureToCache(ninth);
    // Before, 9 × 16 MB and 1 KB are held. Five disposals would leave 64 MB and 1 KB, the sixth
    // leaves 48 MB and 1 KB. The mock frees nothing, so the cache must take them off its sum
    // itself.
    expect([disposed.mock.calls.length, cache.vramUsed()]).toEqual([6, 48 * MB + 4 * 16 * 16]);
  });
});

describe('compressed textures', () => {
  const extensions = { S3TC: 's3tc', PVRTC: 'pvrtc', ETC1: 'etc1', ETC: 'etc' };
  // Builds a file: signature, for newer versions a head that ends in the version, the length of
  // the body, then the body with flags, sizes as powers of two, number of levels and the blocks,
  // each behind its length. Lengths have four bytes with a version and three without. `extra`
  // makes the stated length larger than the body.
  const atf = (version: int, flags: int, blocks: int[][], { log2 = 2, levels = 1, extra = 0 } = {}): ByteArray => {
    // The bytes of a number, highest first: 300 in three bytes is 0, 1, 44.
    const number = (value: int, size: int): int[] =>
      Array.from({ length: size }, (_, i) => Math.floor(value / 256 ** (size - 1 - i)) % 256);
    const size = version ? 4 : 3;
    const body = [flags, log2, log2, levels, ...blocks.flatMap(block => [...number(block.length, size), ...block])];
    const head = version ? [0, 0, 0, 255, version] : [];
    return fill(new ByteArray(), [0x41, 0x54, 0x46, ...head, ...number(body.length + extra, size), ...body]);
  };
  // Uploads the file to a 4 × 4 texture on a device with the named extensions. Of each upload it
  // returns the level, the format and the first byte of the data.
  const upload = (has: (keyof typeof extensions)[], file: ByteArray, version: 1 | 2 = 1): unknown[][] => {
    const { context, recording } = recordContext(version, {
      extensions: Object.fromEntries(has.map(name => [`WEBGL_compressed_texture_${extensions[name]}`, {}])),
    });
    context.createTexture(4, 4, BGRA, false).uploadCompressedTextureFromByteArray(file, 0);
    return recording.take('compressedTexImage2D').map(([, , level, format, , , , data]) => [level, format, data[0]]);
  };
  // The first byte marks the block, so that upload() shows which one was taken.
  const eight = (first: int): int[] => [first, 0, 0, 0, 0, 0, 0, 0];
  const opaque = [[], [], eight(1), eight(2)];

  test.each([1, 2] as const)('the first block that the device can use is taken (WebGL %i)', version => {
    // ETC1 reads the third block of a level and ETC the fourth; with both, the earlier one wins.
    // Without a usable extension nothing is uploaded and nothing thrown.
    expect(upload(['ETC1'], atf(3, 3, opaque), version)).toEqual([[0, 0x8d64, 1]]);
    expect(upload(['ETC'], atf(3, 3, opaque), version)).toEqual([[0, 0x9274, 2]]);
    expect(upload(['ETC', 'ETC1'], atf(3, 3, opaque), version)).toEqual([[0, 0x8d64, 1]]);
    expect(upload([], atf(3, 3, opaque), version)).toEqual([]);
    // Older files have no fourth block: what follows is the next level.
    const two = [eight(3), [], [], eight(4), [], []];
    for (const old of [0, 2])
      expect(upload(['S3TC'], atf(old, 3, two, { levels: 2 }), version)).toEqual([
        [0, 0x83f1, 3],
        [1, 0x83f1, 4],
      ]);
  });

  test('of colours and alpha only the colours are used', () => {
    const log = vi.spyOn(console, 'log').mockReturnValue();
    expect(upload(['ETC1'], atf(0, 5, [[], [], eight(1)]))).toEqual([[0, 0x8d64, 1]]);
    expect(log).toHaveBeenCalledWith('ETC1 with alpha is not supported yet');
  });

  // In a file of version 3 the length of the body stands at byte 8 and that of the first block at
  // byte 16. With its top bit set, a length read as a signed number would be negative and slip
  // through a check for too large ones.
  const huge = atf(3, 3, opaque);
  huge.__bytes.set([0x80, 0, 0, 0], 16);
  // Without a version the first block's length fills bytes 10 to 12, so this turns 8 into 200.
  const long = atf(0, 3, [eight(1), [], []]);
  long.__bytes[12] = 200;
  const longHeader = atf(3, 3, opaque);
  longHeader.__bytes.set([0xff, 0xff, 0xff, 0xff], 8);
  test.each([
    ['a cube', atf(3, 0x83, opaque), 'ATF Cube maps are not supported'],
    ['another size', atf(3, 3, opaque, { log2: 3 }), 'ATF width and height dont match'],
    ['another packing', atf(3, 2, opaque), 'Only ATF block compressed textures'],
    ['a file that was cut', atf(3, 3, opaque, { extra: 1 }), 'ATF length exceeds byte array length'],
    ['a length beyond two billion', longHeader, 'ATF length exceeds byte array length'],
    ['a block beyond two billion', huge, 'ATF length exceeds byte array length'],
    ['a block longer than the file', long, 'ATF length exceeds byte array length'],
  ])('%s is refused', (_, file, message) => expect(() => upload(['S3TC'], file)).toThrow(message));

  test('pictures are decoded; one that is damaged is left out', async () => {
    await codecReady();
    const picture = new TestBitmap(4, 4, (x, y) => [60 * x, 60 * y, 0, 255]);
    const file = [...encodeImage('JXR', picture.pixels, 4, 4)!];
    const { context, recording } = recordContext(1);
    const texture = context.createTexture(4, 4, BGRA, false);
    // Level 0 gets three bytes that are no picture, level 1 a real one. The failure of the first
    // must not stop the second.
    texture.uploadCompressedTextureFromByteArray(atf(3, 1, [[1, 2, 3], file], { levels: 2 }), 0);
    const [upload, ...others] = recording.take('texSubImage2D');
    // Indices 2 to 6 are the level, the offsets and the size; index 9 holds the pixels.
    expect([upload!.slice(2, 7), upload![9], others]).toEqual([[1, 0, 0, 4, 4], picture.pixels, []]);
    expect(console.error).toHaveBeenCalledWith('Decompress error');
    // Empties the record, so that the expected error does not remain in it.
    vi.mocked(console.error).mockClear();
  });

  test('other data is none of its business', () => {
    expect(upload(['S3TC'], fill(new ByteArray(), [1, 2, 3, 4]))).toEqual([]);
    // A packing that is refused above passes here, because there are no levels to upload.
    expect(upload(['S3TC'], atf(3, 2, [], { levels: 0 }))).toEqual([]);
  });

  test('the version stands behind the signature, if there is one', () => {
    // In a file with a version, byte 6 is 255 and the version follows. In one without, the flags
    // stand there, and the answer is 0.
    expect(WTextureBase.getATFVersion(atf(3, 3, []))).toBe(3);
    expect(WTextureBase.getATFVersion(atf(0, 3, []))).toBe(0);
    expect(() => WTextureBase.getATFVersion(new ByteArray())).toThrow('ATF signature not found');
  });
});
