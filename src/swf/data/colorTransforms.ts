/*
 * Reads and writes the packed colour transform record and keeps its terms in the fields of
 * `ColorTransform`. Both classes go through `__parse` and `__publish`; the one with alpha only
 * passes `true`, which adds a fourth term to each group. The two `has…` flags decide which groups
 * are written, so code that sets a multiplier or an offset by hand must set the matching flag too.
 */
import { ColorTransform } from '../../core/geom/ColorTransform';
import { as3 } from '../../kernel/class';
import type { SWFData } from '../SWFData';

/** A colour transform without alpha. It is stored as multipliers in 256ths and plain offsets; either group may be missing. */
export class SWFColorTransform extends ColorTransform {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFColorTransform');
  }

  hasMultTerms: boolean;
  hasAddTerms: boolean;

  constructor(data: SWFData | null = null) {
    super();
    this.hasMultTerms = false;
    this.hasAddTerms = false;
    if (data) this.parse(data);
  }

  /** True when the record says nothing; its terms are not looked at. */
  isIdentical(): boolean {
    return !this.hasMultTerms && !this.hasAddTerms;
  }

  parse(data: SWFData): void {
    this.__parse(data, false);
  }

  publish(data: SWFData): void {
    this.__publish(data, false);
  }

  clone(): this {
    // Building through `this.constructor` keeps the subclass, so the copy of a transform with
    // alpha publishes alpha as well.
    const copy = new (this.constructor as new () => this)().__copyFrom(this);
    copy.hasMultTerms = this.hasMultTerms;
    copy.hasAddTerms = this.hasAddTerms;
    return copy;
  }

  /** @internal */
  __parse(data: SWFData, hasAlpha: boolean): void {
    // The record starts on a byte boundary, so bits left from an earlier read are dropped.
    data.bitsPending = 0;
    // The flag for offsets comes first in the header, although the multipliers come first in the
    // body.
    if (data.readBits(1) === 1) this.hasAddTerms = true;
    if (data.readBits(1) === 1) this.hasMultTerms = true;
    const bits = data.readBits(4);
    if (this.hasMultTerms) {
      // Multipliers are signed 256ths: 256 gives 1, 128 gives 0.5 and -256 gives -1.
      this.redMultiplier = data.readSB(bits) / 256;
      this.greenMultiplier = data.readSB(bits) / 256;
      this.blueMultiplier = data.readSB(bits) / 256;
      if (hasAlpha) this.alphaMultiplier = data.readSB(bits) / 256;
    }
    if (this.hasAddTerms) {
      this.redOffset = data.readSB(bits);
      this.greenOffset = data.readSB(bits);
      this.blueOffset = data.readSB(bits);
      if (hasAlpha) this.alphaOffset = data.readSB(bits);
    }
  }

  /** @internal */
  __publish(data: SWFData, hasAlpha: boolean): void {
    const count = hasAlpha ? 4 : 3;
    const multipliers = [this.redMultiplier, this.greenMultiplier, this.blueMultiplier, this.alphaMultiplier];
    const offsets = [this.redOffset, this.greenOffset, this.blueOffset, this.alphaOffset];
    // The order matches `__parse`: multipliers, then offsets. Truncation loses the fraction of a
    // 256th, so 0.7 is written as 179 and reads back as 0.69921875.
    const fields = [
      ...(this.hasMultTerms ? multipliers.slice(0, count).map(term => Math.trunc(term * 256)) : []),
      ...(this.hasAddTerms ? offsets.slice(0, count) : []),
    ];
    // All the terms share one width, which has to fit the 4-bit field below. With no terms the
    // width governs nothing that follows.
    const bits = fields.length === 0 && hasAlpha ? 1 : data.calculateMaxBits(true, fields);
    data.bitsPending = 0;
    data.writeUB(1, this.hasAddTerms ? 1 : 0);
    data.writeUB(1, this.hasMultTerms ? 1 : 0);
    data.writeUB(4, bits);
    for (const field of fields) data.writeSB(bits, field);
  }
}

export class SWFColorTransformWithAlpha extends SWFColorTransform {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFColorTransformWithAlpha');
  }

  parse(data: SWFData): void {
    this.__parse(data, true);
  }

  publish(data: SWFData): void {
    this.__publish(data, true);
  }
}
