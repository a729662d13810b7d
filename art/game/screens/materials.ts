/** What screens are made of: wood, brass, lantern glass, and places for things. The light comes from the upper right. */
import { Matrix } from '../../../src/core/geom/Matrix';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear, radial, type Color, type Paint, type Point } from '../../../src/swf/author/styles';
import { letterer } from '../../drawing/lettering';
import wide from '../../fonts/wide.ttf?bytes';

export const writeWide = letterer(wide());

export type Box = readonly [x: number, y: number, width: number, height: number];

export const inks = {
  cream: 0xfff6cf,
  /** On paper and on lit glass. */
  ink: 0x2b1f42,
  gold: 0xffe09a,
  label: 0xcdb4c8,
  heading: 0xfff1c9,
  faded: 0x8d83ad,
  white: 0xffffff,
} as const;

const shade: Color = [0x120f26, 0.4];
const brass = [0xf2c274, 0xd79a45, 0x9a6238] as const;

/** A rectangle with round corners. */
export function rounded(pen: Outline, [x, y, width, height]: Box, radius: number): void {
  const [right, bottom, r] = [x + width, y + height, radius];
  pen
    .moveTo(x + r, y)
    .lineTo(right - r, y)
    .curveTo(right, y, right, y + r);
  pen.lineTo(right, bottom - r).curveTo(right, bottom, right - r, bottom);
  pen.lineTo(x + r, bottom).curveTo(x, bottom, x, bottom - r);
  pen.lineTo(x, y + r).curveTo(x, y, x + r, y);
}

/** Colours from a point outwards, further in one direction than in the other. */
export function oval(
  colors: readonly Color[],
  [x, y]: Point,
  [rx, ry]: readonly [number, number],
  places?: readonly number[],
): Paint {
  const paint = radial(colors, [0, 0], 100, { places });
  paint.gradientMatrix!.concat(new Matrix(rx / 100, 0, 0, ry / 100, x, y));
  return paint;
}

/** Light around something, in front of the evening. */
export function glow(pen: Outline, x: number, y: number, rx: number, ry: number, alpha: number): void {
  const light = (part: number): Color => [0xffc45a, alpha * part];
  pen.fill(oval([light(1), light(0.42), light(0)], [x, y], [rx, ry], [0, 0.45, 1]));
  pen.ellipse(x - rx, y - ry, 2 * rx, 2 * ry);
}

export const metal = (top: number, bottom: number): Paint =>
  linear(brass, [0, top], [0, bottom], { places: [0, 0.35, 1] });

/** A board of wood with a warm edge. */
export function wood(pen: Outline, [x, y, width, height]: Box, radius = 10): void {
  rounded(pen.fill(shade), [x + 2, y + 5, width, height + 2], radius);
  const edge = linear([0xe8a06a, 0x8a5560, 0x5b3d5c], [x + width, y], [x + width - 26, y + 40]);
  rounded(pen.fill(edge), [x, y, width, height], radius);
  const body = linear([0x523856, 0x45304f, 0x342746], [0, y], [0, y + height]);
  rounded(pen.fill(body), [x, y + 2.5, width - 2.5, height - 2.5], radius);
}

/** A dark place for a thing, or one that is lit from below. */
export function place(pen: Outline, [x, y, width, height]: Box, isLit = false): void {
  const radius = Math.min(width, height) / 8;
  rounded(pen.fill(isLit ? 0xffe9ad : 0x6b4a63), [x, y + 1.5, width, height], radius);
  rounded(pen.fill(0x1a1533), [x, y, width, height - 1], radius);
  const colors = isLit ? [0xffdf94, 0xd98a4e, 0x6d4260] : [0x59406b, 0x38294f, 0x2a2042];
  const light = oval(colors, [x + width / 2, y + height], [width * 0.8, height], [0, isLit ? 0.45 : 0.6, 1]);
  rounded(pen.fill(light), [x + 2, y + 2.5, width - 4, height - 5], radius - 2);
}

/** The mark of what is chosen: a frame that shines around a box. One that may be turned upside down has its light from the right. */
export function frame(
  pen: Outline,
  [x, y, width, height]: Box,
  { canTurn = false, radius = Math.min(width, height) / 8 } = {},
): void {
  const light = (alpha: number): Color => [0xffc45a, alpha];
  const [rx, ry] = [width / 2 + 24, height / 2 + 24];
  const [middleX, middleY] = [x + width / 2, y + height / 2];
  pen.fill(oval([light(0.7), light(0.4), light(0)], [middleX, middleY], [rx, ry], [0, 0.7, 1]));
  pen.ellipse(middleX - rx, middleY - ry, 2 * rx, 2 * ry);
  const colors = [0xffffff, 0xfff0b8, 0xffc45a, 0xe0903c];
  const edge = linear(colors, [x + width, y], [x, canTurn ? y : y + height], { places: [0, 0.25, 0.6, 1] });
  rounded(pen.fill(edge), [x, y, width, height], radius + 3);
  rounded(pen, [x + 5, y + 5, width - 10, height - 10], radius);
}

/** A tube of brass for what fills up: mana, or the way to the game. */
export function tube(pen: Outline, [x, y, width, height]: Box): void {
  const radius = height / 2;
  rounded(pen.fill(metal(y - 5, y + height + 5)), [x - 4, y - 5, width + 8, height + 10], radius + 5);
  rounded(pen.fill(0x241b40), [x - 2, y - 2, width + 4, height + 4], radius + 2);
}
