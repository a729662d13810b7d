/** Clips that go through a few drawings, which grow, swing and fade in between. */
import type { effects as rows } from '../../../src/game/symbols/contract';
import type { Placed, Timeline } from '../../../src/swf/author/Timeline';
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import blasts from './blasts.svg?raw';
import shots from './shots.svg?raw';
import spells from './spells.svg?raw';

export const sheets = { spells: new Sheet(spells), shots: new Sheet(shots), blasts: new Sheet(blasts) };
export type EffectName = keyof typeof rows;

/** The frames for which a sheet has drawings of a thing: "FIRE" has FIRE-5, FIRE-12 … */
export const keysOf = (sheet: Sheet, name: string): int[] =>
  sheet.names
    .filter(id => id.startsWith(`${name}-`))
    .map(id => Number(id.slice(name.length + 1)))
    .sort((a, b) => a - b);

/** How large the drawing is between two keys: what has just struck is larger, then a little smaller, then itself. */
const settle = [1.12, 0.97, 1];

interface Keyed {
  /** Frames that strike. */
  acts?: readonly int[];
  /** Frames in which the last drawing fades. */
  fades?: int;
  scale?: number;
  /** Where the ground is, if not at the clip's origin. */
  y?: number;
  /** The frame on which the first drawing appears, if not its own. */
  first?: int;
  /** The first drawing does not grow: its frames are played again and again. */
  isThere?: boolean;
}

/** Frames in which the first drawing grows. */
const GROWTH = 6;

/**
 * Places the drawings of `name` one after another. What it answers is called for each frame. A drawing stands still in its
 * last frames, so that the next one follows without a jump.
 */
export function keyed(
  movie: GameMovie,
  clip: Timeline,
  sheet: Sheet,
  name: string,
  { acts = [], fades = 10, scale = 1, y = 0, first, isThere = false }: Keyed = {},
): (frame: int) => void {
  const keys = keysOf(sheet, name);
  const drawings = keys.map(key => sheet.draw(movie, `${name}-${key}`));
  const begin = first ?? Math.max(1, keys[0]! - GROWTH);
  let placed: Placed | undefined;
  let at = -1;
  return frame => {
    let now = keys.filter(key => key <= frame).length - 1;
    if (now < 0 && frame >= begin) now = 0;
    if (now < 0) return;
    if (!placed) placed = clip.place(drawings[now]!);
    else if (now !== at) placed.replace(drawings[now]!);
    at = now;
    const since = frame - keys[now]!;
    const isLast = now === keys.length - 1;
    const grown = acts.includes(keys[now]!)
      ? (settle[since] ?? 1)
      : frame < begin + GROWTH && !isThere
        ? 0.4 + 0.6 * Math.sqrt((frame - begin + 1) / (GROWTH + 1))
        : 1 + 0.03 * Math.min(1, Math.max(0, since) / 8);
    const left = isLast ? Math.max(0, 1 - since / fades) : 1;
    placed.change({ y, scale: scale * grown, alpha: left });
  };
}
