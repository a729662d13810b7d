/**
 * How many frames the stage shows in a second, as `default-frame-rate` in `src/app/startup.ts` says before any battle; and how many in a fast
 * one. More than 60 count as 60.
 */
export const RATE = 21;
export const FAST = 42;

/**
 * How many frames the rules of a battle call a second: its clock, its waves, and what players read about spells. On the wall such a second
 * takes 1.14, in a fast battle half of that.
 */
export const SECOND = 24;
