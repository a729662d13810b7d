import type { Matrix } from '../../../core/geom/Matrix';
import { as3 } from '../../../kernel/class';
import type { BitmapData } from '../../../render2d/bitmap/BitmapData';

/** A picture, and where it lies in its component. */
export class BitmapDataInfo {
  static {
    as3(this, 'com.quillfenlab.utils::BitmapDataInfo');
  }

  constructor(
    readonly bitmapData: BitmapData,
    readonly matrix: Matrix,
  ) {}
}
