/** Outlines with soft corners, and plates that look the same on every control. */
import type { Outline } from '../../src/swf/author/Outline';
import { linear, type Color, type Point } from '../../src/swf/author/styles';

/** Draws itself, moved down by `y`. */
export type Form = (pen: Outline, y: number) => unknown;

export const disc =
  (x: number, y: number, radius: number): Form =>
  (pen, down) =>
    pen.circle(x, y + down, radius);

/** A polygon whose corners are cut at this distance and bent. */
export const soft =
  (points: readonly Point[], corner: number): Form =>
  (pen, down) => {
    const toward = ([ax, ay]: Point, [bx, by]: Point): Point => {
      const part = Math.min(0.5, corner / Math.hypot(bx - ax, by - ay));
      return [ax + part * (bx - ax), ay + part * (by - ay) + down];
    };
    points.forEach((point, i) => {
      const before = points[(i + points.length - 1) % points.length]!;
      const start = toward(point, before);
      if (i === 0) pen.moveTo(...start);
      else pen.lineTo(...start);
      pen.curveTo(point[0], point[1] + down, ...toward(point, points[(i + 1) % points.length]!));
    });
    pen.lineTo(...toward(points[0]!, points[points.length - 1]!));
  };

export const box = (x: number, y: number, width: number, height: number, corner: number): Form =>
  soft(
    [
      [x, y],
      [x + width, y],
      [x + width, y + height],
      [x, y + height],
    ],
    corner,
  );

/** The colours of a control in one of its states. */
export interface Coat {
  /** From top to bottom. */
  face: readonly [Color, Color];
  rim: Color;
  /** Arrows and signs on it. */
  mark: Color;
  shadow: Color;
}

/** What a finger rests on: a face between `top` and `bottom` with a rim, and its shadow. */
export function plate(pen: Outline, form: Form, { face, rim, shadow }: Coat, top: number, bottom: number): void {
  form(pen.fill(shadow), 2);
  form(pen.fill(linear(face, [0, top], [0, bottom])).line(2, rim), 0);
  pen.line(null).fill(null);
}
