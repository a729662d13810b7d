/** Plain boxes with names: what a symbol looks like until somebody draws it. */
import type { Character } from '../../src/swf/author/Character';
import type { Movie } from '../../src/swf/author/Movie';
import type { Color } from '../../src/swf/author/styles';
import type { Placed, Timeline } from '../../src/swf/author/Timeline';
import { letterer } from '../drawing/lettering';
import wide from '../fonts/wide.ttf?bytes';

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

/** A colour for each number, neighbours far apart. */
export const colorOf = (n: int): uint =>
  [
    0xe2674a, 0x2f6673, 0xd79a45, 0x84465a, 0x6f8a4e, 0x5b3a68, 0x6f9fc0, 0xd0707a, 0x9a6244, 0xe3b25e, 0x6d7796,
    0x4f9088,
  ][n % 12]!;

const write = letterer(wide(), 0.02);

export interface BoxOptions {
  label?: string;
  ink?: Color;
  /** The height of the letters; as large as they fit without it. */
  size?: number;
}

export function box(
  movie: Movie,
  [x, y, width, height]: readonly [number, number, number, number],
  color: Color,
  {
    label = '',
    ink = colors.cream,
    size = Math.min(18, height * 0.6, width / (label.length * 0.7 + 1)),
  }: BoxOptions = {},
): Character {
  return movie.shape(pen => {
    pen.fill(color).rect(x, y, width, height);
    if (label) write(pen.fill(ink), label, x + width / 2, y + height / 2 + size * 0.35, size);
  });
}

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
