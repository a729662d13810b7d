/*
 * Draws, measures and hit tests one bitmap in the tree. The first pass, `__predraw`, uploads the
 * texture and notices changed pixels; the second, `__drawContent`, only draws. Both, like the hit
 * test and the bounds, take the bitmap from `__usable`, so a disposed one counts as none. Where a
 * region is set, its size stands in for that of the bitmap.
 */
import type { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { Bitmap } from '../Bitmap';
import type { DisplayObjectStats } from '../DisplayObjectStats';
import { maskByBounds } from '../mask/maskRectangle';
import { DIRTY_CONTENT, DRAWABLE_CONTENT, DRAWABLE_PREDRAWN, SCOPE_NO_COUNTERS, SCOPE_RESOURCES } from './bits';
import { DisplayObjectInternal } from './DisplayObjectInternal';
import { expandBy } from './expandBy';
import { isInPicture } from './isInPicture';

export class BitmapInternal extends DisplayObjectInternal {
  static {
    as3(this, 'flash.__native.display::BitmapInternal', { fields: { __keepsContext: true } });
  }

  declare readonly __external: Bitmap;

  /** Which version of the bitmap's pixels was there in the last first pass. */
  private __shownVersion: int = 0;

  /** The bitmap, unless it has been disposed. */
  private get __usable(): BitmapData | null {
    const bitmap = this.__external._bitmapData;
    return bitmap && !bitmap._invalid ? bitmap : null;
  }

  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    const flags = this.__processScopeFlags(scope);
    const bitmap = this.__usable;
    if (bitmap) {
      // Content is switched on only while neither bit is set, so an object that is drawn from its
      // predrawn image keeps that state.
      if (!(this.__drawable & (DRAWABLE_PREDRAWN | DRAWABLE_CONTENT))) this.__updateDrawable(DRAWABLE_CONTENT);
      // Uploads belong here, so that the second pass only draws.
      if ((flags & ~SCOPE_NO_COUNTERS) < SCOPE_RESOURCES && this.__drawable & DRAWABLE_CONTENT) bitmap.__getTexture();
    }
    // Disposal counts as a change too.
    const version = this.__external._bitmapData?._version ?? 0;
    // Each object remembers the version it has seen, since several may show the same data. A flag
    // on the data, cleared by the first one to look, would hide the change from the others.
    if (version !== this.__shownVersion) {
      this.__shownVersion = version;
      this.__setDirty(DIRTY_CONTENT);
    }
    // Resting has to come before `__finish`, which may draw the object into a cache and so wake it
    // again. The other way round, that wake would be undone.
    this.__rest(scope, maskMode);
    return this.__finish(ctx, flags, maskMode);
  }

  override __drawContent(ctx: WebGLContext2D, animated: boolean): void {
    const bitmap = this.__usable;
    const { _smoothing, _region } = this.__external;
    if (!bitmap || !(this.__drawable & DRAWABLE_CONTENT)) return;
    ctx.drawImage(bitmap, false, _smoothing, false, _region);
    ctx.__render2D.follow(this.__place, 0);
  }

  override __stats(stats: DisplayObjectStats): void {
    if (this.__usable) stats.__drawCalls++;
  }

  /** Transparent pixels are hit too. */
  override __isContentHit(x: number, y: number, shapeFlag: boolean): boolean {
    const bitmap = this.__usable;
    const { _region } = this.__external;
    return (
      bitmap !== null && isInPicture(this, x, y, _region?.width ?? bitmap._width, _region?.height ?? bitmap._height)
    );
  }

  /** The whole rectangle masks, whatever the pixels. */
  override __drawMaskShape(target: BitmapData, x: number, y: number): void {
    maskByBounds(this, target, x, y);
  }

  override __getBounds(out: Rectangle, matrix: Matrix | null): void {
    const bitmap = this.__usable;
    // Without a usable bitmap nothing is added, and `out` stays as the caller passed it.
    if (!bitmap) return;
    const { _region } = this.__external;
    const shown = Rectangle.__pool.get();
    // The rectangle comes from a pool and may hold old values, so all four are set. It starts at
    // 0, 0 even for a region that lies further in: a region at (5, 5) of 4 by 20 gives bounds of 4
    // by 20 from the origin.
    shown.__setTo(0, 0, _region ? _region.width : bitmap._width, _region ? _region.height : bitmap._height);
    expandBy(out, shown, matrix);
    // `shown` may be reused by anybody from here on, so nothing may keep a reference to it.
    Rectangle.__pool.release(shown);
  }
}
