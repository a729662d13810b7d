/*
 * Chooses the format by the encoding number: 3 for AMF3, 0 for AMF0, an error for others. The
 * bytes don't tell which format they are in, so the reader has to be given the encoding they were
 * written with.
 */
import { as3 } from '../../../kernel/class';
import { Error } from '../../../kernel/errors';
import type { ByteArray } from '../ByteArray';
import { readAMF0, writeAMF0 } from './AMF0';
import { AMF3Reader, AMF3Writer } from './AMF3';
import { ObjectEncoding } from './ObjectEncoding';

/** ActionScript values as bytes: the format of saved games. Reached through `writeObject` and `readObject` of byte arrays. */
export class AMF {
  static {
    as3(this, 'flash.__native.format.amf::AMF');
  }

  static writeAMF0(bytes: ByteArray, value: unknown): void {
    writeAMF0(bytes, value);
  }

  static readAMF0(bytes: ByteArray): any {
    return readAMF0(bytes);
  }

  static write(encoding: uint, bytes: ByteArray, value: unknown): void {
    // A new writer for each call starts with empty tables, so references don't reach from one
    // written value into another.
    if (encoding === ObjectEncoding.AMF3) new AMF3Writer(bytes).write(value);
    else if (encoding === ObjectEncoding.AMF0) writeAMF0(bytes, value);
    else throw new Error('Object Encoding');
  }

  static read(encoding: uint, bytes: ByteArray): any {
    if (encoding === ObjectEncoding.AMF3) return new AMF3Reader(bytes).read();
    if (encoding === ObjectEncoding.AMF0) return readAMF0(bytes);
    throw new Error('Object Encoding');
  }
}
