import { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import { ImageRun } from '../../render2d/gl/ImageRun';
import { AXES, NEWS, ROTATION, ROW, SCALE_X, SCALE_Y, turn, UNTURNED, X, Y } from '../../render2d/gl/rows';
import type { DisplayObject } from '../DisplayObject';
import { DIRTY_CONTENT, DIRTY_MATRIX_ANIM, DIRTY_TRANSFORM, EDITED_MATRIX } from './bits';
import { moving } from './moving';
import { PlacedObject } from './PlacedObject';

/** The object has other coordinates. */
const MOVED = DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM;
/** It has also been scaled or turned, and so looks different. */
const TURNED = MOVED | DIRTY_CONTENT;

// Values of `checkedAt` beside the times.
/** What the matrices follow from has changed. */
const CHANGED = -1;
/** The object's row among what is moving is newer than its own matrix. */
const AHEAD = -2;

/** What a setter has been given. */
const given = new Float64Array(1);

const clock = {
  /** Moves on when somebody looks after something has moved. A place that was checked at this time is right. */
  now: 0,
  /** Something has moved since somebody looked. */
  isBehind: false,
};

/**
 * Where a display object stands: in its parent, and on the canvas.
 *
 * Moving an object only writes the numbers of its row among what is moving, which it gets with its first move. Its own matrix takes
 * them over when somebody asks for it. Where everything below the object has got to is worked out when somebody looks, with `update`:
 * a place compares the version of the one above with the one it knows.
 *
 * Every display object holds one. The engine is fast with the fields of a class that has no subclasses, also when all kinds of
 * objects move; in the objects themselves the same fields would be looked up slowly, and each number written would be a new one.
 */
export class Place {
  /** Its row among what is moving, or -1. */
  private row: int = -1;
  /** Up to when the matrices below are known to be right, or CHANGED or AHEAD. */
  private checkedAt: int = 0;
  /** Grows whenever the object gets elsewhere on the canvas. */
  version: int = 0;
  /** The version for which the object was prepared in its last first pass. */
  preparedVersion: int = -1;
  private versionAbove: int = 0;
  private versionBeside: int = 0;
  /** In whose space the object is drawn. */
  above: Place | null = null;
  /** How many places are above this one. */
  depth: int = 0;
  /** In whose space it stands on the stage. This is the same one for all but states of buttons and what is drawn elsewhere. */
  private beside: Place | null = null;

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
  private _scaleX: number = 1;
  private _scaleY: number = 1;
  private _rotation: number = 0;

  /** EDITED_ bits. */
  private _edited: int = 0;
  /** 1 until the game's code changes the object. */
  isStatic: int = 1;
  private _isContentStatic: int = 0;

  /** The images that were drawn for the object and all below it. */
  readonly run = new ImageRun();
  /** The object's `__matrixAnim` after its last first pass. */
  animation: int = 0;
  /** It was drawn through a bitmap cache then. */
  isCached: boolean = false;

  /** `own` is the object's matrix, which its transform holds too. */
  constructor(
    readonly owner: PlacedObject,
    private readonly own: Matrix,
  ) {}

  /** The object's own matrix. Who writes it tells so with `replaced`. */
  get local(): Matrix {
    if (this.checkedAt === AHEAD) this.takeRow();
    return this.own;
  }

  get x(): number {
    return this.checkedAt === AHEAD ? moving.numbers[ROW * this.row + X]! : this.own.tx;
  }

  get y(): number {
    return this.checkedAt === AHEAD ? moving.numbers[ROW * this.row + Y]! : this.own.ty;
  }

  /** In degrees. */
  get rotation(): number {
    return this.checkedAt === AHEAD ? withoutTurn(moving.numbers[ROW * this.row + ROTATION]!) : this._rotation;
  }

  get scaleX(): number {
    return this.checkedAt === AHEAD ? moving.numbers[ROW * this.row + SCALE_X]! : this._scaleX;
  }

  get scaleY(): number {
    return this.checkedAt === AHEAD ? moving.numbers[ROW * this.row + SCALE_Y]! : this._scaleY;
  }

  /** What the own matrix, which has been written, says of scale and rotation. */
  setAxes(scaleX: number, scaleY: number, rotation: number): void {
    this._scaleX = scaleX;
    this._scaleY = scaleY;
    this._rotation = rotation;
  }

  /** The object takes over what its row says. */
  private takeRow(): void {
    moving.getMatrix(this.row, this.own);
    this.setAxes(this.scaleX, this.scaleY, this.rotation);
    this.checkedAt = CHANGED;
    this.owner.__external.__ticket = -1;
  }

  private fillRow(): void {
    const { numbers } = moving;
    const at = ROW * this.row;
    moving.setMatrix(this.row, this.own);
    numbers[at + ROTATION] = this._rotation;
    numbers[at + SCALE_X] = this._scaleX;
    numbers[at + SCALE_Y] = this._scaleY;
  }

  // --- Moves ---------------------------------------------------------------------------------------------------------

  /**
   * The object gets the number that `given` holds, whether it has a row or not. All of it is written out: engines don't build functions
   * of this length (460 bytes of code for V8) into others, so that the setters stay short enough to be built into every loop.
   */
  change(which: int, news: int): void {
    const value = finiteOrZero(given[0]!);
    let before = this.scaleY;
    if (which === X) before = this.x;
    else if (which === Y) before = this.y;
    else if (which === ROTATION) before = this.rotation;
    else if (which === SCALE_X) before = this.scaleX;
    if (value === before) return;

    this.list();
    const { row } = this;
    const { numbers } = moving;
    const at = ROW * row;
    numbers[at + which] = value;
    moving.news[row]! |= news;
    if (which > ROTATION) {
      // One axis gets the length that its scale says. An upright one keeps what skews it.
      moving.turn(row);
      const axes = at + AXES;
      const a = numbers[axes]!;
      const b = numbers[axes + 1]!;
      const c = numbers[axes + 2]!;
      const d = numbers[axes + 3]!;
      const isUpright = numbers[at + ROTATION] === 0;
      turn(numbers, at, numbers, axes);
      if (which === SCALE_X) {
        if (isUpright) numbers[axes + 1] = b;
        numbers[axes + 2] = c;
        numbers[axes + 3] = d;
      } else {
        numbers[axes] = a;
        numbers[axes + 1] = b;
        if (isUpright) numbers[axes + 2] = c;
      }
    }
    this.checkedAt = AHEAD;
    clock.isBehind = true;

    this._edited |= EDITED_MATRIX;
    // The runtime's own passes leave a symbol what it is.
    if (!PlacedObject.sPublicScope) return;
    this.leaveSymbol(news);
    const isNoted = this._isContentStatic === 0;
    this.owner.__external.__ticket = isNoted ? moving.firstTicket + row : -1;
  }

  /** After somebody has written `local`, with the bits of `_dirty` that tell of it. */
  replaced(news: int): void {
    this.invalidate();
    if (this.row < 0) this.list();
    else this.fillRow();
    moving.news[this.row]! |= news;
    if (PlacedObject.sPublicScope && (this.isStatic || news & DIRTY_CONTENT)) this.leaveSymbol(news);
  }

  /** Makes the next first pass come by. */
  list(): void {
    if (this.row >= 0) return;
    this.row = moving.add(this);
    this.fillRow();
  }

  /** Takes the place off the list, and answers its news. */
  unlist(): int {
    if (this.checkedAt === AHEAD) this.takeRow();
    const news = moving.news[this.row]! & NEWS;
    this.row = -1;
    return news;
  }

  /** It has moved since the last picture. */
  get hasNews(): boolean {
    return this.row >= 0 && (moving.news[this.row]! & NEWS) !== 0;
  }

  /** 1 while the content is exactly what the symbol says. */
  get isContentStatic(): int {
    return this._isContentStatic;
  }
  set isContentStatic(value: int) {
    this._isContentStatic = value;
    // Edits must be noted again.
    if (value) moving.firstTicket += moving.count;
  }

  get edited(): int {
    return this._edited;
  }
  set edited(bits: int) {
    this._edited = bits;
    this.owner.__external.__ticket = -1;
  }

  /** The object no longer is what its movie says, so it and all above it drop what they have kept because of that. */
  leaveSymbol(dirty: int): void {
    this.isStatic = 0;
    if (dirty & DIRTY_CONTENT && this._isContentStatic) {
      this._isContentStatic = 0;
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
  private invalidate(): void {
    if (this.checkedAt !== AHEAD) this.checkedAt = CHANGED;
    clock.isBehind = true;
  }

  /** After a change of those above, and after `local` has been borrowed. */
  link(above: Place | null, beside: Place | null): void {
    this.above = above;
    this.beside = beside;
    this.invalidate();
    if (this.row >= 0) moving.forgetQuad(this.row);
  }

  /** Brings `world`, `render` and `stage` up to date. */
  update(): this {
    if (clock.isBehind) {
      clock.isBehind = false;
      clock.now++;
    }
    if (this.checkedAt === clock.now) return this;
    const { above, beside } = this;
    if (above !== null) above.update();
    if (beside !== above && beside !== null) beside.update();
    if (
      this.checkedAt < 0 ||
      (above !== null && above.version !== this.versionAbove) ||
      (beside !== above && beside !== null && beside.version !== this.versionBeside)
    ) {
      if (above !== null) this.versionAbove = above.version;
      if (beside !== null) this.versionBeside = beside.version;
      this.version++;
      this.depth = above === null ? 0 : above.depth + 1;
      this.compute(above, beside);
    }
    this.checkedAt = clock.now;
    return this;
  }

  /** The nearest object that keeps moving and takes this one along, or else this one. */
  findMover(): Place {
    if (this.animation !== 0) return this;
    let { above } = this;
    while (above !== null && above.animation === 0) ({ above } = above);
    return above ?? this;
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

// The setters that run most. Each only puts its number down: the engine builds such short functions into every loop, while it
// allocates the numbers that it hands to longer ones.

export function setX(object: DisplayObject, value: number): void {
  given[0] = value;
  setGiven(object, X, MOVED);
}

export function setY(object: DisplayObject, value: number): void {
  given[0] = value;
  setGiven(object, Y, MOVED);
}

export function setRotation(object: DisplayObject, value: number): void {
  given[0] = value;
  setGiven(object, ROTATION, TURNED | UNTURNED);
}

export function setScaleX(object: DisplayObject, value: number): void {
  given[0] = value;
  object.__place.change(SCALE_X, TURNED);
}

export function setScaleY(object: DisplayObject, value: number): void {
  given[0] = value;
  object.__place.change(SCALE_Y, TURNED);
}

function setGiven(object: DisplayObject, which: int, news: int): void {
  const row = object.__ticket - moving.firstTicket;
  const at = ROW * row + which;
  const { numbers } = moving;
  const value = given[0]!;
  // What isn't finite gives NaN here.
  if (!(row >= 0 && value - value === 0)) object.__place.change(which, news);
  else if (numbers[at] !== value) {
    numbers[at] = value;
    moving.news[row]! |= news;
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

/** One turn too much is taken off. */
const withoutTurn = (degrees: number): number =>
  degrees > 180 ? degrees - 360 : degrees < -180 ? degrees + 360 : degrees;
