import type { Stage } from '../../display/Stage';
import type { Event } from '../../events/Event';

const FIRST = 0x7fffffff;

/** Hears events before anything on the stage does. Those that go to the stage itself have no way down to it. */
export function hearFirst(stage: Stage, type: string, hear: (event: any) => void): void {
  stage.addEventListener(type, hear, true);
  const hearOwn = (event: Event): void => {
    if (event.target === stage) hear(event);
  };
  stage.addEventListener(type, hearOwn, false, FIRST);
}
