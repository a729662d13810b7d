import type { Matrix } from '../core/geom/Matrix';
import { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { ASM } from '../kernel/codec/ASM';
import { ASMMemOwner } from '../kernel/codec/ASMMemOwner';
import { CPPFont } from '../kernel/codec/CPPFont';
import { ModuleCPP, type Address } from '../kernel/codec/ModuleCPP';
import { Error } from '../kernel/errors';
import { trace } from '../kernel/log';
import { FontMetrics } from './engine/FontMetrics';
import { FontGlyph } from './FontGlyph';
import { FontGlyphScale } from './glyphs/FontGlyphScale';

const SPACE = 32;
const NO_BREAK_SPACE = 160;
const TAB = 9;
/** Longest side of a glyph's picture. */
const MAX_SIDE = 1024;

/**
 * A loaded TrueType face. Its measures are in font units, `_unitsPerEm` to the font size, and count away from the baseline;
 * what its methods answer for a size is in pixels.
 */
export class FontInstance {
  static {
    as3(this, 'flash.__native.text::FontInstance');
  }

  /** The name under which the face is registered. */
  readonly _fontName: string;
  readonly _fontID: int;
  readonly _cppFont: CPPFont;
  /** The file in the codec module's memory, where the module reads from it for as long as the face lives. */
  _cppFontRef: Address = 0;
  /** By UTF-16 code unit. */
  readonly _glyphs = new Map<uint, FontGlyph>();

  _numGlyphs: uint = 0;
  _unitsPerEm: uint = 0;
  /** Above and below the baseline, what a line takes. */
  _usWinAscent: int = 0;
  _usWinDescent: int = 0;
  _advanceWidthMax: int = 0;
  _typoAscent: int = 0;
  _typoDescent: int = 0;
  _typoLineGap: int = 0;
  /** The middle of the underline, and its edges. */
  _underlinePos: number = 0;
  _underlinePosYMin: int = 0;
  _underlinePosYMax: int = 0;
  _ySubscriptYSize: int = 0;
  _ySubscriptYOffset: int = 0;
  _ySuperscriptYSize: int = 0;
  _ySuperscriptYOffset: int = 0;
  _yStrikeoutSize: int = 0;
  _yStrikeoutPosition: int = 0;

  constructor(fontName: string, fontID: int) {
    this._fontName = fontName;
    this._fontID = fontID;
    this._cppFont = new ModuleCPP.CPPFont(fontID);
  }

  /** Throws, and holds nothing, when the file is damaged. */
  load(file: Uint8Array): void {
    const font = this._cppFont;
    this._cppFontRef = ASM.getBuffer(file.length, ASMMemOwner.OWNER_FONT);
    ModuleCPP.HEAPU8.set(file, this._cppFontRef);
    trace(`[font] load ${this._fontName} with id ${this._fontID}`);
    font.load(this._cppFontRef);
    if (font.unitsPerEm === 0) {
      this.unload();
      throw new Error(`The ${file.length} bytes of the font are no TrueType file.`);
    }
    this._numGlyphs = font.numGlyphs;
    this._unitsPerEm = font.unitsPerEm;
    this._usWinAscent = font.usWinAscent;
    this._usWinDescent = font.usWinDescent;
    this._advanceWidthMax = font.advanceWidthMax;
    this._typoAscent = font.typoAscent;
    this._typoDescent = -font.typoDescent;
    this._typoLineGap = font.typoLineGap;
    this._ySubscriptYSize = font.ySubscriptYSize;
    this._ySubscriptYOffset = font.ySubscriptYOffset;
    this._ySuperscriptYSize = font.ySuperscriptYSize;
    this._ySuperscriptYOffset = font.ySuperscriptYOffset;
    this._yStrikeoutSize = font.yStrikeoutSize;
    this._yStrikeoutPosition = font.yStrikeoutPosition;
    const { underlinePos, underlineThickness } = font;
    if (underlineThickness === 0) {
      this._underlinePosYMin = font.underlinePosYMin;
      this._underlinePosYMax = font.underlinePosYMax;
      this._underlinePos = (font.underlinePosYMin + font.underlinePosYMax) / 2;
    } else {
      this._underlinePosYMin = -underlinePos - underlineThickness;
      this._underlinePosYMax = -underlinePos;
      this._underlinePos = Math.trunc(-underlinePos - underlineThickness / 2);
    }
  }

  unload(): void {
    this._cppFont.delete();
    if (this._cppFontRef === 0) return;
    trace(`[font] unload ${this._fontName} with id ${this._fontID}`);
    ASM.freeBuffer(this._cppFontRef);
    this._cppFontRef = 0;
  }

  /** Gives lines another height, in font units. */
  setParams(ascent: int, descent: int): void {
    this._usWinAscent = ascent;
    this._usWinDescent = descent;
  }

  /** Pixels to a font unit. */
  getScale(size: number): number {
    return size / this._unitsPerEm;
  }

  /** Font units to a pixel. */
  pixelSizeInPoints(size: number): number {
    return this._unitsPerEm / size;
  }

  /** The width of the characters from `start` to before `end`; without an end, to the last. */
  textWidth(size: number, text: string, start: int = 0, end: int = -1): number {
    const stop = end < 0 ? text.length : Math.min(end, text.length);
    let width = 0;
    let previous: FontGlyph | undefined;
    for (let i = start; i < stop; i++) {
      const glyph = this.getGlyph(text.charCodeAt(i));
      if (previous) width += this.getKernAdvance(previous, glyph);
      width += glyph._advanceWidth;
      previous = glyph;
    }
    return width * this.getScale(size);
  }

  textHeight(size: number): number {
    return (this._usWinAscent + this._usWinDescent) * this.getScale(size);
  }

  textAscent(size: number): number {
    return this._usWinAscent * this.getScale(size);
  }

  textDescent(size: number): number {
    return this._usWinDescent * this.getScale(size);
  }

  textTypoAscent(size: number): number {
    return this._typoAscent * this.getScale(size);
  }

  textTypoDescent(size: number): number {
    return this._typoDescent * this.getScale(size);
  }

  getFontMetrics(size: number): FontMetrics {
    const scale = this.getScale(size);
    const ascent = this.textTypoAscent(size);
    const height = ascent + this.textTypoDescent(size);
    return new FontMetrics(
      new Rectangle(0, -ascent, height, height),
      -this._yStrikeoutPosition * scale,
      this._yStrikeoutSize * scale,
      this._underlinePosYMin * scale,
      (this._underlinePosYMax - this._underlinePosYMin) * scale,
      this._ySubscriptYOffset / this._unitsPerEm,
      this._ySubscriptYSize / this._unitsPerEm,
      -this._ySuperscriptYOffset / this._unitsPerEm,
      this._ySuperscriptYSize / this._unitsPerEm,
      this._typoLineGap * scale,
    );
  }

  /** What to add between two glyphs, in font units. */
  getKernAdvance(left: FontGlyph, right: FontGlyph): int {
    return left._found && right._found ? this._cppFont.kernAdvance(left._glyphIndex, right._glyphIndex) : 0;
  }

  loadGlyph(code: uint): FontGlyph {
    const glyph = new FontGlyph(code, this._cppFont.getGlyph(code), this._advanceWidthMax);
    this._glyphs.set(code, glyph);
    return glyph;
  }

  getGlyph(code: uint): FontGlyph {
    const glyph = this._glyphs.get(code) ?? this.loadGlyph(code);
    return glyph._found || (code !== NO_BREAK_SPACE && code !== TAB) ? glyph : this.getGlyph(SPACE);
  }

  /** What turns a factor of a world matrix into quarters of a pixel for an em. Rounding errors must not cost a whole quarter. */
  private __quarters(scale: number): number {
    return 4 * this._unitsPerEm * scale * (1 + 1e-9);
  }

  /** The form of a glyph under a world matrix, if it exists. `scale` is that of the font size. */
  getGlyphTransform(glyph: FontGlyph, scale: number, { a, b, c, d }: Matrix): FontGlyphScale | null {
    const quarters = this.__quarters(scale);
    return glyph._scales.get((a * quarters) | 0, (b * quarters) | 0, (c * quarters) | 0, (d * quarters) | 0);
  }

  getNewGlyphTransform(glyph: FontGlyph, scale: number, { a, b, c, d }: Matrix): FontGlyphScale {
    const quarters = this.__quarters(scale);
    const form = new FontGlyphScale((a * quarters) | 0, (b * quarters) | 0, (c * quarters) | 0, (d * quarters) | 0);
    this.__measureForm(glyph, form);
    glyph._scales.add(form);
    return form;
  }

  private __measureForm(glyph: FontGlyph, form: FontGlyphScale): void {
    const { _a, _b, _c, _d, _matrix: m } = form;
    const unit = 1 / (4 * this._unitsPerEm * form._enlarged);
    m.__setTo(_a * unit, _b * unit, _c * unit, _d * unit, 0, 0);
    const { x1, y1, x2, y2 } = this._cppFont.getGlyphScaleMatrix(glyph._glyphIndex, m.a, m.b, m.c, m.d);
    const border = 2 * FontGlyph._GLYPH_BORDER_SIZE;
    form._width = x2 - x1 + border;
    form._height = y2 - y1 + border;
    form._pivotX = -x1;
    form._pivotY = -y1;
    if (Math.max(form._width, form._height) > MAX_SIDE) {
      form._enlarged *= 2;
      this.__measureForm(glyph, form);
    }
    // Spaces have no picture and need none.
    if (x1 === x2 || y1 === y2) form._state = FontGlyphScale._STATE_IN_ATLAS;
  }

  /**
   * Draws a glyph into a block of the codec module's memory: 4 bytes for each pixel, of which the last is its coverage. Answers the
   * picture's address, or 0 when the block is too small for it.
   */
  renderGlyphToCppBuffer(buffer: Address, bufferSize: uint, glyph: FontGlyph, form: FontGlyphScale): Address {
    const { a, b, c, d } = form._matrix;
    const border = FontGlyph._GLYPH_BORDER_SIZE;
    return this._cppFont.renderGlyphMatrix(buffer, glyph._glyphIndex, a, b, c, d, form._width, form._height, border);
  }
}
