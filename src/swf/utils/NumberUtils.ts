import { as3 } from '../../kernel/class';

export class NumberUtils {
  static {
    as3(this, 'flash.__native.format.swf.utils::NumberUtils');
  }

  /** To hundredths, which hold every whole number of twips. Halves go up. */
  static roundPixels20(pixels: number): number {
    return Math.round(100 * pixels) / 100;
  }

  static roundPixels400(pixels: number): number {
    return Math.round(10000 * pixels) / 10000;
  }
}
