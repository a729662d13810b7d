import type { DisplayObject } from '../../display/DisplayObject';
import { frame } from '../../render2d/frame';

/** Light that flashes more often in a second brings seizures to some players. */
const MOST = 3;
/** What is still seen of a flash that would be one too many. */
const HINT = 0.15;

/** The frame in which the last one began. */
let last = -Infinity;

/** For whatever lights up a large part of the screen, on its brightest frame. It does all that it does, but may stay dark. */
export function flash(light: DisplayObject): void {
  const since = frame.number - last;
  // What begins together is one flash.
  if (since <= 1) return;
  if (since > frame.rate / MOST) last = frame.number;
  else light.alpha = HINT;
}
