import type { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { KEEP_FRAMES } from '../../render2d/atlas/DynamicAtlasFixedScheme';
import { isNormal } from '../../render2d/blendModes';
import { frame, pixelChanges, shown } from '../../render2d/frame';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { DisplayObject } from '../DisplayObject';
import {
  DIRTY_CACHE,
  DIRTY_CONTENT,
  DIRTY_MATRIX_ANIM,
  DIRTY_REDRAW,
  DRAWABLE_BACK_BUFFER,
  DRAWABLE_CONTENT,
  DRAWABLE_PREDRAWN,
  DRAWN,
  HIDDEN,
  HIDING,
  NEVER,
  SCOPE_NO_COUNTERS,
} from './bits';
import type { DisplayObjectInternal } from './DisplayObjectInternal';
import { expandBy } from './expandBy';
import { passes } from './moving';
import type { Registry } from './Registry';

/*
 * What a host does for each object that it shows: a container for its children, a button and a morph shape for their state.
 */

/** Whether the child takes part in the first pass and in the visible bounds. */
export const isPredrawn = (host: DisplayObjectInternal, child: DisplayObjectInternal): boolean =>
  child.__disableDraw !== HIDDEN && (!child._blendModeRequiresLayer || host._blendModeLayer !== 0);

/** Whether the child is drawn. One that works on the alpha of a layer is not, unless the host is a layer. */
export const isDrawn = (host: DisplayObjectInternal, child: DisplayObjectInternal): boolean =>
  child.__disableDraw === DRAWN && (!child._blendModeRequiresLayer || host._blendModeLayer !== 0);

/** Whether the child changes the alpha of the layer that it stands in. */
export const worksOnLayer = (child: DisplayObjectInternal): boolean =>
  child._blendModeRequiresLayer !== 0 && child.__disableDraw === DRAWN;

/** Grows the rectangle by what can be seen of the child: what its scroll rectangle shows stands at the child's origin. */
export function uniteVisibleBounds(child: DisplayObjectInternal, out: Rectangle, matrix: Matrix): void {
  const scroll = child._scrollRect;
  if (!scroll) {
    child.__getBounds__visible(out, matrix);
    return;
  }
  const shown = Rectangle.__pool.get().__identity();
  child.__getBounds__visible(shown, null);
  if (!shown.__intersectInPlace(scroll).isEmpty()) expandBy(out, shown.__offset(-scroll.x, -scroll.y), matrix);
  Rectangle.__pool.release(shown);
}

/**
 * Most of a tree stands still in most frames, so the first pass passes over what rests. It looks at everything when the pixels
 * of some bitmap have changed, which doesn't know who shows it.
 */
export const pass = {
  isFull: true,
  pixelChanges: -1,
  /** All caches and glyphs on show say that they are needed. */
  isTelling: false,
  /** Some of those that have said so may have gone since. */
  isLeaving: false,
};

/** Caches and glyphs on show must be told apart from forgotten ones: after so many frames, by a pass that comes anyway. */
const tellingPeriod = (): number => Math.min(frame.rate, KEEP_FRAMES / 2);
const isTellingDue = (periods: int): boolean => frame.number - shown.toldIn >= periods * tellingPeriod();

/** There may be something to do for a first pass that nobody has asked for. */
export const isPassDue = (): boolean => pass.pixelChanges !== pixelChanges.count || (pass.isLeaving && isTellingDue(2));

export function beginPass(): void {
  pass.isFull = pass.pixelChanges !== pixelChanges.count;
  pass.pixelChanges = pixelChanges.count;
  pass.isTelling = isTellingDue(1);
  pass.isLeaving = !pass.isTelling;
  if (!pass.isTelling) return;
  wakeAll(DisplayObject.sCachedObjects);
  wakeAll(DisplayObject.sVideoObjects);
  wakeAll(DisplayObject.sTextObjects);
}

export function endPass(): void {
  // Not before: until all have spoken, those that have not are needed as before.
  if (pass.isTelling) shown.toldIn = frame.number;
}

function wakeAll(objects: Registry<DisplayObject>): void {
  for (let i = 0; i < objects.size; i++) objects.at(i).__internal.__wake();
}

/** The first pass of a child: the host takes over what it must know. */
export function predrawChild(
  host: DisplayObjectInternal,
  child: DisplayObjectInternal,
  ctx: WebGLContext2D,
  flags: int,
  maskMode: int,
): void {
  child.__noticeMove();
  // A mask moves by itself, or with parents of its own.
  if (pass.isFull || child.__restsFrom > (flags & ~SCOPE_NO_COUNTERS) || child.__mask || maskMode) {
    if (!(flags & SCOPE_NO_COUNTERS)) countAnimation(host, child);
    if (child.__predraw(ctx, flags, maskMode) && !(host._dirty & DIRTY_CONTENT)) host.__setDirty(DIRTY_CONTENT);
    if (child.__disableDraw === HIDING) child.__disableDraw = HIDDEN;
    // Their counters go on in the next pass.
    const place = child.__place;
    place.animation = child.__matrixAnim;
    place.isCached = child._cacheNeed;
    if (child.__matrixAnim || child.__matrixAnimChildren) place.list();
  }
  if (child.__drawable > DRAWABLE_PREDRAWN) {
    host.__drawable |= DRAWABLE_CONTENT;
    const readsBelow = child._blendModeWithShader || child.__drawable & DRAWABLE_BACK_BUFFER;
    if (readsBelow && child.__disableDraw === DRAWN) host.__drawable |= DRAWABLE_BACK_BUFFER;
  }
}

/**
 * An object whose matrix changes in every frame has the counter 1 after the first and 2 from the second frame on; each frame
 * without a change takes 1 off. Above 1 it counts as animated.
 */
function countAnimation(host: DisplayObjectInternal, child: DisplayObjectInternal): void {
  const isMoving = child._dirty & DIRTY_MATRIX_ANIM || child.__place.run.movedFor === passes.count;
  if (isMoving && child.__matrixAnim < 3) child.__matrixAnim += child.__matrixAnim < 2 ? 2 : 1;
  if (child.__matrixAnim > 0) {
    // One that comes to rest is no longer smoothed.
    if (--child.__matrixAnim === 1) child._dirty |= DIRTY_REDRAW;
    if (child.__matrixAnim > host.__matrixAnimChildren) host.__matrixAnimChildren = child.__matrixAnim;
  }
  if (child.__matrixAnimChildren > 0 && --child.__matrixAnimChildren > host.__matrixAnimChildren)
    host.__matrixAnimChildren = child.__matrixAnimChildren;
}

/** The second pass of a child for which `isDrawn` holds. */
export function drawChild(child: DisplayObjectInternal, ctx: WebGLContext2D, animated: boolean): void {
  const { __render2D: renderer } = ctx;
  const { run } = child.__place;
  if (child.__drawable === DRAWABLE_PREDRAWN) {
    run.placedIn = -1;
    renderer.leaveOut();
    child.__setDirty0();
    return;
  }
  const isResting = !(child._dirty & ~DIRTY_CACHE);
  // What stands still is drawn as in the last frame, as long as everything before it is, too.
  if (isResting && child.__isRunValid && renderer.keepImages(run, animated)) return;
  // Most children change nothing in the context that the next one relies on.
  const isChanging = child.__isTinted || !isNormal(child._blendMode) || !child.__keepsContext;
  renderer.beginImages(run, animated);
  if (isChanging) ctx.save();
  child.__updateContext(ctx);
  child.__draw(ctx, animated);
  if (isChanging) ctx.restore();
  renderer.endImages(run);
  if (isResting) child.__isRunValid = isNormal(child._blendMode) && child.__keepsContext;
  else child.__setDirty0();
}

/** Whether the host need not look at the child again before it changes. */
export const isSettled = (child: DisplayObjectInternal): boolean =>
  child.__disableDraw === HIDDEN || (child.__restsFrom !== NEVER && !child.__mask && !(child._dirty & ~DIRTY_CACHE));

/**
 * Clears what the child was to tell, when the host was drawn without it: from a cache, or not at all. One that is out of sight
 * has told nobody yet, and the cache may come into sight with its old picture.
 */
export function clearChild(host: DisplayObjectInternal, child: DisplayObjectInternal): void {
  if (child._dirty & ~DIRTY_CACHE && child.__drawable !== DRAWABLE_PREDRAWN && isDrawn(host, child))
    child.__setDirty0();
}
