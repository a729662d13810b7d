import type { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import type { BitmapData } from './BitmapData';

/** A drawable piece of a bitmap. */
export class BitmapDrawRegion {
  static {
    as3(this, 'flash.__native.renderer.webgl::BitmapDrawRegion');
  }

  constructor(
    readonly _bitmapData: BitmapData,
    /** In the bitmap's pixels. */
    readonly _region: Rectangle,
  ) {}
}
