import { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import { ImageRun } from '../../render2d/gl/ImageRun';
import { DIRTY_CONTENT, DIRTY_MATRIX_ANIM, DIRTY_TRANSFORM, EDITED_MATRIX } from './bits';
import { moving } from './moving';
import { PlacedObject } from './PlacedObject';

/** An edit was noted since somebody last looked where the object stands. Bits of `news`, beside those of `_dirty`. */
const NOTED = 64;
/** The object has other coordinates. */
const MOVED = NOTED | DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM;
/** It has also been scaled or turned, and so looks different. */
const TURNED = MOVED | DIRTY_CONTENT;

/** Moves on when something moves after somebody has looked. A place that was checked at this time is right. */
const clock = { now: 0, isRead: false };

/**
 * Where a display object stands: in its parent, and on the canvas.
 *
 * Moving an object only writes its own matrix and puts the place on a list, once a frame. Where everything below it has got to is
 * worked out when somebody looks, with `update`: a place compares the version of the one above with the one it knows.
 *
 * Every display object holds one. The engine is fast with the fields of a class that has no subclasses, also when all kinds of
 * objects move; in the objects themselves the same fields would be looked up slowly, and each number written would be a new one.
 */
export class Place {
  /** What has changed and `_dirty` doesn't know yet. */
  news: int = 0;
  /** Set on the list of what is moving. */
  isListed: boolean = false;
  /** Something was changed that the matrices below follow from. */
  private isStale: boolean = false;
  private checkedAt: int = -1;
  /** Grows whenever the object gets elsewhere on the canvas. */
  version: int = 0;
  /** The version for which the object was prepared in its last first pass. */
  preparedVersion: int = -1;
  private versionAbove: int = 0;
  private versionBeside: int = 0;
  /** In whose space the object is drawn. */
  above: Place | null = null;
  /** In whose space it stands on the stage. This is the same one for all but states of buttons and what is drawn elsewhere. */
  private beside: Place | null = null;

  /** The object's own matrix. Its transform holds the same. */
  local: Matrix = new Matrix();
  // Three ways from the object's own space to pixels of the canvas. Mostly they are equal and share one matrix.
  /** As if there were no scroll rectangles. */
  readonly world: Matrix = new Matrix();
  /** With all scroll rectangles: where the object is drawn and hit. */
  render: Matrix = this.world;
  /**
   * Where the object stands on the stage, also while it is drawn into a bitmap under another matrix. Caches align their pixels to
   * it.
   */
  stage: Matrix = this.world;
  /** The own matrix while `local` is borrowed for a drawing. */
  original: Matrix | null = null;
  scrollRect: Rectangle | null = null;

  // Scale and rotation are kept beside the matrix, which cannot tell a half turn from two mirrored axes.
  scaleX: number = 1;
  scaleY: number = 1;
  /** In degrees. */
  rotation: number = 0;
  sine: number = 0;
  cosine: number = 1;

  /** EDITED_ bits. */
  private _edited: int = 0;
  /** 1 until the game's code changes the object. */
  isStatic: int = 1;
  /** 1 while the content is exactly what the symbol says. */
  isContentStatic: int = 0;

  /** The images that were drawn for the object and all below it. */
  readonly run = new ImageRun();
  /** The object's `__matrixAnim` after its last first pass. */
  animation: int = 0;
  /** It was drawn through a bitmap cache then. */
  isCached: boolean = false;

  constructor(readonly owner: PlacedObject) {}

  // --- Edits by the game's code --------------------------------------------------------------------------------------

  setX(value: number): void {
    const x = finiteOrZero(value);
    if (x === this.local.tx) return;
    this.local.tx = x;
    if ((this.news & MOVED) !== MOVED) this.note(MOVED);
  }

  setY(value: number): void {
    const y = finiteOrZero(value);
    if (y === this.local.ty) return;
    this.local.ty = y;
    if ((this.news & MOVED) !== MOVED) this.note(MOVED);
  }

  setScaleX(scale: number): void {
    if (scale === this.scaleX) return;
    this.scaleX = scale;
    const { local, rotation } = this;
    const a = rotation === 0 ? scale : this.cosine * scale;
    const b = rotation === 0 ? local.b : this.sine * scale;
    if (local.a === a && local.b === b) return;
    local.a = a;
    local.b = b;
    if ((this.news & TURNED) !== TURNED) this.note(TURNED);
  }

  setScaleY(scale: number): void {
    if (scale === this.scaleY) return;
    this.scaleY = scale;
    const { local, rotation } = this;
    const c = rotation === 0 ? local.c : -this.sine * scale;
    const d = rotation === 0 ? scale : this.cosine * scale;
    if (local.c === c && local.d === d) return;
    local.c = c;
    local.d = d;
    if ((this.news & TURNED) !== TURNED) this.note(TURNED);
  }

  /** One turn too much is taken off. */
  setRotation(value: number): void {
    let degrees = finiteOrZero(value);
    if (degrees > 180) degrees -= 360;
    else if (degrees < -180) degrees += 360;
    if (degrees === this.rotation) return;
    this.rotation = degrees;
    const radians = (degrees * Math.PI) / 180;
    const sine = (this.sine = Math.sin(radians));
    const cosine = (this.cosine = Math.cos(radians));
    const { local, scaleX, scaleY } = this;
    local.a = cosine * scaleX;
    local.b = sine * scaleX;
    local.c = -sine * scaleY;
    local.d = cosine * scaleY;
    if ((this.news & TURNED) !== TURNED) this.note(TURNED);
  }

  private note(news: int): void {
    this._edited |= EDITED_MATRIX;
    this.invalidate();
    // The runtime's own passes change nothing that counts as an edit, so the next one must come by here again.
    if (PlacedObject.sPublicScope) this.leaveSymbol(news);
    else news &= ~NOTED;
    this.news |= news;
    this.list();
  }

  list(): void {
    if (this.isListed) return;
    this.isListed = true;
    moving.places[moving.count++] = this;
  }

  get edited(): int {
    return this._edited;
  }
  set edited(bits: int) {
    this._edited = bits;
    this.news &= ~NOTED;
  }

  /** The object no longer is what its movie says, so it and all above it drop what they have kept because of that. */
  leaveSymbol(dirty: int): void {
    this.isStatic = 0;
    if (dirty & DIRTY_CONTENT && this.isContentStatic) {
      this.isContentStatic = 0;
      this.owner.__forgetStaticBounds();
    }
    // Whoever loses the mark takes it from all above, so the first one without it ends the walk.
    let { above } = this;
    if (!above?.isContentStatic) return;
    for (; above?.isContentStatic; above = above.above) {
      above.isStatic = above.isContentStatic = 0;
      above.owner.__forgetStaticBounds();
    }
    this.owner.__wake();
  }

  // --- Where the object is ---------------------------------------------------------------------------------------------

  /** After a change of the own matrix or of what follows here. */
  invalidate(): void {
    this.isStale = true;
    this.checkedAt = -1;
    if (!clock.isRead) return;
    clock.isRead = false;
    clock.now++;
  }

  /** After a change of those above. */
  link(above: Place | null, beside: Place | null): void {
    this.above = above;
    this.beside = beside;
    this.invalidate();
  }

  /** Brings `world`, `render` and `stage` up to date. */
  update(): this {
    if (this.checkedAt === clock.now) return this;
    const { above, beside } = this;
    if (above !== null) above.update();
    if (beside !== above && beside !== null) beside.update();
    if (
      this.isStale ||
      (above !== null && above.version !== this.versionAbove) ||
      (beside !== above && beside !== null && beside.version !== this.versionBeside)
    ) {
      this.isStale = false;
      this.news &= ~NOTED;
      if (above !== null) this.versionAbove = above.version;
      if (beside !== null) this.versionBeside = beside.version;
      this.version++;
      this.compute(above, beside);
    }
    this.checkedAt = clock.now;
    clock.isRead = true;
    return this;
  }

  private compute(above: Place | null, beside: Place | null): void {
    const { local, world, scrollRect: scroll, original } = this;
    concat(local, above && above.world, world);

    const isScrolled = scroll !== null || (above !== null && above.render !== above.world);
    if (isScrolled || this.render !== world) this.render = setApart(this.render, world, isScrolled);
    if (isScrolled) concat(local, above && above.render, this.render);
    const isElsewhere = scroll !== null || original !== null || beside?.stage !== above?.world;
    if (isElsewhere || this.stage !== world) this.stage = setApart(this.stage, world, isElsewhere);
    if (isElsewhere) concat(original ?? local, beside && beside.stage, this.stage);

    if (!scroll) return;
    this.stage.__translateTransformed(-scroll.x, -scroll.y);
    // Caches are drawn under a matrix that holds the scroll rectangle's offset already.
    const { owner } = this;
    if (!owner._cacheCreating && !owner._contentCacheCreating) this.render.__translateTransformed(-scroll.x, -scroll.y);
  }
}

/** `out` becomes the transform of what lies in the space of `local`, which lies in that of `parent`. */
export function concat(local: Matrix, parent: Matrix | null, out: Matrix): void {
  const { a, b, c, d, tx, ty } = local;
  if (!parent) {
    out.__setTo(a, b, c, d, tx, ty);
    return;
  }
  const { a: pa, b: pb, c: pc, d: pd } = parent;
  out.a = a * pa + b * pc;
  out.b = a * pb + b * pd;
  out.c = c * pa + d * pc;
  out.d = c * pb + d * pd;
  out.tx = tx * pa + ty * pc + parent.tx;
  out.ty = tx * pb + ty * pd + parent.ty;
}

/** A matrix of its own beside the shared one, or the shared one. */
function setApart(matrix: Matrix, shared: Matrix, isApart: boolean): Matrix {
  if (isApart === (matrix !== shared)) return matrix;
  if (isApart) return Matrix.__pool.get();
  Matrix.__pool.release(matrix);
  return shared;
}

/** What a matrix can take: a number that is not finite would spread to the whole subtree. */
export const finiteOrZero = (value: number): number => (value > -Infinity && value < Infinity ? +value : 0);
