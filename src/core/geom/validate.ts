/** Cuts a coordinate to the unit of movies, 1/20 pixel, toward zero. It is stored there as a 32-bit integer. */
export const cutToTwentieths = (value: number): number => ((value * 20) | 0) / 20;

/** 0 in place of NaN and infinity. Negative infinity stays: `cutToTwentieths` clears it where it matters. */
export const finite = (value: number): number => (value < Infinity ? value : 0);
