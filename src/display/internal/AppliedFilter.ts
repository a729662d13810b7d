import type { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';

/**
 * What display objects need of a bitmap filter. It measures in pixels of the stage; `stageMatrix` maps these to the canvas, and is
 * null for objects that are drawn elsewhere.
 */
export interface AppliedFilter {
  /** The filter exists by name only. */
  readonly __notImplemented: boolean;
  clone(): AppliedFilter;
  /** Equal for equal settings. */
  __getHash(): unknown;
  /** True for settings that change nothing. */
  __isIdentical?(): boolean;
  __init(ctx: WebGLContext2D): void;
  /** A new bitmap with the filter applied. */
  __apply(
    ctx: WebGLContext2D,
    source: SystemBitmapData,
    moreFollow: boolean,
    stageMatrix: Matrix | null,
    rect: Rectangle,
  ): SystemBitmapData;
  /** Grows the rectangle by as far as the filter reaches. */
  __bounds(rect: Rectangle, stageMatrix: Matrix | null): void;
}
