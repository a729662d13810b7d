/*
 * Times packing, image decoding and glyph work on every form of the codec module. Each pass starts
 * `ModuleCPP` anew, which replaces its one shared instance, so the rest of the pass runs on that
 * form. What a pass compresses and encodes is the input of its own decoding runs.
 */
import { test } from 'vitest';
import wasm from '../../../codec/built/codec.wasm?bytes';
import fallback from '../../../codec/built/fallback.js?bytes';
import { compare } from '../../testing/bench';
import { ASMMemOwner } from './ASMMemOwner';
import { compress, uncompress } from './compress';
import { decodeImage, encodeImage } from './image';
import { ModuleCPP } from './ModuleCPP';
import { fixtures, forms, mixedBytes } from './testing/fixtures';
import { withBlock } from './withBlock';

test('codec module', async () => {
  // Keyed like `forms`; a name without a match would print NaN.
  const sizes: Record<string, number> = { WebAssembly: wasm().length, fallback: fallback().length };
  const bytes = mixedBytes(1 << 20);
  // Colours swing smoothly between 1 and 199; with alpha 255, premultiplied and plain values are
  // equal.
  const pixels = new Uint8Array(512 * 512 * 4).map((_, i) => (i % 4 === 3 ? 255 : Math.sin(i / 3000) * 99 + 100));
  for (const name of Object.keys(forms)) {
    // The time includes loading the form and starting both instances, JPEG XR's too.
    const start = performance.now();
    await ModuleCPP.__start(await forms[name]());
    console.log(`${name}: ${(sizes[name] / 1e6).toFixed(2)} MB, starts in ${(performance.now() - start).toFixed()} ms`);
    const packed = compress(bytes)!;
    const lzma = compress(bytes, 'lzma')!;
    compare(`${name}, 1 MiB`, {
      'zlib, decompress': () => uncompress(packed),
      'zlib, compress': () => compress(bytes),
      'LZMA, decompress': () => uncompress(lzma, 'lzma'),
    });
    const files = (['PNG', 'JPEG', 'JXR'] as const).map(format => encodeImage(format, pixels, 512, 512)!);
    compare(`${name}, 512 × 512 pixels`, {
      PNG: () => decodeImage(files[0]),
      JPEG: () => decodeImage(files[1]),
      'JPEG XR': () => decodeImage(files[2]),
    });
    withBlock(fixtures['sans.ttf'], ASMMemOwner.OWNER_FONT, file => {
      const font = new ModuleCPP.CPPFont(0);
      font.load(file);
      const scale = 24 / font.unitsPerEm;
      // A 24-pixel em with 2 pixels of border on both sides takes 28 of 32.
      withBlock(new Uint8Array(32 * 32 * 4), ASMMemOwner.OWNER_FONT, target =>
        compare(`${name}, glyph of 24 pixels`, {
          measure: () => font.getGlyphScaleMatrix(6, scale, 0, 0, scale),
          draw: () => font.renderGlyphMatrix(target, 6, scale, 0, 0, scale, 32, 32, 2),
        }),
      );
      // The face reads from the file's block, so it goes before `withBlock` frees that.
      font.delete();
    });
  }
});
