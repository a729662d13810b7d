/*
 * Does 64-bit integer arithmetic on pairs of 32-bit words, for numbers that a double can't hold
 * exactly. The upper word carries the sign; the lower is stored signed too, so it is made unsigned
 * with `>>> 0` wherever its size matters. Sums may leave the 32-bit range because `Int32` cuts
 * them when the result is made. Division and decimal text work on magnitudes through the unsigned
 * `divMod`, and the sign is put back afterwards.
 */
import { as3 } from '../../kernel/class';
import { Int32 } from './Int32';

const WORD = 0x100000000;
/** The upper word of the product of two unsigned words, from their halves. */
const highOfProduct = (a: number, b: number): number => {
  const aHigh = a >>> 16;
  const bHigh = b >>> 16;
  const aLow = a & 0xffff;
  const bLow = b & 0xffff;
  // Adding in two steps keeps each sum below 2^32, so the doubles stay exact. For 0xffffffff times
  // itself, `middle` is 0xfffeffff and the result 0xfffffffe.
  const middle = aHigh * bLow + ((aLow * bLow) >>> 16);
  return aHigh * bHigh + Math.floor(middle / 0x10000) + Math.floor(((middle % 0x10000) + aLow * bHigh) / 0x10000);
};

/** A signed 64-bit integer in two words. Operations wrap around. */
export class Int64 {
  static {
    as3(this, 'flash.__native.types.haxe::Int64');
  }

  constructor(
    public high: Int32,
    public low: Int32,
  ) {}

  static make(high: int, low: int): Int64 {
    return new Int64(new Int32(high), new Int32(low));
  }

  static ofInt(x: int): Int64 {
    // The shift fills the upper word with the sign: -5 becomes -1 and -5.
    return Int64.make(x >> 31, x);
  }

  static ofInt32(x: Int32): Int64 {
    return Int64.ofInt(x.toInt());
  }

  /** Values of up to 32 bits and a sign; those from 2^31 on come back negative. */
  static toInt(value: Int64): int {
    const high = value.high.toInt();
    const low = value.low.toInt();
    // An upper word of -1 with a lower word of 0 is -2^32, which is refused.
    if (high === 0 || (high === -1 && low !== 0)) return low;
    throw 'Overflow';
  }

  static getLow(value: Int64): Int32 {
    return value.low;
  }

  static getHigh(value: Int64): Int32 {
    return value.high;
  }

  static add(a: Int64, b: Int64): Int64 {
    const low = (a.low.toInt() >>> 0) + (b.low.toInt() >>> 0);
    // 0xffffffff + 1 reaches `WORD`: 1 is carried up, and the lower word is cut to 0.
    return Int64.make(a.high.toInt() + b.high.toInt() + (low >= WORD ? 1 : 0), low);
  }

  static sub(a: Int64, b: Int64): Int64 {
    const low = (a.low.toInt() >>> 0) - (b.low.toInt() >>> 0);
    // A negative difference means a borrow: 0 - 1 gives -1 in both words.
    return Int64.make(a.high.toInt() - b.high.toInt() - (low < 0 ? 1 : 0), low);
  }

  static mul(a: Int64, b: Int64): Int64 {
    const aLow = a.low.toInt() >>> 0;
    const bLow = b.low.toInt() >>> 0;
    // The crossed products count only towards the upper word, so their lowest 32 bits suffice. The
    // product of the two upper words lies wholly above 64 bits and is left out.
    const crossed = Math.imul(aLow, b.high.toInt()) + Math.imul(a.high.toInt(), bLow);
    return Int64.make(highOfProduct(aLow, bLow) + crossed, Math.imul(aLow, bLow));
  }

  /** Towards zero; by 0 it gives 0, as `mod` does. */
  static div(a: Int64, b: Int64): Int64 {
    const { quotient } = Int64.divMod(magnitude(a), magnitude(b));
    // The lowest value divided by -1 has the quotient 2^63, which as a signed number is the lowest
    // value again.
    return Int64.isNeg(a) === Int64.isNeg(b) ? quotient : Int64.neg(quotient);
  }

  /** Has the sign of `a`. */
  static mod(a: Int64, b: Int64): Int64 {
    const { modulus } = Int64.divMod(magnitude(a), magnitude(b));
    return Int64.isNeg(a) ? Int64.neg(modulus) : modulus;
  }

