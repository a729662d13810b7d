import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { flag, integer, number, text, unsigned } from '../events/defineEvent';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { kernelFor } from './blurKernels';
import { blurByType, plainShadow } from './blurPasses';
import { BitmapFilterType } from './constants';
import { drawCrescents } from './crescents';
import { defineFilter, type FieldsOf } from './defineFilter';
import { DropShadowFilter, WDropShadowFilter } from './DropShadowFilter';

const { INNER } = BitmapFilterType;

const parameters = [
  ['distance', number, 4],
  ['angle', number, 45],
  ['highlightColor', unsigned, 0xffffff],
  ['highlightAlpha', number, 1],
  ['shadowColor', unsigned, 0],
  ['shadowAlpha', number, 1],
  ['blurX', number, 4],
  ['blurY', number, 4],
  ['strength', number, 1],
  ['quality', integer, 1],
  ['type', text, INNER],
  ['knockout', flag, false],
  ['hideObject', flag, false],
] as const;

export class WBevelFilter extends WDropShadowFilter<DropShadowFilter & FieldsOf<typeof parameters>> {
  static {
    as3(this, 'flash.__native.filters::WBevelFilter');
  }

  protected override get isTwofold(): boolean {
    return true;
  }

  override __apply(
    ctx: WebGLContext2D,
    source: BitmapData,
    pooled: boolean,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): SystemBitmapData {
    const { strength, quality, type, knockout } = this.settings;
    const blur = this.measure(matrix);
    // An inner bevel gets no room around the object, but the light that falls in comes from there too.
    const marginOf = (radius: number): int =>
      type === INNER && radius > 1 ? Math.ceil(radius * kernelFor(quality, radius).border) : 0;
    const marginX = marginOf(blur.blurX);
    const marginY = marginOf(blur.blurY);
    const edges = drawCrescents(source, blur.offsetX, blur.offsetY, marginX, marginY, this.settings);
    blur.offsetX = blur.offsetY = 0;
    const shadow = { ...plainShadow(source), marginX, marginY, strength, knockout };
    const result = blurByType(edges, pooled, blur, shadow, type);
    edges.dispose();
    return result;
  }
}

export const BevelFilter = defineFilter('flash.filters::BevelFilter', DropShadowFilter, parameters, {
  implementation: WBevelFilter,
  inherited: ({ highlightColor, highlightAlpha, type }) => ({
    color: highlightColor,
    alpha: highlightAlpha,
    inner: type === INNER,
  }),
});
export type BevelFilter = InstanceType<typeof BevelFilter>;
