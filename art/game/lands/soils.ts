/** What the ground of each land is made of, from the low bank behind the path to what lies deep in the soil. */
import type { Outline } from '../../../src/swf/author/Outline';
import { linear, radial, type Color, type Paint, type Point } from '../../../src/swf/author/styles';

export type Kind = 'jungle' | 'snow' | 'color' | 'final';

/** A part of the field, from left to right, and where units stand in it. */
export interface Stretch {
  left: number;
  right: number;
  y: (x: number) => number;
}
type Draw = (pen: Outline, stretch: Stretch) => void;

export interface Soil {
  /** From back to front, and how far each rises above the bank's line. */
  bank: readonly (readonly [paint: Paint, rise: number])[];
  path: readonly [light: uint, dark: uint];
  /** What lies on the path; then what is below it, with its edge. */
  marks: Draw;
  front: Draw;
}

const BOTTOM = 470;
/** Teeth of paper meet at the seams between sections: so wide are they on average. */
const TOOTH = 15;

/** A number from 0 up to 1 that is always the same for the same place. */
export const noise = (n: number): number => {
  const value = Math.sin(n * 127.1 + 11.7) * 43758.5453;
  return value - Math.floor(value);
};

/** At the seams each fill goes a pixel further than the one below, which would shine through. */
export const wider = ({ left, right, y }: Stretch, by: int): Stretch => ({ left: left - by, right: right + by, y });

/** Fills from a line down to the lower edge. */
export function under(pen: Outline, { left, right, y }: Stretch, rise = 0, step = 15): void {
  const top: Point[] = [];
  for (let x = left; x < right; x += step) top.push([x, y(x) - rise]);
  pen.polygon([left, BOTTOM], ...top, [right, y(right) - rise], [right, BOTTOM]);
}

/** Places at uneven distances that keep clear of both ends. */
function* places({ left, right }: Stretch, least: number, most: number, room = 0): Generator<number> {
  for (let x = left + (least + room) / 2; x < right - room; x += least + (most - least) * noise(x)) yield x;
}

const pebbles =
  (light: uint, dark: uint): Draw =>
  (pen, stretch) => {
    for (const [paint, shift] of [[[dark, 0.55], 9] as const, [[light, 0.75], 0] as const]) {
      pen.fill(paint);
      for (const x of places({ ...stretch, left: stretch.left + shift }, 12, 64, 18))
        pen.ellipse(x, stretch.y(x) - 4 + 9 * noise(x + 5), 5 + 10 * noise(x + 1), 1.8 + noise(x + 2));
    }
  };

/** Long strokes along the path, thin at both ends. */
const streaks =
  (paints: readonly Color[], height: number): Draw =>
  (pen, stretch) => {
    const { y } = stretch;
    paints.forEach((paint, i) => {
      pen.fill(paint);
      for (const x of places({ ...stretch, left: stretch.left + 17 * i }, 26, 70, 74)) {
        const [end, dy] = [x + 26 + 44 * noise(x + i), -5 + 12 * noise(x + 3)];
        const middle = (x + end) / 2;
        pen.moveTo(x, y(x) + dy).curveTo(middle, y(middle) + dy - height, end, y(end) + dy);
        pen.curveTo(middle, y(middle) + dy + height / 2, x, y(x) + dy);
      }
    });
  };

/** Several things, from back to front. */
const layers =
  (...draws: readonly Draw[]): Draw =>
  (pen, stretch) => {
    for (const draw of draws) draw(pen, stretch);
  };

/** Earth that grows darker towards the foot; its edge is a little wavy. */
const earth =
  (...colors: readonly uint[]): Draw =>
  (pen, { left, right, y }) => {
    pen.fill(linear(colors, [0, 366], [0, 462], { places: [0, 0.35, 1] }));
    under(pen, { left, right, y: x => y(x) + 10 + 2 * Math.sin(x / 23) }, 0, 12);
  };

