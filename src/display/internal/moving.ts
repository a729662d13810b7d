import { MovingImages } from '../../render2d/gl/MovingImages';
import type { WGLRender2D } from '../../render2d/gl/WGLRender2D';
import { NEWS, STILL } from '../../render2d/gl/rows';
import { DIRTY_TRANSFORM, DRAWABLE_CONTENT, DRAWABLE_PREDRAWN, HIDDEN } from './bits';
import type { Place } from './Place';
import type { PlacedObject } from './PlacedObject';

/** The counter of an object that keeps moving. */
const ANIMATED = 2;

/** What the next first pass must visit: all that has moved since the last one, and what moved in that. */
export const moving = new MovingImages();

/** How many may be on the list before a first pass clears it of what moves no longer; 0 until that is known. */
let most = 0;

/** Before a first pass: it finds what is awake. */
export function wakeWhatMoved(): void {
  clearFates();
  sortOut();
}

// What becomes of a row.
const WAKES = 0;
/** The object looks right, and stays on the list. */
const STAYS = 1;
/** It has come to rest. */
const LEAVES = 2;
let fates = new Uint8Array(256);

function clearFates(): void {
  const { count } = moving;
  if (fates.length < count) fates = new Uint8Array(2 * count);
  else fates.fill(WAKES, 0, count);
}

export const passes = {
  /** Of those before which images were moved. */
  count: 0,
  /** Nothing that moved had to be woken for the last one, so that the next frame may do without. */
  wasCalm: true,
};

/**
 * The same while the last picture is on the screen: what only goes elsewhere does so at once, and the pass need not visit it. Answers
 * whether anything did.
 */
export function moveOrWake(renderer: WGLRender2D): boolean {
  const { places, news, count } = moving;
  passes.count++;
  clearFates();
  let isAnyMoved = false;
  for (let row = 0; row < count; row++) {
    const place = places[row]!;
    const { run, animation } = place;
    const changes = news[row]! & NEWS;
    // What looks different in motion must be drawn anew when that begins and ends.
    const isSteady = animation === (changes === 0 ? 0 : ANIMATED) || !run.changesInMotion;
    if (changes === 0 && isOutOfSight(place)) fates[row] = LEAVES;
    else if (place.isCached || !isSteady) continue;
    else if (changes === 0) fates[row] = calmDown(place) ? LEAVES : STAYS;
    else if (renderer.moveImages(place.update())) {
      fates[row] = STAYS;
      isAnyMoved = true;
      run.movedFor = passes.count;
      place.owner.__matrixAnim = place.animation = Math.min(animation + 1, ANIMATED);
      // Nothing below was out of sight, so that all of it is prepared for its new place.
      place.preparedVersion = place.version;
    } else if (!concernsAnybody(place.owner)) {
      fates[row] = STAYS;
      // Whoever shows it one day must know.
      place.owner._dirty |= changes;
    }
  }
  sortOut();
  return isAnyMoved;
}

/**
 * It comes into sight only by a move, its own or that of an object above it, which then has the pass come by. Its counters wait until
 * then.
 */
const isOutOfSight = ({ owner, isCached }: Place): boolean => owner.__drawable === DRAWABLE_PREDRAWN && !isCached;

/** Counts down as a pass does. True when the object and all below it have come to rest. */
function calmDown(place: Place): boolean {
  const { owner } = place;
  if (owner.__matrixAnim > 0) owner.__matrixAnim--;
  if (owner.__matrixAnimChildren > 0) owner.__matrixAnimChildren--;
  place.animation = owner.__matrixAnim;
  return owner.__matrixAnim === 0 && owner.__matrixAnimChildren === 0;
}

function sortOut(): void {
  const { places, above, count } = moving;
  moving.firstTicket += count;
  moving.count = most = 0;
  passes.wasCalm = true;
  for (let row = 0; row < count; row++) {
    const place = places[row]!;
    const { owner } = place;
    const news = place.unlist();
    places[row] = above[row] = null;
    if (fates[row] === STAYS) place.list();
    else if (fates[row] === WAKES) {
      passes.wasCalm = false;
      owner._dirty |= news;
      owner.__wake();
    }
  }
}

/**
 * Moves the images of all that has moved, in the picture that is on the screen. False when a first pass is needed: nothing has
 * moved, or something must look different.
 */
export function moveImages(renderer: WGLRender2D): boolean {
  const { count } = moving;
  // The list would keep alive what nobody else knows any more.
  if (most === 0) most = 2 * count + 256;
  else if (count > most) return false;
  const others = moving.hasOthers ? moveOthers(renderer) : 0;
  if (others < 0) return false;
  const moved = renderer.moveKnownImages(moving);
  if (moved < 0 || (moved === 0 && others === 0)) return false;
  moving.forgetNews();
  return true;
}

/**
 * Finds the images of objects that are new on the list, and moves those with more than one. Answers how many these were; -1 when a first
 * pass is needed.
 */
function moveOthers(renderer: WGLRender2D): int {
  const { places, above, news, quads, count } = moving;
  let moved = 0;
  let hasOthers = false;
  for (let row = 0; row < count; row++) {
    if (quads[row] !== 0) continue;
    hasOthers = true;
    if ((news[row]! & (NEWS | STILL)) === STILL) continue;
    const place = places[row]!;
    const { run, animation } = place;
    if (place.isCached) return -1;
    if (news[row]! & DIRTY_TRANSFORM) {
      if (run.changesInMotion && animation !== ANIMATED) return -1;
      const quad = renderer.findOnlyImage(place);
      if (quad > 0) {
        quads[row] = run.changesInMotion ? -quad : quad;
        above[row] = place.above;
        continue;
      }
      if (renderer.moveImages(place.update())) moved++;
      else if (concernsAnybody(place.owner)) return -1;
      else {
        // Whoever shows it one day must know.
        place.owner._dirty |= news[row]! & NEWS;
        news[row] = 0;
      }
    } else if (animation > 0 && run.changesInMotion) return -1;
    else news[row]! |= STILL;
  }
  moving.hasOthers = hasOthers;
  return moved;
}

/** Whether anybody shows the object where it is now, or still has a picture of where it was. */
const concernsAnybody = (object: PlacedObject): boolean => isVisited(object) && (object.__isShown || isInSight(object));

/** Whether first passes come to the object: from the stage, or from what it masks. */
function isVisited(object: PlacedObject): boolean {
  for (let node: PlacedObject | null = object; node; node = node.__above) {
    if (node.__isMask()) return true;
    if (node.__disableDraw === HIDDEN) return false;
    if (node._stage?.__internal === node) return true;
  }
  return false;
}

function isInSight(object: PlacedObject): boolean {
  if (object.__drawable === DRAWABLE_PREDRAWN) object.__updateDrawable(DRAWABLE_CONTENT);
  return object.__drawable !== DRAWABLE_PREDRAWN;
}
