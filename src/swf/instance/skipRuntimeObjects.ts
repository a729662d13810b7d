import type { TimelineClip } from './playsTimeline';

/** The next place from here on that is the timeline's: those of children that code has added are not. */
export function skipRuntimeObjects(clip: TimelineClip, place: int): int {
  const { _runtimeObjectsSorted: places, _runtimeObjectsSortedSize: size } = clip;
  for (let i = 0; i < size; i++) if (places![i] === place) place++;
  return place;
}
