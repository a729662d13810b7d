/** Plays the pieces of `score.json`. */
import { perform } from './instruments';
import { instruments, pieces } from './score';
import { chanceOf, dB, Filter, hall, level, loudness, RATE, silence } from './signal';

/** A loop begins again a little late; so much is cut from its end. */
const LATE = 0.012;

export const isPiece = (name: string): boolean => name in pieces;

export function renderPiece(name: string): Float32Array<ArrayBuffer> {
  const { loud, tempo, beats, once, tail, voices } = pieces[name]!;
  // Seconds per beat: at a tempo of 120, 16 beats take 8 seconds.
  const beat = 60 / tempo;
  const samples = silence(beats * beat + tail - (once ? 0 : LATE));
  const toHall = new Float32Array(samples.length);
  for (const [voice, { instrument, level: volume, notes }] of Object.entries(voices)) {
    const own = new Float32Array(samples.length);
    const played = notes.map(([start, length, pitch, strength]) => ({
      start: start * beat,
      length: length * beat,
      pitch,
      loud: strength / 100,
    }));
    // Each voice has a seed of its own, so changing one leaves the chance in the others as it was.
    perform(instruments[instrument]!, own, played, chanceOf(name + voice));
    const [direct, away] = [dB(volume), dB(volume + instruments[instrument]!.room)];
    own.forEach((sample, i) => {
      samples[i]! += direct * sample;
      toHall[i]! += away * sample;
    });
  }
  // One hall for all voices, fed after their own levels and rooms are applied.
  const echo = hall(toHall, 1.1);
  const [rumble, bright] = [new Filter(), new Filter()];
  const fade = (once ? 0.6 : 0.12) * RATE;
  samples.forEach((sample, i) => {
    // Cuts the rumble below about 55 Hz; the line that fills `samples` then lifts what lies above
    // 1800 Hz.
    const x = rumble.run(sample + dB(-13) * echo[i]!, 55, 0.7).high;
    const left = Math.min(1, (samples.length - 1 - i) / fade);
    samples[i] = (x + 0.5 * bright.run(x, 1800, 0.7).high) * Math.sin((Math.PI / 2) * left) ** 2;
  });
  // Averages power, not decibels: -20 and -30 give about -22.6.
  const mean = (levels: number[]): number =>
    10 * Math.log10(levels.reduce((sum, each) => sum + 10 ** (each / 10), 0) / levels.length);
  // Near silence is dropped first, then what is 10 dB below the mean of the rest, so that quiet
  // passages don't make the whole piece louder.
  const audible = loudness(samples, 400, 100).filter(each => each > -70);
  const usual = audible.filter(each => each > mean(audible) - 10);
  level(samples, loud - mean(usual), -4);
  return samples;
}
