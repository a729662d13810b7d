/** What is seen for a moment where a blow lands or a building falls, in front of the unit or behind it. */
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import { joint } from './joints';
import { gone, type Figure, type Moment, type Place } from './rig';
import source from './bursts.svg?raw';

const sheet = new Sheet(source);

/** In the clip's units; the drawings reach about 100 to all sides. */
interface Spot {
  x?: number;
  y?: number;
  size?: number;
  turn?: number;
  alpha?: number;
}

export interface Burst {
  drawing: string;
  /** One for each frame, from the blow on. */
  spots: readonly Spot[];
  /** In place of the blow, so many frames after the unit was beaten. */
  falls?: int;
  isBehind?: boolean;
}

/** The weapon's way through the air. */
export const swing = (drawing: 'swoosh' | 'swoosh-wide' | 'jab', spot: Spot = {}): Burst => ({
  drawing,
  spots: [1, 0.7, 0.35].map(alpha => ({ ...spot, alpha })),
});

/** Flies apart where the weapon meets somebody. */
export const star = (x: number, y: number, size = 1): Burst => ({
  drawing: 'star',
  spots: [
    { x, y, size },
    { x, y, size: 1.15 * size },
    { x, y, size: 1.3 * size, alpha: 0.6 },
  ],
});

/** Two shots, from the muzzle to whom they hit. */
export const streaks = (x: number, y: number, turn: number): Burst => ({
  drawing: 'streaks',
  spots: [
    { x, y, turn },
    { x: x + 60, y: y + 8, turn, alpha: 0.6 },
  ],
});

/** From 0 to 1 in so many frames. */
const steps = (frames: int): number[] => Array.from({ length: frames }, (_, i) => i / (frames - 1));

/** A ring that spreads over the ground, from one width to another. */
export const dust = (x: number, [from, to]: readonly [number, number]): Burst => ({
  drawing: 'dust',
  spots: steps(8).map(t => ({ x, size: (to - (to - from) * (1 - t) ** 2) / 200, alpha: 0.9 - 0.8 * t })),
});

/** What a boss does to the ground: it shines through a crack, throws up stones, and dust spreads. */
export const quake = (x: number): Burst[] => [
  { drawing: 'crack', spots: steps(13).map(t => ({ x, size: 3, alpha: 1 - t })), isBehind: true },
  { drawing: 'stones', spots: steps(11).map(t => ({ x, y: -600 * t * (1 - t), size: 2.5 + 2 * t })) },
  dust(x, [300, 1100]),
];

function placeOf({ spots, falls }: Burst, { state, frame, hit }: Moment): Place {
  const isOn = state === (falls === undefined ? 'attack' : 'dead');
  const spot = isOn ? spots[frame - (falls ?? hit)] : undefined;
  if (!spot) return gone;
  const { x = 0, y = 0, size = 1, turn = 0, alpha = 1 } = spot;
  return { matrix: joint(x, y, turn, size), alpha, visible: true };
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
      ...Object.fromEntries(named.map(({ part, burst }) => [part, placeOf(burst, moment)])),
    }),
  };
}
