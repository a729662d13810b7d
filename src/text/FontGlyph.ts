import { as3 } from '../kernel/class';
import type { GlyphInfo } from '../kernel/codec/CPPFont';
import { GlyphForms } from './glyphs/GlyphForms';

/** What a face has for a character. Measures are in font units, ascent and descent away from the baseline. */
export class FontGlyph {
  static {
    as3(this, 'flash.__native.text::FontGlyph');
  }

  /** The empty margin around every drawn glyph, in pixels. */
  static readonly _GLYPH_BORDER_SIZE: uint = 2;

  /** False for characters that the face lacks. They are as wide as its sign for those, and never drawn. */
  readonly _found: boolean;
  readonly _charCode: uint;
  readonly _glyphIndex: uint;
  readonly _advanceWidth: int;
  readonly _leftSideBearing: int;
  readonly _ascent: int;
  readonly _descent: int;
  readonly _scales = new GlyphForms();

  constructor(code: uint, { found, index, advanceWidth, leftSideBearing, y1, y2 }: GlyphInfo, advanceWidthMax: int) {
    this._found = found;
    this._charCode = code;
    this._glyphIndex = index;
    this._advanceWidth = advanceWidthMax > 0 ? Math.min(advanceWidth, advanceWidthMax) : advanceWidth;
    this._leftSideBearing = leftSideBearing;
    this._ascent = -y1;
    this._descent = y2;
  }

  /** A space, for one. */
  get isBlank(): boolean {
    return this._ascent + this._descent === 0;
  }
}
