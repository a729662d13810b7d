import { movies } from '../movies/movies';

/** The wrapper's libraries, by the hash names of their movies. */
export const library = {
  buttons: '__bea00988d8657ac61450d4357aa402a7',
  controls: '__c06a858e8382e6b01d14488103b8ad22',
  gamepad: '__a0a904ededc7b2737a804ac749034b83',
} as const;

/** For `constructFromTag` of classes that show a symbol but don't live in its movie's namespace. Null where the library lacks it. */
export const symbolOf = (of: keyof typeof library, name: string): unknown => movies.tag(library[of], name);
