import { Matrix } from '../../core/geom/Matrix';
import { as3 } from '../../kernel/class';
import type { SWFData } from '../SWFData';

/** A matrix as movies store it. In memory its translation is in pixels, in the file in twips. */
export class SWFMatrix extends Matrix {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFMatrix');
  }

  constructor(data: SWFData | null = null) {
    super();
    if (data) this.parse(data);
  }

  parse(data: SWFData): void {
    data.bitsPending = 0;
    this.a = this.d = 1;
    this.b = this.c = 0;
    if (data.readBits(1) === 1) {
      const bits = data.readBits(5);
      this.a = data.readFB(bits);
      this.d = data.readFB(bits);
    }
    if (data.readBits(1) === 1) {
      const bits = data.readBits(5);
      this.b = data.readFB(bits);
      this.c = data.readFB(bits);
    }
    const bits = data.readBits(5);
    this.tx = data.readSB(bits) / 20;
    this.ty = data.readSB(bits) / 20;
  }

  publish(data: SWFData): void {
    data.writeMATRIX(this);
  }

  /** @internal */
  static __write(data: SWFData, { a, b, c, d, tx, ty }: Matrix): void {
    data.bitsPending = 0;
    const hasScale = a !== 1 || d !== 1;
    data.writeUB(1, hasScale ? 1 : 0);
    // A width of at least 1: readers may take 0 for "no scale".
    if (hasScale) writePair(data, a * 0x10000, d * 0x10000, 1);
    const hasRotation = b !== 0 || c !== 0;
    data.writeUB(1, hasRotation ? 1 : 0);
    if (hasRotation) writePair(data, b * 0x10000, c * 0x10000);
    writePair(data, tx * 20, ty * 20);
  }

  /** Scales and skews in other units; the translation stays. */
  divideByUnits(units: int): this {
    this.a /= units;
    this.b /= units;
    this.c /= units;
    this.d /= units;
    return this;
  }

  clone(): SWFMatrix {
    return new SWFMatrix().__copyFrom(this);
  }
}

const pair = [0, 0];

function writePair(data: SWFData, first: number, second: number, leastBits: uint = 0): void {
  pair[0] = Math.round(first);
  pair[1] = Math.round(second);
  const bits = Math.max(leastBits, data.calculateMaxBits(true, pair));
  data.writeUB(5, bits);
  data.writeSB(bits, pair[0]);
  data.writeSB(bits, pair[1]);
}
