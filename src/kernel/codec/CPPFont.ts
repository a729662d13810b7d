import { ModuleCPP, type Address } from './ModuleCPP';

export interface GlyphInfo {
  /** The face has a glyph for the code. */
  found: boolean;
  index: uint;
  advanceWidth: int;
  leftSideBearing: int;
  /** Top and bottom in font units, y growing downwards. */
  y1: int;
  y2: int;
}

/** A glyph's box in whole pixels from the pen, y growing downwards. */
export interface GlyphBounds {
  x1: int;
  y1: int;
  x2: int;
  y2: int;
}

/**
 * A TrueType face. Its fields are in font units as the file's tables give them (`typoDescent` and `underlinePos` are negative
 * below the baseline), and 0 when `load` found no TrueType file.
 */
export class CPPFont {
  numGlyphs = 0;
  unitsPerEm = 0;
  usWinAscent = 0;
  usWinDescent = 0;
  advanceWidthMax = 0;
  typoAscent = 0;
  typoDescent = 0;
  typoLineGap = 0;
  underlinePos = 0;
  underlineThickness = 0;
  underlinePosYMin = 0;
  underlinePosYMax = 0;
  ySubscriptYSize = 0;
  ySubscriptYOffset = 0;
  ySuperscriptYSize = 0;
  ySuperscriptYOffset = 0;
  yStrikeoutSize = 0;
  yStrikeoutPosition = 0;

  private face: Address = 0;

  constructor(readonly fontId: number) {}

  /** Reads the face from a block of the module's memory, which must stay until `delete`. */
  load(file: Address): void {
    this.delete();
    const { __instance } = ModuleCPP;
    this.face = __instance.exports.fontLoad(file);
    [
      this.numGlyphs,
      this.unitsPerEm,
      this.usWinAscent,
      this.usWinDescent,
      this.advanceWidthMax,
      this.typoAscent,
      this.typoDescent,
      this.typoLineGap,
      this.underlinePos,
      this.underlineThickness,
      this.underlinePosYMin,
      this.underlinePosYMax,
      this.ySubscriptYSize,
      this.ySubscriptYOffset,
      this.ySuperscriptYSize,
      this.ySuperscriptYOffset,
      this.yStrikeoutSize,
      this.yStrikeoutPosition,
    ] = this.face ? __instance.results(18) : Array<number>(18).fill(0);
  }

  getGlyph(code: uint): GlyphInfo {
    const { __instance } = ModuleCPP;
    const found = this.face !== 0 && __instance.exports.fontGlyph(this.face, code) !== 0;
    const [index, advanceWidth, leftSideBearing, y1, y2] = this.face ? __instance.results(5) : [0, 0, 0, 0, 0];
    return { found, index, advanceWidth, leftSideBearing, y1, y2 };
  }

  /** The kerning between two glyphs, by their indexes. */
  kernAdvance(left: uint, right: uint): int {
    return this.face && ModuleCPP.__instance.exports.fontKern(this.face, left, right);
  }

  /** The box of a glyph under a matrix from font units to pixels. */
  getGlyphScaleMatrix(index: uint, a: number, b: number, c: number, d: number): GlyphBounds {
    const { __instance } = ModuleCPP;
    if (!this.face) return { x1: 0, y1: 0, x2: 0, y2: 0 };
    __instance.exports.fontBox(this.face, index, a, b, c, d);
    const [x1, y1, x2, y2] = __instance.results(4);
    return { x1, y1, x2, y2 };
  }

  /**
   * Draws a glyph into a block of at least width × height × 4 bytes: white, with its coverage as premultiplied alpha, and the corner
   * of its box at (border, border). Answers the picture's address, or 0 when the block is too small.
   */
  renderGlyphMatrix(
    target: Address,
    index: uint,
    a: number,
    b: number,
    c: number,
    d: number,
    width: uint,
    height: uint,
    border: uint,
  ): Address {
    if (!this.face) return 0;
    return ModuleCPP.__instance.exports.fontRender(target, this.face, index, a, b, c, d, width, height, border) >>> 0;
  }

  delete(): void {
    if (this.face) ModuleCPP.__instance.exports.fontDelete(this.face);
    this.face = 0;
  }
}
