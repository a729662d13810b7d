import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { DisplayObject } from '../DisplayObject';

/** Sends an event to everybody in the tree, or out of it, who listens for its type. */
export function broadcast(type: string): void {
  const listeners = DisplayObject.sBroadcastEvents.get(type);
  if (!listeners?.length) return;
  // A listener may come, go or broadcast: this event goes to who was there when it began.
  const targets = EventDispatcher.__takeList<DisplayObject>();
  let count = 0;
  for (let i = 0; i < listeners.length; i++) {
    const target = listeners[i]!.getListener();
    if (target) targets[count++] = target;
  }
  const event = Event.__pool.get().__init(type);
  for (let i = 0; i < count; i++) {
    const target = targets[i]!;
    targets[i] = null;
    target.__dispatch(event);
  }
  Event.__pool.release(event);
  EventDispatcher.__giveList(targets);
}
