import type { DisplayObject } from '../../display/DisplayObject';
import { timelineObjects } from '../../display/stage/timelines';
import { movies } from '../../movies/movies';
import type { DepthMap } from '../timeline/DepthMap';
import type { Frame } from '../timeline/Frame';
import type { FrameObject } from '../timeline/FrameObject';
import { expectChild } from './placeObject';
import { UNKNOWN, type TimelineClip, type TimelineEntry } from './playsTimeline';
import { renew } from './renew';
import { skipRuntimeObjects } from './skipRuntimeObjects';
import { playSound } from './sounds';
import { takeStep } from './takeStep';

/** How many characters may wait for their next frame in all clips that play. */
const MOST_WAITING = 20_000;

/**
 * Turns the clip's children into those of a frame, counted from 0. What stays is only placed again, what goes waits in a pool
 * for the frame that needs it next.
 *
 * Constructors and listeners of the game run in the middle of this and may send the clip to another frame. So the clip's lists
 * are right whenever they do, and a frame that has been overtaken is left as it is.
 */
export function renderFrame(clip: TimelineClip, index: int, isBackwards: boolean): void {
  const container = clip.__data;
  const frame = container?._frames[index];
  if (!frame || !movies.__instances.has(clip.__internal.__swfUID)) return;
  if ((isBackwards || !takeStep(clip, frame, index)) && !placeAll(clip, frame, index, isBackwards)) return;
  const { sounds } = frame;
  if (sounds)
    for (const { soundId, soundInfo } of sounds) playSound(clip, container.getDefinitionTag(soundId), soundInfo!);
}

/** Looks at everything that the frame shows. False when the clip has gone to another frame meanwhile. */
function placeAll(clip: TimelineClip, frame: Frame, index: int, isBackwards: boolean): boolean {
  const { _children: children } = clip.__internal;
  const objects = frame.getObjects();
  dropObjects(clip, objects, isBackwards);

  let childIndex = skipRuntimeObjects(clip, 0);
  let expected = 0;
  let mask: FrameObject | null = null;
  let maskObject: DisplayObject | null = null;
  for (let record = objects?.from(0); record; record = objects!.from(record.depth + 1)) {
    if (clip.__lastUpdate !== index + 1) return false;
    const { depth, clipDepth = 0 } = record;
    const at = findEntry(clip, record, expected);
    let entry = at < 0 ? null : clip._activeObjects[at]!;
    expected = (at < 0 ? ~at : at) + 1;
    let isKept = false;
    if (!entry) {
      entry = placeAnother(clip, record, at < 0 ? ~at : expected, childIndex);
      if (!entry) continue;
    } else {
      // Placed by another tag, it begins anew, as if the clip had gone through the frames between.
      const isOther = entry.frameObject.p !== record.p;
      entry.frameObject = record;
      if (entry.object!.__internal.__unloaded) renew(clip, entry.object!, childIndex, record);
      else {
        isKept = true;
        clip.__placeObject(entry.object!, record, isBackwards || isOther);
      }
    }
    if (clip.__lastUpdate !== index + 1) return false;
    const object = entry.object!;
    const own = object.__internal;
    if (isKept) {
      entry.frame = index;
      entry.name = object.__name;
    }

    if (mask && mask.clipDepth! < depth) mask = maskObject = null;
    if (own.__mask !== maskObject) own.__setMaskInternal(maskObject);
    if (clipDepth) {
      mask = record;
      maskObject = object;
      if (!own.__maskingLayer && !own.__maskingLayerDisabled) {
        own.__maskingLayer = 1;
        own.__setDisableDraw();
        own.__setNeedCache();
      }
    } else if (own.__maskingLayer) own.__setEmptyMaskingLayer();

    if (own.__parent && own.__parent !== clip) continue;
    if (isKept && children[childIndex] !== own) clip.__addChildAt(object, childIndex, false, false);
    childIndex = skipRuntimeObjects(clip, childIndex + 1);
  }
  return true;
}

