/** Clips that go through a few drawings, which grow, swing and fade in between. */
import type { effects as rows } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Look } from '../../../src/swf/author/placement';
import type { Placed, Timeline } from '../../../src/swf/author/Timeline';
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import { glide, mix, rush } from '../units/motion';
import { jointOf } from '../units/puppets/poses';

export const sheets = {
  spells: new Sheet('art/game/effects/spells.svg'),
  shots: new Sheet('art/game/effects/shots.svg'),
  blasts: new Sheet('art/game/effects/blasts.svg'),
};
export type EffectName = keyof typeof rows;

/** The frames for which a sheet has drawings of a thing: "FIRE" has FIRE-5, FIRE-12 … */
export const keysOf = (sheet: Sheet, name: string): int[] =>
  sheet.names
    .filter(id => id.startsWith(`${name}-`))
    .map(id => Number(id.slice(name.length + 1)))
    .filter(key => !isNaN(key))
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
  /** How far everything is carried forwards in each frame after the first blow. */
  wind?: number;
}

/** Frames in which the first drawing grows. */
const GROWTH = 6;
/** Frames before a blow in which the drawing draws back. */
const GATHERING = 4;
/** Frames in which a picture gives way to the next. Longer ones would be seen as two. */
const FADING = 3;

/** From one key to the next. */
interface Step {
  /** The number of the key that was last. */
  now: int;
  /** The way to the next, from 0 to 1. */
  t: number;
  /** How much of the next picture shines through already. A blow comes at once. */
  shown: number;
  isStruck: boolean;
  /** Of the whole effect. */
  look: { x: number; y: number; scale: number };
  alpha: number;
}
type Layer = (step: Step) => void;

/** A place in the clip that can be empty. */
function holder(clip: Timeline, first: Character): (picture: Character | undefined, look: Look) => void {
  const placed: Placed = clip.place(first, { visible: false, scale: 0 });
  let last = first;
  let isVisible = false;
  return (picture, look) => {
    const isSeen = !!picture && look.alpha !== 0;
    if (isSeen && picture !== last) placed.replace((last = picture));
    if (isSeen || isVisible) placed.change(isSeen === isVisible ? look : { ...look, visible: isSeen });
    isVisible = isSeen;
  };
}

/** Pictures of which each gives way to the next. */
function pictures(clip: Timeline, drawings: readonly (Character | undefined)[]): Layer {
  const first = drawings.find(Boolean);
  if (!first) return () => {};
  const [present, coming] = [holder(clip, first), holder(clip, first)];
  return ({ now, shown, look, alpha }) => {
    present(drawings[now], { ...look, alpha: alpha * (1 - shown * shown) });
    coming(drawings[now + 1], { ...look, alpha: alpha * Math.sqrt(shown) });
  };
}

type Spot = Record<'x' | 'y' | 'rotation' | 'scaleX' | 'scaleY' | 'alpha', number>;

/** A thing that goes from place to place. */
function mover(clip: Timeline, thing: Character, spots: readonly (Spot | undefined)[]): Layer {
  const show = holder(clip, thing);
  return ({ now, t, shown, isStruck, look: { x, y, scale }, alpha }) => {
    const [from, to] = [spots[now], spots[now + 1]];
    const spot = from && to ? mix(from, to, (isStruck ? rush : glide)(t)) : (from ?? to);
    const left = from && to ? 1 : from ? 1 - shown : shown;
    if (!spot || !left) return show(undefined, {});
    const { rotation, scaleX, scaleY } = spot;
    show(thing, {
      x: Math.round(x + scale * spot.x),
      y: Math.round(y + scale * spot.y),
      rotation: Math.round(rotation),
      scale,
      scaleX,
      scaleY,
      alpha: alpha * left * spot.alpha,
    });
  };
}

/**
 * Places the drawings of `name` one after another. What it answers is called for each frame. Things that a drawing takes from its sheet
 * with `use`, and that are called after the effect, move on to where the next one has them: between what lies behind them and in front.
 */
export function keyed(
  movie: GameMovie,
  clip: Timeline,
  sheet: Sheet,
  name: string,
  { acts = [], fades = 10, scale = 1, y = 0, first, isThere = false, wind = 0 }: Keyed = {},
): (frame: int) => void {
  const keys = keysOf(sheet, name);
  const known = new Set(sheet.names);
  const begin = first ?? Math.max(1, keys[0]! - GROWTH);

  const things = new Map<string, (Spot | undefined)[]>();
  const isSplit = keys.map((key, i) => {
    const count = new Map<string, int>();
    const used = sheet.uses(`${name}-${key}`).filter(({ id }) => id.startsWith(`${name}.`));
    for (const { id, transforms, opacity } of used) {
      const nth = (count.get(id) ?? 0) + 1;
      count.set(id, nth);
      const slot = `${id} ${nth}`;
      if (!things.has(slot)) things.set(slot, []);
      things.get(slot)![i] = { ...jointOf(transforms.join('')), alpha: opacity };
    }
    return used.length > 0;
  });
  const drawn = (part: 'back' | 'front'): Layer =>
    pictures(
      clip,
      keys.map((key, i) => {
        const id = isSplit[i] ? `${name}-${key}.${part}` : part === 'back' ? `${name}-${key}` : '';
        return known.has(id) ? sheet.draw(movie, id) : undefined;
      }),
    );
  const layers = [
    drawn('back'),
    ...Array.from(things, ([slot, spots]) => mover(clip, sheet.draw(movie, slot.split(' ')[0]!), spots)),
    drawn('front'),
  ];

  return frame => {
    const now = Math.max(0, keys.filter(key => key <= frame).length - 1);
    if (frame < Math.min(begin, keys[0]!)) return;
    const [key, next] = [keys[now]!, keys[now + 1]];
    const isStruck = next !== undefined && acts.includes(next);
    const fading = next === undefined || isStruck ? 0 : Math.min(FADING, Math.floor((next - key) * 0.6));
    const step: Step = {
      now,
      t: next === undefined ? 0 : Math.max(0, (frame - key) / (next - key)),
      shown: fading ? Math.max(0, 1 - (next! - frame) / (fading + 1)) : 0,
      isStruck,
      look: { x: wind * Math.max(0, frame - (acts[0] ?? frame)), y, scale: scale * sizeAt(frame, now) },
      alpha: next === undefined ? Math.max(0, 1 - (frame - key) / fades) : 1,
    };
    for (const layer of layers) layer(step);
  };

  function sizeAt(frame: int, now: int): number {
    const since = frame - keys[now]!;
    if (acts.includes(keys[now]!)) return settle[since] ?? 1;
    if (frame < begin + GROWTH && !isThere) return 0.4 + 0.6 * Math.sqrt((frame - begin + 1) / (GROWTH + 1));
    const blow = keys[now + 1];
    if (blow !== undefined && acts.includes(blow) && frame > blow - GATHERING)
      return 1.03 - 0.03 * (frame - blow + GATHERING);
    return 1 + 0.03 * Math.min(1, Math.max(0, since) / 8);
  }
}
