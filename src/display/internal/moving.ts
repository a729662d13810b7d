import type { WGLRender2D } from '../../render2d/gl/WGLRender2D';
import { DIRTY_TRANSFORM, DRAWABLE_CONTENT, DRAWABLE_PREDRAWN, HIDDEN } from './bits';
import type { Place } from './Place';
import type { PlacedObject } from './PlacedObject';

/** The places that the next first pass must visit: what has moved since the last one, and what moved in that. */
export const moving = { places: [] as (Place | null)[], count: 0 };

/** The counter of an object that keeps moving. */
const ANIMATED = 2;

/** Before a first pass: it finds what is awake. */
export function wakeWhatMoved(): void {
  const { places, count } = moving;
  moving.count = 0;
  for (let i = 0; i < count; i++) {
    const place = places[i]!;
    places[i] = null;
    const { owner } = place;
    owner._dirty |= place.unlist();
    owner.__wake();
  }
}

/**
 * Moves the images of all that has moved, in the picture that is on the screen. False when a first pass is needed: nothing has
 * moved, or something must look different.
 */
export function moveImages(renderer: WGLRender2D): boolean {
  const { places, count } = moving;
  let isAnyMoved = false;
  for (let i = 0; i < count; i++) {
    const place = places[i]!;
    const { run, animation } = place;
    if (place.isCached) return false;
    if (place.news & DIRTY_TRANSFORM) {
      if (run.changesInMotion && animation !== ANIMATED) return false;
      if (renderer.moveImages(place)) isAnyMoved = true;
      else if (canBeSeen(place.owner)) return false;
      else {
        // Whoever shows it one day must know.
        place.owner._dirty |= place.news;
        place.news = 0;
      }
    } else if (animation > 0 && run.changesInMotion) return false;
  }
  if (!isAnyMoved) return false;
  for (let i = 0; i < count; i++) places[i]!.news = 0;
  return true;
}

/** Whether an object that was not in the picture may be in the next one. */
function canBeSeen(object: PlacedObject): boolean {
  if (object.__drawable === DRAWABLE_PREDRAWN && !object._cacheNeed) {
    // It was out of sight.
    object.__updateDrawable(DRAWABLE_CONTENT);
    if (object.__drawable === DRAWABLE_PREDRAWN) return false;
  }
  for (let node: PlacedObject | null = object; node; node = node.__above) {
    if (node.__disableDraw === HIDDEN) return false;
    if (node._stage?.__internal === node) return true;
  }
  return false;
}
