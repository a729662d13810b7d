/** The game has no loop: whatever moves works in its own `frameHandle`, once in each frame of the stage. */
import type { DisplayObject } from '../display/DisplayObject';
import { Event } from '../events/Event';
import type { Fn } from '../kernel/class';
import { listen, unlisten } from './listen';

/** Reflection is not to list the handler: classes declare it as protected. */
const handlerOf = (object: DisplayObject): Fn => (object as unknown as { frameHandle: Fn }).frameHandle;

export const workEachFrame = (object: DisplayObject): void =>
  listen(object, Event.ENTER_FRAME, object, handlerOf(object));

/** The object stops its work and leaves its parent. */
export function retire(object: DisplayObject): void {
  unlisten(object, Event.ENTER_FRAME, object, handlerOf(object));
  object.parent?.removeChild(object);
}
