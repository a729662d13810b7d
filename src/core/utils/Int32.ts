import { as3 } from '../../kernel/class';

/** A signed 32-bit integer as an object. Operations wrap around and give new objects. */
export class Int32 {
  static {
    as3(this, 'flash.__native.types.haxe::Int32');
  }

  private readonly x: int;

  constructor(x: int) {
    this.x = x | 0;
  }

  /** The integer of two halves. */
  static make(a: int, b: int): Int32 {
    return new Int32((a << 16) | b);
  }

  ofInt(): Int32 {
    return this;
  }

  toInt(): int {
    return this.x;
  }

  add(other: Int32): Int32 {
    return new Int32(this.x + other.x);
  }

  sub(other: Int32): Int32 {
    return new Int32(this.x - other.x);
  }

  mul(other: Int32): Int32 {
    return new Int32(Math.imul(this.x, other.x));
  }

  /** Towards zero; by 0 it gives 0, as `mod` does. */
  div(other: Int32): Int32 {
    return new Int32(this.x / other.x);
  }

  /** Has the sign of this integer. */
  mod(other: Int32): Int32 {
    return new Int32(this.x % other.x);
  }

  shl(count: int): Int32 {
    return new Int32(this.x << count);
  }

  shr(count: int): Int32 {
    return new Int32(this.x >> count);
  }

  ushr(count: int): Int32 {
    return new Int32(this.x >>> count);
  }

  and(other: Int32): Int32 {
    return new Int32(this.x & other.x);
  }

  or(other: Int32): Int32 {
    return new Int32(this.x | other.x);
  }

  xor(other: Int32): Int32 {
    return new Int32(this.x ^ other.x);
  }

  isNeg(): boolean {
    return this.x < 0;
  }

  isZero(): boolean {
    return this.x === 0;
  }

  static neg(a: Int32): Int32 {
    return new Int32(-a.x);
  }

  static complement(a: Int32): Int32 {
    return new Int32(~a.x);
  }

  /** Below 0, 0 or above 0 as `a` is below, equal to or above `b`. */
  static compare(a: Int32, b: Int32): int {
    return Math.sign(a.x - b.x);
  }

  /** The same for unsigned integers. */
  static ucompare(a: Int32, b: Int32): int {
    return Math.sign((a.x >>> 0) - (b.x >>> 0));
  }
}
