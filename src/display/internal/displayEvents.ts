import { ObjectPool } from '../../core/utils/pools/ObjectPool';
import { Event } from '../../events/Event';
import type { DisplayObject } from '../DisplayObject';

/**
 * The events that the tree sends about itself are shared objects, one for each depth of nesting: a listener may well edit the
 * tree and so cause the next event of the same kind while its own still travels.
 */
const sharedEvent = (type: string, bubbles: boolean): ObjectPool<Event> =>
  new ObjectPool(
    () => new Event(type, bubbles),
    event => event.__identity(),
  );

export const eventAdded = sharedEvent(Event.ADDED, true);
export const eventRemoved = sharedEvent(Event.REMOVED, true);
export const eventAddedToStage = sharedEvent(Event.ADDED_TO_STAGE, false);
export const eventRemovedFromStage = sharedEvent(Event.REMOVED_FROM_STAGE, false);

export function sendShared(events: ObjectPool<Event>, target: DisplayObject): void {
  const event = events.get();
  target.__dispatch(event);
  events.release(event);
}
