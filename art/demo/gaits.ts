/** How the watchman moves. His movie and his class both go by this table. */
export interface Gait {
  /** Frames of one round, in which each foot takes a step. */
  frames: number;
  /** How far in front of the hips a foot comes down, in pixels. It leaves the ground as far behind them. */
  reach: number;
  /** The part of the round that a foot is on the ground. */
  grounded: number;
  /** How high a foot is lifted, and how far the hips go up and down. */
  lift: number;
  bounce: number;
  /** Degrees that the body leans forward, and that the arms swing. */
  lean: number;
  swing: number;
}

export const gaits = {
  stand: { frames: 42, reach: 0, grounded: 1, lift: 0, bounce: 0.7, lean: 1, swing: 3 },
  walk: { frames: 22, reach: 19, grounded: 0.6, lift: 8, bounce: 1.8, lean: 4, swing: 24 },
  run: { frames: 14, reach: 25, grounded: 0.38, lift: 19, bounce: 3.5, lean: 13, swing: 42 },
} satisfies Record<string, Gait>;

export type GaitName = keyof typeof gaits;

/** Pixels a frame: so fast the ground passes under a foot that stands on it. */
export const speedOf = (name: GaitName): number => {
  const { reach, grounded, frames } = gaits[name];
  return (2 * reach) / (grounded * frames);
};
