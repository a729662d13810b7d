/*
 * Draws a text line's glyph clusters, and answers hit tests, mask tests and bounds for it. A frame
 * comes in two steps: predraw hands the line's world matrix to each cluster, and drawing then puts
 * out the glyphs before the container paints the children. Questions of geometry are settled by
 * the line's `_bounds` box together with what the children answer. The clusters, the box and the
 * mirror regions all stay on the `TextLine`; nothing is stored twice here.
 */
import { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { DisplayObject } from '../../display/DisplayObject';
import {
  DRAWABLE_CONTENT,
  DRAWABLE_PREDRAWN,
  NEVER,
  SCOPE_NO_COUNTERS,
  SCOPE_RESOURCES,
} from '../../display/internal/bits';
import { DisplayObjectContainerInternal } from '../../display/internal/DisplayObjectContainerInternal';
import type { DisplayObjectInternal } from '../../display/internal/DisplayObjectInternal';
import { expandBy } from '../../display/internal/expandBy';
import type { Place } from '../../display/internal/Place';
import type { Stage } from '../../display/Stage';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { noteStage } from '../glyphs/noteStage';
import type { TextLine } from './TextLine';

/** Draws the glyphs of a line below its pictures. For the mouse, for masks and bounds the line is its box. */
export class TextLineInternal extends DisplayObjectContainerInternal {
  static {
    as3(this, 'flash.__native.text.engine::TextLineInternal');
  }

  declare readonly __external: TextLine;

  // --- Drawing -------------------------------------------------------------------------------------------------------

  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    const flags = this.__processScopeFlags(scope);
    const { _clusters: clusters } = this.__external;
    let hasLarge = false;
    if (clusters.length) {
      // An empty line doesn't get here, so it is not marked as having content of its own.
      if (!(this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_CONTENT))) this.__updateDrawable(DRAWABLE_CONTENT);
      // SCOPE_NO_COUNTERS is masked out first, so that this bit alone can't lift the flags over
      // the limit.
      if ((flags & ~SCOPE_NO_COUNTERS) < SCOPE_RESOURCES && this.__drawable & DRAWABLE_CONTENT) {
        const matrix = this.__external.__lineWorldTransform();
        // There is no early way out: the clusters after a large one have to be predrawn, too.
        for (const cluster of clusters) if (cluster.__predraw(matrix)) hasLarge = true;
      }
    }
    const needsRedraw = super.__predraw(ctx, scope, maskMode);
    // Set after the container's own predraw, so that nothing done there to `__restsFrom` can
    // replace NEVER.
    if (hasLarge) this.__restsFrom = NEVER;
    return needsRedraw;
  }

  override __drawContent(ctx: WebGLContext2D, animated: boolean): void {
    this.__drawGlyphs(ctx, animated, 0, 0, this.__place);
    super.__drawContent(ctx, animated);
  }

  /** Moved to the left and up by `x` and `y` pixels. */
  private __drawGlyphs(ctx: WebGLContext2D, smoothing: boolean, x: number, y: number, place: Place | null): void {
    const line = this.__external;
    const matrix = Matrix.__pool.get().__copyFrom(line._lineRotationTransform);
    // Line coordinates are turned by the line's rotation first and then brought to render space.
    // The shift comes last, so `x` and `y` count in target pixels: with `x` = 10, a glyph at 25
    // lands at 15.
    matrix.__concat(this.__getRenderTransform()).__translate(-x, -y);
    for (const cluster of line._clusters) cluster.__draw(ctx, smoothing, matrix, place);
    // The matrix goes back only after the last cluster, since all of them draw with the same one.
    Matrix.__pool.release(matrix);
  }

  override __drawMaskShape(target: BitmapData, x: number, y: number): void {
    const ctx = target.__drawingToTextureStart();
    // Without a context the glyphs are left out, but the stop call and the container's part still
    // run.
    if (ctx) this.__drawGlyphs(ctx, false, x, y, null);
    target.__drawingToTextureStop();
    super.__drawMaskShape(target, x, y);
  }

  // --- Hit tests and bounds ------------------------------------------------------------------------------------------

  override __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    // With the mouse off for both the line and its children, a hit is still answered with true,
    // but nobody is listed as its target.
    const targets = interactiveOnly && !this._mouseEnabled && !this._mouseChildren ? null : hits;
    if (!this.__isHitPossible(x, y, owner)) return false;
    // Children come before the box, so a button on the line wins over the line.
    if (this.__hitTestChildren(x, y, shapeFlag, targets, interactiveOnly, owner)) return true;
    if (!this.__hitTestMirrors(x, y)) return false;
    if (targets && (!interactiveOnly || this._mouseEnabled)) targets.push(owner.__external);
    return true;
  }

  /** Buttons and input fields within the line are targets. For all other pictures the line is, so that mirrors hear of them. */
  __hitTestChildren(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    // The list may hold hits from before this call. Those below `start` must stay.
    const start = hits?.length ?? 0;
    if (!this.__hitTestContent(x, y, shapeFlag, hits, interactiveOnly, owner)) return false;
    if (!hits) return true;
    // Works down from the end until an interactive object is last. With `start` = 2 and two plain
    // pictures added, the list shrinks from 4 back to 2 and the answer is false, which leaves the
    // decision to the box.
    while (hits.length > start && !hits[hits.length - 1]!.__internal.__isInteractiveStrict()) hits.pop();
    return hits.length > start;
  }

  /** Whether the point lies in the line's box. */
  __hitTestMirrors(x: number, y: number): boolean {
    const render = this.__getRenderTransform();
    // `_bounds` has been rotated already, so only the render transform is undone here, not the
    // line's rotation.
    return this.__external._bounds.__contains(render.__transformInverseX(x, y), render.__transformInverseY(x, y));
  }

  override __hitTestMask(x: number, y: number): boolean {
    return super.__hitTestMask(x, y) || this.__hitTestMirrors(x, y);
  }

  override __getBounds(out: Rectangle, matrix: Matrix | null): void {
    expandBy(out, this.__external._bounds, matrix);
    super.__getBounds(out, matrix);
  }

  override __getBounds__visible(out: Rectangle, matrix: Matrix | null): void {
    expandBy(out, this.__external._bounds, matrix);
    super.__getBounds__visible(out, matrix);
  }

  // --- Stage ---------------------------------------------------------------------------------------------------------

  override __setStageChildren(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    super.__setStageChildren(stage, stageInternal, suppress);
    noteStage(this.__external, stage);
    // Runs over a copy, because a mirror's listener may run within the call and change the list.
    for (const region of this.__external._mirrorRegions.slice())
      region.__broadcastSetStage(stage, stageInternal, suppress);
  }
}
