/*
 * Draws a blurred shadow of a picture, moved by a distance at an angle. `measure` turns the
 * settings into a blur with an offset, and `__bounds`, `__boundsDraw` and `__apply` all start from
 * it, so the room and the drawing agree. Subclasses change the result through the settings and
 * through `isTwofold`, which adds the opposite side to both bounds. Helper rectangles come from a
 * shared pool and go back to it before the methods return.
 */
import type { Matrix } from '../core/geom/Matrix';
import { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { blurPicture, plainShadow, type Blur } from './blurPasses';
import { BlurFilter, growByBlur, WBlurFilter } from './BlurFilter';
import { defineFilter, type FieldsOf } from './defineFilter';

const parameters = [
  ['distance', 'Number', 4, 'accessor'],
  ['angle', 'Number', 45, 'accessor'],
  ['color', 'uint', 0, 'accessor'],
  ['alpha', 'Number', 1],
  ['blurX', 'Number', 4],
  ['blurY', 'Number', 4],
  ['strength', 'Number', 1],
  ['quality', 'int', 1],
  ['inner', 'Boolean', false],
  ['knockout', 'Boolean', false],
  ['hideObject', 'Boolean', false],
] as const;

const DEG_TO_RAD = Math.PI / 180;
/** A shadow needs a bitmap that reaches from its object to where it falls. */
const FURTHEST = 1024;

export class WDropShadowFilter<
  S extends FieldsOf<typeof parameters> = FieldsOf<typeof parameters>,
> extends WBlurFilter<S> {
  static {
    as3(this, 'flash.__native.filters::WDropShadowFilter');
  }

  /** There is another shadow on the opposite side. */
  protected get isTwofold(): boolean {
    return false;
  }

  /**
   * A distance of 4 at 45 degrees gives offsets of about 2.83, and a matrix with an `a` of 2 makes
   * the horizontal one 5.66. The limit applies before scaling. Only `a` and `d` scale the offset,
   * so a rotation doesn't turn it.
   */
  protected override measure(matrix: Matrix | null): Blur {
    const { angle } = this.settings;
    const distance = Math.min(Math.max(this.settings.distance, -FURTHEST), FURTHEST);
    const blur = super.measure(matrix);
    blur.offsetX = Math.cos(angle * DEG_TO_RAD) * distance * (matrix?.a ?? 1);
    blur.offsetY = Math.sin(angle * DEG_TO_RAD) * distance * (matrix?.d ?? 1);
    return blur;
  }

  override __bounds(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    // An inner shadow stays within its object and needs no more room.
    if (this.settings.inner) return rect;
    const blur = this.measure(matrix);
    growByShadow(rect, blur, 1);
    // Starts from the rectangle that the first side has already grown, so it covers both sides but
    // can be larger than their union.
    return this.isTwofold ? growByShadow(rect, blur, -1) : rect;
  }

  override __boundsDraw(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    const blur = this.measure(matrix);
    // An inner shadow at a pixel stems from the point one offset back, hence the opposite side.
    this.growToSource(rect, matrix, blur, this.settings.inner ? -1 : 1);
    return this.isTwofold ? this.growToSource(rect, matrix, blur, this.settings.inner ? 1 : -1) : rect;
  }

  private growToSource(rect: Rectangle, matrix: Matrix | null, blur: Blur, side: 1 | -1): Rectangle {
    // The copy has to be taken before `rect` itself grows, or the blur would count twice in the
    // moved part.
    const moved = Rectangle.__pool.get().__copyFrom(rect);
    this.__bounds(moved, matrix).__offset(side * blur.offsetX, side * blur.offsetY);
    growByBlur(rect, blur).__unionInPlace(moved);
    Rectangle.__pool.release(moved);
    return rect;
  }

  override __apply(
    ctx: WebGLContext2D,
    source: BitmapData,
    pooled: boolean,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): SystemBitmapData {
    const { color, alpha, strength, inner, knockout, hideObject } = this.settings;
    // The offset travels in the measured blur. The settings come after the spread so that they
    // replace the plain shadow's values.
    return blurPicture(source, pooled, this.measure(matrix), {
      ...plainShadow(source),
      color,
      alpha,
      strength,
      isInverted: inner,
      isInside: inner,
      knockout,
      hideObject,
    });
  }
}

/** Grows the rectangle by the shadow that what is in it casts; -1 casts it to the other side. */
function growByShadow(rect: Rectangle, blur: Blur, side: 1 | -1): Rectangle {
  const { offsetX, offsetY } = blur;
  // Without an offset the shadow surrounds its object, and no second rectangle is needed.
  if (offsetX === 0 && offsetY === 0) return growByBlur(rect, blur);
  const shadow = growByBlur(Rectangle.__pool.get().__copyFrom(rect), blur);
  // The union keeps the object inside. Leaving the blur aside, a rectangle from 0 to 100 with an
  // offset of 10 becomes 0 to 110.
  rect.__unionInPlace(shadow.__offset(side * offsetX, side * offsetY));
  Rectangle.__pool.release(shadow);
  return rect;
}

export const DropShadowFilter = defineFilter('flash.filters::DropShadowFilter', BlurFilter, parameters, {
  implementation: WDropShadowFilter,
  record: { methods: { clone: ['flash.filters::DropShadowFilter'] } },
});
export type DropShadowFilter = InstanceType<typeof DropShadowFilter>;
