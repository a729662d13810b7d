import { as3 } from '../../kernel/class';
import { Error, RangeError } from '../../kernel/errors';
import { ByteArray } from './ByteArray';

/**
 * A window on bytes [start, end) of another array: nothing is copied, and what is written shows in both. Its position is
 * its own, and so is its byte order, which begins as the parent's. Without a parent it is an ordinary array.
 *
 * A window looks at the storage that its parent has when it is made. A parent that grows gets a new one, and the two part.
 */
export class SubByteArray extends ByteArray {
  static {
    as3(this, 'flash.__native.utils::SubByteArray');
  }

  _array: ByteArray | null;
  _start: uint;
  _end: uint;

  constructor(array: ByteArray | null = null, start: uint = 0, end: uint = array ? array.length : 0) {
    super();
    this._array = null;
    this._start = start >>> 0;
    this._end = end >>> 0;
    if (!array) return;
    // Damaged files announce more than they hold.
    this._end = Math.min(this._end, array._length);
    this._start = Math.min(this._start, this._end);
    this.__wrap(array.__data(this._start, this._end));
    this._array = array;
    this._isLittleEndian = array._isLittleEndian;
    this._objectEncoding = array._objectEncoding;
  }

  /** Of a window, a copy of its bytes. */
  get buffer(): ArrayBuffer {
    return this._array ? this.__data().slice().buffer : super.buffer;
  }

  /** A window that is read to its end gives null. */
  readMultiByte(length: uint, charSet: string): string | null {
    return this._array && this._position === this._length ? null : super.readMultiByte(length, charSet);
  }

  /** A window that is full takes nothing. */
  writeBytes(bytes: ByteArray, offset: uint = 0, length: uint = 0): void {
    if (!this._array || this._position !== this._length) super.writeBytes(bytes, offset, length);
  }

  /** A window can shrink, but not reach beyond its end. */
  __setLength(length: uint): boolean {
    if (this._array && length > this.__bytes.length) Error.throwError(RangeError, 2006);
    return super.__setLength(length);
  }

  /** With a storage of its own an array is no window any more. */
  __store(bytes: Uint8Array<ArrayBuffer>): void {
    super.__store(bytes);
    this._array = null;
  }
}
