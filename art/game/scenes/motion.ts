/** How layers of a picture move. Frames count from 1; `t` goes from 0 to 1 in the whole clip. */
import type { Character } from '../../../src/swf/author/Character';
import type { Movie } from '../../../src/swf/author/Movie';
import type { Look } from '../../../src/swf/author/placement';
import type { Timeline } from '../../../src/swf/author/Timeline';

export type Motion = (frame: int, t: number) => Look;
/** A motion that goes round and round for as long as the picture is there, also when all else has come to its end. */
export interface Round {
  /** In frames. */
  length: int;
  motion: Motion;
}

/** How far it is from one frame to another, from 0 to 1. */
export const between = (frame: int, from: int, to: int): number =>
  Math.min(1, Math.max(0, (frame - from) / (to - from)));
export const gently = (t: number): number => t * t * (3 - 2 * t);
/** Goes up and down between -1 and 1. */
export const wave = (frame: int, period: number, phase = 0): number =>
  Math.sin(2 * Math.PI * ((frame - 1) / period + phase));

export const still: Motion = () => ({});
export const drift =
  (x: number, y = 0): Motion =>
  (_, t) => ({ x: x * t, y: y * t });
/** Shows it from one frame to another, or hides it. */
export const fade =
  (from: int, to: int, [first, last] = [0, 1]): Motion =>
  frame => ({ alpha: first! + (last! - first!) * between(frame, from, to) });

interface Pose {
  x?: number;
  y?: number;
  rotation?: number;
  scaleX?: number;
  scaleY?: number;
}

/** Turns and stretches around a point: somebody's feet, or the middle of an eye. */
export function around([px, py]: readonly [number, number], pose: Pose): Look {
  const { x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1 } = pose;
  const [sin, cos] = [Math.sin((rotation * Math.PI) / 180), Math.cos((rotation * Math.PI) / 180)];
  const [dx, dy] = [px * scaleX, py * scaleY];
  return { x: x + px - dx * cos + dy * sin, y: y + py - dx * sin - dy * cos, rotation, scaleX, scaleY };
}

export const round = (length: int, motion: Motion): Round => ({ length, motion });

/** Somebody breathes, standing or lying at this height. */
export const breathe = (ground: number, { period = 40, phase = 0, depth = 0.015 } = {}): Round =>
  round(period, frame => around([0, ground], { scaleY: 1 + depth * wave(frame, period, phase) }));

/** Places something that moves. The answer takes it to a frame of `frames`. */
export function mover(clip: Timeline, character: Character, motion: Motion, frames: int): (frame: int) => void {
  let last = motion(1, 0);
  const placed = clip.place(character, last);
  return frame => {
    const look = motion(frame, (frame - 1) / (frames - 1));
    if (JSON.stringify(look) !== JSON.stringify(last)) placed.change(look);
    last = look;
  };
}

/** Something that goes round by itself. */
export const goRound = (movie: Movie, character: Character, { length, motion }: Round): Character =>
  movie.clip(clip => {
    const move = mover(clip, character, motion, length);
    for (let frame = 1; frame <= length; frame++) {
      move(frame);
      clip.frame();
    }
  });
