/** Where units stand in each land: base − Σ size · sin(2πx / length + shift). */
import type { landNames } from '../../../src/game/symbols/contract';

type LandName = (typeof landNames)[number];
type Wave = readonly [length: number, size: number, shift: number];

/** A battle's world, in pixels, and the width of the steps that units stand on. */
export const WIDTH = 3000;
export const STEP = 30;

const lines: Record<string, readonly [base: number, ...waves: Wave[]]> = {
  jungle01: [367, [900, 9, 1], [430, 5, 2.4]],
  jungle02: [365, [1300, 12, 0.4], [470, 5, 1]],
  jungle03: [369, [700, 7, 3], [310, 4, 0]],
  jungle04: [366, [1000, 8, 5], [360, 4, 2]],
  snow01: [364, [1100, 10, 2], [520, 5, 4.4]],
  snow02: [367, [860, 11, 5], [390, 4, 1]],
  snow03: [363, [1500, 13, 1], [450, 5, 2]],
  snow04: [366, [950, 9, 0], [330, 4, 3]],
  color01: [366, [820, 9, 0], [390, 5, 2]],
  color02: [364, [1200, 11, 1], [500, 5, 5]],
  color03: [368, [640, 6, 2], [280, 3, 1]],
  final: [368, [760, 8, 1], [340, 5, 3]],
};

/** The ground's height at x. A land with an "a" is the one without it, read from the right. */
export function groundAt(land: LandName, x: number): number {
  const isTurned = land.endsWith('a');
  const [base, ...waves] = lines[isTurned ? land.slice(0, -1) : land]!;
  const at = isTurned ? WIDTH - x : x;
  return waves.reduce((y, [length, size, shift]) => y - size * Math.sin((2 * Math.PI * at) / length + shift), base);
}
