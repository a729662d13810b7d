/** The names of the game's sound effects, as weapons, voices and spells know them. */
export type SoundEffectName = string;
