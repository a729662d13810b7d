/** Renders the sounds, as short beeps: 44,100 samples a second. */
import { sounds } from '../../../src/game/symbols/contract';

const RATE = 44_100;

/** A sine that begins and ends softly. */
function beep(samples: Float32Array, start: number, seconds: number, hz: number, volume: number): void {
  const length = Math.round(seconds * RATE);
  for (let i = 0, at = Math.round(start * RATE); i < length && at < samples.length; i++, at++)
    samples[at]! += volume * Math.sin((2 * Math.PI * hz * i) / RATE) * Math.min(1, i / 200) * (1 - i / length) ** 2;
}

/** The five notes of the Watch. */
const theme = [440, 349.2, 329.6, 493.9, 440];

/** Every name sounds a little different. */
function render(name: string): Float32Array<ArrayBuffer> {
  const number = Array.from(name).reduce((sum, character) => (sum * 31 + character.charCodeAt(0)) % 997, 7);
  if (!name.startsWith('bgm_')) {
    const samples = new Float32Array(0.15 * RATE);
    beep(samples, 0, 0.14, 220 + (number % 60) * 12, 0.3);
    return samples;
  }
  const isLoop = !/victory|defeat/.test(name);
  const samples = new Float32Array((isLoop ? 20 : 3) * RATE);
  for (let i = 0, at = 0; at < samples.length / RATE - 0.5; i++, at += 0.5)
    if (i % 8 < 5) beep(samples, at, 0.45, theme[i % 8]! * 2 ** ((number % 5) / 12), 0.12);
  return samples;
}

/** Name → samples between -1 and 1, on one channel. */
export const renderSounds = (): Map<string, Float32Array<ArrayBuffer>> =>
  new Map(Object.keys(sounds).map(name => [name, render(name)]));
