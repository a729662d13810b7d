/** Plays notes on the instruments of `score.json`, which tells their numbers. */
import { dB, Filter, following, hzOf, RATE } from './signal';

/** Start and length in seconds, MIDI number, loudness from 0 to 1. */
export interface Note {
  start: number;
  length: number;
  pitch: number;
  loud: number;
}
type Chance = () => number;
type Voice = (out: Float32Array, notes: readonly Note[], chance: Chance) => void;

/**
 * `ring` is in seconds and holds at the pitch `at`, in Hz; with a `slope` of 1, an octave higher
 * rings half as long. `soft` is in milliseconds, `damp` in seconds. A partial is its ratio to the
 * pitch, its dB and its share of the ringing time.
 */
interface Struck {
  kind: 'struck';
  ring: number;
  at: number;
  slope: number;
  soft: number;
  damp: number;
  bend?: number[];
  tap?: number[];
  partials: number[][];
}
/**
 * `scoop` and `vibrato` are in hundredths of a semitone. `levels` are the strengths of the
 * harmonics, from the first up.
 */
interface Blown {
  kind: 'blown';
  attack: number;
  release: number;
  glide: number;
  scoop: number;
  vibrato: number;
  vibratoHz: number;
  tongue: number;
  air: number;
  open: number;
  levels: number[];
}
interface Bowed {
  kind: 'bowed';
  attack: number;
  release: number;
  apart: number;
  levels: number[];
}
interface Shaken {
  kind: 'shaken';
  rise: number;
  fall: number;
  hz: number;
  q: number;
}
export type Instrument = (Struck | Blown | Bowed | Shaken) & { room: number };

const noise = (chance: Chance): number => 2 * chance() - 1;
/** Nobody hears what lies above it. */
const HIGHEST = 12_000;

/** A string, bar or skin: dying sines, and the finger or stick that strikes. `fall` replaces how long it rings, in seconds. */
export function strike(
  out: Float32Array,
  { ring, at, slope, soft, damp, bend, tap, partials }: Struck,
  { start, length, hz, loud }: { start: number; length: number; hz: number; loud: number },
  chance: Chance,
  fall = ring * (at / hz) ** slope,
): void {
  const first = Math.round(start * RATE);
  // At least one sample, because the rise is a divisor below.
  const rise = Math.max(1, (soft * RATE) / 1000);
  for (const [ratio = 1, db = 0, share = 1] of partials) {
    if (hz * ratio > HIGHEST) continue;
    // Soft strokes lose their upper partials first. At a loudness of 0.5, the partial of ratio 1
    // is scaled by 0.41, that of ratio 5 by 0.26.
    const volume = dB(db) * loud ** (1.3 + (0.25 * (ratio - 1)) / (1 + 0.1 * ratio));
    // The factor for one sample: multiplied over the whole time, it gives a thousandth, which is
    // 60 dB down.
    const rings = 10 ** (-3 / (fall * share * RATE));
    const damped = 10 ** (-3 / (damp * RATE));
    const step = (2 * Math.PI * hz * ratio) / RATE;
    let size = volume;
    let phase = 0;
    // The end of a note doesn't stop the loop, it only changes to the faster or slower `damp`. The
    // sound ends when it is too small to hear or `out` is full.
    for (let i = 0, to = out.length - first; i < to && size > 1e-5; i++) {
      out[first + i]! += size * Math.sin(phase) * Math.min(1, i / rise);
      // With a bend of 0.5 and 20, the pitch starts at 1.5 times its value and is down to 1.18
      // times after 20 ms.
      phase += bend ? step * (1 + bend[0]! * Math.exp((-i * 1000) / RATE / bend[1]!)) : step;
      size *= i < length * RATE ? rings : damped;
    }
  }
  if (!tap) return;
  const [db, ms, low] = tap as [number, number, number];
  const filter = new Filter();
  // After four times `ms`, less than 2% of the tap is left.
  for (let i = 0; i < (4 * ms * RATE) / 1000 && first + i < out.length; i++) {
    const t = (i * 1000) / RATE;
    out[first + i]! +=
      filter.run(noise(chance), low, 0.7).low * dB(db) * loud ** 1.5 * Math.min(1, t / 1.5) * Math.exp(-t / ms);
  }
}

const struck =
  (instrument: Struck): Voice =>
  (out, notes, chance) => {
    for (const { start, length, pitch, loud } of notes)
      strike(out, instrument, { start, length, hz: hzOf(pitch), loud }, chance);
  };

