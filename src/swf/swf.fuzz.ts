import { beforeAll, expect, test, vi } from 'vitest';
import { codecReady } from '../kernel/codec/start';
import { seeded } from '../testing/seeded';
import { DefaultShapeExporter } from './exporters/DefaultShapeExporter';
import type { SWF } from './SWF';
import { TagDefineMorphShape } from './tags/TagDefineMorphShape';
import { TagDefineShape } from './tags/TagDefineShape';
import { foreignMovies, load, publish, sampleMovie } from './testing/fixtures';
import { memory, processorMs } from './testing/memory';
import { tag } from './testing/tag';

/** What a movie of a few kilobytes may take at most, garbage included. */
const MOST_MS = 200;
const MOST_BYTES = 20e6;

/** Everything that is done with a movie: drawn, printed, written again. */
function use(movie: SWF): void {
  for (const tag of movie._tags)
    try {
      if (tag instanceof TagDefineShape || tag instanceof TagDefineMorphShape)
        tag.exportShape(new DefaultShapeExporter(), 0.5);
      tag.toString();
    } catch {
      // A damaged tag says so whenever it is needed, and harms no other.
    }
  publish(movie);
}

/** Changes bits and bytes, above all to values that count or measure something, and cuts. */
function damage(sound: Uint8Array, random: () => number): Uint8Array {
  const bytes = sound.slice(0, random() < 0.2 ? 8 + random() * sound.length : sound.length);
  const at = (): number => 8 + Math.floor(random() * (bytes.length - 8));
  for (let hits = 1 + random() * 4; hits > 0; hits--)
    if (random() < 0.5) bytes[at()]! ^= 1 << (random() * 8);
    else bytes[at()] = [0, 0x3f, 0x7f, 0xff, random() * 256][Math.floor(random() * 5)]!;
  if (random() < 0.1) {
    const from = at();
    bytes.copyWithin(at(), from, from + random() * 200);
  }
  return bytes;
}

beforeAll(codecReady);

test('200,000 damaged movies neither hang nor take much memory', () => {
  for (const method of ['warn', 'error', 'debug'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  const sounds = [sampleMovie(), foreignMovies.pictures(), foreignMovies.video()];
  let loaded = 0;
  for (let seed = 1; seed <= 200_000; seed++) {
    const random = seeded(seed);
    const bytes = damage(sounds[random() < 0.8 ? 0 : 1 + (seed % 2)]!, random);
    const start = processorMs();
    const before = memory();
    try {
      const movie = load(bytes);
      loaded++;
      if (seed % 10 === 0) use(movie);
    } catch {
      // An error is a good end.
    }
    const ms = processorMs() - start;
    if (ms > MOST_MS || memory() - before > MOST_BYTES)
      expect.fail(`seed ${seed}: ${ms.toFixed()} ms, ${memory() - before} bytes`);
  }
  vi.mocked(console.error).mockClear();
  console.log(`${loaded} of 200000 damaged movies loaded`);
  expect(loaded).toBeGreaterThan(10_000);
});

/** Movies of a few bytes that once cost as much as large ones. */
const many = (count: number, bytes: readonly number[]): number[] => Array(count).fill(bytes).flat();
test.each<[string, number[]]>([
  ['sprites without an end', many(40, tag(39, 1, 0, 0, 0))],
  ['sprites within sprites', many(5000, [0xff, 9, 0xff, 0xff, 0xff, 0x7f, 1, 0, 0, 0])],
  ['texts without an end', [...many(5000, tag(43, 0x61)), ...Array(50_000).fill(0x61)]],
  ['lists longer than the movie', many(5000, tag(86, 0xff, 0xff, 0xff, 0xff, 0x0f))],
  ['actions without an end', many(5000, tag(12, 0x81, 0xff, 0xff))],
  ['blocks of actions in each other', [0x3f, 3, 0, 0, 1, 0, ...many(13_000, [0x94, 2, 0, 0xff, 0xff])]],
  ['glyphs without bits', [0xff, 2, 0x26, 0x4e, 0, 0, 1, 0, 0, 0, 0, 0, ...many(10_000, [0x80, 0xff])]],
  ['data that reach beyond their sprite', many(5000, [...tag(39, 1, 0, 0, 0, 0xff, 0x15, 0, 0, 1, 0)])],
])('%s', (_, tags) => {
  for (const method of ['warn', 'error', 'debug'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  const start = processorMs();
  const before = memory();
  try {
    use(load(Uint8Array.from([0x46, 0x57, 0x53, 8, 0, 0, 0, 0, 0, 0, 21, 1, 0, ...tags])));
  } catch {
    // An error is a good end.
  }
  vi.mocked(console.error).mockClear();
  expect(processorMs() - start).toBeLessThan(1000);
  expect(memory() - before).toBeLessThan(100e6);
});