/** Blades that bend to one side or the other. */
const grass =
  (color: uint, [least, most]: Point, height: number): Draw =>
  (pen, stretch) => {
    pen.fill(color);
    for (const x of places(stretch, least, most)) {
      const foot = stretch.y(x) + 13;
      const [width, bend] = [3 + 1.6 * noise(x + 3), 6 * noise(x + 4) - 2.5];
      const tip = foot - height * (0.55 + 0.6 * noise(x + 5));
      pen.moveTo(x, foot).curveTo(x + 0.4, foot - height / 2, x + bend, tip);
      pen.curveTo(x + width - 0.4, foot - height / 2, x + width, foot);
    }
  };

/** Hewn stones that have sunk in, some of them with a place for a lantern. */
function stones(pen: Outline, stretch: Stretch): void {
  for (const x of places(stretch, 80, 190, 50)) {
    const isLarge = noise(x + 1) > 0.3;
    const [width, height] = isLarge ? [62, 24] : [40, 18];
    const y = 404 + 16 * noise(x + 2);
    const lean = 5 * noise(x + 3) - 2.5;
    pen.fill(linear([0x2d5f5f, 0x20464f], [0, y], [0, y + height]));
    pen.polygon([x - 1, y + height], [x + 2, y + lean], [x + width - 3, y - lean], [x + width, y + height]);
    pen.fill([0x5a8a72, 0.7]);
    pen.polygon(
      [x + 2, y + lean],
      [x + width * 0.3, y + lean - 2],
      [x + width - 3, y - lean],
      [x + width - 3, y - lean + 3],
      [x + 2, y + lean + 3],
    );
    if (!isLarge) continue;
    const [cx, top] = [x + width / 2, y + 6];
    pen.fill([0x5a8a72, 0.5]);
    pen.polygon([cx - 4, top + 4], [cx, top], [cx + 4, top + 4], [cx + 5, top + 13], [cx - 5, top + 13]);
    pen.fill(0x25525a).polygon([cx - 2, top + 5], [cx + 2, top + 5], [cx + 3, top + 11], [cx - 3, top + 11]);
  }
}

/** Icicles in rows below the snow. */
function icicles(pen: Outline, stretch: Stretch): void {
  pen.fill([0xc3d7ea, 0.92]);
  for (const first of places(stretch, 34, 76, 40)) {
    const count = 2 + Math.floor(6 * noise(first + 1) ** 2);
    for (let i = 0; i < count; i++) {
      const x = first + 5 * i;
      const [foot, length] = [stretch.y(x) + 8, 7 + 11 * noise(x + 2)];
      pen.moveTo(x - 2.3, foot).curveTo(x - 0.6, foot + length / 2, x, foot + length);
      pen.curveTo(x + 0.6, foot + length / 2, x + 2.3, foot);
    }
  }
}

/** Ice that shines through from below, in facets. */
function deepIce(pen: Outline, stretch: Stretch): void {
  for (const x of places(stretch, 120, 170, 110)) {
    const [width, y] = [64 + 44 * noise(x + 1), 396 + 14 * noise(x + 2)];
    const at = (dx: number, dy: number): Point => [x + width * dx, y + dy];
    pen.fill([0xbfe0f0, 0.12]).polygon(at(0, 8), at(0.4, 0), at(1, 14), at(0.7, 56), at(0.2, 46));
    pen.fill([0xdff2f6, 0.12]).polygon(at(0.4, 0), at(1, 14), at(0.5, 26));
  }
}

/** Embers that still glow in cracks. */
function embers(pen: Outline, stretch: Stretch): void {
  for (const x of places(stretch, 130, 190, 120)) {
    const [width, y] = [70 + 36 * noise(x + 1), 402 + 22 * noise(x + 2)];
    const glow = radial(
      [
        [0xe2674a, 0.34],
        [0xe2674a, 0.1],
        [0xe2674a, 0],
      ],
      [x + width / 2, y],
      width * 0.9,
    );
    glow.gradientMatrix!.d *= 0.22;
    pen.fill(glow).ellipse(x - width * 0.4, y - 18, width * 1.8, 36);
    const upper: Point[] = [];
    const lower: Point[] = [];
    for (let i = 1; i < 7; i++) {
      const [at, dy] = [x + (width * i) / 7, 7 * noise(x + 3 + i) - 3.5];
      upper.push([at, y + dy - 1.6]);
      lower.unshift([at + 3, y + dy + 1.4]);
    }
    pen.fill(linear([0xffc45a, 0xee6a3a], [x, 0], [x + width, 0]));
    pen.polygon([x, y], ...upper, [x + width, y + 2], ...lower);
  }
}

