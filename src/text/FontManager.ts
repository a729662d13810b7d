import { ColorTransform } from '../core/geom/ColorTransform';
import type { Matrix } from '../core/geom/Matrix';
import { Rectangle } from '../core/geom/Rectangle';
import type { Place } from '../display/internal/Place';
import { as3 } from '../kernel/class';
import { PAINTED } from '../render2d/gl/QuadPage';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import type { ElementFormat } from './engine/ElementFormat';
import type { FontInstance } from './FontInstance';
import { FontGlyph } from './FontGlyph';
import { FontAtlas } from './glyphs/FontAtlas';
import type { FontGlyphScale } from './glyphs/FontGlyphScale';
import { GlyphStore } from './glyphs/GlyphStore';
import { alignY } from './pixelGrid';
import { TextFormatManager } from './TextFormatManager';
import type { TextLine } from './TextLine';
import type { TextRange } from './TextRange';

const BORDER = FontGlyph._GLYPH_BORDER_SIZE;
/** The letters of a selected text, and what lies behind them. */
const SELECTED = 0xffffff;
const SELECTION = 0x000000;

/**
 * Measures texts and draws them. Whoever shows a text names its glyphs in the first pass of a frame (`predraw…`) and draws them in
 * the second, under the same world matrix.
 */
export class FontManager extends GlyphStore {
  static {
    as3(this, 'flash.__native.text::FontManager');
  }

  // Of the glyph that is being drawn.
  static readonly _glyphRegion = new Rectangle();
  static readonly _glyphColorTransform = new ColorTransform(0, 0, 0, 1);

  // --- First pass ----------------------------------------------------------------------------------------------------
  // Both answer whether there are large glyphs, which the text must name again in every frame.

  static predrawTextRange({ _format, _start, _end }: TextRange, text: string, world: Matrix): boolean {
    const face = this._fonts[_format.__fontID()];
    if (!face) return false;
    const scale = face.getScale(Math.trunc(_format._size!));
    let isLarge = false;
    for (let i = _start; i < _end; i++) if (this.__predraw(face, text.charCodeAt(i), scale, world)) isLarge = true;
    return isLarge;
  }

  static predrawElement(format: ElementFormat, code: uint, world: Matrix): boolean {
    const face = this._fonts[format.__fontID()];
    return !!face && this.__predraw(face, code, face.getScale(Math.trunc(format.fontSize)), world);
  }

  private static __predraw(face: FontInstance, code: uint, scale: number, world: Matrix): boolean {
    const glyph = face.getGlyph(code);
    if (!glyph._found) return false;
    const form = face.getGlyphTransform(glyph, scale, world) ?? face.getNewGlyphTransform(glyph, scale, world);
    this.predrawGlyph(face, glyph, form);
    return Math.max(form._width, form._height) >= FontAtlas._DEFAULT_FONT_ATLAS_MAX_ENTRY_WH;
  }

  // --- Second pass ---------------------------------------------------------------------------------------------------

