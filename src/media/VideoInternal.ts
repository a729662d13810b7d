import type { Matrix } from '../core/geom/Matrix';
import { Rectangle } from '../core/geom/Rectangle';
import { DisplayObject } from '../display/DisplayObject';
import type { DisplayObjectStats } from '../display/DisplayObjectStats';
import {
  DIRTY_CONTENT,
  DRAWABLE_CONTENT,
  DRAWABLE_PREDRAWN,
  SCOPE_NO_COUNTERS,
  SCOPE_RESOURCES,
} from '../display/internal/bits';
import { DisplayObjectInternal } from '../display/internal/DisplayObjectInternal';
import { expandBy } from '../display/internal/expandBy';
import { isInPicture } from '../display/internal/isInPicture';
import { maskByBounds } from '../display/mask/maskRectangle';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { frame } from '../render2d/frame';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import type { Video } from './Video';

export class VideoInternal extends DisplayObjectInternal {
  static {
    as3(this, 'flash.__native.media::VideoInternal', { fields: { __keepsContext: true } });
  }

  declare readonly __external: Video;

  /** Only what can be seen is decoded. */
  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    const flags = this.__processScopeFlags(scope);
    const { __netStream: stream, __width, __height } = this.__external;
    if (!(this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_CONTENT))) this.__updateDrawable(DRAWABLE_CONTENT);
    if (stream && this.__drawable & DRAWABLE_CONTENT) {
      stream._usedInFrame = frame.number;
      DisplayObject.__addVideoObject(this.__external);
      if ((flags & ~SCOPE_NO_COUNTERS) < SCOPE_RESOURCES && stream.__predrawFrame(ctx, __width, __height))
        this.__setDirty(DIRTY_CONTENT);
    }
    this.__rest(scope, maskMode);
    return this.__finish(ctx, flags, maskMode);
  }

  override __drawContent(ctx: WebGLContext2D, animated: boolean): void {
    const { __netStream: stream, __width, __height } = this.__external;
    if (this.__drawable & DRAWABLE_CONTENT) stream?.__drawFrame(ctx, __width, __height);
  }

  override __stats(stats: DisplayObjectStats): void {
    if (this.__external.__netStream) stats.__drawCalls++;
  }

  /** Transparent pixels are hit too. */
  override __isContentHit(x: number, y: number, shapeFlag: boolean): boolean {
    const { __netStream: stream, __width, __height } = this.__external;
    return stream !== null && isInPicture(this, x, y, __width, __height);
  }

  /** The whole rectangle masks, whatever the picture. */
  override __drawMaskShape(target: BitmapData, x: number, y: number): void {
    if (this.__external.__netStream) maskByBounds(this, target, x, y);
  }

  override __getBounds(out: Rectangle, matrix: Matrix | null): void {
    const { __width, __height } = this.__external;
    const shown = Rectangle.__pool.get().__setTo(0, 0, __width, __height);
    expandBy(out, shown, matrix);
    Rectangle.__pool.release(shown);
  }
}
