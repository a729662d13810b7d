/*
 * Renders real entries of the score and measures the samples, so a change of numbers there can
 * fail here. Loudness and peaks are held against fixed limits, and a second rendering against the
 * first. Importing the renderers already runs the checks in `score.ts`, before any test starts.
 */
import { expect, test } from 'vitest';
import { renderEffect } from './effects';
import { renderPiece } from './music';
import { renderSounds } from './render';
import { checkPitches } from './score';
import { loudness } from './signal';

const peak = (samples: Float32Array): number => samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);

test('music is as loud as agreed, bends its peaks and dies away', () => {
  const piece = renderPiece('bgm_defeat');
  const powers = loudness(piece, 400, 100).map(level => 10 ** (level / 10));
  // Leaves out windows below -30 dB, such as the end that dies away; they would pull the mean
  // down.
  const loud = powers.filter(power => power > 1e-3);
  expect(10 * Math.log10(loud.reduce((sum, power) => sum + power, 0) / loud.length)).toBeCloseTo(-20, 0);
  expect(peak(piece)).toBeLessThan(10 ** (-4 / 20));
  expect(peak(piece.slice(-400))).toBeLessThan(1e-3);
});

test.each(['hit_melee', 'spell_heal', 'voice_girl_hit2'])('%s is always the same, and heard at once', name => {
  const sound = renderEffect(name);
  expect(sound).toEqual(renderEffect(name));
  expect(peak(sound)).toBeGreaterThan(0.1);
  // 0.85 is about -1.4 dB, just above the highest peak that `finish` asks for.
  expect(peak(sound)).toBeLessThan(0.85);
});

test('a recording, which the score does not have, is left as it is', () => {
  expect([...renderSounds(['bgm_recorded', 'hit_melee']).keys()]).toEqual(['hit_melee']);
});

test('a slip of the pitch is named', () => {
  expect(() =>
    checkPitches('bgm_cover, harp', [
      [0, 1, 65, 50],
      [1, 1, 650, 50],
    ]),
  ).toThrow('score.json, bgm_cover, harp: [1,1,650,50] has the pitch 650. They go from 21 to 108.');
});
