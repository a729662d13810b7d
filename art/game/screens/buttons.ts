/** Every button is a lantern: dark until it is touched. The one that matters most on a screen is lit. */
import { Matrix } from '../../../src/core/geom/Matrix';
import type { Character } from '../../../src/swf/author/Character';
import type { Movie } from '../../../src/swf/author/Movie';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear } from '../../../src/swf/author/styles';
import { Sheet } from '../../drawing/svg';
import { checkFit } from '../fit';
import type { GameMovie } from '../GameMovie';
import type { Place } from './layout';
import { glow, inks, metal, oval, rounded, writeWide } from './materials';
import { write } from './words';

/** Light on dark, and the same in ink. */
export const signs = new Sheet('art/game/screens/signs.svg');
const darkSigns = new Sheet(signs.file, undefined, new Map([[inks.cream, inks.ink]]));

interface Glass {
  /** From below to the edge. */
  colors: readonly uint[];
  places: readonly number[];
  /** How far the light reaches, in widths and heights. */
  reach: readonly [number, number];
  glow: number;
  ink: uint;
}

/** How lanterns look: "lit" is the up state of the one that matters most. */
const glasses = {
  dark: { colors: [0x8a5560, 0x573a63, 0x35264f], places: [0, 0.5, 1], reach: [0.61, 1.15], glow: 0, ink: inks.cream },
  lit: {
    colors: [0xfff6cf, 0xffdc86, 0xffc45a, 0xee9a3e],
    places: [0, 0.42, 0.8, 1],
    reach: [0.72, 1.25],
    glow: 0.5,
    ink: inks.ink,
  },
  over: {
    colors: [0xffffff, 0xfff6cf, 0xffd877, 0xffc45a],
    places: [0, 0.35, 0.75, 1],
    reach: [0.79, 1.4],
    glow: 0.8,
    ink: inks.ink,
  },
  down: {
    colors: [0xffd877, 0xf3ab48, 0xd3783a],
    places: [0, 0.5, 1],
    reach: [0.69, 1.2],
    glow: 0.25,
    ink: inks.ink,
  },
} satisfies Record<string, Glass>;

export interface Button {
  width: number;
  height: number;
  label: string;
  /** The height of the letters. */
  size?: number;
}

/** A roof, two posts and a sill with glass between them. */
function bar(pen: Outline, { width: w, height: h }: Button, glass: Glass): void {
  if (glass.glow) glow(pen, w / 2, h / 2, w * 0.78, h * 1.35, glass.glow);
  rounded(pen.fill([0x15122a, 0.35]), [4, h - 8, w - 8, 12], 5);
  const [reachX, reachY] = glass.reach;
  rounded(
    pen.fill(oval(glass.colors, [w / 2, h + 3], [w * reachX, h * reachY], glass.places)),
    [5, 8, w - 10, h - 13],
    3,
  );
  pen.fill(0xa86c3c).rect(4, 8, 4, h - 13);
  pen.fill(0xf0bd6c).rect(w - 8, 8, 4, h - 13);
  rounded(pen.fill(metal(h - 9, h)), [0, h - 8, w, 8], 3.5);
  pen.fill(metal(0, 13)).moveTo(-4, 11).curveTo(3, 9, 13, 3).curveTo(18.6, 0, 29.6, 0);
  pen
    .lineTo(w - 29.6, 0)
    .curveTo(w - 18.6, 0, w - 13, 3)
    .curveTo(w - 3, 9, w + 4, 11)
    .curveTo(w - 1, 14, w - 7, 13.5);
  pen.lineTo(7, 13.5).curveTo(1, 14, -4, 11);
  pen
    .fill([inks.cream, 0.85])
    .moveTo(w / 2, 0.6)
    .lineTo(w - 29.6, 0.6)
    .curveTo(w - 18.6, 0.6, w - 13, 3.4);
  pen
    .curveTo(w - 3, 9, w + 4, 11)
    .curveTo(w - 5, 9.6, w - 16.4, 4.6)
    .curveTo(w - 23, 2, w - 31.8, 2);
}

/** The same glass in a ring, for signs known to all. */
function ring(pen: Outline, { width, label }: Button, glass: Glass): void {
  const r = width / 2;
  if (glass.glow) glow(pen, r, r, r * 1.9, r * 1.9, glass.glow);
  pen.fill([0x15122a, 0.35]).circle(r, r + 3, r * 0.97);
  const edge = linear([0xffe3a0, 0xe0a550, 0xd79a45, 0x94603a], [r * 1.6, 0], [r * 0.5, width], {
    places: [0, 0.3, 0.65, 1],
  });
  pen.fill(edge).circle(r, r, r);
  const [reachX, reachY] = glass.reach;
  pen.fill(oval(glass.colors, [r, r * 1.6], [r * reachX * 2, r * reachY * 1.7], glass.places)).circle(r, r, r * 0.85);
  const scale = r / 29;
  if (label.length === 1) writeWide(pen.fill(glass.ink), label, r, r + 10 * scale, 28 * scale);
  else (glass.ink === inks.ink ? darkSigns : signs).trace(pen, label, new Matrix(scale, 0, 0, scale, r, r));
}

/** A lantern in one of its looks, with its label on the glass. */
export function lantern(
  movie: GameMovie,
  button: Button,
  look: keyof typeof glasses,
  change: Partial<Glass> = {},
): Character {
  const glass: Glass = { ...glasses[look], ...change };
  const { width, height, label, size = 22 } = button;
  if (width === height) return movie.shape(pen => ring(pen, button, glass));
  // Between the posts.
  checkFit(label, { font: movie.wide, size, width: width - 12, height });
  return movie.clip(clip => {
    clip.place(movie.shape(pen => bar(pen, button, glass)));
    const y = height / 2 + 1.5 + size * 0.33;
    write(movie, clip, label, { x: width / 2, y, size, color: glass.ink, isCentered: true });
  });
}

export const areaOf = (movie: Movie, { width, height }: { width: number; height: number }): Character =>
  movie.shape(pen => pen.fill(0).rect(0, 0, width, height));

/** A button from the layout. Its hit area is its whole box. */
export function button(movie: GameMovie, { width, height, label = '', letters, isLit }: Place): Character {
  if (width === 1) return movie.button({ up: [], hit: [] });
  const hit = areaOf(movie, { width, height });
  if (!label) return movie.button({ up: [], hit });
  const own = { width, height, label, size: letters?.size };
  return movie.button({
    up: lantern(movie, own, isLit ? 'lit' : 'dark'),
    over: lantern(movie, own, 'over'),
    down: [[lantern(movie, own, 'down'), { y: 2 }]],
    hit,
  });
}
