import { as3 } from '../../kernel/class';
import { SubByteArray } from './SubByteArray';

/** Bit fields on a stream of bytes, the highest bit first. Reads and writes of whole bytes begin at the next byte. */
export class BitArray extends SubByteArray {
  static {
    as3(this, 'flash.__native.utils::BitArray');
  }

  /** How many of the lowest bits of the byte before the position are still to be read, or free. */
  bitsPending: uint = 0;

  resetBitsPending(): void {
    this.bitsPending = 0;
  }

  /** Reads up to 32 bits and puts them behind those of `value`. */
  readBits(count: uint, value: uint = 0): uint {
    let pending = this.bitsPending;
    while (count > 0) {
      if (pending === 0) {
        this.__take(1);
        pending = 8;
      }
      const taken = pending < count ? pending : count;
      pending -= taken;
      count -= taken;
      value = (value << taken) | ((this.__bytes[this._position - 1]! >> pending) & ((1 << taken) - 1));
    }
    this.bitsPending = pending;
    return value >>> 0;
  }

  /** Writes the lowest `count` bits of a value. */
  writeBits(count: uint, value: uint): void {
    while (count > 0) {
      if (this.bitsPending === 0) {
        this.writeByte(0);
        this.bitsPending = 8;
      }
      const given = Math.min(this.bitsPending, count);
      this.bitsPending -= given;
      count -= given;
      this.__bytes[this._position - 1]! |= ((value >>> count) & ((1 << given) - 1)) << this.bitsPending;
    }
  }

  /** The width of a bit field that holds every one of the values, cut to integers. */
  calculateMaxBits(signed: boolean, values: readonly number[]): uint {
    let bits = 0;
    for (const value of values) {
      const cut = value | 0;
      const width = signed ? 33 - Math.clz32(cut < 0 ? ~cut : cut) : 32 - Math.clz32(cut);
      // Zero alone needs no sign.
      if (cut !== 0 && width > bits) bits = width;
    }
    return bits;
  }
}
