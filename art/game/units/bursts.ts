/** What is seen for a moment where a blow lands, in front of whoever strikes or behind him. */
import type { Look } from '../../../src/swf/author/placement';
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import type { Figure, Moment } from './rig';
import source from './bursts.svg?raw';

const sheet = new Sheet(source);

export interface Burst {
  drawing: string;
  /** From the frame on which the blow lands, a look for each. */
  looks: readonly Look[];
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

/** So small, it doesn't count for the unit's height, by which the game aims. */
const gone: Look = { scale: 0, visible: false };

function lookAt({ looks }: Burst, { state, frame, hit }: Moment): Look {
  const look = state === 'attack' ? looks[frame - hit] : undefined;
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