/** A sheet of paper grass: its shadow, its cut edge, and its paint. */
function paperGrass(
  pen: Outline,
  { left, right, y }: Stretch,
  [edge, light, dark]: readonly [uint, uint, uint],
  /** Where its paint begins to grow darker. */
  top: number,
  height: number,
): void {
  const seed = 50 * top;
  const first = Math.round(left / TOOTH);
  const last = Math.round(right / TOOTH);
  const teeth: Point[] = [];
  for (let i = first; i < last; i++) {
    const foot = i === first ? left : (i + 0.6 * noise(i + seed) - 0.3) * TOOTH;
    const tip = (i + 0.4 + 0.6 * noise(i + seed + 0.5)) * TOOTH;
    teeth.push([foot, y(foot)], [tip, y(tip) - height * (0.4 + 0.7 * noise(i + seed + 0.2))]);
  }
  // What lies below ends a little earlier, or it would shine through at the sides.
  const sheet = (dx: number, dy: number, less: number): void => {
    const [from, to] = [left + less, right - less];
    const cut = teeth.map(([x, top]): Point => [Math.max(x + dx, from), top + dy]);
    pen.polygon([from, BOTTOM], ...cut, [to, y(to) + dy], [to, BOTTOM]);
  };
  pen.fill([0x1b2045, 0.28]);
  sheet(-2, -3, 1);
  pen.fill(edge);
  sheet(0, 0, 1);
  pen.fill(linear([light, dark], [0, top], [0, BOTTOM]));
  sheet(0.3, 1.8, 0);
}

export const soils: Record<Kind, Soil> = {
  jungle: {
    bank: [[linear([0x5f9173, 0x2f625c], [0, 343], [0, 385]), 0]],
    path: [0xb0a476, 0x857e5e],
    marks: pebbles(0xd3c792, 0x5f6350),
    front: layers(earth(0x2f6456, 0x1f4a50, 0x1d3450), grass(0x2f6456, [4, 13], 12), stones),
  },
  snow: {
    bank: [[0x8fb0d8, 0]],
    path: [0xa6bede, 0x86a4d0],
    marks: streaks([[0xd8e6f2, 0.6]], 2),
    front: layers(earth(0x5479b4, 0x34548f, 0x293a76), icicles, deepIce),
  },
  color: {
    bank: [
      [[0x24304a, 0.16], 5],
      [0xfdeccb, 2],
      [0x5aa396, 0],
    ],
    path: [0xe6bd8c, 0xcb966e],
    marks: streaks(
      [
        [0xa8685a, 0.3],
        [0xf6d9a8, 0.6],
      ],
      3,
    ),
    front(pen, stretch) {
      const { y } = stretch;
      const [second, third] = [wider(stretch, 1), wider(stretch, 2)];
      paperGrass(pen, { ...stretch, y: x => y(x) + 14 }, [0xf4f0cf, 0x4a9a90, 0x2f7480], 391, 13);
      paperGrass(pen, { ...second, y: x => 400 + (y(x) - 366) / 2 }, [0x66a8a4, 0x2f7480, 0x28586e], 412, 15);
      paperGrass(pen, { ...third, y: () => 428 }, [0x3f7288, 0x28506a, 0x24345a], 438, 15);
    },
  },
  final: {
    bank: [[0x84405c, 0]],
    path: [0xc07a66, 0x7c4652],
    marks: pebbles(0xe8a080, 0x8a4a52),
    front: layers(earth(0x5a2a50, 0x3d2050, 0x33204f), grass(0x542850, [9, 24], 10), embers),
  },
};
