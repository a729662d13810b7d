/** Where quads end up on the pixel grid. */

const fraction = (v: number): number => v - Math.trunc(v);

/** GPUs may put a corner on the nearest sixteenth of a pixel: from so near, a little more than half of that, on its centre. */
const REACH = 0.035;
const isAtCentre = (f: number): boolean => Math.abs(Math.abs(f) - 0.5) <= REACH;

/**
 * The translation of an unsmoothed quad along one axis, its sides being `side1` and `side2` on that axis. A corner near the
 * centre of a pixel moves away from it, since the GPU might take either texel there: of a letter it would show one column twice, and
 * not the last.
 */
export function align(translation: number, side1: number, side2: number): number {
  const f0 = fraction(translation);
  const f1 = fraction(side1 + f0);
  return isAtCentre(f0) || isAtCentre(f1) || isAtCentre(fraction(side2 + f1)) || isAtCentre(fraction(side2 + f0))
    ? translation - 2 * REACH
    : translation;
}

/** A little more than `REACH`, since `align` may compute the place of the same edge a little differently. */
const CLEARANCE = 0.036;

/**
 * How far unsmoothed quads side by side move together along one axis, so that `align` moves none of them away from the next. Their edges, `xs` and
 * `ys`, get there by `a`, `c` and `tx`, as in a matrix. Of `a` and `c` one is 0: the quads are upright, or lie on their side.
 */
export function alignTogether(xs: readonly number[], ys: readonly number[], a: number, c: number, tx: number): number {
  let shift = 0;
  // Each edge is in the way once, if at all. One that lies nowhere would always be.
  for (let i = 0; i < xs.length && shift > -1; i++) {
    const place = xs[i]! * a + ys[i]! * c + tx + shift;
    if (Math.abs(place - Math.floor(place) - 0.5) > CLEARANCE) continue;
    shift -= 2.01 * CLEARANCE;
    i = -1;
  }
  return shift;
}

/** The translation on whole pixels. */
export function snap(translation: number): number {
  const whole = Math.trunc(translation);
  const f = translation % 1;
  if (f >= 0.4) return whole + 1;
  return f <= -0.65 ? whole - 1 : whole;
}
