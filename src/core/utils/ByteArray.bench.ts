/*
 * Times the same stream of little-endian records through a hand-written `DataView` wrapper and
 * through `ByteArray`. Both objects live for the whole module and are rewound before each pass.
 * The write cases have to run first, since the read cases consume the 15000 bytes they leave
 * behind.
 */
import { test } from 'vitest';
import { RangeError } from '../../kernel/errors';
import { compare } from '../../testing/bench';
import { ByteArray } from './ByteArray';

/** What one would write by hand around a `DataView` for the same job: both byte orders, growing, an error at the end. */
class Wrapper {
  view = new DataView(new ArrayBuffer(16));
  length = 0;
  position = 0;
  littleEndian = false;

  /**
   * Raises the length to cover the coming write and, when the storage is too small, moves the
   * bytes to one twice the needed length. The short of the second record, at position 16, needs 18
   * bytes, so 16 become 36. It replaces `view`, so writers call it before they touch the view.
   */
  room(count: number): void {
    this.length = Math.max(this.length, this.position + count);
    if (this.length <= this.view.byteLength) return;
    const bytes = new Uint8Array(this.length * 2);
    bytes.set(new Uint8Array(this.view.buffer));
    this.view = new DataView(bytes.buffer);
  }
  /**
   * Runs before the position moves, so a failed read leaves the position where it was.
   */
  check(count: number): void {
    if (this.position + count > this.length) throw new RangeError('end of file');
  }
  readUint8(): number {
    this.check(1);
    return this.view.getUint8(this.position++);
  }
  readUint16(): number {
    this.check(2);
    const value = this.view.getUint16(this.position, this.littleEndian);
    this.position += 2;
    return value;
  }
  readInt32(): number {
    this.check(4);
    const value = this.view.getInt32(this.position, this.littleEndian);
    this.position += 4;
    return value;
  }
  readFloat64(): number {
    this.check(8);
    const value = this.view.getFloat64(this.position, this.littleEndian);
    this.position += 8;
    return value;
  }
  writeUint8(value: number): void {
    this.room(1);
    this.view.setUint8(this.position++, value);
  }
  writeUint16(value: number): void {
    this.room(2);
    this.view.setUint16(this.position, value, this.littleEndian);
    this.position += 2;
  }
  writeInt32(value: number): void {
    this.room(4);
    this.view.setInt32(this.position, value, this.littleEndian);
    this.position += 4;
  }
  writeFloat64(value: number): void {
    this.room(8);
    this.view.setFloat64(this.position, value, this.littleEndian);
    this.position += 8;
  }
}

const wrapper = new Wrapper();
wrapper.littleEndian = true;
const array = new ByteArray();
array.endian = 'littleEndian';

test('1000 records of a byte, a short, an int and a double', () => {
  // Both ways are written out, so that the engine sees one class at each call, as it does in a reader of files.
  compare('write', {
    'by hand': () => {
      wrapper.position = 0;
      // One record takes 1 + 2 + 4 + 8 = 15 bytes. From 256 on, the byte keeps only the lowest 8
      // bits of `i`, in both ways alike. Later passes overwrite the same bytes, so storage grows
      // in the first one only.
      for (let i = 0; i < 1000; i++) {
        wrapper.writeUint8(i);
        wrapper.writeUint16(i);
        wrapper.writeInt32(i);
        wrapper.writeFloat64(i);
      }
    },
    ByteArray: () => {
      array.position = 0;
      for (let i = 0; i < 1000; i++) {
        array.writeByte(i);
        array.writeShort(i);
        array.writeInt(i);
        array.writeDouble(i);
      }
    },
  });
  compare('read', {
    'by hand': () => {
      // The sum uses the result of each read, which keeps the reads from being dropped as dead
      // code.
      let sum = 0;
      wrapper.position = 0;
      for (let i = 0; i < 1000; i++)
        sum += wrapper.readUint8() + wrapper.readUint16() + wrapper.readInt32() + wrapper.readFloat64();
      return sum;
    },
    ByteArray: () => {
      let sum = 0;
      array.position = 0;
      for (let i = 0; i < 1000; i++)
        sum += array.readUnsignedByte() + array.readUnsignedShort() + array.readInt() + array.readDouble();
      return sum;
    },
  });
});
