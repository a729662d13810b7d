/** Known directions in a full turn: a power of 2, so that any turn finds its place among them. */
const STEPS = 256;
const STEP = 360 / STEPS;
const RADIANS = Math.PI / 180;
const cosines = Float64Array.from({ length: STEPS }, (_, i) => Math.cos(i * STEP * RADIANS));
const sines = Float64Array.from({ length: STEPS }, (_, i) => Math.sin(i * STEP * RADIANS));

/** What `findDirection` has found last. */
export const direction = { cosine: 1, sine: 0 };

/**
 * Finds the cosine and sine of a rotation in degrees, both in less than half the time that `Math.cos` and `Math.sin` take. The number
 * comes in its object, since the engine would allocate one that is handed to a function of this length.
 */
export function findDirection({ rotation }: { readonly rotation: number }): void {
  const nearest = Math.floor(rotation * (1 / STEP) + 0.5);
  const cosine = cosines[nearest & (STEPS - 1)]!;
  const sine = sines[nearest & (STEPS - 1)]!;
  // The rest of the way is so short that the first terms of both series give all digits.
  const x = (rotation - nearest * STEP) * RADIANS;
  const xx = x * x;
  const restSine = x - x * xx * (1 / 6 - xx * (1 / 120));
  const restCosine = 1 - xx * (1 / 2 - xx * (1 / 24 - xx * (1 / 720)));
  direction.cosine = cosine * restCosine - sine * restSine;
  direction.sine = sine * restCosine + cosine * restSine;
}
