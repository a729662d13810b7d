/** A colour for programs: red, green, blue and alpha from 0 to 1. */
export const channelsOf = (color: uint, alpha: number): [number, number, number, number] => [
  ((color >> 16) & 255) / 255,
  ((color >> 8) & 255) / 255,
  (color & 255) / 255,
  alpha,
];
