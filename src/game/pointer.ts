import { current } from '../kernel/current';

/** What touches the game at this moment. Whoever wants to know asks this, not which device it is: many computers have both. */
export const pointer = {
  /** A finger can't look at a thing before it presses it. */
  get isFinger(): boolean {
    return current.stage?.__touch?.isTouched ?? false;
  },
};