  /**
   * Draws a run with its baseline at `y` and its line at `x`. With `clip` the text ends at the field's sides, if the field stands
   * upright. The selection goes from `selectionBegin` to before `selectionEnd`. Without other changes the glyphs follow `place`.
   */
  static drawTextRange(
    ctx: WebGLContext2D,
    smoothing: boolean,
    line: TextLine,
    run: TextRange,
    text: string,
    world: Matrix,
    width: number,
    height: number,
    x: number,
    y: number,
    selectionBegin: int = 0,
    selectionEnd: int = 0,
    clip: boolean = true,
    place: Place | null = null,
  ): void {
    const { _format: format, _start, _end } = run;
    this.renderGlyphs();
    const face = this._fonts[format.__fontID()];
    if (!face) return;
    const scale = face.getScale(Math.trunc(format._size!));
    const spacing = format._letterSpacing ?? 0;
    const color = format._color!;
    const isClipped = clip && world.b * world.c === 0 && world.a >= 0 && world.d >= 0;
    const right = isClipped ? width - TextFormatManager._GUTTER : Infinity;
    const left = isClipped ? 0 : -Infinity;
    const pixels = world.__getAbsoluteScaleX();
    // Between the sides is room for nothing, until the text is scaled.
    if (pixels === 0) ctx.__render2D.leaveOut();
    let pen = x + run._posX;
    for (let i = _start; i < _end; i++) {
      const glyph = face.getGlyph(text.charCodeAt(i));
      const form = glyph._found ? face.getGlyphTransform(glyph, scale, world) : null;
      if (isMissing(glyph, form)) ctx.__render2D.leaveOut();
      if (!form?.hasPicture()) continue;
      const advance = glyph._advanceWidth * scale;
      const isSelected = i >= selectionBegin && i < selectionEnd;
      if (isSelected)
        ctx.drawRect(pen, y - line._ascent, advance + spacing, line._ascent + line._descent, SELECTION, true);
      if (this.__takeRegion(form, (left - pen) * pixels, (right - pen) * pixels))
        this.__drawGlyph(
          ctx,
          smoothing,
          form,
          world,
          pen,
          y,
          isSelected ? SELECTED : color,
          (color >>> 24) / 255,
          place,
        );
      pen += advance + spacing;
      if (i + 1 < _end) pen += face.getKernAdvance(glyph, face.getGlyph(text.charCodeAt(i + 1))) * scale;
    }
    if (format._underline) {
      const top = alignY(y + face._underlinePos * scale, world);
      ctx.drawRect(x + run._posX, top, run._width, 1 / pixels, format.color, smoothing);
    }
  }

  static drawElement(
    ctx: WebGLContext2D,
    smoothing: boolean,
    format: ElementFormat,
    code: uint,
    x: number,
    y: number,
    world: Matrix,
    place: Place | null = null,
  ): void {
    this.renderGlyphs();
    const face = this._fonts[format.__fontID()];
    if (!face) return;
    const glyph = face.getGlyph(code);
    const form = face.getGlyphTransform(glyph, face.getScale(Math.trunc(format.fontSize)), world);
    if (isMissing(glyph, form)) ctx.__render2D.leaveOut();
    if (form?.hasPicture() && this.__takeRegion(form, -Infinity, Infinity))
      this.__drawGlyph(ctx, smoothing, form, world, x, y, format.color, format.alpha, place);
  }

  /**
   * Finds the part of a glyph's picture that lies between `left` and `right`, which count in pixels from the pen. False if there is
   * none.
   */
  private static __takeRegion(form: FontGlyphScale, left: number, right: number): boolean {
    const slot = form._aEntry;
    if (!slot) return false;
    const { _pivotX, _enlarged } = form;
    const cutLeft = Math.max(0, left / _enlarged + _pivotX);
    const end = Math.min(form._width - 2 * BORDER, right / _enlarged + _pivotX);
    this._glyphRegion.__setTo(
      slot._posX + BORDER + cutLeft,
      slot._posY + BORDER,
      end - cutLeft,
      form._height - 2 * BORDER,
    );
    return end > cutLeft;
  }

  /** Draws the region, the pen being at (x, y) under the world matrix. */
  private static __drawGlyph(
    ctx: WebGLContext2D,
    smoothing: boolean,
    { _aEntry, _pivotX, _pivotY, _enlarged }: FontGlyphScale,
    { a, b, c, d, tx, ty }: Matrix,
    x: number,
    y: number,
    color: uint,
    alpha: number,
    place: Place | null,
  ): void {
    const region = this._glyphRegion;
    const tint = this._glyphColorTransform;
    tint.color = color;
    tint.alphaMultiplier = alpha;
    const cut = region.x - _aEntry!._posX - BORDER;
    ctx.save().colorTransform(tint);
    ctx.setTransform(
      _enlarged,
      0,
      0,
      _enlarged,
      a * x + c * y + tx + (cut - _pivotX) * _enlarged,
      b * x + d * y + ty - _pivotY * _enlarged,
    );
    ctx.drawImage(this._atlases[_aEntry!._aIndex]!._sysBitmapData!, false, smoothing || _enlarged > 1, false, region);
    if (place) ctx.__render2D.follow(place, PAINTED);
    ctx.restore();
  }
}

/** The text is too small or too flat to be seen, which may change when it moves. */
const isMissing = (glyph: FontGlyph, form: FontGlyphScale | null): boolean => !glyph.isBlank && !form?._aEntry;
