/*
 * Reads and writes a box as four signed numbers of one shared bit width, and mirrors it as pixels
 * in the inherited fields. The twips are the source: reading and copying set them first and then
 * recompute the pixels. Writing looks at the twips alone, so a change to `x` or `width` does not
 * reach the movie.
 */
import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import type { SWFData } from '../SWFData';
import { NumberUtils } from '../utils/NumberUtils';

/** A box as movies store it, in twips. As a `Rectangle` it is the same box in pixels, once it was read or copied. */
export class SWFRectangle extends Rectangle {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFRectangle');
  }

  xmin: int;
  xmax: int;
  ymin: int;
  ymax: int;

  constructor(data: SWFData | null = null) {
    super();
    this.xmin = 0;
    this.xmax = 11000;
    this.ymin = 0;
    this.ymax = 8000;
    if (data) this.parse(data);
  }

  parse(data: SWFData): void {
    data.bitsPending = 0;
    const bits = data.readBits(5);
    this.xmin = data.readSB(bits);
    this.xmax = data.readSB(bits);
    this.ymin = data.readSB(bits);
    this.ymax = data.readSB(bits);
    this.__updateRectangle();
  }

  publish(data: SWFData): void {
    const sides = [this.xmin, this.xmax, this.ymin, this.ymax];
    // One width serves all four sides, so the side that needs the most bits decides.
    const bits = data.calculateMaxBits(true, sides);
    data.bitsPending = 0;
    data.writeUB(5, bits);
    for (const side of sides) data.writeSB(bits, side);
  }

  clone(): SWFRectangle {
    return new SWFRectangle().__setTwips(this.xmin, this.xmax, this.ymin, this.ymax);
  }

  /** @internal */
  __setTwips(xmin: int, xmax: int, ymin: int, ymax: int): this {
    this.xmin = xmin;
    this.xmax = xmax;
    this.ymin = ymin;
    this.ymax = ymax;
    this.__updateRectangle();
    return this;
  }

  private __updateRectangle(): void {
    this.x = NumberUtils.roundPixels20(this.xmin / 20);
    this.y = NumberUtils.roundPixels20(this.ymin / 20);
    // The difference of two rounded edges: `xmin` 20 and `xmax` 220 give 11 - 1 = 10.
    this.width = NumberUtils.roundPixels20(this.xmax / 20) - this.x;
    this.height = NumberUtils.roundPixels20(this.ymax / 20) - this.y;
  }
}