  /** Divides as unsigned integers, bit by bit. */
  private static divMod(dividend: Int64, divisor: Int64): { quotient: Int64; modulus: Int64 } {
    let quotient = Int64.ofInt(0);
    let modulus = quotient;
    if (Int64.isZero(divisor)) return { quotient, modulus };
    // Long division from the top bit down: each round brings one bit into the remainder and
    // subtracts the divisor where it fits. For 7 by 2, the last three rounds leave remainders 1,
    // 1, 1 and set quotient bits 1 and 0, giving 3.
    for (let bit = 63; bit >= 0; bit--) {
      // The shift pushes this bit out. If it was set, the true remainder is at least 2^64 and
      // exceeds the divisor, whatever the comparison of the 64 bits says.
      const carry = Int64.isNeg(modulus);
      modulus = Int64.or(Int64.shl(modulus, 1), Int64.and(Int64.ushr(dividend, bit), Int64.ofInt(1)));
      if (!carry && Int64.ucompare(modulus, divisor) < 0) continue;
      modulus = Int64.sub(modulus, divisor);
      quotient = Int64.or(quotient, Int64.shl(Int64.ofInt(1), bit));
    }
    return { quotient, modulus };
  }

  static shl(a: Int64, count: int): Int64 {
    const bits = count & 63;
    // Without this, `32 - bits` would be 32, which JavaScript takes as 0, and the whole lower word
    // would be mixed into the upper one.
    if (bits === 0) return a;
    const low = a.low.toInt();
    if (bits >= 32) return Int64.make(low << (bits - 32), 0);
    return Int64.make((a.high.toInt() << bits) | (low >>> (32 - bits)), low << bits);
  }

  static shr(a: Int64, count: int): Int64 {
    const bits = count & 63;
    if (bits === 0) return a;
    const high = a.high.toInt();
    // Only the upper word still matters; copies of its sign fill the word above.
    if (bits >= 32) return Int64.make(high >> 31, high >> (bits - 32));
    return Int64.make(high >> bits, (a.low.toInt() >>> bits) | (high << (32 - bits)));
  }

  static ushr(a: Int64, count: int): Int64 {
    const bits = count & 63;
    if (bits === 0) return a;
    const high = a.high.toInt();
    if (bits >= 32) return Int64.make(0, high >>> (bits - 32));
    return Int64.make(high >>> bits, (a.low.toInt() >>> bits) | (high << (32 - bits)));
  }

  static and(a: Int64, b: Int64): Int64 {
    return new Int64(a.high.and(b.high), a.low.and(b.low));
  }

  static or(a: Int64, b: Int64): Int64 {
    return new Int64(a.high.or(b.high), a.low.or(b.low));
  }

  static xor(a: Int64, b: Int64): Int64 {
    return new Int64(a.high.xor(b.high), a.low.xor(b.low));
  }

  static neg(a: Int64): Int64 {
    // The lowest value has no positive counterpart and stays as it is.
    return Int64.sub(Int64.ofInt(0), a);
  }

  static isNeg(a: Int64): boolean {
    return a.high.isNeg();
  }

  static isZero(a: Int64): boolean {
    return a.high.isZero() && a.low.isZero();
  }

  /** Below 0, 0 or above 0 as `a` is below, equal to or above `b`. */
  static compare(a: Int64, b: Int64): int {
    // The lower words decide only when the upper ones are equal. They compare unsigned, so a lower
    // word of -1 counts as 4294967295.
    return Int32.compare(a.high, b.high) || Int32.ucompare(a.low, b.low);
  }

  /** The same for unsigned integers. */
  static ucompare(a: Int64, b: Int64): int {
    return Int32.ucompare(a.high, b.high) || Int32.ucompare(a.low, b.low);
  }

  toString(): string {
    const ten = Int64.ofInt(10);
    let digits = '';
    // Digits come from the last to the first. The test for an empty text makes zero run once and
    // give "0".
    for (let rest = magnitude(this); digits === '' || !Int64.isZero(rest);) {
      const { quotient, modulus } = Int64.divMod(rest, ten);
      digits = modulus.low.toInt() + digits;
      rest = quotient;
    }
    return Int64.isNeg(this) ? `-${digits}` : digits;
  }
}

/** Unsigned, so that it also holds that of −2^63. */
const magnitude = (a: Int64): Int64 => (Int64.isNeg(a) ? Int64.neg(a) : a);
