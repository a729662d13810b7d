/*
 * Puts the player under strain in two ways: with randomly damaged files, and with intact movies
 * that hold a great many nested clips. A damaged file may be refused while it is opened, but once
 * open it must play and jump without an error and within the limits on time and memory. The damage
 * comes from seeded random numbers, so a failure can be repeated by its seed.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { codecReady } from '../../kernel/codec/start';
import { seeded } from '../../testing/seeded';
import type { Character } from '../author/Character';
import { Movie } from '../author/Movie';
import { sampleMovie } from '../testing/fixtures';
import { memory, processorMs } from '../testing/memory';
import { play } from '../testing/play';
import { randomMovie } from '../testing/randomMovie';

/** What a movie may take at most while it plays, garbage included. */
const MOST_MS = 500;
const MOST_BYTES = 300e6;

beforeAll(codecReady);

test('20,000 damaged movies play, or say why they do not', () => {
  for (const method of ['warn', 'error', 'debug'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  const sound = [sampleMovie(), ...[1, 2, 3].map(seed => randomMovie(seed, 12).publish({ isCompressed: false }))];
  let played = 0;
  for (let seed = 1; seed <= 20_000; seed++) {
    const random = seeded(seed);
    // A copy keeps the damage of one seed out of the next.
    const bytes = sound[seed % sound.length]!.slice();
    // Makes up to five hits: a random 0.3 gives 2.2, which the loop counts down in three rounds.
    // The first 20 bytes stay whole.
    for (let hits = 1 + random() * 4; hits > 0; hits--)
      bytes[20 + Math.floor(random() * (bytes.length - 20))] = random() * 256;
    const start = processorMs();
    const before = memory();
    let player: ReturnType<typeof play>;
    try {
      player = play(bytes);
    } catch {
      // It cannot be read, and says so.
      continue;
    }
    // From here on nothing may reach the frame loop.
    player.pass(15);
    player.root.gotoAndStop(3);
    played++;
    const ms = processorMs() - start;
    if (ms > MOST_MS || memory() - before > MOST_BYTES)
      expect.fail(`seed ${seed}: ${ms.toFixed()} ms, ${memory() - before} bytes`);
  }
  vi.mocked(console.error).mockClear();
  console.log(`${played} of 20000 damaged movies played`);
  // Refused files skip the checks above, so too few played ones would make the test say little.
  expect(played).toBeGreaterThan(5000);
});

/** Each frame brings tens of thousands of objects more. */
test.each<[string, (movie: Movie, clip: Character) => void]>([
  ['stand beside the others', ({ stage }, clip) => stage.place(clip)],
  ['stand in a button', (movie, clip) => movie.stage.place(movie.button({ up: clip }))],
  [
    'wait for the movie to begin anew',
    (movie, clip) => {
      const placed = movie.stage.place(movie.clip(inner => inner.place(clip)));
      movie.stage.frame();
      placed.remove();
    },
  ],
])('clips within clips that %s', (_, add) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const movie = new Movie({ width: 96, height: 64, frameRate: 21 });
  let clip = movie.clip(() => {});
  // Three levels of 30 make 1 + 30 + 900 + 27000 = 27931 clips for each placement.
  for (let level = 0; level < 3; level++) {
    const inner = clip;
    clip = movie.clip(timeline => {
      for (let i = 0; i < 30; i++) timeline.place(inner);
    });
  }
  for (let frame = 0; frame < 20; frame++) {
    movie.stage.frame();
    add(movie, clip);
  }
  const { pass } = play(movie);
  const before = memory();
  pass(60);
  expect(memory() - before).toBeLessThan(MOST_BYTES);
});
