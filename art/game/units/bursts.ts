/** What is seen for a moment where a blow lands or a building falls, in front of the unit or behind it. */
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import { joint } from './joints';
import { gone, type Figure, type Moment, type Place } from './rig';

const sheet = new Sheet('art/game/units/bursts.svg');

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
    { x, y, size: 1.1 * size },
    { x, y, size: 1.2 * size, alpha: 0.6 },
  ],
});

/** Two shots, from the muzzle to the chest of whom they hit. */
export const streaks = (x: number, y: number, turn: number): Burst => ({
  drawing: 'streaks',
  spots: [
    { x, y, turn },
    { x: x + 150, y: y + 150 * Math.tan((turn * Math.PI) / 180), turn, size: 0.65, alpha: 0.6 },
  ],
});

/** From 0 to 1 in so many frames. */
const steps = (frames: int): number[] => Array.from({ length: frames }, (_, i) => i / (frames - 1));

/** Spreads over the ground, from one width to another: in puffs, or as a flat ring. */
export const dust = (x: number, [from, to]: readonly [number, number], drawing: 'dust' | 'ring' = 'dust'): Burst => ({
  drawing,
  spots: steps(8).map(t => ({ x, size: (to - (to - from) * (1 - t) ** 2) / 200, alpha: 0.9 - 0.8 * t })),
});

/** Is thrown up, and lies on the ground again after 9 frames. */
const stone = (x: number, drift: number, height: number, size: number): Burst => ({
  drawing: 'stone',
  spots: Array.from({ length: 10 }, (_, frame) => ({
    x: x + drift * frame,
    y: -height * (1 - ((frame - 4) / (frame < 4 ? 4 : 5)) ** 2),
    turn: 4 * drift * frame,
    size,
  })),
});

/** What a boss does to the ground: it shines through a crack, stones jump, and a ring of dust spreads. */
export const quake = (x: number): Burst[] => [
  { drawing: 'crack', spots: steps(13).map(t => ({ x, size: 3, alpha: Math.min(1, 1.2 * (1 - t)) })), isBehind: true },
  dust(x, [300, 1100], 'ring'),
  stone(x - 130, -26, 130, 2.6),
  stone(x - 50, -9, 210, 3.4),
  stone(x + 60, 11, 170, 2.8),
  stone(x + 140, 24, 110, 3),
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
