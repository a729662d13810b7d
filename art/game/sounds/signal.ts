/** What all sounds are made with: numbers by chance, filters, levels. */
import { seeded } from '../../../src/testing/seeded';

export const RATE = 44_100;

export const dB = (level: number): number => 10 ** (level / 20);
export const hzOf = (pitch: number): number => 440 * 2 ** ((pitch - 69) / 12);
export const silence = (seconds: number): Float32Array<ArrayBuffer> => new Float32Array(Math.ceil(seconds * RATE));

/** Numbers from 0 up to 1 that are always the same for a name, so that the files are too. */
export const chanceOf = (name: string): (() => number) =>
  seeded(Array.from(name).reduce((sum, character) => Math.imul(sum ^ character.charCodeAt(0), 16_777_619), 0x811c9dc5));

/** How much of the way to its aim something goes in a sample that follows in so many milliseconds. */
export const following = (ms: number): number => 1 - Math.exp(-1 / ((ms * RATE) / 1000));

/** Parts a signal at a frequency. `band` is 1 in its middle. */
export class Filter {
  low = 0;
  band = 0;
  high = 0;
  private a = 0;
  private b = 0;

  run(x: number, hz: number, q: number): this {
    const g = Math.tan((Math.PI * Math.min(hz, 20_000)) / RATE);
    const k = 1 / q;
    const v1 = (this.a + g * (x - this.b)) / (1 + g * (g + k));
    const v2 = this.b + g * v1;
    this.a = 2 * v1 - this.a;
    this.b = 2 * v2 - this.b;
    this.low = v2;
    this.band = k * v1;
    this.high = x - k * v1 - v2;
    return this;
  }
}

/** A line of samples that come out again after some milliseconds. */
class Delay {
  private readonly line: Float32Array;
  private at = 0;
  constructor(ms: number) {
    this.line = new Float32Array(Math.round((ms * RATE) / 1000));
  }
  get out(): number {
    return this.line[this.at]!;
  }
  set in(value: number) {
    this.line[this.at] = value;
    this.at = (this.at + 1) % this.line.length;
  }
}

/** What a hall answers; after so many seconds its echo is 60 dB lower. */
export function hall(dry: Float32Array, seconds: number): Float32Array<ArrayBuffer> {
  const times = [29.7, 37.1, 41.1, 43.7];
  const echoes = times.map(ms => ({ delay: new Delay(ms), soft: 0, keep: 10 ** ((-3 * ms) / 1000 / seconds) }));
  const blurs = [5, 1.7].map(ms => new Delay(ms));
  const filter = new Filter();
  return Float32Array.from(dry, sample => {
    const x = filter.run(sample, 220, 0.7).high;
    let out = 0;
    for (const echo of echoes) {
      const y = echo.delay.out;
      echo.soft += 0.65 * (y - echo.soft);
      echo.delay.in = x + echo.soft * echo.keep;
      out += y / 4;
    }
    for (const blur of blurs) {
      const y = blur.out;
      const line = out + 0.7 * y;
      blur.in = line;
      out = y - 0.7 * line;
    }
    return out;
  });
}

/** The ear hears low sounds as less loud, and high ones as louder: two filters of second order. */
const ear = [
  [1.530841, -2.65098, 1.169079, -1.663655, 0.712595],
  [1, -2, 1, -1.98917, 0.989199],
] as const;

/** How loud each stretch of `ms` is, measured every `step` milliseconds. */
export function loudness(samples: Float32Array, ms: number, step: number): number[] {
  let heard = samples;
  for (const [b0, b1, b2, a1, a2] of ear) {
    let [x1, x2, y1, y2] = [0, 0, 0, 0];
    heard = Float32Array.from(heard, x => {
      const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      [x2, x1, y2, y1] = [x1, x, y1, y];
      return y;
    });
  }
  const size = Math.round((ms * RATE) / 1000);
  const levels: number[] = [];
  for (let start = 0; start === 0 || start + size <= heard.length; start += Math.round((step * RATE) / 1000)) {
    let sum = 0;
    for (let i = start; i < start + size && i < heard.length; i++) sum += heard[i]! ** 2;
    levels.push(-0.691 + 10 * Math.log10(sum / size + 1e-12));
  }
  return levels;
}

/** Brings the sound to a level; peaks bend instead of passing the highest one. */
export function level(samples: Float32Array, change: number, highest: number): void {
  const factor = dB(change);
  const most = dB(highest);
  const straight = 0.6 * most;
  samples.forEach((sample, i) => {
    const x = Math.abs(sample * factor);
    const bent = x > straight ? straight + 0.4 * most * Math.tanh((x - straight) / (0.4 * most)) : x;
    samples[i] = Math.sign(sample) * bent;
  });
}
