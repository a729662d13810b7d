import { Matrix } from '../../core/geom/Matrix';
import { as3 } from '../../kernel/class';
import type { DynamicAtlasEntry } from '../../render2d/atlas/DynamicAtlasEntry';

/** A glyph as it is drawn under one matrix, and its picture in a glyph atlas. */
export class FontGlyphScale {
  static {
    as3(this, 'flash.__native.text::FontGlyphScale');
  }

  static readonly _STATE_NEW: int = 1;
  static readonly _STATE_IN_RENDER_QUEUE: int = 2;
  static readonly _STATE_IN_ATLAS: int = 3;

  _state: int = FontGlyphScale._STATE_NEW;
  /** From font units to pixels of the picture, without a translation. */
  readonly _matrix: Matrix = new Matrix();
  /** The slot of an atlas that the picture was put in. Another form may have taken it since. */
  _aEntry: DynamicAtlasEntry | null = null;
  /** The picture's size, with a border of `FontGlyph._GLYPH_BORDER_SIZE` on every side. */
  _width: uint = 0;
  _height: uint = 0;
  /** From the corner inside the border to the pen. */
  _pivotX: int = 0;
  _pivotY: int = 0;
  /** Glyphs larger than any slot have a smaller picture, which is drawn enlarged by this factor. */
  _enlarged: uint = 1;

  /** The matrix for which the form was made: what an em becomes, in quarters of a pixel. */
  constructor(
    readonly _a: int,
    readonly _b: int,
    readonly _c: int,
    readonly _d: int,
  ) {}

  /** False once another form has taken the slot, or nobody has drawn this one for long. */
  hasPicture(): boolean {
    return this._state === FontGlyphScale._STATE_IN_ATLAS && (this._aEntry === null || this._aEntry.verify(this));
  }
}
