/**
 * The game has no loop: whatever moves works in its own `frameHandle`, once in each frame of the stage, until it retires.
 *
 * None of it is cached as a bitmap. The renderer keeps one image of a shape for all who show it; with a bitmap for each drop, and a
 * new one whenever an arrow turns, a frame in the rain takes twenty times as long to draw.
 */
import type { DisplayObject } from '../display/DisplayObject';
import { Event } from '../events/Event';
import { bindTo, type Fn } from '../kernel/class';

/** Reflection is not to list the handler: classes declare it as protected. */
const handlerOf = (object: DisplayObject): Fn => bindTo(object, (object as unknown as { frameHandle: Fn }).frameHandle);

/** Not held weakly, as other listeners are: everything that works also retires, and to rain the difference is half its cost. */
export const workEachFrame = (object: DisplayObject): void =>
  object.addEventListener(Event.ENTER_FRAME, handlerOf(object));

/** The object stops its work and leaves its parent. */
export function retire(object: DisplayObject): void {
  object.removeEventListener(Event.ENTER_FRAME, handlerOf(object));
  object.parent?.removeChild(object);
}
