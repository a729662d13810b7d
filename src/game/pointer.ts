import { current } from '../kernel/current';

/** Whoever holds a thing for longer doesn't tap it: he wants to read about it, or to scroll. Children and old people take half a second. */
export const TAP_MS = 600;

/** What touches the game at this moment: the mouse, or one of the fingers. */
export const pointer = {
  /** A finger can't look at a thing before it presses it. Whoever wants to know asks this, not which device it is: many computers have both. */
  get isFinger(): boolean {
    return current.stage?.__touch?.isTouched ?? false;
  },
  /** The same as long as it stays, and another one for each finger. */
  get id(): unknown {
    return current.stage?.__pointer;
  },
  /** Its press has been short until now. */
  get isTap(): boolean {
    return (current.stage?.__pointer?.heldFor ?? 0) < TAP_MS;
  },
  /** People who aren't sure that they have hit tap twice. */
  get isSecondTap(): boolean {
    return this.isFinger && (current.stage?.__pointer?.clicks.count ?? 1) > 1;
  },
};
