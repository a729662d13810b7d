import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import type { DisplayObject } from '../../display/DisplayObject';
import {
  DIRTY_CONTENT,
  DIRTY_REDRAW,
  EDITED_BLEND_MODE,
  EDITED_COLOR,
  EDITED_MATRIX,
  EDITED_VISIBLE,
} from '../../display/internal/bits';
import { MorphShape } from '../../display/MorphShape';
import { Error } from '../../kernel/errors';
import { build } from '../../kernel/log';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import {
  HAS_BLEND_MODE,
  HAS_COLOR,
  HAS_FILTERS,
  HAS_MATRIX,
  HAS_NAME,
  HAS_RATIO,
  HAS_VISIBLE,
  type TagPlaceObject,
} from '../tags/TagPlaceObject';
import { TagDefineVideoStream, type TagVideoFrame } from '../tags/videoTags';
import type { FrameObject } from '../timeline/FrameObject';
import { placeMatrix } from './placement';
import type { TimelineClip, TimelineEntry } from './playsTimeline';

/** Whatever the game's code has moved, turned, coloured or blended. */
export const OWNED = EDITED_BLEND_MODE | EDITED_COLOR | EDITED_MATRIX;

const NONE = -1;
/** Of a morph that has turned wholly into its end, and a little more. */
const WHOLE_RATIO = 65536;
const noColors = new ColorTransform();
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
  const tags = container._tags as (TagPlaceObject | undefined)[];
  const placing = tags[record.p!]!;
  const isReset = reset || record.r !== undefined;
  const isRenamed = placeName(clip, child, tagAt(tags, record.n) ?? having(placing, HAS_NAME), isReset);
  let dirty = 0;
  if (!(child.__internal.__edited & OWNED)) dirty = placeLook(child, tags, record, placing, isReset, isRenamed);

  const ratio = (record.isPlacedAgain ? undefined : tagAt(tags, record.r)) ?? having(placing, HAS_RATIO);
  if (child instanceof MorphShape) {
    const share = (ratio?.ratio ?? 0) / WHOLE_RATIO;
    if (share !== child.__internal.__currentRatio) {
      child.__setRatio(share);
      dirty |= DIRTY_CONTENT;
    }
  } else if (child.__tag instanceof TagDefineVideoStream)
    dirty |= placeVideo(container, child as VideoChild, ratio?.ratio ?? 0);
  if (dirty) child.__setDirty(dirty);
}

const tagAt = (tags: readonly (TagPlaceObject | undefined)[], index: int | undefined): TagPlaceObject | undefined =>
  index === undefined ? undefined : tags[index];

/** The tag that placed the child counts where no later one has said anything. */
const having = (placing: TagPlaceObject, flag: uint): TagPlaceObject | undefined =>
  placing.flags1 & flag ? placing : undefined;
const having2 = (placing: TagPlaceObject, flag: uint): TagPlaceObject | undefined =>
  placing.flags2 & flag ? placing : undefined;

/** The clip has a property for each named child, by which the game's code finds it. */
function placeName(
  clip: TimelineClip,
  child: DisplayObject,
  naming: TagPlaceObject | undefined,
  isReset: boolean,
): boolean {
  const properties = clip as unknown as Record<string, unknown>;
  const before = child.__name;
  const name = naming ? naming.instanceName : isReset ? null : before;
  const isRenamed = name !== before;
  if (isRenamed) {
    if (before !== null && !clip.__isReserved(before) && properties[before] === child) delete properties[before];
    child.__name = name;
    child.__internal.__edited = 0;
    child.__internal.__visibleTagIndex = NONE;
  }
  if (name && !clip.__isReserved(name) && properties[name] !== child) properties[name] = child;
  return isRenamed;
}

function placeLook(
  child: DisplayObject,
  tags: readonly (TagPlaceObject | undefined)[],
  record: FrameObject,
  placing: TagPlaceObject,
  isReset: boolean,
  isRenamed: boolean,
): int {
  const internal = child.__internal;
  let dirty = placeVisibility(child, tags, record, placing, isReset || isRenamed);

  const filters = tagAt(tags, record.f) ?? having2(placing, HAS_FILTERS);
  if (filters) child.__setSWFFilters(filters.filterList as Parameters<DisplayObject['__setSWFFilters']>[0]);
  else if (isReset && internal.__filtersPure?.length) child.__setSWFFilters(null);

  const blend = tagAt(tags, record.b) ?? having2(placing, HAS_BLEND_MODE);
  if (blend) internal.__setBlendMode(blend.blendMode);
  else if (isReset) internal.__setBlendMode(0);

  const colors = (tagAt(tags, record.c) ?? having(placing, HAS_COLOR))?.colorTransform ?? (isReset ? noColors : null);
  if (colors) dirty |= internal.transform.__setColors(colors);
  const matrix = (tagAt(tags, record.m) ?? having(placing, HAS_MATRIX))?.matrix ?? noMatrix;
  placeMatrix(child, matrix);
  return dirty;
}

/** Code that shows or hides a child has its way until another tag decides. */
function placeVisibility(
  child: DisplayObject,
  tags: readonly (TagPlaceObject | undefined)[],
  record: FrameObject,
  placing: TagPlaceObject,
  isReset: boolean,
): int {
  const internal = child.__internal;
  const deciding = tagAt(tags, record.v) ?? having2(placing, HAS_VISIBLE);
  const before = internal.__visibleTagIndex;
  const index = deciding ? (record.v ?? record.p!) : Math.max(0, before);
  const isVisible = deciding ? deciding.visible === 1 : isReset || internal.__visible;
  internal.__visibleTagIndex = index;
  if (isVisible === internal.__visible || (internal.__edited & EDITED_VISIBLE && index === before)) return 0;
  internal.__visible = isVisible;
  internal.__setDisableDraw();
  return DIRTY_REDRAW;
}

/** What a placement needs of a video and its stream. */
interface VideoChild extends DisplayObject {
  __tag: TagDefineVideoStream;
  __attachedNetStream(): {
    __getCharacterID(): uint;
    __setFrameWithTag(frames: readonly TagVideoFrame[], frame: uint): boolean;
  } | null;
}

/** The ratio of a video is the number of its picture. */
function placeVideo(container: SWFTimelineContainer, video: VideoChild, picture: uint): int {
  const stream = video.__attachedNetStream();
  // Without pictures of its own it shows what code attaches, if anything.
  if (!stream || !video.__tag.numFrames) return 0;
  const id = stream.__getCharacterID();
  const frames = container.getVideoFrames(id);
  if (frames) return stream.__setFrameWithTag(frames, picture) ? DIRTY_CONTENT : 0;
  if (build.release) return 0;
  throw new Error(`Can't find frames data at stream (${id})`);
}
