import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { flagsOf, placedProperties } from '../instance/placedProperties';
import type { TagPlaceObject } from '../tags/TagPlaceObject';
import type { FrameObject } from './FrameObject';

/** How many numbers a step has for a place: a matrix, and the scales and the rotation that follow, or NaN until they are known. */
export const STEP_ROW = 9;

/**
 * What a frame shows otherwise than the one before it, where both show the same objects. Objects are told by their number in the
 * frame, from the lowest depth up.
 */
export interface FrameStep {
  count: int;
  /** Those that only get elsewhere. */
  moved: readonly int[];
  /** Where to, a row for each. The tags that say so lie scattered in memory, and fetching them takes longer than all the rest. */
  rows: Float64Array;
  /** Those that must be given all that the timeline says. */
  others: readonly int[];
}

/** What shows these characters has more than a place, or has it elsewhere than the timeline says. */
const special = new Set(['DynamicText', 'MorphShape', 'Video']);

/** The step to a frame, counted from 0; null where objects come, go, mask others or get other names. */
export function findStep(timeline: SWFTimelineContainer, index: int): FrameStep | null {
  const before = timeline._frames[index - 1]?.getObjects();
  const objects = timeline._frames[index]!.getObjects();
  if (!before || !objects || before.size !== objects.size) return null;
  const moved: int[] = [];
  const others: int[] = [];
  const rows: number[] = [];
  let count = 0;
  for (let record = objects.from(0); record; record = objects.from(record.depth + 1)) {
    const shown = before.get(record.depth);
    if (!shown || shown.p !== record.p || shown.n !== record.n || record.clipDepth) return null;
    if (!isSettled(timeline, shown, record)) others.push(count);
    else if (shown.m !== record.m) {
      const { a, b, c, d, tx, ty } = (timeline._tags[record.m!] as TagPlaceObject).matrix!;
      rows.push(a, b, c, d, tx, ty, NaN, NaN, NaN);
      moved.push(count);
    }
    count++;
  }
  return { count, moved, rows: new Float64Array(rows), others };
}

/** Whether the object needs nothing but perhaps another place. */
function isSettled(timeline: SWFTimelineContainer, shown: FrameObject, record: FrameObject): boolean {
  const placing = flagsOf(timeline._tags[record.p!] as TagPlaceObject);
  return (
    (shown.m === record.m || record.m !== undefined) &&
    placedProperties.every(
      ({ letter, flag, isRepeated }) =>
        shown[letter] === record[letter] && !(isRepeated && (record[letter] !== undefined || placing & flag)),
    ) &&
    !special.has(timeline.getDefinitionTag(record.characterId)?.__shownAs ?? '')
  );
}
