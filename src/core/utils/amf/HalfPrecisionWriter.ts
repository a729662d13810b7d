import { as3 } from '../../../kernel/class';
import type { SWFData } from '../../../swf/SWFData';

const scratch = new DataView(new ArrayBuffer(8));

/** Writes 16-bit floating-point numbers: one bit sign, five bits exponent, ten bits mantissa. */
export class HalfPrecisionWriter {
  static {
    as3(this, 'flash.__native.utils::HalfPrecisionWriter');
  }

  /** Writes the value at the data's position, which becomes the data's end. */
  static write(value: number, data: SWFData): void {
    data.bitsPending = 0;
    data.writeShort(halfOf(value));
    data.length = data.position;
  }
}

/** Rounds half up on the first bit that is cut off. */
function halfOf(value: number): uint {
  scratch.setFloat64(0, value);
  const high = scratch.getUint32(0);
  const sign = (high >>> 16) & 0x8000;
  const mantissa = high & 0xfffff;
  const exponent = ((high >>> 20) & 0x7ff) - 1023 + 15;

  if (exponent === 0x7ff - 1023 + 15) return mantissa === 0 ? sign | 0x7c00 : 0xfe00;
  if (exponent >= 31) return sign | 0x7c00;
  // The carry of a rounded mantissa runs into the exponent, where it belongs.
  if (exponent > 0) return sign | ((exponent << 10) + (mantissa >> 10) + ((mantissa >> 9) & 1));
  if (exponent < -11) return sign;
  const subnormal = mantissa | 0x100000;
  return sign | ((subnormal >> (11 - exponent)) + ((subnormal >> (10 - exponent)) & 1));
}
