/** What placements say of an object besides its character and its place: a line for each property. */
import { ColorTransform } from '../../core/geom/ColorTransform';
import type { DisplayObject } from '../../display/DisplayObject';
import { DIRTY_CONTENT, DIRTY_REDRAW, EDITED_VISIBLE } from '../../display/internal/bits';
import { MorphShape } from '../../display/MorphShape';
import { Error } from '../../kernel/errors';
import { build } from '../../kernel/log';
import type { ITag } from '../tags/ITag';
import {
  HAS_BLEND_MODE,
  HAS_COLOR,
  HAS_FILTERS,
  HAS_NAME,
  HAS_RATIO,
  HAS_VISIBLE,
  type TagPlaceObject,
} from '../tags/TagPlaceObject';
import type { TagDefineVideoStream, TagVideoFrame } from '../tags/videoTags';
import type { TimelineClip } from './playsTimeline';

/** Gives the child what the tag says, or without a tag what is normal. Answers what must be drawn anew. */
type Placing = (
  child: DisplayObject,
  tag: TagPlaceObject | null,
  clip: TimelineClip,
  isReset: boolean,
  index: int,
) => int;

interface PlacedProperty<Letter> {
  /** The member of a `FrameObject` that tells which tag has said it last. */
  letter: Letter;
  /** Its name where frames are printed. */
  title: string;
  /** The bit in `flagsOf` a tag that says it. */
  flag: uint;
  place: Placing;
  /**
   * It follows the timeline in every frame: also where the game's code has moved, turned, coloured or blended the child, and where
   * no tag says it. Otherwise the child keeps then what it has, until a reset.
   */
  isSteady: boolean;
  /** Where a tag says it, the child gets it again in each frame, even if nothing changes. */
  isRepeated: boolean;
}

const property = <Letter extends string>(
  letter: Letter,
  title: string,
  flag: uint,
  place: Placing,
  { isSteady = false, isRepeated = false } = {},
): PlacedProperty<Letter> => ({ letter, title, flag, place, isSteady, isRepeated });

const SECOND_BYTE = 8;

export const flagsOf = ({ flags1, flags2 }: TagPlaceObject): uint => flags1 | (flags2 << SECOND_BYTE);

/** In the order in which a child gets them: with another name it counts as another object, so that comes first. */
export const placedProperties = [
  property('n', 'Name', HAS_NAME, placeName, { isSteady: true }),
  property('c', 'ColorTransform', HAS_COLOR, placeColors),
  property('f', 'FilterList', HAS_FILTERS << SECOND_BYTE, placeFilters, { isRepeated: true }),
  property('r', 'Ratio', HAS_RATIO, placeRatio, { isSteady: true, isRepeated: true }),
  property('v', 'Visible', HAS_VISIBLE << SECOND_BYTE, placeVisibility),
  property('b', 'BlendMode', HAS_BLEND_MODE << SECOND_BYTE, placeBlendMode),
] as const;

/** The bits of all of them. */
export const lookFlags = placedProperties.reduce((flags, { flag }) => flags | flag, 0);

/** Of a morph that has turned wholly into its end, and a little more. */
const WHOLE_RATIO = 65536;
const noColors = new ColorTransform();

/** The clip has a property for each named child, by which the game's code finds it. */
function placeName(child: DisplayObject, tag: TagPlaceObject | null, clip: TimelineClip, isReset: boolean): int {
  const properties = clip as unknown as Record<string, unknown>;
  const before = child.__name;
  const name = tag ? tag.instanceName : isReset ? null : before;
  let dirty = 0;
  if (name !== before) {
    if (before !== null && !clip.__isReserved(before) && properties[before] === child) delete properties[before];
    child.__name = name;
    const internal = child.__internal;
    internal.__edited = 0;
    internal.__visibleTagIndex = -1;
    dirty = setVisible(child, true);
  }
  if (name && !clip.__isReserved(name) && properties[name] !== child) properties[name] = child;
  return dirty;
}

function placeColors(child: DisplayObject, tag: TagPlaceObject | null): int {
  return child.__internal.transform.__setColors(tag?.colorTransform ?? noColors);
}

function placeFilters(child: DisplayObject, tag: TagPlaceObject | null): int {
  if (tag) child.__setSWFFilters(tag.filterList as Parameters<DisplayObject['__setSWFFilters']>[0]);
  else if (child.__internal.__filtersPure?.length) child.__setSWFFilters(null);
  return 0;
}

function placeBlendMode(child: DisplayObject, tag: TagPlaceObject | null): int {
  child.__internal.__setBlendMode(tag?.blendMode ?? 0);
  return 0;
}

/** Code that shows or hides a child has its way until another tag decides. */
function placeVisibility(
  child: DisplayObject,
  tag: TagPlaceObject | null,
  clip: TimelineClip,
  isReset: boolean,
  index: int,
): int {
  const internal = child.__internal;
  const isCodes = internal.__edited & EDITED_VISIBLE && (!tag || index === internal.__visibleTagIndex);
  if (tag) internal.__visibleTagIndex = index;
  return isCodes ? 0 : setVisible(child, !tag || tag.visible === 1);
}

function setVisible({ __internal: internal }: DisplayObject, isVisible: boolean): int {
  if (isVisible === internal.__visible) return 0;
  internal.__visible = isVisible;
  internal.__setDisableDraw();
  return DIRTY_REDRAW;
}

/** How far a morph has turned into its end, or which picture of a video is shown. */
function placeRatio(child: DisplayObject, tag: TagPlaceObject | null, clip: TimelineClip): int {
  const kind = (child.__tag as ITag | null)?.__shownAs;
  const ratio = tag?.ratio ?? 0;
  if (kind === 'Video') return placePicture(clip, child as VideoChild, ratio);
  if (kind !== 'MorphShape' || !(child instanceof MorphShape)) return 0;
  const share = ratio / WHOLE_RATIO;
  if (share === child.__internal.__currentRatio) return 0;
  child.__setRatio(share);
  return DIRTY_CONTENT;
}

/** What a placement needs of a video and its stream. */
interface VideoChild extends DisplayObject {
  __tag: TagDefineVideoStream;
  __attachedNetStream(): {
    __getCharacterID(): uint;
    __setFrameWithTag(frames: readonly TagVideoFrame[], frame: uint): boolean;
  } | null;
}

function placePicture(clip: TimelineClip, video: VideoChild, picture: uint): int {
  const stream = video.__attachedNetStream();
  // Without pictures of its own it shows what code attaches, if anything.
  if (!stream || !video.__tag.numFrames) return 0;
  const id = stream.__getCharacterID();
  const frames = clip.__data!.getVideoFrames(id);
  if (frames) return stream.__setFrameWithTag(frames, picture) ? DIRTY_CONTENT : 0;
  if (build.release) return 0;
  throw new Error(`Can't find frames data at stream (${id})`);
}
