/** The town on the map, and its quiet life. */
import type { Character } from '../../../src/swf/author/Character';
import { linear } from '../../../src/swf/author/styles';
import type { Timeline } from '../../../src/swf/author/Timeline';
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import { between, goRound, round, wave, type Motion, type Round } from '../scenes/motion';
import { paperLantern } from '../scenes/results';
import { glow, oval } from './materials';

export const town = new Sheet('art/game/screens/town.svg');

/** All moves together, and only in every fourth frame: in between there is nothing to draw, and phones stay cool. */
const STEP = 4;
const SECOND = 21;

const slowly = (length: int, motion: Motion): Round =>
  round(length * STEP, (frame, t) => motion(Math.ceil(frame / STEP), t));

/** Drawings in turn, for as many frames each. */
export const inTurn = (movie: GameMovie, shapes: readonly Character[], frames: int): Character =>
  movie.clip(clip => {
    const placed = clip.place(shapes[0]!);
    shapes.forEach((shape, i) => {
      if (i) placed.replace(shape);
      clip.frame(frames);
    });
  });

/** Light of something that burns, around its own origin. Each has a beat of its own. */
const firelight = (movie: GameMovie, radius: number, beat: int): Character => {
  const light = movie.shape(pen => glow(pen, 0, 0, radius, radius, 0.8));
  const flicker: Motion = step => ({ alpha: 0.65 + 0.2 * wave(step, 42 / beat) + 0.15 * wave(step, 42 / (beat + 5)) });
  return goRound(movie, light, slowly(42, flicker));
};

const FLAG_STEPS = 6;

/** Cloth from its pole to the right, in the wind. */
const flag = (movie: GameMovie, dark: uint, light: uint): Character => {
  const shapes = Array.from({ length: FLAG_STEPS }, (_, step) =>
    movie.shape(pen => {
      /** How far the cloth is from its middle, here and now. */
      const sway = (x: number): number => (x / 11) * Math.sin(2 * Math.PI * (x / 40 - step / FLAG_STEPS));
      pen.fill(linear([dark, light], [0, 0], [34, 0])).moveTo(0, 0);
      pen.curveTo(15, sway(15) - 5, 33, sway(33) + 7).curveTo(19, sway(19) + 9, 15, sway(15) + 17);
      pen.curveTo(9, sway(9) + 13, 0, 18).lineTo(0, 0);
    }),
  );
  return inTurn(movie, shapes, STEP);
};

const SMOKE_STEPS = 8;

/** A thread that rises from the origin and gets lost. */
const smoke = (movie: GameMovie): Character => {
  const shapes = Array.from({ length: SMOKE_STEPS }, (_, step) =>
    movie.shape(pen => {
      const height = 58;
      const at = (up: number, side: number): [number, number] => [
        up * (7 * Math.sin(2 * Math.PI * (1.3 * up - step / SMOKE_STEPS)) - 9) + side * (0.8 + 2.4 * up),
        -height * up,
      ];
      const way = Array.from({ length: 15 }, (_point, i) => i / 14);
      const [thick, thin] = [0.55, 0].map(alpha => [0xffe9d9, alpha] as const);
      pen.fill(linear([thick!, thin!], [0, 0], [0, -height]));
      pen.polygon(...way.map(up => at(up, 1)), ...way.map(up => at(1 - up, -1)));
    }),
  );
  return inTurn(movie, shapes, STEP);
};

/** What moves on a building, in front of it. */
const moving: Readonly<Record<string, (movie: GameMovie, clip: Timeline) => void>> = {
  awards(movie, clip) {
    clip.place(firelight(movie, 20, 2), { x: 62, y: 166 });
  },
  army(movie, clip) {
    clip.place(flag(movie, 0x1f4a5c, 0x4f9491), { x: 145, y: 217 });
  },
  shop(movie, clip) {
    const breath: Motion = step => ({ scaleY: 1 + 0.035 * wave(step, 21), y: 3.5 * wave(step, 21) });
    clip.place(goRound(movie, town.draw(movie, 'awning'), slowly(21, breath)), { x: 592, y: 344 });
  },
  guild(movie, clip) {
    clip.place(flag(movie, 0xb8483e, 0xe2674a), { x: 442, y: 75 });
    clip.place(firelight(movie, 22, 3), { x: 293, y: 226 });
    clip.place(firelight(movie, 24, 4), { x: 438, y: 212 });
  },
};

/** A building where it stands in the town. */
export const buildingOf = (movie: GameMovie, name: string): Character =>
  movie.clip(clip => {
    clip.place(town.draw(movie, name));
    moving[name]?.(movie, clip);
  });

/** The black sun's edge glows and fades. */
const corona = (movie: GameMovie): Character => {
  const [rim, radius] = [22, 62];
  const light = movie.shape(pen => {
    const colors = [0, 0, 0.75, 0.3, 0].map(alpha => [0xffb070, alpha] as const);
    pen.fill(oval(colors, [0, 0], [radius, radius], [0, rim / radius - 0.01, rim / radius, 0.55, 1]));
    pen.circle(0, 0, radius);
  });
  return goRound(
    movie,
    light,
    slowly(42, step => ({ alpha: 0.6 + 0.4 * wave(step, 42) })),
  );
};

const candle = (movie: GameMovie): Character =>
  movie.clip(clip => {
    clip.place(firelight(movie, 34, 3), { y: -8 });
    const flicker: Motion = step => ({ scaleY: 1 + 0.14 * wave(step, 7), rotation: 5 * wave(step, 21 / 4) });
    clip.place(goRound(movie, town.draw(movie, 'candle'), slowly(21, flicker)));
  });

/** A bird far away, and how it beats its wings. */
const bird = (movie: GameMovie): Character =>
  inTurn(
    movie,
    [-4, -1, 2, -1].map(tip =>
      movie.shape(pen => {
        pen.fill(0x1b1738).moveTo(-8, tip).curveTo(-3, -3, 0, 0).curveTo(3, -3, 8, tip);
        pen.curveTo(3, -1, 0, 2.4).curveTo(-3, -1, -8, tip);
      }),
    ),
    STEP,
  );

/** Somebody crosses the sky, and for the rest of the minute it is empty. */
const now = (from: int, seconds: int, motion: Motion): Round =>
  slowly(Math.floor((60 * SECOND) / STEP), step => {
    const t = between(step, (from * SECOND) / STEP, ((from + seconds) * SECOND) / STEP);
    return t > 0 && t < 1 ? { ...motion(step, t), visible: true } : { visible: false };
  });

/** What moves behind the buildings. */
export function liven(movie: GameMovie, clip: Timeline): void {
  clip.place(corona(movie), { x: 637.5, y: 159.5 });
  clip.place(candle(movie), { x: 240, y: 124 });
  clip.place(smoke(movie), { x: 545, y: 188 });
  const rise: Motion = (step, t) => ({
    x: 372 + 12 * wave(step, 40) + 40 * t,
    y: 210 - 240 * t,
    scale: 0.5 - 0.15 * t,
  });
  clip.place(goRound(movie, movie.share(paperLantern), now(5, 20, rise)));
  for (const [x, y, delay] of [
    [0, 0, 36],
    [-26, 11, 36],
    [-44, -4, 37],
  ] as const)
    // prettier-ignore
    clip.place(
      goRound(
        movie,
        movie.share(bird),
        now(delay, 14, (step, t) => ({ x: x - 20 + 800 * t, y: y + 74 - 40 * t + 3 * wave(step, 16) })),
      ),
    );
}
