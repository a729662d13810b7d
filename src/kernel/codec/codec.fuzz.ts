/** Damages every kind of input in every way a seed can think of, and looks whether the codec module keeps its word. */
import { describe, expect, test } from 'vitest';
import { seeded } from '../../testing/seeded';
import { ASM } from './ASM';
import { ASMMemOwner } from './ASMMemOwner';
import { compress, uncompress } from './compress';
import { decodeImage } from './image';
import { ModuleCPP } from './ModuleCPP';
import { fixtures, forms, mixedBytes, videoFile, videoFrame } from './testing/fixtures';
import { withBlock } from './withBlock';

/**
 * Seeds run per input. The keys must match the names in forms, and each number must be even: the
 * memory baseline is taken at the seed equal to half of it, 1500 or 100.
 */
const ROUNDS = { WebAssembly: 3000, fallback: 200 };
const { OWNER_FONT, OWNER_TMP, OWNER_VIDEO } = ASMMemOwner;

/** Cuts a file, changes bytes, blows up numbers, repeats or removes stretches. */
function damage(file: Uint8Array, random: () => number): Uint8Array<ArrayBuffer> {
  // Squaring draws positions towards the start, where headers lie: 0.5 lands at a quarter of the
  // length. The result is a valid index, or 0 for an empty file.
  const at = (): number => Math.floor(random() ** 2 * file.length);
  const kind = Math.floor(random() * 6);
  if (kind === 0) return file.slice(0, at());
  if (kind === 1) return mixedBytes(at() + 1, random() * 2 ** 32);
  // The sound file serves all seeds, so the damage goes into a copy.
  const bytes = file.slice() as Uint8Array<ArrayBuffer>;
  // Three independent positions: when the third is not behind the second, nothing is copied and
  // the input stays sound. Kinds 4 and 5 both end in the last branch, which changes one to nine
  // bytes.
  if (kind === 2) bytes.copyWithin(at(), at(), at());
  else if (kind === 3) for (let n = 0; n < 4; n++) bytes[at()] = 255;
  else for (let n = 1 + random() * 8; n > 0; n--) bytes[at()] = random() * 256;
  return bytes;
}

const canvas = new Uint8Array(64 * 64 * 4);

/**
 * An empty file marks a packing: the test then compresses its own text, with the entry's key as
 * the packing. A data byte passed as the expected length is a hint of at most 255 for 3000 bytes
 * of text.
 */
const inputs: Record<string, [file: Uint8Array, use: (bytes: Uint8Array) => void]> = {
  zlib: [new Uint8Array(), bytes => uncompress(bytes, 'zlib', bytes[0])],
  deflate: [new Uint8Array(), bytes => uncompress(bytes, 'deflate')],
  lzma: [new Uint8Array(), bytes => uncompress(bytes, 'lzma', bytes[9])],
  ...Object.fromEntries(
    Object.entries(fixtures)
      .filter(([name]) => /png|jpg|gif|jxr/.test(name))
      .map(([name, file]) => [name, [file, decodeImage]]),
  ),
  font: [
    fixtures['sans.ttf'],
    bytes =>
      withBlock(bytes, OWNER_FONT, file => {
        const font = new ModuleCPP.CPPFont(0);
        font.load(file);
        for (const code of [0x41, 0x54, 0xe9]) {
          const { index } = font.getGlyph(code);
          font.kernAdvance(index, 3);
          const matrix = [bytes[0] / 5000, 0.001, 0, 0.02] as const;
          font.getGlyphScaleMatrix(index, ...matrix);
          withBlock(canvas, OWNER_FONT, target => font.renderGlyphMatrix(target, index, ...matrix, 64, 64, 2));
        }
        font.delete();
      }),
  ],
  video: [
    videoFrame,
    bytes => {
      const decoder = new ModuleCPP.CPPVideoDecoderFFmpeg();
      // The last byte's lowest bit picks codec 4 or 5; empty input gives 4.
      decoder.initWithData(4 + (bytes[bytes.length - 1] & 1));
      // The sound frame in the middle meets whatever state the damaged one left behind.
      for (const frame of [bytes, videoFrame, bytes])
        withBlock(frame, OWNER_VIDEO, (address, length) => {
          if (decoder.pushFrameFromData(address, length) >= 0) decoder.decodeFrame();
          decoder.popFrame();
        });
      withBlock(canvas, OWNER_VIDEO, (target, length) => decoder.receiveFrame(target, length, 256));
      decoder.delete();
    },
  ],
  'video file': [
    videoFile,
    bytes =>
      withBlock(bytes, OWNER_VIDEO, (file, length) => {
        const decoder = new ModuleCPP.CPPVideoDecoderFFmpeg();
        decoder.initWithFile(file, length);
        for (let n = 0; n < 4; n++) if (decoder.pushFrameFromFile() >= 0) decoder.decodeFrame();
        decoder.delete();
      }),
  ],
};

describe.each(Object.keys(forms) as (keyof typeof ROUNDS)[])('%s form', name => {
  test.each(Object.keys(inputs))('damaged %s does no harm', async input => {
    await ModuleCPP.__start(await forms[name]());
    const [file, use] = inputs[input];
    const text = mixedBytes(3000);
    const packing = input as 'zlib';
    const sound = file.length ? file : compress(text, packing)!;
    const guard = new Uint8Array(5000).fill(0xa5);
    // HEAPU8 is fetched at each call, since growing a WebAssembly memory detaches older views.
    const intact = (address: number): boolean =>
      ModuleCPP.HEAPU8.subarray(address, address + guard.length).every(byte => byte === 0xa5);
    let claimed = 0;
    for (let seed = 1; seed <= ROUNDS[name]; seed++) {
      const bytes = damage(sound, seeded(seed));
      const used = ModuleCPP.heapUsageSize();
      const start = performance.now();
      // The first guard lies in the heap while the input is used; the second is allocated
      // afterwards, from whatever state the use left the allocator in.
      withBlock(guard, OWNER_TMP, before => {
        expect(() => use(bytes), `seed ${seed}`).not.toThrow();
        withBlock(guard, OWNER_TMP, after => expect(intact(before) && intact(after), `seed ${seed}`).toBe(true));
      });
      ASM.toString();
      expect(ModuleCPP.heapUsageSize(), `seed ${seed}`).toBe(used);
      expect(performance.now() - start, `ms for seed ${seed}`).toBeLessThan(3000);
      // The first half of the seeds lets the memory reach its working size; only growth after that
      // counts.
      if (seed === ROUNDS[name] / 2) claimed = ModuleCPP.heapLastSize();
    }
    // What the libraries keep for themselves would show as memory that grows on and on.
    expect(ModuleCPP.heapLastSize() - claimed).toBeLessThan(50e6);
  });
});
