import { Matrix } from '../../core/geom/Matrix';
import type { DisplayObject } from '../../display/DisplayObject';
import { EDITED_BLEND_MODE, EDITED_COLOR, EDITED_MATRIX } from '../../display/internal/bits';
import type { TagPlaceObject } from '../tags/TagPlaceObject';
import type { FrameObject } from '../timeline/FrameObject';
import { flagsOf, placedProperties } from './placedProperties';
import { placeMatrix } from './placement';
import type { TimelineClip, TimelineEntry } from './playsTimeline';

/** Whatever the game's code has moved, turned, coloured or blended. */
export const OWNED = EDITED_BLEND_MODE | EDITED_COLOR | EDITED_MATRIX;

const noMatrix = new Matrix();

/** The entry of the child that is about to be constructed. */
let expecting: TimelineEntry | null = null;

/** @internal The next object that is placed belongs to the entry: its own constructor already finds it there. */
export function expectChild(entry: TimelineEntry | null): void {
  expecting = entry;
}

/**
 * Gives a child what the timeline says about it. With `reset`, everything that the timeline doesn't mention goes back to normal.
 *
 * What the game's code has moved, turned, coloured or blended is its own from then on: only the name, the ratio and the pictures
 * of a video still follow the timeline.
 */
export function placeObject(clip: TimelineClip, child: DisplayObject, record: FrameObject, reset: boolean): void {
  if (expecting?.frameObject === record) {
    expecting.object = child;
    expecting = null;
  }
  const container = clip.__data;
  if (!container) return;
  const tags = container._tags as TagPlaceObject[];
  const { said, m } = record;
  const placedBy = record.p!;
  const placing = flagsOf(tags[placedBy]!);
  const isReset = reset || record.r !== undefined;
  const { __place: own } = child;
  let dirty = 0;
  for (let i = 0; i < placedProperties.length; i++) {
    const { flag, isSteady, place } = placedProperties[i]!;
    // The tag that placed the child counts where no later one has said anything.
    const index = said[i]! >= 0 ? said[i]! : placing & flag ? placedBy : -1;
    if (isSteady || ((index >= 0 || isReset) && !(own.edited & OWNED)))
      dirty |= place(child, index < 0 ? null : tags[index]!, clip, isReset, index);
  }
  if (!(own.edited & OWNED)) placeMatrix(child, tags[m ?? placedBy]!.__getMatrix() ?? noMatrix);
  if (dirty) child.__setDirty(dirty);
}
