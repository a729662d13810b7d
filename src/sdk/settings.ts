import type { knownSettings, ValueOf } from './knownSettings';

/**
 * What the owner of the game fills in: addresses, ids and keys. `docs/sdk.md` tells each one. An empty value switches off what
 * needs it, without a request.
 */
export type Settings = ValueOf<typeof knownSettings>;

/** An address below a base, or nothing where the base isn't set. */
export const below = (base: string, path: string): string => base && base.replace(/\/$/, '') + path;
