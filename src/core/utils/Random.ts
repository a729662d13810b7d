import { as3 } from '../../kernel/class';
import { getTimer } from '../../kernel/clock';

/** The seeded generator behind `BitmapData.pixelDissolve`: a seed always dissolves the same pixels. */
export class Random {
  static {
    as3(this, 'flash.__native.utils::Random');
  }
  private static stamp: int = getTimer();

  /** Without a seed the clock gives one. */
  static seed(n: int = 0): void {
    Random.stamp = n === 0 ? getTimer() : n | 0;
  }

  /** From 0 to 32767. */
  static short(): int {
    // The product loses its lowest bits as a double does, so Math.imul would give another sequence.
    Random.stamp = (1103515245 * Random.stamp + 12345) | 0;
    return (Random.stamp >> 16) & 32767;
  }

  /** From 0 to 1, both included. */
  static random(): number {
    return Random.short() / 32767;
  }

  /** A whole number between the bounds, both included. */
  static range(min: number = 0, max: number = 1): int {
    return min + (Random.short() % (1 + max - min));
  }

  /** From 0 to n - 1. */
  static value(n: int): int {
    return Random.short() % n;
  }
}
