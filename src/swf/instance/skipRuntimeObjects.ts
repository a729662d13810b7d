import type { TimelineClip } from './playsTimeline';

/** The next index from here on that is the timeline's: those of children that code has added are not. */
export function skipRuntimeObjects(clip: TimelineClip, childIndex: int): int {
  const { _runtimeObjectsSorted: taken, _runtimeObjectsSortedSize: size } = clip;
  for (let i = 0; i < size; i++) if (taken![i] === childIndex) childIndex++;
  return childIndex;
}
