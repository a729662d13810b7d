import { TEXTURE_BUDGET } from '../../gpu/WTextureCache';
import { WTextureBase } from '../../gpu/WTextureBase';
import { movies } from '../../movies/movies';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { keepPixels } from '../../render2d/bitmap/keepPixels';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { frame, lastNeeded } from '../../render2d/frame';
import { DisplayObject, type VideoObject } from '../DisplayObject';
import { collectBitmaps } from '../stage/timelines';
import type { CacheDisplayObject } from './CacheDisplayObject';
import { clearWaiting, leaveCache } from './graphicsCache';

/** Seconds for which a cache on the stage is kept at least, and any cache at most. */
const SHOWN_TIME = 2;
const LONGEST_TIME = 10;
/**
 * From here on no cache outlasts its object's time on the stage, unless it is being painted for the next screen. A screen's pictures can then
 * take the place of those of the last one.
 */
const SHORT_OF_MEMORY = 0.75 * TEXTURE_BUDGET;

const bitmapOf = (cache: CacheDisplayObject | null | undefined): BitmapData | null =>
  cache?.getPartAt(0)?.getCache() ?? null;

/** Once a frame: frees the caches that have not been used for as long as their objects' animations take to come round. */
export function clearUnused(): void {
  const { sCachedObjects, sVideoObjects } = DisplayObject;
  for (let i = 0; i < sCachedObjects.size;) {
    const object = sCachedObjects.at(i);
    unloadWithMovie(object);
    if (clearCaches(object)) i++;
    else sCachedObjects.remove(object);
  }
  for (let i = 0; i < sVideoObjects.size;) {
    const video = sVideoObjects.at(i);
    unloadWithMovie(video);
    if (clearStream(video)) i++;
    else sVideoObjects.remove(video);
  }
  clearWaiting(false);
  collectBitmaps();
  SystemBitmapData.__clearUnused();
  keepPixels(false);
}

/** Lets go of all that can be drawn again. */
export function clearAll(): void {
  const { sCachedObjects, sVideoObjects } = DisplayObject;
  for (; sCachedObjects.size; sCachedObjects.remove(sCachedObjects.at(0))) {
    const { __internal } = sCachedObjects.at(0);
    __internal.__disposeCache(0);
    __internal.__disposeContentCache(0);
    __internal._graphics?.__disposeCache(0);
  }
  clearWaiting(true);
  for (let i = 0; i < sVideoObjects.size; i++) sVideoObjects.at(i).__netStream?.__sleep();
}

function unloadWithMovie(object: DisplayObject): void {
  const { __swfUID } = object.__internal;
  if (__swfUID > -1 && !movies.__instancesUids.includes(__swfUID)) object.__stopAllMovieClips(true, __swfUID);
}

/** Whether the video must still be looked after. It comes back by itself when it is seen again. */
function clearStream({ __netStream: stream, __internal }: VideoObject): boolean {
  if (!stream || stream._disposed) return false;
  if (frame.number - lastNeeded(stream._usedInFrame) < LONGEST_TIME * frame.rate) return true;
  stream.__sleep();
  return __internal.__isObjectAtStage();
}

/** Whether the object still has a cache. */
function clearCaches(object: DisplayObject): boolean {
  const internal = object.__internal;
  const { _graphics: graphics } = internal;
  const isOnStage = internal.__isObjectAtStage();
  const longest = Math.min(internal._concatenatedTotalFrames, LONGEST_TIME * frame.rate);
  const isShort = WTextureBase.__vramUsed > SHORT_OF_MEMORY;
  const lifetime = isOnStage ? Math.max(longest, SHOWN_TIME * frame.rate) : isShort ? 1 : longest;
  // A borrowed cache is no reason to keep its bitmap while the borrower is not on show.
  const isOver = (bitmap: BitmapData, isBorrowed: boolean): boolean =>
    frame.number - lastNeeded(bitmap._usedInFrame) >= lifetime || (isBorrowed && !isOnStage);
  let isKept = false;

  const cache = internal._cache;
  if (cache && isOver(cache, false)) internal.__disposeCache(0);
  else if (cache) isKept = true;

  const content = bitmapOf(internal._contentCache ?? internal._contentCacheSuitable);
  if (content && isOver(content, !internal._contentCache)) internal.__disposeContentCache(0);
  else if (content) isKept = true;

  const drawing = bitmapOf(graphics?._cache ?? graphics?._suitableCache);
  if (drawing && isOver(drawing, !graphics!._cache)) leaveCache(graphics!, 0);
  else if (drawing) isKept = true;
  return isKept;
}
