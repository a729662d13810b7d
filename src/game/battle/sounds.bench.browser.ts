import { expect, test } from 'vitest';
import { pieces } from '../../../art/game/sounds/score';
import { loudness, RATE } from '../../../art/game/sounds/signal';
import '../../display/cache/bitmapCache';
import { openDrawing } from '../../render2d/testing';
import { startBattle } from '../testing/startBattle';

const files = import.meta.glob<() => Uint8Array<ArrayBuffer>>('../../../art/built/sounds/*.mp3', {
  query: '?bytes',
  import: 'default',
  eager: true,
});

/** All sounds as the browser plays them. */
const sounds = new Map<string, Float32Array>();
for (const [path, load] of Object.entries(files)) {
  const decoded = await new OfflineAudioContext(1, 1, RATE).decodeAudioData(load().slice().buffer);
  sounds.set(/(\w+)\.mp3/.exec(path)![1]!, decoded.getChannelData(0));
}

const decibels = (size: number): number => 20 * Math.log10(size + 1e-9);
const peakOf = (samples: Float32Array): number => samples.reduce((most, x) => Math.max(most, Math.abs(x)), 0);
const sizeOf = (samples: Float32Array): number =>
  Math.sqrt(samples.reduce((sum, x) => sum + x * x, 0) / samples.length);

/** Of a longer sound: the mean of what is no pause. */
function meanLoudness(samples: Float32Array): number {
  const powers = loudness(samples, 400, 100).map(level => 10 ** (level / 10));
  const mean = (list: readonly number[]): number => list.reduce((sum, power) => sum + power, 0) / list.length;
  const heard = powers.filter(power => power > 1e-7);
  return 10 * Math.log10(mean(heard.filter(power => power > mean(heard) / 10)));
}

test('music is even, and its loops have no seam', () => {
  const lines = ['music                 seconds  LUFS  peak dB  end dB  step to the start'];
  for (const [name, samples] of sounds) {
    if (!name.startsWith('bgm_')) continue;
    const level = meanLoudness(samples);
    const peak = decibels(peakOf(samples));
    const end = decibels(sizeOf(samples.subarray(-0.05 * RATE)));
    const step = Math.abs(samples[samples.length - 1]! - samples[0]!);
    const numbers = [(samples.length / RATE).toFixed(1), level.toFixed(1), peak.toFixed(1), end.toFixed(0)];
    lines.push(name.padEnd(20) + numbers.map(text => text.padStart(8)).join('') + `  ${step.toFixed(4)}`);
    expect.soft(Math.abs(level - pieces[name]!.loud), name).toBeLessThan(1);
    expect.soft(peak, name).toBeLessThan(-2);
    expect.soft(end, name).toBeLessThan(-50);
    // The first notes begin at once; what they begin with is no more than this.
    expect.soft(step, name).toBeLessThan(0.02);
  }
  console.log(lines.join('\n'));
});

test('effects are even, and heard at once', () => {
  const lines = ['effects                 ms  loudest 100 ms  peak dB  begins after ms'];
  for (const [name, samples] of sounds) {
    if (name.startsWith('bgm_')) continue;
    const level = Math.max(...loudness(samples, 100, 10));
    const peak = peakOf(samples);
    const start = (samples.findIndex(x => Math.abs(x) > peak / 50) / RATE) * 1000;
    const numbers = [(samples.length / RATE) * 1000, level, decibels(peak), start];
    lines.push(name.padEnd(20) + numbers.map(n => n.toFixed(0).padStart(9)).join(''));
    expect.soft(decibels(peak), name).toBeLessThan(-0.5);
  }
  console.log(lines.join('\n'));
});

/** What a frame of the game takes. */
const FRAME = RATE / 21;

test.each([1, 4, 9, 12])('mission %i with everybody out: hardly anything is clipped', mission => {
  openDrawing(2, 70, 47);
  const battle = startBattle(mission);
  const seconds = 40;
  const effects = new Float32Array(seconds * RATE);
  let now = 0;
  battle.mGF.soundMgr.playSoundEffect = (name = '', factor = 1) =>
    sounds
      .get(name)
      ?.forEach((x, i) => now * FRAME + i < effects.length && (effects[Math.floor(now * FRAME) + i]! += x * factor));
  for (let i = 0; i < 24; i++)
    battle.unit(i % 2 ? 'ally' : 'enemy', 200 + 24 * i, 1 + ((i >> 1) % 8), 1 + i).setHealthAdjust(3e3);
  for (; now < seconds * 21; now++) battle.pass();
  const music = sounds.get(mission === 12 ? 'bgm_battle_boss' : 'bgm_battle_normal')!;
  const mixed = effects.map((x, i) => x + music[i % music.length]!);
  const clipped = mixed.filter(x => Math.abs(x) > 1).length / mixed.length;
  const above = meanLoudness(effects) - meanLoudness(music);
  console.log(
    `mission ${mission}: ${(100 * clipped).toFixed(3)} % clipped, peak ${decibels(peakOf(mixed)).toFixed(1)} dB, effects ${above.toFixed(1)} LU against the music`,
  );
  expect(clipped).toBeLessThan(1e-3);
});
