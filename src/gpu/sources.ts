/** Typed arrays for uploads, from what scripts hand in. */
import type { ByteArray } from '../core/utils/ByteArray';
import { Error, RangeError } from '../kernel/errors';

interface ViewType<T> {
  new (buffer: ArrayBuffer, byteOffset: number, length: number): T;
  readonly BYTES_PER_ELEMENT: number;
}

/** `count` elements of a byte array's storage, or all up to its end. Nothing is copied. */
export function viewOf<T>(type: ViewType<T>, bytes: ByteArray, byteOffset: number, count?: number): T {
  const { buffer } = bytes;
  const size = type.BYTES_PER_ELEMENT;
  const length = count ?? Math.max(0, Math.floor((buffer.byteLength - byteOffset) / size));
  const end = byteOffset + size * length;
  if (byteOffset < 0 || byteOffset % size || end > buffer.byteLength)
    throw new RangeError(
      `Bytes ${byteOffset} to ${end} of a byte array: it holds ${buffer.byteLength}, and elements begin at multiples of ${size}`,
      2006,
    );
  return new type(buffer, byteOffset, length);
}

/** Copies the numbers from `start` on until the target is full. */
export function copyInto<T extends { [index: number]: number; length: number }>(
  target: T,
  values: ArrayLike<number>,
  start: number,
): T {
  const end = start + target.length;
  if (start < 0 || end > values.length) Error.throwError(RangeError, 1125, start < 0 ? start : end - 1, values.length);
  for (let i = 0; i < target.length; i++) target[i] = values[start + i]!;
  return target;
}
