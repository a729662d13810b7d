import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { drawInto, popResult } from './filterBitmaps';

/**
 * Draws for a public filter, with the settings that this had when it was first used.
 *
 * `matrix` is the stage's, which scales what filters measure in pixels, so that a shadow looks alike on all screens; null draws for bitmaps.
 */
export abstract class WBitmapFilter<S extends object = object> {
  static {
    as3(this, 'flash.__native.filters::WBitmapFilter');
  }

  /** Neighbouring pixels of the source are mixed. */
  __smoothing: boolean = false;
  /** The result doesn't depend on the source. */
  __replaceContent: boolean = false;

  constructor(public settings: S) {}

  /** Grows the rectangle from the source's content to what the result covers. */
  __bounds(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    return rect;
  }

  /** Grows it to as much of the source as the result needs. */
  __boundsDraw(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    return this.__bounds(rect, matrix);
  }

  /** The filter changes nothing. */
  __isIdentical(): boolean {
    return false;
  }

  /** The filtered source, as a new bitmap of its size. `rect` is where the source has content; null for everywhere. */
  __apply(
    ctx: WebGLContext2D,
    source: BitmapData,
    pooled: boolean,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): SystemBitmapData {
    const result = popResult(source, pooled);
    drawInto(result, () => {
      const usesProgram = this.__setup(ctx, source, 0, matrix, rect);
      ctx.drawImage(source, false, this.__smoothing, usesProgram);
    });
    return result;
  }

  /** Sets the program and its constants for the draw that follows. False draws a plain copy. */
  __setup(ctx: WebGLContext2D, source: BitmapData, pass: int, matrix: Matrix | null, rect: Rectangle | null): boolean {
    return false;
  }
}
