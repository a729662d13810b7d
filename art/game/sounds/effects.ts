/** Renders what strikes, flies, bursts and calls, from the tables of `score.json`. */
import { strike } from './instruments';
import { columns, families, instruments, voices, type Row } from './score';
import { chanceOf, dB, Filter, hall, level, loudness, RATE, silence } from './signal';

type Chance = () => number;

interface Layer extends Record<string, number | string> {
  source: string;
}
/**
 * Values meet `columns` by position, so a short row leaves zeros, except that `times` and `swift`
 * stay 1: one sound, with even gaps.
 */
const layerOf = (row: Row): Layer & Record<string, any> => ({
  ...Object.fromEntries(columns.map(column => [column, 0])),
  times: 1,
  swift: 1,
  ...Object.fromEntries(row.map((value, i) => [columns[i]!, value])),
  source: row[0],
});

/** A noise or a tone that glides from one pitch over a second to a third. */
function glide(
  out: Float32Array,
  layer: Record<string, any>,
  start: number,
  hzFactor: number,
  volume: number,
  chance: Chance,
): void {
  // `colour` means two things: for a tone, how strong each harmonic is against the one before; for
  // noise, how sharp the filter is.
  const { source, attack, hold, fall, hz0, hz1, hz2, colour } = layer;
  const [first, body, total] = [Math.round((start * RATE) / 1000), attack + hold, attack + hold + fall];
  const filter = new Filter();
  let phase = 0;
  for (let i = 0; i < (total * RATE) / 1000 && first + i < out.length; i++) {
    if (first + i < 0) continue;
    const t = (i * 1000) / RATE;
    // Pitch moves by equal ratios: from 200 to 800 Hz, it is at 400 halfway. `hz0` and `hz1` are
    // divisors here, so neither may be 0.
    const hz =
      hzFactor * (t < body ? hz0 * (hz1 / hz0) ** (t / body) : hz1 * (hz2 / hz1) ** Math.min(1, (t - body) / fall));
    // Rises as a squared sine, holds at 1, then falls as a cube: halfway down only an eighth is
    // left.
    const size = t < attack ? Math.sin((Math.PI / 2) * (t / attack)) ** 2 : t < body ? 1 : (1 - (t - body) / fall) ** 3;
    let sample = 0;
    if (source === 'tone') {
      // Adding up the phase, instead of taking it from `t`, keeps the wave unbroken while `hz`
      // glides.
      phase += (2 * Math.PI * hz) / RATE;
      for (let k = 1, part = 1; k <= 10; k++, part *= colour) sample += part * Math.sin(k * phase);
    } else {
      filter.run(2 * chance() - 1, hz, colour);
      // A lower band of the same sharpness lets less noise through, and the root makes up for it:
      // at 750 Hz the factor is 2.
      if (source === 'band') sample = filter.band * Math.sqrt(3000 / hz);
      else sample = source === 'low' ? filter.low * Math.sqrt(1000 / hz) : filter.high * 0.6;
    }
    out[first + i]! += volume * size * sample;
  }
}

function play(out: Float32Array, layer: Record<string, any>, chance: Chance): void {
  let { at, gap } = layer;
  for (let i = 0; i < layer.times; i++) {
    // One draw moves time, pitch and volume together. With `stray` 1, a draw of 0 is half a gap
    // early and two semitones low; a draw near 1 is half a gap late, two semitones high and 8 dB
    // softer. Without `stray`, 0.5 cancels all shifts and nothing is drawn.
    const r = layer.stray ? chance() : 0.5;
    const start = Math.max(0, at + layer.stray * gap * (r - 0.5));
    const pitch = 2 ** ((layer.step * i + 4 * layer.stray * (r - 0.5)) / 12);
    const volume = layer.dB - (layer.stray ? 8 * layer.stray * r : 0);
    const instrument = instruments[layer.source];
    if (instrument?.kind === 'struck') {
      // The endless length keeps `damp` out of it: the layer's `fall` alone, turned into seconds,
      // tells how long it rings.
      const note = { start: start / 1000, length: Infinity, hz: layer.hz0 * pitch, loud: dB(volume) };
      strike(out, { ...instrument, soft: Math.min(1, instrument.soft) }, note, chance, layer.fall / 1000);
    } else glide(out, layer, start, pitch, dB(volume), chance);
    // With a gap of 100 and `swift` 0.5, the starts are 0, 100, 150 and 175.
    at += gap;
    gap *= layer.swift;
  }
}

/** In milliseconds. */
function endOf({ at, attack, hold, fall, times, gap, swift, stray }: Record<string, any>): number {
  // Adds up the gaps just as `play` does, so change both together. The half gap at the end leaves
  // room for a late stray.
  let end = at + attack + hold + fall;
  for (let i = 1, pause = gap; i < times; i++, pause *= swift) end += pause;
  return end + (stray ? gap / 2 : 0);
}

/** The loudest tenth of a second decides how loud the whole is. */
function finish(samples: Float32Array<ArrayBuffer>, loud: number, fade: number): Float32Array<ArrayBuffer> {
  const filter = new Filter();
  const last = Math.round((fade * RATE) / 1000);
  samples.forEach((sample, i) => {
    samples[i] = filter.run(sample, 60, 0.7).high * Math.min(1, (samples.length - 1 - i) / last);
  });
  // If the loudest window measures -30 and `loud` is 2, the aim is -16, so the gain is 14 dB. The
  // fade comes first, so that what is measured is what will be heard.
  level(samples, -18 + loud - Math.max(...loudness(samples, 100, 25)), Math.min(-1.5, loud - 6));
  return samples;
}