/** Takes away what the frame no longer shows. Backwards, it also gives up what code has put elsewhere, and makes another one. */
function dropObjects(clip: TimelineClip, objects: DepthMap | undefined, isBackwards: boolean): void {
  const entries = clip._activeObjects;
  const size = clip._activeObjectsSize;
  const kept = clip._newActiveObjects ?? [];
  let keptSize = 0;
  let dropped = 0;
  for (let i = 0; i < size; i++) {
    const entry = entries[i]!;
    const { depth, characterId } = entry.frameObject;
    const parent = entry.object?.__internal.__parent;
    const isGone = isBackwards && parent && parent !== clip;
    if (!isGone && objects?.get(depth)?.characterId === characterId) kept[keptSize++] = entry;
    else entries[dropped++] = entry;
  }
  if (dropped === 0) return;
  clip._newActiveObjects = null;
  clip._activeObjects = kept;
  clip._activeObjectsSize = keptSize;
  for (let i = 0; i < dropped; i++) drop(clip, entries[i]!);
  entries.fill(null);
  clip._newActiveObjects = entries;
}

function drop(clip: TimelineClip, entry: TimelineEntry): void {
  const { object } = entry;
  if (!object) return;
  const own = object.__internal;
  // Until the timeline takes it again, it belongs to whoever has it. One that code has put elsewhere stays there.
  own._createdByTimeline = 0;
  if (own.__parent === clip) {
    putIntoPool(clip, entry);
    clip.__removeChildAt(clip.__internal._children.indexOf(own), false, false);
    object.__stopAllMovieClips(true, -1);
  }
  const name = object.__name;
  if (name !== null && Object.prototype.hasOwnProperty.call(clip, name) && !clip.__isReserved(name))
    delete (clip as unknown as Record<string, unknown>)[name];
}

/**
 * Where in the list the child stands for the record; `~at` of a new one where there is none. The list is in the order of the
 * depths, so mostly a child follows the one of the record before.
 */
function findEntry(
  { _activeObjects: entries, _activeObjectsSize: size }: TimelineClip,
  record: FrameObject,
  expected: int,
): int {
  if (expected < size && standsFor(entries[expected]!, record)) return expected;
  let at = 0;
  for (let end = size; at < end;) {
    const middle = (at + end) >> 1;
    if (entries[middle]!.frameObject.depth < record.depth) at = middle + 1;
    else end = middle;
  }
  return at < size && standsFor(entries[at]!, record) ? at : ~at;
}

const standsFor = ({ object, frameObject }: TimelineEntry, { depth, characterId }: FrameObject): boolean =>
  frameObject.depth === depth && frameObject.characterId === characterId && object !== null;

/** Places an object that was there before, or a new one. Null where the character cannot be shown. */
function placeAnother(clip: TimelineClip, record: FrameObject, at: int, childIndex: int): TimelineEntry | null {
  const pooled = takeFromPool(clip, record);
  const entry = pooled ?? { object: null, frameObject: record, frame: UNKNOWN, name: null };
  entry.frameObject = record;
  entry.frame = UNKNOWN;
  const entries = clip._activeObjects;
  for (let i = clip._activeObjectsSize++; i > at; i--) entries[i] = entries[i - 1]!;
  entries[at] = entry;
  if (pooled) {
    renew(clip, pooled.object!, childIndex, record);
    return entry;
  }
  expectChild(entry);
  clip.__data!.newDisplayObject(record.characterId, clip, childIndex, record);
  expectChild(null);
  if (entry.object) return entry;
  const left = clip._activeObjects.indexOf(entry);
  if (left >= 0) clip._activeObjects.copyWithin(left, left + 1, clip._activeObjectsSize--);
  return null;
}

function putIntoPool(clip: TimelineClip, entry: TimelineEntry): void {
  const { characterId } = entry.frameObject;
  let pool = clip._objectPool.get(characterId);
  if (!pool) {
    // Many clips that show something else in each frame would hold on to all of it. To make it anew takes little longer.
    if (clip._objectPool.size * timelineObjects.size > MOST_WAITING) return;
    clip._objectPool.set(characterId, (pool = []));
  }
  const size = clip._objectPoolSize.get(characterId) ?? 0;
  pool[size] = entry;
  clip._objectPoolSize.set(characterId, size + 1);
}

/** The one that the same tag has placed, else the one that came last. What code shows somewhere meanwhile is its own. */
function takeFromPool(clip: TimelineClip, { characterId, p }: FrameObject): TimelineEntry | null {
  const pool = clip._objectPool.get(characterId);
  for (let size = clip._objectPoolSize.get(characterId) ?? 0; size > 0; size--) {
    let i = 0;
    while (i < size - 1 && pool![i]!.frameObject.p !== p) i++;
    const entry = pool![i]!;
    for (; i < size - 1; i++) pool![i] = pool![i + 1]!;
    clip._objectPoolSize.set(characterId, size - 1);
    if (!entry.object!.__internal.__parent) return entry;
  }
  return null;
}
