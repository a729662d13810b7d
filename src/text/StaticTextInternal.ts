import { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import {
  DRAWABLE_CONTENT,
  DRAWABLE_PREDRAWN,
  NEVER,
  SCOPE_NO_COUNTERS,
  SCOPE_RESOURCES,
} from '../display/internal/bits';
import { DisplayObjectInternal } from '../display/internal/DisplayObjectInternal';
import { expandBy } from '../display/internal/expandBy';
import type { Place } from '../display/internal/Place';
import type { Stage } from '../display/Stage';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import type { ElementFormat } from './engine/ElementFormat';
import { FontManager } from './FontManager';
import { noteStage } from './glyphs/noteStage';

/** A character with the place of its pen, in the text's space. */
export interface StaticTextGlyph {
  readonly elementFormat: ElementFormat;
  readonly charCode: uint;
  readonly x: number;
  readonly y: number;
}

/** Draws a text of a movie, glyph by glyph. Everywhere else the text counts as the box that the movie gives it. */
export class StaticTextInternal extends DisplayObjectInternal {
  static {
    as3(this, 'flash.__native.format.swf.instance::StaticTextInternal', { fields: { __keepsContext: true } });
  }

  __text: string | null = null;
  __bounds: Rectangle | null = null;
  __glyphs: readonly StaticTextGlyph[] | null = null;

  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    const flags = this.__processScopeFlags(scope);
    const { __glyphs: glyphs } = this;
    let hasLarge = false;
    if (glyphs?.length) {
      if (!(this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_CONTENT))) this.__updateDrawable(DRAWABLE_CONTENT);
      if ((flags & ~SCOPE_NO_COUNTERS) < SCOPE_RESOURCES && this.__drawable & DRAWABLE_CONTENT) {
        const world = this.__getWorldTransform();
        for (const { elementFormat, charCode } of glyphs)
          if (FontManager.predrawElement(elementFormat, charCode, world)) hasLarge = true;
      }
    }
    this.__rest(scope, maskMode);
    if (hasLarge) this.__restsFrom = NEVER;
    return this.__finish(ctx, flags, maskMode);
  }

  override __drawContent(ctx: WebGLContext2D, animated: boolean): void {
    if (this.__drawable & DRAWABLE_CONTENT) this.__drawGlyphs(ctx, animated, this.__getRenderTransform(), this.__place);
  }

  private __drawGlyphs(ctx: WebGLContext2D, smoothing: boolean, matrix: Matrix, place: Place | null): void {
    for (const { elementFormat, charCode, x, y } of this.__glyphs ?? [])
      FontManager.drawElement(ctx, smoothing, elementFormat, charCode, x, y, matrix, place);
  }

  override __drawMaskShape(target: BitmapData, x: number, y: number): void {
    const matrix = Matrix.__pool.get().__copyFrom(this.__getRenderTransform()).__translate(-x, -y);
    const ctx = target.__drawingToTextureStart();
    if (ctx) this.__drawGlyphs(ctx, false, matrix, null);
    target.__drawingToTextureStop();
    Matrix.__pool.release(matrix);
  }

  override __isContentHit(x: number, y: number, shapeFlag: boolean): boolean {
    const render = this.__getRenderTransform();
    return !!this.__bounds?.__contains(render.__transformInverseX(x, y), render.__transformInverseY(x, y));
  }

  override __getBounds(out: Rectangle, matrix: Matrix | null): void {
    if (this.__bounds) expandBy(out, this.__bounds, matrix);
  }

  override __setStageChildren(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    super.__setStageChildren(stage, stageInternal, suppress);
    noteStage(this.__external, stage);
  }
}
