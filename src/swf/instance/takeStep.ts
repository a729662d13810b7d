import type { Frame } from '../timeline/Frame';
import { findStep, STEP_ROW } from '../timeline/FrameStep';
import { OWNED } from './placeObject';
import { placeRow } from './placement';
import type { TimelineClip } from './playsTimeline';
import { skipRuntimeObjects } from './skipRuntimeObjects';

/**
 * The usual way to a frame, counted from 0: the clip shows the one before it, and only gives its children what is new. False where it
 * must look at everything, since objects come or go or the game's code has changed something that the timeline sets right.
 */
export function takeStep(clip: TimelineClip, frame: Frame, index: int): boolean {
  if (index === 0 || frame.__step === null || !areAsShown(clip, index - 1)) return false;
  const step = (frame.__step ??= findStep(clip.__data!, index));
  const entries = clip._activeObjects;
  const size = clip._activeObjectsSize;
  if (step?.count !== size) return false;
  const { moved, rows, others } = step;
  for (let i = 0; i < size; i++) entries[i]!.frame = index;
  for (let i = 0; i < moved.length; i++) {
    const object = entries[moved[i]!]!.object!;
    if (!(object.__place.edited & OWNED)) placeRow(object, rows, STEP_ROW * i);
  }
  if (others.length > 0) {
    const objects = frame.getObjects()!;
    for (let i = 0; i < others.length; i++) {
      const { object, frameObject } = entries[others[i]!]!;
      clip.__placeObject(object!, objects.get(frameObject.depth)!, false);
    }
  }
  return true;
}

/** Whether all children have what the frame says of them, and are where code finds them and the next frame expects them. */
function areAsShown(clip: TimelineClip, index: int): boolean {
  const { _activeObjects: entries, _activeObjectsSize: size } = clip;
  const { _children: children } = clip.__internal;
  const properties = clip as unknown as Record<string, unknown>;
  let childIndex = skipRuntimeObjects(clip, 0);
  for (let i = 0; i < size; i++) {
    const { object, frame, name } = entries[i]!;
    if (frame !== index || object!.__name !== name) return false;
    const own = object!.__internal;
    if (children[childIndex] !== own || own.__unloaded) return false;
    if (name && properties[name] !== object && !clip.__isReserved(name)) return false;
    childIndex = skipRuntimeObjects(clip, childIndex + 1);
  }
  return true;
}
