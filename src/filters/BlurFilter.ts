import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { kernelFor } from './blurKernels';
import { blurPicture, type Blur } from './blurPasses';
import { defineFilter, type FieldsOf } from './defineFilter';
import { WBitmapFilter } from './WBitmapFilter';

const parameters = [
  ['blurX', 'Number', 4],
  ['blurY', 'Number', 4],
  ['quality', 'int', 1],
] as const;

/** The most that designers can set. Damaged movies ask for more, and a GPU works on that for seconds. */
const MOST_BLUR = 255;

export class WBlurFilter<S extends FieldsOf<typeof parameters> = FieldsOf<typeof parameters>> extends WBitmapFilter<S> {
  static {
    as3(this, 'flash.__native.filters::WBlurFilter');
  }

  /** The blur in pixels of the canvas. Up to a radius of 1 there is none, on any screen. */
  protected measure(matrix: Matrix | null): Blur {
    const { quality } = this.settings;
    const blurX = Math.min(this.settings.blurX, MOST_BLUR);
    const blurY = Math.min(this.settings.blurY, MOST_BLUR);
    return {
      blurX: blurX > 1 && matrix ? blurX * matrix.a : blurX,
      blurY: blurY > 1 && matrix ? blurY * matrix.d : blurY,
      quality,
      offsetX: 0,
      offsetY: 0,
    };
  }

  override __bounds(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    return growByBlur(rect, this.measure(matrix));
  }

  override __apply(
    ctx: WebGLContext2D,
    source: BitmapData,
    pooled: boolean,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): SystemBitmapData {
    return blurPicture(source, pooled, this.measure(matrix), null);
  }
}

/** Grows the rectangle by as far as the blur spreads what is in it. */
export function growByBlur(rect: Rectangle, { blurX, blurY, quality }: Blur): Rectangle {
  if (blurX <= 1 && blurY <= 1) return rect;
  const x = blurX * kernelFor(quality, blurX).border;
  const y = blurY * kernelFor(quality, blurY).border;
  return rect.__pad(y, x, y, x);
}

export const BlurFilter = defineFilter('flash.filters::BlurFilter', BitmapFilter, parameters, {
  implementation: WBlurFilter,
  hash: ({ blurX, blurY, quality }) => [Math.round(blurX), Math.round(blurY), quality],
});
export type BlurFilter = InstanceType<typeof BlurFilter>;
