/** The colours that all of the game shares, and areas that nobody sees: to be touched, hit or looked for. */
import type { Character } from '../../src/swf/author/Character';
import type { Movie } from '../../src/swf/author/Movie';
import type { Placed, Timeline } from '../../src/swf/author/Timeline';

export const colors = {
  night: 0x1b2045,
  wood: 0x523856,
  glass: 0x35264f,
  light: 0xffc45a,
  paper: 0xe6c9a0,
  cloth: 0x2f6673,
  cream: 0xfff6cf,
  ink: 0x2b1f42,
  thorn: 0xa678e8,
} as const;

/** A rectangle that is only there to be touched or hit. */
export const area = (movie: Movie, x: number, y: number, width: number, height: number): Character =>
  movie.clip(clip => clip.place(movie.shape(pen => pen.fill([0, 0]).rect(x, y, width, height))));

/** Places a rectangle in which the game looks for others. It is hidden, so that no frame spends time on it. */
export const placeBox = (
  movie: Movie,
  clip: Timeline,
  name: string,
  [x, y, width, height]: readonly [number, number, number, number],
): Placed => clip.place(area(movie, x, y, width, height), { name, visible: false });
