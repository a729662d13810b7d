import { register } from '../../kernel/class';

const LARGEST = 2 ** 30;

/** The smallest power of two that holds `n`, for texture sizes: from 1 to 2^30. */
export function getNextPowerOfTwo(n: number): number {
  let power = 1;
  // The tolerance forgives sizes that were computed and came out a hair too large.
  while (power < n - 1e-9 && power < LARGEST) power *= 2;
  return power;
}
register(getNextPowerOfTwo, 'flash.__native.utils::getNextPowerOfTwo');
