/*
 * Draws a bevel in two steps: drawCrescents makes a picture of the edges from the source, and
 * blurByType blurs it as the filter's type asks. The drop shadow classes are the base for both the
 * settings and the drawing, and defineFilter ties the parameters to the class that draws.
 */
import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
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

/**
 * Each row holds a name, a type and a default. FieldsOf derives the type of the settings from
 * these rows, which needs the literal types that "as const" keeps.
 */
const parameters = [
  ['distance', 'Number', 4],
  ['angle', 'Number', 45],
  ['highlightColor', 'uint', 0xffffff],
  ['highlightAlpha', 'Number', 1],
  ['shadowColor', 'uint', 0],
  ['shadowAlpha', 'Number', 1],
  ['blurX', 'Number', 4],
  ['blurY', 'Number', 4],
  ['strength', 'Number', 1],
  ['quality', 'int', 1],
  ['type', 'String', INNER],
  ['knockout', 'Boolean', false],
  ['hideObject', 'Boolean', false],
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
    // The radius is the measured one, after the matrix. Rounding up keeps room for a part of a
    // pixel: 5.2 becomes 6.
    const marginX = marginOf(blur.blurX);
    const marginY = marginOf(blur.blurY);
    const edges = drawCrescents(source, blur.offsetX, blur.offsetY, marginX, marginY, this.settings);
    // The crescents are already drawn with the offset. Left in place, it would reach the blur as
    // well and count twice.
    blur.offsetX = blur.offsetY = 0;
    // The later fields replace those of the same name from plainShadow.
    const shadow = { ...plainShadow(source), marginX, marginY, strength, knockout };
    const result = blurByType(edges, pooled, blur, shadow, type);
    // The edges are needed until blurByType has read them, so they must not be disposed of
    // earlier.
    edges.dispose();
    return result;
  }
}

export const BevelFilter = defineFilter('flash.filters::BevelFilter', DropShadowFilter, parameters, {
  implementation: WBevelFilter,
  // Fills the drop shadow's own fields from the bevel's: the highlight serves as its colour and
  // alpha.
  inherited: ({ highlightColor, highlightAlpha, type }) => ({
    color: highlightColor,
    alpha: highlightAlpha,
    inner: type === INNER,
  }),
});
export type BevelFilter = InstanceType<typeof BevelFilter>;
