/**
 * A battle has no loop: whatever moves on its field works in its own `frameHandle`, once in each frame of the stage, until it retires.
 * While the game is paused none of it works, and none of it has to ask.
 *
 * None of it is cached as a bitmap. The renderer keeps one image of a shape for all who show it; with a bitmap for each drop, and a
 * new one whenever an arrow turns, a frame in the rain takes twenty times as long to draw.
 */
import type { DisplayObject } from '../display/DisplayObject';
import { Event } from '../events/Event';
import { bindTo } from '../kernel/class';
import type { MovieClip } from '../swf/instance/MovieClip';
import type { GameFramework } from './framework/GameFramework';

/** Reflection is not to list the handler: classes declare it as protected. */
type Worker = MovieClip & { mGF: GameFramework; frameHandle(event: Event): void };

/** Those whose timelines a pause has taken out of the stage's frames. What stood still before isn't among them. */
const halted = new Set<Worker>();

function work(this: Worker, event: Event): void {
  if (this.mGF.isPaused) {
    if (!this.__handling) return;
    // Many a clip acts on one frame: it must not pass meanwhile.
    this.__handle(false);
    halted.add(this);
    return;
  }
  if (halted.size && halted.delete(this) && !this.__handling) this.__handle(true);
  this.frameHandle(event);
}

/** Not held weakly, as other listeners are: everything that works also retires, and to rain the difference is half its cost. */
export const workEachFrame = (object: DisplayObject): void =>
  object.addEventListener(Event.ENTER_FRAME, bindTo(object, work));

/** The object stops its work and leaves its parent. */
export function retire(object: DisplayObject): void {
  object.removeEventListener(Event.ENTER_FRAME, bindTo(object, work));
  halted.delete(object as Worker);
  object.parent?.removeChild(object);
}
