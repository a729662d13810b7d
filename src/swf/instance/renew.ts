/*
 * Gives a display object that the timeline takes back, from the pool or unloaded in its place, the
 * state of a new one. The definition is read first, then what code left on a clip is stripped,
 * then the look goes back to its defaults, and last the symbol is constructed on the same object.
 * That order matters: what the constructor sets would be wiped if the resets came after it.
 */
import type { DisplayObject } from '../../display/DisplayObject';
import { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { InteractiveObject } from '../../display/InteractiveObject';
import { DRAWN } from '../../display/internal/bits';
import { SimpleButton } from '../../display/SimpleButton';
import { Sprite } from '../../display/Sprite';
import type { Class } from '../../kernel/class';
import { movies } from '../../movies/movies';
import type { FrameObject } from '../timeline/FrameObject';
import { ownNames } from './ownProperties';
import type { TimelineClip } from './playsTimeline';

/**
 * Places an object that has been on the timeline before. To the game's code it is a new one: its constructor runs again, and
 * nothing that code did to it is left.
 */
export function renew(clip: TimelineClip, object: DisplayObject, childIndex: int, record: FrameObject): void {
  const definition = isClip(object) ? object.__data : object.__tag;
  if (isClip(object)) renewClip(object);
  resetLook(object);
  movies.constructSymbol(object.constructor as Class<DisplayObject>, definition, clip, childIndex, record, object);
}

/**
 * Told by its method, so that the class behind TimelineClip need not be imported here, just its
 * type.
 */
const isClip = (object: DisplayObject): object is TimelineClip => '__renderFrame' in object;

/** The constructor builds the first frame. */
function renewClip(clip: TimelineClip): void {
  // Frozen, it would catch up at the first touch.
  clip.__playingAutoStopObjects = null;
  clip.__playingAutoStopFramestamp = 0;
  for (const name of ownNames(clip)) delete (clip as unknown as Record<string, unknown>)[name];
  const internal = clip.__internal;
  // Counts down because a removal moves later children one index lower: with code's child at 1 of
  // three, the last one slides to 1, and index 2 has been seen already. Children of the timeline
  // stay for the first frame to take up.
  for (let i = internal._childrenLength - 1; i >= 0; i--)
    if (!internal._children[i]!._createdByTimeline) clip.__removeChildAt(i, false, false);
  clip._runtimeObjects?.clear();
  clip._runtimeObjectsSortedSize = 0;
  clip.__frameScripts?.forEach(scripts => (scripts.length = 0));
  // placeAll() compares __lastUpdate with index + 1, so 0 matches no frame, not even the first,
  // whose mark is 1.
  clip.__lastUpdate = clip.__lastEvaluate = clip.__notExecutable = 0;
  internal._currentFrame = 1;
}

/** Everything that placements may leave out goes back to what it was at first. */
function resetLook(object: DisplayObject): void {
  const internal = object.__internal;
  if (object instanceof InteractiveObject) {
    object.mouseEnabled = true;
    object._doubleClickEnabled = false;
    object._contextMenu = null;
  }
  if (object instanceof DisplayObjectContainer) object.mouseChildren = true;
  if (object instanceof Sprite) {
    object._buttonMode = false;
    object._useHandCursor = true;
    object.__setHitArea(null);
    object.__internal._hitAreaParent?.__setHitArea(null);
    if (isClip(object) && object.__scale9GridTag) object.__setupScale9GridTag();
    else internal._scale9Grid = null;
  }
  if (object instanceof SimpleButton) {
    object.enabled = object.useHandCursor = true;
    object.trackAsMenu = false;
  }
  if (internal.__mask || internal.__maskedObject) internal.__setMask(null);
  if (internal.__maskingLayer) internal.__setEmptyMaskingLayer();
  internal.__maskingLayerDisabled = 0;
  internal.__setBlendMode(0);
  internal.__setFilters([], 0);
  internal._cacheAsBitmap = false;
  internal._scrollRect = null;
  if (internal._cacheNeed) internal.__setNeedCache();
  const transform = internal.__transform;
  if (transform) {
    transform._colorTransform.__identity();
    transform._nullMatrix = 0;
    if (transform._hasMatrix3D) transform.__makeIt2D();
  }
  object.__name = null;
  internal.__edited = internal.__drawable = 0;
  internal.__disableDraw = DRAWN;
  internal.__isTinted = false;
  internal.__visible = true;
  internal.__visibleTagIndex = -1;
  // Left set, it would make placeAll() renew the object again at the next frame that keeps it, and
  // its constructor would run once more.
  internal.__unloaded = false;
}
