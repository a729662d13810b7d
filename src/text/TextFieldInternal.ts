/*
 * Draws a text field in two passes and answers hit tests and bounds from its rectangle. The first
 * pass brings the layout up to date, decides whether there is anything to draw and hands the runs
 * to the font manager; the second paints background, lines, caret and border, in that order. Mask
 * shapes go through the same painting routine, but with a matrix of their own and no place. The
 * layout is lazy and lives in the field, so `__format` has to run before lines, sizes or the
 * rectangle are read.
 */
import { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import type { DisplayObject } from '../display/DisplayObject';
import { InteractiveObjectInternal } from '../display/InteractiveObjectInternal';
import {
  DRAWABLE_CONTENT,
  DRAWABLE_PREDRAWN,
  NEVER,
  SCOPE_NO_COUNTERS,
  SCOPE_RESOURCES,
} from '../display/internal/bits';
import type { DisplayObjectInternal } from '../display/internal/DisplayObjectInternal';
import { expandBy } from '../display/internal/expandBy';
import type { Place } from '../display/internal/Place';
import type { Stage } from '../display/Stage';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { FontManager } from './FontManager';
import { noteStage } from './glyphs/noteStage';
import { alignX, alignY } from './pixelGrid';
import type { TextField } from './TextField';
import type { TextLine } from './TextLine';

/** Draws a text field. For the mouse, for masks and bounds the field is its box, whatever stands in it. */
export class TextFieldInternal extends InteractiveObjectInternal {
  static {
    as3(this, 'flash.__native.text::TextFieldInternal', { fields: { __keepsContext: true } });
  }

  /**
   * Only narrows the type. Without `declare`, a class field could be initialised here and
   * overwrite what the base constructor stored.
   */
  declare readonly __external: TextField;

  // --- First pass ----------------------------------------------------------------------------------------------------

  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    const flags = this.__processScopeFlags(scope);
    this.__external.__format();
    // A content change sets `__drawable` to 0, so the search through the runs is repeated only
    // after such a change or while nothing drawable was found. It reads `_lines`, hence the layout
    // before it.
    if (!(this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_CONTENT)) && this.__hasContent())
      this.__updateDrawable(DRAWABLE_CONTENT);
    const isShown = (flags & ~SCOPE_NO_COUNTERS) < SCOPE_RESOURCES && (this.__drawable & DRAWABLE_CONTENT) !== 0;
    const hasLarge = isShown && this.__predrawGlyphs();
    this.__rest(scope, maskMode);
    // Comes after `__rest`, so that NEVER is the value that stands.
    if (hasLarge) this.__restsFrom = NEVER;
    return this.__finish(ctx, flags, maskMode);
  }

  /**
   * The length of a run doesn't matter: an empty one counts too if its format finds a font.
   */
  private __hasContent(): boolean {
    const { _background, _border, _lines } = this.__external;
    return _background || _border || _lines.some(line => line._ranges.some(run => run._format.__isDrawable()));
  }

  private __predrawGlyphs(): boolean {
    const { _lines, __shownText: text } = this.__external;
    const world = this.__getWorldTransform();
    let hasLarge = false;
    // No early exit at the first large run, because every run has to reach the font manager,
    // including those scrolled out of view.
    for (const { _ranges } of _lines)
      for (const run of _ranges) if (FontManager.predrawTextRange(run, text, world)) hasLarge = true;
    return hasLarge;
  }

  // --- Second pass ---------------------------------------------------------------------------------------------------

  override __drawContent(ctx: WebGLContext2D, animated: boolean): void {
    if (this.__drawable & DRAWABLE_CONTENT) this.__drawField(ctx, animated, this.__getRenderTransform(), this.__place);
  }

  /** The context already has the matrix. On the screen the glyphs follow `place`. */
  private __drawField(ctx: WebGLContext2D, smoothing: boolean, matrix: Matrix, place: Place | null): void {
    const field = this.__external;
    // Does nothing when the layout is current. The mask path relies on it, having made no layout
    // itself.
    field.__format();
    const { _width, _height, _lines, _scrollV } = field;
    const left = alignX(0, matrix);
    const top = alignY(0, matrix);
    // The difference of two aligned edges, so the right edge lands exactly where `_width` aligns.
    const width = alignX(_width, matrix) - left;
    const height = alignY(_height, matrix) - top;
    if (field._background) ctx.drawRect(left, top, width, height, field._backgroundColor, smoothing);
    const scrollX = field.__textFieldX();
    const scrollY = field.__textFieldY();
    for (let i = _scrollV - 1; i < _lines.length; i++) {
      const line = _lines[i]!;
      const y = line._posY - scrollY;
      // Lines are shown whole or not at all, but one is always there.
      const isInside = y - line._ascent >= 0 && y + line._descent <= _height;
      if (isInside || i === _scrollV - 1) this.__drawLine(ctx, smoothing, matrix, line, line._posX - scrollX, y, place);
    }
    // One screen pixel in the field's units: 0.5 at a scale of 2.
    const pixelX = 1 / matrix.__getAbsoluteScaleX();
    if (field._isTextInput && this.__isKeyboardFocused() && field._caretDraw)
      this.__drawCaret(ctx, smoothing, matrix, pixelX);
    if (!field._border) return;
    const pixelY = 1 / matrix.__getAbsoluteScaleY();
    ctx.drawFrame(left, top, width, height, field._borderColor, pixelX, pixelY, smoothing);
  }

  private __drawLine(
    ctx: WebGLContext2D,
    smoothing: boolean,
    matrix: Matrix,
    line: TextLine,
    x: number,
    y: number,
    place: Place | null,
  ): void {
    // A password's mask replaces each code unit by one star, so run and selection indices fit
    // `__shownText` as well.
    const { __shownText: text, _width, _height, _selectionBeginIndex, _selectionEndIndex } = this.__external;
    for (const run of line._ranges)
      FontManager.drawTextRange(
        ctx,
        smoothing,
        line,
        run,
        text,
        matrix,
        _width,
        _height,
        x,
        y,
        _selectionBeginIndex,
        _selectionEndIndex,
        true,
        place,
      );
  }

  /**
   * Drawn only while the selection is empty. `_caretRect` is used without subtracting the scroll
   * offsets, unlike the lines; its own width is ignored.
   */
  private __drawCaret(ctx: WebGLContext2D, smoothing: boolean, matrix: Matrix, width: number): void {
    const { _caretRect, _selectionBeginIndex, _selectionEndIndex, _defaultTextFormat } = this.__external;
    if (!_caretRect || _selectionBeginIndex !== _selectionEndIndex) return;
    const { x, y, height } = _caretRect;
    ctx.drawRect(alignX(x, matrix), y, width, height, _defaultTextFormat.color, smoothing);
  }

  /** Texts in the device's fonts mask nothing. */
  override __drawMaskShape(target: BitmapData, x: number, y: number): void {
    if (!this.__external._embedFonts) return;
    // Moves the point (x, y) to the target's origin: with x = 30, what was at 50 lands at 20. The
    // matrix is pooled, so it is released only after the drawing.
    const matrix = Matrix.__pool.get().__copyFrom(this.__getRenderTransform()).__translate(-x, -y);
    const ctx = target.__drawingToTextureStart()?.setTransformFromMatrix(matrix);
    if (ctx) this.__drawField(ctx, false, matrix, null);
    // Runs even if no context was obtained and nothing was drawn.
    target.__drawingToTextureStop();
    Matrix.__pool.release(matrix);
  }

  // --- Hit tests and bounds ------------------------------------------------------------------------------------------

  override __isInteractiveStrict(): boolean {
    return true;
  }

  override __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    if (!super.__hitTest(x, y, shapeFlag, hits, interactiveOnly, owner)) return false;
    // The field is a target itself.
    if (interactiveOnly) hits?.push(owner.__external);
    return true;
  }

  override __isContentHit(x: number, y: number, shapeFlag: boolean): boolean {
    // Must precede the transform: auto-sizing can move the field. Right-aligned, 100 wide with
    // text of 146, it grows to 150 and its `tx` drops by 50.
    this.__external.__format();
    const render = this.__getRenderTransform();
    return this.__external._rect.__contains(render.__transformInverseX(x, y), render.__transformInverseY(x, y));
  }

  override __getBounds(out: Rectangle, matrix: Matrix | null): void {
    // `_rect` is only rewritten by the layout, so after a change of size it would still be the old
    // one.
    this.__external.__format();
    expandBy(out, this.__external._rect, matrix);
  }

  // --- Stage ---------------------------------------------------------------------------------------------------------

  override __setStageChildren(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    super.__setStageChildren(stage, stageInternal, suppress);
    noteStage(this.__external, stage);
    if (stage) this.__external.__startTextInput();
    else this.__external.__stopTextInput();
  }
}
