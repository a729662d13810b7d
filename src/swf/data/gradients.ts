/*
 * Reads, writes and prints gradients and their colours. `stops` holds the body that plain and
 * focal gradients share and hands variant and version on to each colour. The focal class adds a
 * stored focal point, while the plain class has the member without storing it, so both can be used
 * alike.
 */
import { as3 } from '../../kernel/class';
import { RangeError } from '../../kernel/errors';
import { fixed8, of, rgbOrRgba, ui8, type Codec } from '../codecs';
import { record, type Part } from '../layout';
import { level, notStored } from '../parts';
import { ColorUtils } from '../utils/ColorUtils';

interface Stops<T> {
  spreadMode: number;
  interpolationMode: number;
  records: T[];
}

/** The body of every gradient: a byte with both modes and the number of colours, and the colours. */
export function stops<T extends { clone(): T }>(stop: Codec<T>): Part<Stops<T>> {
  return {
    read(gradient, data, variant, version) {
      const head = data.readUI8();
      // The top two bits are the spread mode, the next two the interpolation mode, and the low
      // four the count. A head of 0x52 means spread 1, interpolation 1 and two colours.
      gradient.spreadMode = head >> 6;
      gradient.interpolationMode = (head >> 4) & 3;
      for (let left = head & 15; left > 0; left--) gradient.records.push(stop.read(data, variant, version));
    },
    write({ spreadMode, interpolationMode, records }, data, variant, version) {
      // The count has four bits. The check comes before the first write, so a refused gradient
      // leaves nothing half written.
      if (records.length > 15) throw new RangeError(`A gradient has ${records.length} colours; 15 is the most.`);
      // Starting on a byte boundary makes the 2 + 2 + 4 bits the single byte that `read` takes as
      // `head`.
      data.bitsPending = 0;
      data.writeUB(2, spreadMode);
      data.writeUB(2, interpolationMode);
      data.writeUB(4, records.length);
      for (const item of records) stop.write(data, item, variant, version);
    },
    members: [
      { name: 'spreadMode', type: 'uint', initial: 0 },
      { name: 'interpolationMode', type: 'uint', initial: 0 },
      { name: 'records', type: 'Array', make: () => [], copy: (records: T[]) => records.map(item => item.clone()) },
    ],
  };
}

/** One colour of a gradient, at a ratio from 0 to 255. */
export class SWFGradientRecord extends record([level('level'), ui8('ratio'), rgbOrRgba('color')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFGradientRecord');
  }

  /**
   * The level is set by hand on the copy, because `toString` needs it to choose the colour format.
   */
  clone(): this {
    const copy = super.clone();
    copy.level = this.level;
    return copy;
  }

  toString(): string {
    // Levels up to 2 print the colour without alpha, and later ones print it with alpha.
    const color = this.level! <= 2 ? ColorUtils.rgbToString(this.color) : ColorUtils.rgbaToString(this.color);
    return `[${this.ratio},${color}]`;
  }
}

export class SWFGradient extends record([stops(of(SWFGradientRecord)), notStored(fixed8('focalPoint'))]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFGradient', { fields: { focalPoint: 0 } });
  }

  toString(): string {
    const { records, spreadMode, interpolationMode } = this;
    return `(${records.join()}), SpreadMode: ${spreadMode}, InterpolationMode: ${interpolationMode}`;
  }
}

/** A radial gradient whose middle lies off its centre, from -1 to 1. */
export class SWFFocalGradient extends record([stops(of(SWFGradientRecord)), fixed8('focalPoint')], SWFGradient) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFFocalGradient');
  }

  /**
   * Prints the colours alone; the modes and the focal point are left out.
   */
  toString(): string {
    return `(${this.records.join()})`;
  }
}
