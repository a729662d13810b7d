/** What is seen for a moment where a blow lands or a building falls, in front of the unit or behind it. */
import type { Look } from '../../../src/swf/author/placement';
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import type { Figure, Moment } from './rig';
import source from './bursts.svg?raw';

const sheet = new Sheet(source);

export interface Burst {
  drawing: string;
  /** One for each frame, from the blow on. */
  looks: readonly Look[];
  /** In place of the blow, so many frames after the unit was beaten. */
  falls?: int;
  isBehind?: boolean;
}

/** The weapon's way through the air. */
export const swing = (drawing: 'swoosh' | 'swoosh-wide' | 'jab'): Burst => ({
  drawing,
  looks: [{}, { alpha: 0.7 }, { alpha: 0.35 }],
});

/** Flies apart where the weapon meets somebody. At size 1 it reaches 100 of the clip's units to all sides. */
export const star = (x: number, y: number, size = 1): Burst => ({
  drawing: 'star',
  looks: [1, 1.15, 1.3].map(growth => ({ x, y, scale: size * growth })),
});

/** A ring that spreads over the ground, from one width to another, in the clip's units. */
export const dust = (x: number, [from, to]: readonly [number, number]): Burst => ({
  drawing: 'dust',
  looks: Array.from({ length: 8 }, (_, i) => {
    const left = 1 - i / 7;
    return { x, y: 0, scale: Math.round(to - (to - from) * left ** 2) / 200, alpha: 0.1 + 0.8 * left };
  }),
});

/** So small, it doesn't count for the unit's height, by which the game aims. */
const gone: Look = { scale: 0, visible: false };

function lookAt({ looks, falls }: Burst, { state, frame, hit }: Moment): Look {
  const isOn = state === (falls === undefined ? 'attack' : 'dead');
  const look = isOn ? looks[frame - (falls ?? hit)] : undefined;
  return look ? { scale: 1, visible: true, ...look } : gone;
}

/** The figure, and its bursts as parts of it. */
export function withBursts(movie: GameMovie, figure: Figure, bursts: readonly Burst[] = []): Figure {
  const named = bursts.map((burst, i) => ({ part: `burst ${i}`, burst }));
  const drawn = (isBehind: boolean): Figure['parts'] =>
    Object.fromEntries(
      named
        .filter(({ burst }) => !!burst.isBehind === isBehind)
        .map(({ part, burst }) => [part, sheet.draw(movie, burst.drawing)]),
    );
  return {
    ...figure,
    parts: { ...drawn(true), ...figure.parts, ...drawn(false) },
    places: moment => ({
      ...figure.places(moment),
      ...Object.fromEntries(named.map(({ part, burst }) => [part, lookAt(burst, moment)])),
    }),
  };
}
