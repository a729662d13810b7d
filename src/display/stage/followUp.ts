import { MouseEvent } from '../../events/input/MouseEvent';
import type { DisplayObject } from '../DisplayObject';
import type { InteractiveObject } from '../InteractiveObject';

/** Sends a mouse event that follows from another one: with its position, its keys and the page's event behind it. */
export function followUp(
  source: MouseEvent,
  type: string,
  target: DisplayObject,
  related: InteractiveObject | null = null,
  bubbles = true,
): void {
  const { localX, localY, ctrlKey, altKey, shiftKey, buttonDown } = source;
  const event = MouseEvent.__pool.get();
  event.__init(type, bubbles, false, localX, localY, related, ctrlKey, altKey, shiftKey, buttonDown);
  event._base = source._base;
  event._movementX = event._movementY = 0;
  target.__dispatchMouse(event);
  MouseEvent.__pool.release(event);
}
