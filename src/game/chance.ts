/** Where all chance in the game comes from. Tests put a source with a seed here, so that the same battle ends the same way. */
export const chance = { source: Math.random };

/** A number from 0 up to 1, evenly spread. */
export const draw = (): number => chance.source();
