import type { EventDispatcher } from '../events/EventDispatcher';

/** Calls `onEnd` once, with the first of the events. */
export function listenOnce(
  source: EventDispatcher,
  types: readonly string[],
  onEnd: (event: { type: string }) => void,
): void {
  const listener = (event: { type: string }): void => {
    for (const type of types) source.removeEventListener(type, listener);
    onEnd(event);
  };
  for (const type of types) source.addEventListener(type, listener);
}

/** How the end of a decode is told; either may be missing. */
export type OnEnd = ((event?: any) => void) | null;
