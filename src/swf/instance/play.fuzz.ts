import { beforeAll, expect, test, vi } from 'vitest';
import { codecReady } from '../../kernel/codec/start';
import { seeded } from '../../testing/seeded';
import { sampleMovie } from '../testing/fixtures';
import { play } from '../testing/play';
import { randomMovie } from '../testing/randomMovie';

beforeAll(codecReady);

test('20,000 damaged movies play, or say why they do not', () => {
  for (const method of ['warn', 'error', 'debug'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  const sound = [sampleMovie(), ...[1, 2, 3].map(seed => randomMovie(seed, 12).publish({ isCompressed: false }))];
  let played = 0;
  for (let seed = 1; seed <= 20_000; seed++) {
    const random = seeded(seed);
    const bytes = sound[seed % sound.length]!.slice();
    for (let hits = 1 + random() * 4; hits > 0; hits--)
      bytes[20 + Math.floor(random() * (bytes.length - 20))] = random() * 256;
    const start = performance.now();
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
    const ms = performance.now() - start;
    if (ms > 500) expect.fail(`seed ${seed}: ${ms.toFixed()} ms`);
  }
  vi.mocked(console.error).mockClear();
  console.log(`${played} of 20000 damaged movies played`);
  expect(played).toBeGreaterThan(5000);
});