/** One breath for the whole line. */
const blown =
  ({ attack, release, glide, scoop, vibrato, vibratoHz, tongue, air, open, levels }: Blown): Voice =>
  (out, notes, chance) => {
    // Shares of the remaining distance that loudness and pitch cover in each sample.
    const [up, down, slide] = [attack, release, glide].map(following) as [number, number, number];
    const [low, high] = [new Filter(), new Filter()];
    // These outlive the single note, which is what ties the line together. Notes must come in
    // order of their start, since `next` only moves forward.
    let [size, tone, phase, next] = [0, 0, 0, 0];
    let note: Note | undefined;
    for (let i = 0; i < out.length; i++) {
      const now = i / RATE;
      if (next < notes.length && now >= notes[next]!.start) {
        note = notes[next++]!;
        // Only a note out of near silence starts below its pitch. Otherwise `tone` keeps the last
        // pitch and slides from there.
        if (size < 0.02) tone = note.pitch - scoop / 100;
      }
      if (!note) continue;
      const t = now - note.start;
      const isOver = t > note.length;
      // A note longer than 0.7 seconds swells from 0.86 to 1 shortly before its middle, and is
      // back at 0.86 after ten elevenths.
      const swell = note.length > 0.7 ? 0.86 + 0.14 * Math.sin(Math.PI * Math.min(1, (1.1 * t) / note.length)) : 0.96;
      const aim = isOver ? 0 : note.loud ** 1.3 * swell;
      size += (aim - size) * (aim > size ? up : down);
      if (isOver && size < 1e-4) continue;
      tone += (note.pitch - tone) * slide;
      // The vibrato waits 0.22 seconds and is full after 0.62, so short notes stay straight.
      const shake = Math.min(1, Math.max(0, (t - 0.22) / 0.4)) * Math.sin(2 * Math.PI * vibratoHz * t);
      const hz = hzOf(tone + (vibrato / 100) * shake);
      phase += (2 * Math.PI * hz) / RATE;
      // sin((k + 1) · phase) from the two before it.
      const twice = 2 * Math.cos(phase);
      let [before, harmonic, weight, sum] = [0, Math.sin(phase), 1, 0];
      // Louder breath brightens the tone: with `open` 1 and a size of 0.5, the harmonics are
      // weighted 1, 0.5, 0.25 and so on.
      const opening = size ** open;
      for (const part of levels) {
        sum += part * weight * harmonic;
        weight *= opening;
        [before, harmonic] = [harmonic, twice * harmonic - before];
      }
      // The tongue's stroke, which holds back the note and adds air, fades with a time of 20 ms.
      const n = Math.exp(-t / 0.02);
      const breath = noise(chance);
      high.run(breath, 2.02 * hz, 5);
      const wind = 3 * low.run(breath, hz, 7).band + high.band + 0.12 * high.high;
      out[i]! += size * (1 - tongue * n) * (1 + 0.05 * shake) * (sum + air * (1 + 2 * n) * wind);
    }
  };

const bowed =
  ({ attack, release, apart, levels }: Bowed): Voice =>
  (out, notes, chance) => {
    for (const { start, length, pitch, loud } of notes)
      for (const side of [-1, 1]) {
        const hz = hzOf(pitch + (side * apart) / 100);
        // The two strings start at random points of their waves, so they don't begin in step.
        let phase = 2 * Math.PI * chance();
        // The release comes after the written length, so notes overlap. It must be above 0, as
        // `fall` divides by it.
        const end = length + (1.2 * release) / 1000;
        for (let i = 0, first = Math.round(start * RATE); i < end * RATE && first + i < out.length; i++) {
          const t = i / RATE;
          phase += (2 * Math.PI * hz * (1 + 0.0014 * Math.sin(2 * Math.PI * 4.6 * t))) / RATE;
          const rise = Math.sin((Math.PI / 2) * Math.min(1, (t * 1000) / attack)) ** 2;
          const fall = Math.cos((Math.PI / 2) * Math.min(1, Math.max(0, t - length) / (end - length))) ** 2;
          const twice = 2 * Math.cos(phase);
          let [before, harmonic, sum] = [0, Math.sin(phase), 0];
          for (const part of levels) {
            sum += part * harmonic;
            [before, harmonic] = [harmonic, twice * harmonic - before];
          }
          out[first + i]! += 0.5 * loud ** 1.2 * rise * fall * sum;
        }
      }
  };

const shaken =
  ({ rise, fall, hz, q }: Shaken): Voice =>
  (out, notes, chance) => {
    // Length and pitch of the note play no part: each shake lasts at most 0.2 seconds.
    for (const { start, loud } of notes) {
      const filter = new Filter();
      for (let i = 0, first = Math.round(start * RATE); i < 0.2 * RATE && first + i < out.length; i++) {
        const t = (i * 1000) / RATE;
        const size = t < rise ? (t / rise) ** 2 : Math.exp((rise - t) / fall);
        out[first + i]! += filter.run(noise(chance), hz, q).band * loud ** 1.3 * size;
      }
    }
  };

/** Plays a line of notes. Hands are no clock, breath and bow are. */
export function perform(instrument: Instrument, out: Float32Array, notes: readonly Note[], chance: Chance): void {
  const isByHand = instrument.kind === 'struck' || instrument.kind === 'shaken';
  // Hands come up to 8 ms late, never early, and up to 5% louder or softer. A start of 0 stays 0,
  // so the first beat is exact. The notes are copied, not changed.
  const played = isByHand
    ? notes.map(note => ({
        ...note,
        start: note.start && note.start + 0.008 * chance(),
        loud: note.loud * (0.95 + 0.1 * chance()),
      }))
    : notes;
  const voice =
    instrument.kind === 'struck'
      ? struck(instrument)
      : instrument.kind === 'blown'
        ? blown(instrument)
        : instrument.kind === 'bowed'
          ? bowed(instrument)
          : shaken(instrument);
  voice(out, played, chance);
}
