/** The game has no loop: whatever moves works in its own `frameHandle`, once in each frame of the stage. */
import type { DisplayObject } from '../display/DisplayObject';
import { Event } from '../events/Event';
import { closure, type Fn } from '../kernel/class';

/** A handler that the class keeps from reflection, and TypeScript therefore from `closure`. */
export const handlerOf = (receiver: object, name: string): Fn => closure(receiver as Record<string, Fn>, name);

export const workEachFrame = (object: DisplayObject): void =>
  object.addEventListener(Event.ENTER_FRAME, handlerOf(object, 'frameHandle'), false, 0, true);

/** The object stops its work and leaves its parent. */
export function retire(object: DisplayObject): void {
  object.removeEventListener(Event.ENTER_FRAME, handlerOf(object, 'frameHandle'));
  object.parent?.removeChild(object);
}
