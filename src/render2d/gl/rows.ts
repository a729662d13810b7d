/*
 * What is moving has a row of numbers. Those that change most come first, since a long list of rows doesn't fit into a phone's caches.
 */

export const X = 0;
export const Y = 1;
/** In degrees. */
export const ROTATION = 2;
export const SCALE_X = 3;
export const SCALE_Y = 4;
/** The first of four that a matrix calls a, b, c and d. While the row is UNTURNED they follow from the numbers before them. */
export const AXES = 5;
/** How many numbers a row has. */
export const ROW = 9;

// Two marks of a row stand beside the bits that tell what has changed, which are NEWS.
export const NEWS = 63;
/** The object keeps still, and that changes nothing in the picture. */
export const STILL = 64;
export const UNTURNED = 128;

/** Known directions in a full turn: a power of 2, so that any turn finds its place among them. */
const STEPS = 256;
const STEP = 360 / STEPS;
const RADIANS = Math.PI / 180;
const cosines = Float64Array.from({ length: STEPS }, (_, i) => Math.cos(i * STEP * RADIANS));
const sines = Float64Array.from({ length: STEPS }, (_, i) => Math.sin(i * STEP * RADIANS));

/**
 * Writes the axes of the row that begins at `at` into `out`, in less than half the time that `Math.cos` and `Math.sin` take.
 */
export function turn(rows: Float64Array, at: int, out: Float64Array, outAt: int): void {
  const rotation = rows[at + ROTATION]!;
  const nearest = Math.floor(rotation * (1 / STEP) + 0.5);
  const cosine = cosines[nearest & (STEPS - 1)]!;
  const sine = sines[nearest & (STEPS - 1)]!;
  // The rest of the way is so short that the first terms of both series give all digits.
  const x = (rotation - nearest * STEP) * RADIANS;
  const xx = x * x;
  const restSine = x - x * xx * (1 / 6 - xx * (1 / 120));
  const restCosine = 1 - xx * (1 / 2 - xx * (1 / 24 - xx * (1 / 720)));
  const right = cosine * restCosine - sine * restSine;
  const down = sine * restCosine + cosine * restSine;
  const scaleX = rows[at + SCALE_X]!;
  const scaleY = rows[at + SCALE_Y]!;
  out[outAt] = right * scaleX;
  out[outAt + 1] = down * scaleX;
  out[outAt + 2] = -down * scaleY;
  out[outAt + 3] = right * scaleY;
}
