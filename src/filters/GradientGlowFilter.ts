/*
 * Draws glows and bevels whose colours are looked up in a ramp made from lists of colours, alphas
 * and ratios. `__apply` takes the blur from the inherited `measure`, builds the ramp and hands
 * both to `blurByType`. For a bevel it first replaces the picture by crescents that already
 * contain the offset. The two filters differ in `isTwofold` alone, which the shadow's bounds
 * follow as well.
 */
import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { strict } from '../kernel/types';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { blurByType, plainShadow } from './blurPasses';
import { BitmapFilterType } from './constants';
import { drawCrescents } from './crescents';
import { defineFilter, type FieldsOf } from './defineFilter';
import { DropShadowFilter, WDropShadowFilter } from './DropShadowFilter';
import { gradientRamp } from './gradientRamp';

/**
 * A missing list becomes an empty array of its own, so there is an array for each of the three.
 */
const arrayOrEmpty = { name: 'Array', convert: (value: unknown): any[] => strict(value, Array) ?? [] };

const parameters = [
  ['distance', 'Number', 4],
  ['angle', 'Number', 45],
  ['colors', arrayOrEmpty, null],
  ['alphas', arrayOrEmpty, null],
  ['ratios', arrayOrEmpty, null],
  ['blurX', 'Number', 4],
  ['blurY', 'Number', 4],
  ['strength', 'Number', 1],
  ['quality', 'int', 1],
  ['type', 'String', BitmapFilterType.INNER],
  ['knockout', 'Boolean', false],
] as const;

/** A shadow whose alpha is looked up in a gradient. */
export class WGradientGlowFilter extends WDropShadowFilter<DropShadowFilter & FieldsOf<typeof parameters>> {
  static {
    as3(this, 'flash.__native.filters::WGradientGlowFilter');
  }

  override __apply(
    ctx: WebGLContext2D,
    source: BitmapData,
    pooled: boolean,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): SystemBitmapData {
    const { strength, type, knockout } = this.settings;
    const blur = this.measure(matrix);
    const ramp = gradientRamp(this.settings, this.isTwofold);
    // Made from the source even for a bevel, whose blurred picture is the crescents.
    const shadow = { ...plainShadow(source), ramp, strength, knockout };
    let picture = source;
    if (this.isTwofold) {
      picture = drawCrescents(source, blur.offsetX, blur.offsetY, 0, 0, null);
      // The crescents were drawn with the offset. Left in the blur, it would move them a second
      // time.
      blur.offsetX = blur.offsetY = 0;
    }
    const result = blurByType(picture, pooled, blur, shadow, type);
    // Only crescents made here are disposed of, as the source belongs to the caller. Both they and
    // the ramp must last until the blur has been drawn.
    if (picture !== source) picture.dispose();
    ramp.dispose();
    return result;
  }
}

/** Both edges of a bevel take their colours from the gradient. */
export class WGradientBevelFilter extends WGradientGlowFilter {
  static {
    as3(this, 'flash.__native.filters::WGradientBevelFilter');
  }

  /**
   * Makes the inherited bounds grow to both sides and `__apply` draw crescents.
   */
  protected override get isTwofold(): boolean {
    return true;
  }
}

export const GradientGlowFilter = defineFilter('flash.filters::GradientGlowFilter', DropShadowFilter, parameters, {
  implementation: WGradientGlowFilter,
  // The shadow's settings that this filter has no parameters for. As `inner` is false, the bounds
  // grow even when `type` is INNER.
  inherited: () => ({ color: 0xffffff, alpha: 1, inner: false, hideObject: true }),
});
export type GradientGlowFilter = InstanceType<typeof GradientGlowFilter>;

export const GradientBevelFilter = defineFilter('flash.filters::GradientBevelFilter', GradientGlowFilter, parameters, {
  implementation: WGradientBevelFilter,
  inherited: () => ({ color: 0xffffff, alpha: 1, inner: false, hideObject: true }),
});
export type GradientBevelFilter = InstanceType<typeof GradientBevelFilter>;