function effect(name: string, loud: number, rows: readonly Row[], room: number): Float32Array<ArrayBuffer> {
  // All layers draw from this one source in turn, so a new row of noise also changes the rows
  // after it.
  const chance = chanceOf(name);
  const layers = rows.map(layerOf);
  const samples = silence((Math.max(...layers.map(endOf)) + (room ? 250 : 0)) / 1000);
  for (const layer of layers) play(samples, layer, chance);
  // A `room` of 0 means no echo at all, not an echo at 0 dB.
  if (room) {
    const echo = hall(samples, 0.7);
    samples.forEach((sample, i) => (samples[i] = sample + dB(room) * echo[i]!));
  }
  return finish(samples, loud, room ? 200 : 15);
}

/**
 * Times are in milliseconds before the speaker's pace stretches them; `p0` to `p2` are factors of
 * the speaker's own pitch.
 */
type Syllable = readonly [at: number, length: number, from: string, to: string, p0: number, p1: number, p2: number];
const { vowels, speakers, calls } = voices as unknown as {
  vowels: Record<string, number[]>;
  speakers: Record<string, number[]>;
  calls: Record<string, [number, ...Syllable[]]>;
};
const widths = [85, 110, 170, 260];
const weights = [1, -0.6, 0.3, -0.12];

/** A syllable: the pulses of a throat, and the mouth that gives them a vowel. */
function speak(out: Float32Array, speaker: readonly number[], syllable: Syllable, chance: Chance): void {
  const [hz = 0, throat = 1, breath = 0, growl = 0, pace = 1] = speaker;
  const [at, length, from, to, p0, p1, p2] = syllable;
  const filters = widths.map(() => new Filter());
  const first = Math.round((at * pace * RATE) / 1000);
  const count = Math.round((length * pace * RATE) / 1000);
  let phase = 0;
  let unsteady = 1;
  for (let i = 0; i < count && first + i < out.length; i++) {
    const x = i / count;
    const t = i / RATE;
    // Reaches `p1` after 35% of the syllable, then glides to `p2`. A voice of 200 Hz with 1, 1.5
    // and 0.75 goes from 200 to 300 and ends near 150.
    const pitch =
      x < 0.35 ? p0 * (p1 / p0) ** Math.sin(((Math.PI / 2) * x) / 0.35) : p1 * (p2 / p1) ** ((x - 0.35) / 0.65);
    phase += (hz * pitch * unsteady) / RATE;
    // Phase counts whole cycles here, not radians. Each new cycle draws a pitch up to 1% off, so
    // it wavers between pulses and not within one.
    if (phase >= 1) {
      phase -= 1;
      unsteady = 0.99 + 0.02 * chance();
    }
    // The throat is open for the first 62% of a cycle. The curve's positive and negative parts
    // cancel out, so a pulse adds no constant offset.
    const o = phase / 0.62;
    const pulse = o < 1 ? (2 * o - 3 * o * o) * (1 - growl * (0.5 + 0.5 * Math.sin(2 * Math.PI * 41 * t))) : 0;
    const air = (2 * chance() - 1) * breath * (t < 0.045 ? 2.2 : 0.7) * (o < 1 ? 1 : 0.4);
    // The second vowel is reached at 70% of the syllable and then held.
    const change = Math.min(1, x / 0.7);
    let sum = 0;
    filters.forEach((filter, k) => {
      const [a, b] = [from, to].map(vowel => vowels[vowel]![k] ?? 3500) as [number, number];
      const middle = throat * (a + (b - a) * change);
      const q = middle / widths[k]! / (1 + breath);
      sum += filter.run(pulse + air, middle, q).band * weights[k]! * Math.sqrt(middle / 600);
    });
    out[first + i]! += sum * Math.min(1, t / 0.022) ** 1.5 * Math.min(1, 2.6 * (1 - x)) ** 1.4;
  }
}

/** "voice_male_hit2": the second male speaker says the second "hit". */
function call(name: string): Float32Array<ArrayBuffer> {
  const [, who, what, number] = /^voice_([a-z]+)_([a-z]+)(\d)$/.exec(name)!;
  const speaker = speakers[`${who}${number}`]!;
  const [loud, ...syllables] = calls[`${what}${number}`]!;
  const chance = chanceOf(name);
  const samples = silence((Math.max(...syllables.map(([at, length]) => at + length)) * speaker[4]! + 20) / 1000);
  for (const syllable of syllables) speak(samples, speaker, syllable, chance);
  return finish(samples, loud, 15);
}

const familyOf = (name: string): (typeof families)[string] | undefined =>
  Object.values(families).find(({ sounds }) => name in sounds);

/**
 * Only the prefix counts for voices; `call` throws if the rest of the name doesn't fit its
 * pattern.
 */
export const isEffect = (name: string): boolean => name.startsWith('voice_') || !!familyOf(name);

export function renderEffect(name: string): Float32Array<ArrayBuffer> {
  if (name.startsWith('voice_')) return call(name);
  const family = familyOf(name);
  if (!family) throw new Error(`score.json has no effect "${name}".`);
  const [loud, ...rows] = family.sounds[name]!;
  return effect(name, loud, rows, family.room);
}
