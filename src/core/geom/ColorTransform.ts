/*
 * Holds a multiplier and an offset for each of four channels and combines, compares, copies and
 * resets them. The public `concat` and `copyFrom` pass their argument through `strict` and then
 * call the internal methods, which use theirs unchecked. Changes are made in place, so whoever
 * shares an instance sees them.
 */
import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { ObjectPool } from '../utils/pools/ObjectPool';

/** Each channel value v, from 0 to 255, becomes v · multiplier + offset. */
export class ColorTransform {
  static {
    as3(this, 'flash.geom::ColorTransform', { meta: [native('ColorTransformObject', 'ColorTransformClass')] });
  }
  /** @internal */
  static readonly __pool = new ObjectPool<ColorTransform>(() => new ColorTransform());

  redOffset: number;
  greenOffset: number;
  blueOffset: number;
  alphaOffset: number;
  redMultiplier: number;
  greenMultiplier: number;
  blueMultiplier: number;
  alphaMultiplier: number;

  constructor(
    redMultiplier: number = 1,
    greenMultiplier: number = 1,
    blueMultiplier: number = 1,
    alphaMultiplier: number = 1,
    redOffset: number = 0,
    greenOffset: number = 0,
    blueOffset: number = 0,
    alphaOffset: number = 0,
  ) {
    // The unary plus turns each argument into a number: null becomes 0, while an omitted argument
    // has already taken its default.
    this.redOffset = +redOffset;
    this.greenOffset = +greenOffset;
    this.blueOffset = +blueOffset;
    this.alphaOffset = +alphaOffset;
    this.redMultiplier = +redMultiplier;
    this.greenMultiplier = +greenMultiplier;
    this.blueMultiplier = +blueMultiplier;
    this.alphaMultiplier = +alphaMultiplier;
  }

  /** The offsets as 0xRRGGBB. Writing it paints everything in that colour. */
  get color(): uint {
    // Each offset is cut to its low 8 bits, not clamped: 256 reads as 0 and -1 as 255. Offsets
    // 255, 128 and 0 give 0xff8000.
    return ((this.redOffset & 255) << 16) | ((this.greenOffset & 255) << 8) | (this.blueOffset & 255);
  }
  /**
   * Alpha multiplier and offset stay as they were, so transparency survives. With the colour
   * multipliers at 0, the input colour no longer counts.
   */
  set color(value: uint) {
    this.redOffset = (value >> 16) & 255;
    this.greenOffset = (value >> 8) & 255;
    this.blueOffset = value & 255;
    this.redMultiplier = 0;
    this.greenMultiplier = 0;
    this.blueMultiplier = 0;
  }

  /** Puts another transform before this one: colours pass through `second` first. */
  concat(second: ColorTransform): void {
    this.__concat(strict(second, ColorTransform)!);
  }

  toString(): string {
    return (
      `(redMultiplier=${this.redMultiplier}, greenMultiplier=${this.greenMultiplier}, ` +
      `blueMultiplier=${this.blueMultiplier}, alphaMultiplier=${this.alphaMultiplier}, ` +
      `redOffset=${this.redOffset}, greenOffset=${this.greenOffset}, ` +
      `blueOffset=${this.blueOffset}, alphaOffset=${this.alphaOffset})`
    );
  }

  copyFrom(source: ColorTransform): void {
    this.__copyFrom(strict(source, ColorTransform)!);
  }

  identity(): void {
    this.__identity();
  }

  /** @internal */
  __getIsAlphaOnlyMultiplier(): boolean {
    // Offsets are not looked at, so a true answer does not mean that colours stay unchanged;
    // `__getIsOffset` tells that part.
    return (
      this.redMultiplier === 1 && this.greenMultiplier === 1 && this.blueMultiplier === 1 && this.alphaMultiplier !== 1
    );
  }

  /** @internal */
  __getIsMultiplier(): boolean {
    // A changed alpha multiplier alone is enough for true, so this also holds whenever
    // `__getIsAlphaOnlyMultiplier` does.
    return (
      this.redMultiplier !== 1 || this.greenMultiplier !== 1 || this.blueMultiplier !== 1 || this.alphaMultiplier !== 1
    );
  }

  /** @internal */
  __getIsOffset(): boolean {
    return this.redOffset !== 0 || this.greenOffset !== 0 || this.blueOffset !== 0 || this.alphaOffset !== 0;
  }

  /** @internal */
  __copyFrom(ct: ColorTransform): this {
    this.redOffset = ct.redOffset;
    this.greenOffset = ct.greenOffset;
    this.blueOffset = ct.blueOffset;
    this.alphaOffset = ct.alphaOffset;
    this.redMultiplier = ct.redMultiplier;
    this.greenMultiplier = ct.greenMultiplier;
    this.blueMultiplier = ct.blueMultiplier;
    this.alphaMultiplier = ct.alphaMultiplier;
    return this;
  }

  /** @internal */
  __concat(ct: ColorTransform): void {
    // In each channel the offset must come before the multiplier, because it needs the old
    // multiplier. With ×2 +10 here and ×0.5 +20 in `ct`, the offset becomes 10 + 2 · 20 = 50 and
    // the multiplier 1. A value of 100 then gives 150, the same as 100 → 70 → 150 in two steps.
    // This order also keeps the result right when `ct` is this same object.
    this.alphaOffset += this.alphaMultiplier * ct.alphaOffset;
    this.alphaMultiplier *= ct.alphaMultiplier;
    this.redOffset += this.redMultiplier * ct.redOffset;
    this.redMultiplier *= ct.redMultiplier;
    this.greenOffset += this.greenMultiplier * ct.greenOffset;
    this.greenMultiplier *= ct.greenMultiplier;
    this.blueOffset += this.blueMultiplier * ct.blueOffset;
    this.blueMultiplier *= ct.blueMultiplier;
  }

  /** @internal */
  __equals(ct: ColorTransform): boolean {
    // The identity test saves the comparisons for the same object. Otherwise all eight numbers
    // must match exactly, with no tolerance for rounding.
    return (
      ct === this ||
      (this.redOffset === ct.redOffset &&
        this.greenOffset === ct.greenOffset &&
        this.blueOffset === ct.blueOffset &&
        this.alphaOffset === ct.alphaOffset &&
        this.redMultiplier === ct.redMultiplier &&
        this.greenMultiplier === ct.greenMultiplier &&
        this.blueMultiplier === ct.blueMultiplier &&
        this.alphaMultiplier === ct.alphaMultiplier)
    );
  }

  /** @internal */
  __identity(): this {
    // Offset 0 and multiplier 1 leave every channel value as it is. Returning the object allows
    // the call to be chained.
    this.redOffset = 0;
    this.greenOffset = 0;
    this.blueOffset = 0;
    this.alphaOffset = 0;
    this.redMultiplier = 1;
    this.greenMultiplier = 1;
    this.blueMultiplier = 1;
    this.alphaMultiplier = 1;
    return this;
  }
}
