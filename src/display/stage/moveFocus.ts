import { ObjectPool } from '../../core/utils/pools/ObjectPool';
import { FocusEvent } from '../../events/input/FocusEvent';
import type { InteractiveObject } from '../InteractiveObject';
import type { Stage } from '../Stage';

const { FOCUS_IN, FOCUS_OUT, MOUSE_FOCUS_CHANGE } = FocusEvent;

const events = new ObjectPool<FocusEvent>(
  () => new FocusEvent(FOCUS_IN),
  event => event.__identity(),
);

function send(type: string, target: InteractiveObject, other: InteractiveObject | null): void {
  const event = events.get().__init(type, true, false, other);
  target.__dispatch(event);
  event.relatedObject = null;
  events.release(event);
}

/** Moves the keyboard's focus. Listeners may move it on; then the first move ends where it is. */
export function moveFocus(stage: Stage, next: InteractiveObject | null, isByMouse: boolean): void {
  if (next === stage.__focus) return;
  if (isByMouse) send(MOUSE_FOCUS_CHANGE, stage.__focus ?? stage, next);
  const former = stage.__focus;
  if (next === former) return;
  stage.__focus = next;
  stage.__nativeKeboardInstance?.__updateTransform();
  if (former) {
    send(FOCUS_OUT, former, next);
    former.__focusChanged(false);
  }
  if (next && next === stage.__focus) {
    send(FOCUS_IN, next, former);
    next.__focusChanged(true);
  }
}
