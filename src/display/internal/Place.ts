import { direction, findDirection } from '../../core/geom/direction';
import { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import { ImageRun } from '../../render2d/gl/ImageRun';
import { DIRTY_CONTENT, DIRTY_MATRIX_ANIM, DIRTY_TRANSFORM, EDITED_MATRIX } from './bits';
import { moving } from './moving';
import { PlacedObject } from './PlacedObject';

/** The object has other coordinates. */
const MOVED = DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM;
/** It has also been scaled or turned, and so looks different. */
const TURNED = MOVED | DIRTY_CONTENT;

/** What a setter has been given. */
const given = new Float64Array(1);

const clock = {
  /** Moves on when somebody looks after something has moved. A place that was checked at this time is right. */
  now: 0,
  /** Something has moved since somebody looked. */
  isBehind: false,
  /** Moves on when a movie makes the content of some object what it says. Edits must then be noted again. */
  symbols: 0,
};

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
  /** Its row among what is moving, or -1. */
  private row: int = -1;
  /** Up to when the matrices below are known to be right; -1 after a change of what they follow from. */
  private checkedAt: int = 0;
  /** For which `clock.symbols` everybody knows that the game's code moves the object; -1 for none. */
  private notedIn: int = -1;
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
  scaleX: number = 1;
  scaleY: number = 1;
  /** In degrees. */
  rotation: number = 0;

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

  /** `local` is the object's own matrix, which its transform holds too. */
  constructor(
    readonly owner: PlacedObject,
    readonly local: Matrix,
  ) {}

  // --- Moves ---------------------------------------------------------------------------------------------------------

  // What takes a number only puts it down. The engine builds such short functions into every loop, while it allocates the numbers
  // that it hands to longer ones.

  setX(value: number): void {
    given[0] = value;
    this.takeX();
  }

  setY(value: number): void {
    given[0] = value;
    this.takeY();
  }

  setScaleX(value: number): void {
    given[0] = value;
    this.takeScaleX();
  }

  setScaleY(value: number): void {
    given[0] = value;
    this.takeScaleY();
  }

  setRotation(value: number): void {
    given[0] = value;
    this.takeRotation();
  }

  private takeX(): void {
    const { local } = this;
    const x = finiteOrZero(given[0]!);
    if (x === local.tx) return;
    local.tx = x;
    const row = this.change(MOVED);
    moving.matrices[6 * row + 4] = x;
  }

  private takeY(): void {
    const { local } = this;
    const y = finiteOrZero(given[0]!);
    if (y === local.ty) return;
    local.ty = y;
    const row = this.change(MOVED);
    moving.matrices[6 * row + 5] = y;
  }

  private takeScaleX(): void {
    const scale = given[0]!;
    if (scale === this.scaleX) return;
    this.scaleX = scale;
    this.stretch(true);
  }

  private takeScaleY(): void {
    const scale = given[0]!;
    if (scale === this.scaleY) return;
    this.scaleY = scale;
    this.stretch(false);
  }

  /** One turn too much is taken off. */
  private takeRotation(): void {
    let degrees = finiteOrZero(given[0]!);
    if (degrees > 180) degrees -= 360;
    else if (degrees < -180) degrees += 360;
    if (degrees === this.rotation) return;
    this.rotation = degrees;
    this.turn();
  }

  private turn(): void {
    findDirection(this);
    const { cosine, sine } = direction;
    const { local, scaleX, scaleY } = this;
    local.a = cosine * scaleX;
    local.b = sine * scaleX;
    local.c = -sine * scaleY;
    local.d = cosine * scaleY;
    this.turned();
  }

  /** One axis gets the length that its scale says. An upright one keeps what skews it. */
  private stretch(isX: boolean): void {
    findDirection(this);
    const { cosine, sine } = direction;
    const { local, scaleX, scaleY, rotation } = this;
    if (isX) {
      local.a = cosine * scaleX;
      if (rotation !== 0) local.b = sine * scaleX;
    } else {
      local.d = cosine * scaleY;
      if (rotation !== 0) local.c = -sine * scaleY;
    }
    this.turned();
  }

  private turned(): void {
    const row = this.change(TURNED);
    const { matrices } = moving;
    const { local } = this;
    matrices[6 * row] = local.a;
    matrices[6 * row + 1] = local.b;
    matrices[6 * row + 2] = local.c;
    matrices[6 * row + 3] = local.d;
  }

  /** Answers the row, which must learn of the change too. */
  private change(news: int): int {
    this.invalidate();
    if (this.notedIn !== clock.symbols) this.note(news);
    moving.news[this.row]! |= news;
    return this.row;
  }

  private note(news: int): void {
    this._edited |= EDITED_MATRIX;
    this.list();
    // The runtime's own passes leave a symbol what it is.
    if (!PlacedObject.sPublicScope) return;
    this.leaveSymbol(news);
    if (!this._isContentStatic) this.notedIn = clock.symbols;
  }

  /** After somebody has written `local`, with the bits of `_dirty` that tell of it. */
  replaced(news: int): void {
    this.invalidate();
    this.list();
    moving.news[this.row]! |= news;
    moving.setMatrix(this.row, this.local);
    if (PlacedObject.sPublicScope && (this.isStatic || news & DIRTY_CONTENT)) this.leaveSymbol(news);
  }

  /** Makes the next first pass come by. */
  list(): void {
    if (this.row < 0) this.row = moving.add(this);
  }

  /** Takes the place off the list, and answers its news. */
  unlist(): int {
    const news = moving.news[this.row]!;
    this.row = this.notedIn = -1;
    return news;
  }

  /** It has moved since the last picture. */
  get hasNews(): boolean {
    return this.row >= 0 && moving.news[this.row] !== 0;
  }

  /** 1 while the content is exactly what the symbol says. */
  get isContentStatic(): int {
    return this._isContentStatic;
  }
  set isContentStatic(value: int) {
    this._isContentStatic = value;
    if (value) clock.symbols++;
  }

  get edited(): int {
    return this._edited;
  }
  set edited(bits: int) {
    this._edited = bits;
    this.notedIn = -1;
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
    this.checkedAt = -1;
    clock.isBehind = true;
  }

  /** After a change of those above, and after `local` has been borrowed. */
  link(above: Place | null, beside: Place | null): void {
    this.above = above;
    this.beside = beside;
    this.invalidate();
    if (this.row >= 0) moving.quads[this.row] = 0;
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
