/** A tag of up to 62 bytes as it stands in a movie. */
export const tag = (code: uint, ...body: number[]): number[] => [((code & 3) << 6) | body.length, code >> 2, ...body];
