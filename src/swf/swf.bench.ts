/*
 * Builds a large movie from seeded random numbers, publishes it, and times what a loader does with
 * it. The published bytes are inflated once by hand, so that parsing can be timed with and without
 * decompression. A second comparison takes the drawings of one loaded movie and times them with
 * and without reading their outlines first.
 */
import { beforeAll, test, vi } from 'vitest';
import { uncompress } from '../kernel/codec/compress';
import { codecReady } from '../kernel/codec/start';
import { compare } from '../testing/bench';
import { seeded } from '../testing/seeded';
import { Movie } from './author/Movie';
import { DefaultShapeExporter } from './exporters/DefaultShapeExporter';
import { TagDefineShape } from './tags/TagDefineShape';
import { TagDefineSprite } from './tags/TagDefineSprite';
import { load } from './testing/fixtures';

/** A movie like the game's: a third each of drawings, of clips that move them, and of sounds and pictures. */
function makeLarge(): Uint8Array<ArrayBuffer> {
  const random = seeded(1);
  const movie = new Movie({ width: 700, height: 470, frameRate: 21 });
  const shapes = Array.from({ length: 3000 }, () =>
    movie.shape(pen => {
      for (let fill = 0; fill < 4; fill++) {
        pen.fill(random() * 0xffffff).moveTo(random() * 100, random() * 100);
        for (let i = 0; i < 12; i++) pen.curveTo(random() * 100, random() * 100, random() * 100, random() * 100);
      }
    }),
  );
  // Random bytes hardly compress, so these 20 × 50,000 bytes add about 1 MB to the file even when
  // it is compressed.
  for (let i = 0; i < 20; i++) movie.binary(Uint8Array.from({ length: 50_000 }, () => random() * 256));
  for (let i = 0; i < 500; i++)
    movie.clip(clip => {
      const parts = Array.from({ length: 3 }, () => clip.place(shapes[Math.floor(random() * shapes.length)]!));
      for (let frame = 0; frame < 30; frame++) {
        for (const part of parts) part.change({ x: random() * 100, y: random() * 100, rotation: random() * 360 });
        clip.frame();
      }
    });
  return movie.publish();
}

beforeAll(codecReady);

test('a movie of 3 MB', () => {
  vi.spyOn(console, 'warn');
  const bytes = makeLarge();
  const body = bytes.subarray(8);
  // Reads from the start of the underlying buffer, so `bytes` must begin there too; `true` selects
  // little-endian.
  const length = new DataView(bytes.buffer).getUint32(4, true);
  const inflated = uncompress(body, 'zlib', length)!;
  const plain = new Uint8Array(8 + inflated.length);
  plain.set(bytes.subarray(0, 8));
  // 0x46 is the "F" of an uncompressed file. With the old first byte, `load` would take the plain
  // body for a compressed one.
  plain[0] = 0x46;
  plain.set(inflated, 8);
  compare(`${(bytes.length / 1e6).toFixed(1)} MB, ${(plain.length / 1e6).toFixed(1)} MB inflated`, {
    inflate: () => uncompress(body, 'zlib', length),
    parse: () => load(plain),
    'inflate and parse': () => load(bytes),
    'parse, and all clips': () => {
      for (const tag of load(plain)._tags) if (tag instanceof TagDefineSprite) tag.__unfold();
    },
  });
  const shapes = load(plain)._tags.filter((tag): tag is TagDefineShape => tag instanceof TagDefineShape);
  const exporter = new DefaultShapeExporter();
  // 4 fills of 12 curves make the 48.
  compare('its 3000 drawings, 48 curves each', {
    'read and drawn': () => {
      for (const shape of shapes) {
        // Drops the outlines, so that `exportShape` has to read them again on every run.
        shape.shapes = null;
        shape.exportShape(exporter);
      }
    },
    'drawn again': () => {
      for (const shape of shapes) shape.exportShape(exporter);
    },
  });
});
