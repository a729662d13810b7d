/*
 * Feeds damaged compressed textures and damaged shader bytecode to the GPU layer, over a recording
 * in place of WebGL. Each round damages a valid input with the round's number as seed, so a
 * failing round can be repeated. A round passes if nothing but the kernel's own `Error` is thrown.
 * For textures, the data handed to `compressedTexImage2D` must also end within the damaged bytes.
 */
import { expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { codecReady } from '../kernel/codec/start';
import { Error } from '../kernel/errors';
import { convertAGAL } from './agal/convert';
import { WContext3DTextureFormat } from './constants';
import { assemble } from './testing/assemble';
import { fill } from './testing/contexts';
import { recordContext } from './testing/recording';

const ROUNDS = 20_000;

/** The same bytes with some changed, and perhaps cut; always alike for the same seed. */
function damage(original: Uint8Array, seed: number): ByteArray {
  // `>>> 0` keeps the seed an unsigned 32-bit number, so the quotient stays below 1 and the result
  // below `limit`.
  const random = (limit: number): number => {
    seed = (Math.imul(seed, 0x41c64e6d) + 0x3039) >>> 0;
    return Math.floor((seed / 0x100000000) * limit);
  };
  // A `random(4)` of 0 cuts to a random length, possibly none. `slice` copies, so the original
  // stays whole for the next seed.
  const bytes = original.slice(0, random(4) ? original.length : random(original.length));
  // One to four bytes change. If nothing is left, index 0 lies outside and the typed array ignores
  // the write.
  for (let i = random(4); i >= 0; i--) bytes[random(bytes.length)] = [0, 255, 128, random(256)][random(4)]!;
  return new ByteArray().__wrap(bytes as Uint8Array<ArrayBuffer>);
}

/** Whatever is thrown must carry ids and texts of ours. */
function survives(run: () => void): void {
  try {
    run();
  } catch (error) {
    if (!(error instanceof Error)) throw error;
  }
}

test('damaged textures', async () => {
  await codecReady();
  vi.spyOn(console, 'log').mockReturnValue();
  vi.mocked(console.error).mockReturnValue();
  const block = [0, 0, 0, 8, 1, 2, 3, 4, 5, 6, 7, 8];
  const empty = [0, 0, 0, 0];
  const level = [...block, ...empty, ...block, ...empty];
  for (const format of [1, 3, 5]) {
    const body = [format, 2, 2, 2, ...level, ...level];
    // The length is 4 + 2 × 32 = 68, which fits into one byte.
    const file = fill(new ByteArray(), [0x41, 0x54, 0x46, 0, 0, 0, 255, 3, 0, 0, 0, body.length, ...body]);
    const { context, recording } = recordContext(1, { extensions: { WEBGL_compressed_texture_etc1: {} } });
    for (let seed = 0; seed < ROUNDS; seed++) {
      const texture = context.createTexture(4, 4, WContext3DTextureFormat.BGRA, false);
      const damaged = damage(file.__data(), seed);
      survives(() => texture.uploadCompressedTextureFromByteArray(damaged, 0));
      for (const [, , , , , , , data] of recording.take('compressedTexImage2D'))
        expect(data.byteOffset + data.length).toBeLessThanOrEqual(damaged.length);
    }
  }
  vi.mocked(console.error).mockClear();
});

test('damaged shaders', () => {
  const { context } = recordContext(2);
  const text = 'm44 ft0, v0, fc[ft1.x+3]\ntex ft2, v0, fs1 <cube,linear,miplinear>\nkil ft2.x\nmov oc, ft2';
  const program = assemble('fragment', text).__data();
  for (let seed = 0; seed < ROUNDS; seed++)
    survives(() => void convertAGAL(context.__gl, seed % 2 ? 1 : 2, damage(program, seed), []));
});
