/** What `score.json` holds, checked: misspelled, it would be silent or sound like something else. */
import { md5 } from '../../../src/kernel/md5';
import type { Instrument } from './instruments';
import score from './score.json';

interface Piece {
  /** In LUFS. Battles leave room for what is heard in them. */
  loud: number;
  tempo: number;
  beats: number;
  once: boolean;
  tail: number;
  voices: Record<string, { instrument: string; level: number; notes: [number, number, number, number][] }>;
}
export type Row = readonly [source: string, ...numbers: number[]];
interface Family {
  room: number;
  sounds: Record<string, readonly [loud: number, ...Row[]]>;
}

export const instruments = score.instruments as unknown as Readonly<Record<string, Instrument>>;
export const pieces = score.pieces as unknown as Readonly<Record<string, Piece>>;
export const families = score.effects.families as unknown as Readonly<Record<string, Family>>;
export const { columns, voices } = score.effects;

/** Changes with every number of the score. */
export const scoreSum = md5(JSON.stringify([instruments, pieces, score.effects]));

function check(
  place: string,
  source: string,
  sources: readonly string[],
  notes: readonly (readonly unknown[])[],
  count = 0,
): void {
  if (!sources.includes(source))
    throw new Error(`score.json, ${place}: "${source}" can't play this. What can: ${sources.join(', ')}.`);
  const wrong = notes.find(note => !note.every(Number.isFinite) || note.length < count);
  if (wrong)
    throw new Error(
      `score.json, ${place}: ${JSON.stringify(wrong)} lacks a number. The top of the file tells how they are written.`,
    );
}

/** As on a piano. One slip further, and a line is out of what people hear. */
const [LOWEST, HIGHEST] = [21, 108];

export function checkPitches(place: string, notes: Piece['voices'][string]['notes']): void {
  const wrong = notes.find(([, , pitch]) => pitch < LOWEST || pitch > HIGHEST);
  if (wrong)
    throw new Error(
      `score.json, ${place}: ${JSON.stringify(wrong)} has the pitch ${wrong[2]}. They go from ${LOWEST} to ${HIGHEST}.`,
    );
}

const names = Object.keys(instruments);
for (const [name, piece] of Object.entries(pieces))
  for (const [voice, { instrument, notes }] of Object.entries(piece.voices)) {
    check(`${name}, ${voice}`, instrument, names, notes, 4);
    checkPitches(`${name}, ${voice}`, notes);
  }
// Others need a breath or a bow, which effects don't tell.
const struck = names.filter(name => instruments[name]!.kind === 'struck');
for (const { sounds } of Object.values(families))
  for (const [name, [loud, ...rows]] of Object.entries(sounds))
    for (const [source, ...numbers] of rows)
      check(name, source, ['low', 'band', 'high', 'tone', ...struck], [[loud], numbers]);
