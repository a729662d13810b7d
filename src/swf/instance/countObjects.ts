import type { DisplayObject } from '../../display/DisplayObject';
import { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { SimpleButton } from '../../display/SimpleButton';
import type { TimelineClip } from './playsTimeline';

/** How many objects hang together with one, also those that wait: for their states of buttons, and in the pools of timelines. */
export function countObjects(object: DisplayObject): uint {
  const { __parent, __stageParent } = object.__internal;
  const above = __parent ?? __stageParent;
  return above ? countObjects(above) : countBelow(object);
}

function countBelow(object: DisplayObject | null): uint {
  if (!object) return 0;
  let count = 1;
  if (object instanceof DisplayObjectContainer) {
    const { _children, _childrenLength } = object.__internal;
    for (let i = 0; i < _childrenLength; i++) count += countBelow(_children[i]!.__external);
    const { _objectPool, _objectPoolSize } = object as TimelineClip;
    // Clips that come from no movie have none.
    if (_objectPool)
      for (const [character, entries] of _objectPool)
        for (let i = 0; i < _objectPoolSize.get(character)!; i++) count += countBelow(entries[i]!.object);
  }
  if (object instanceof SimpleButton)
    for (const state of [object.__upState, object.__overState, object.__downState, object.hitTestState])
      count += countBelow(state);
  return count;
}
