/*
 * Declares the reading side of a byte stream twice under one name: as a type for the compiler and
 * as a value that exists at run time.
 */
import { as3interface } from '../../kernel/class';
import type { ByteArray } from './ByteArray';

/** What can be read as a stream of bytes. */
export interface IDataInput {
  readonly bytesAvailable: uint;
  endian: string;
  objectEncoding: uint;
  readBoolean(): boolean;
  readByte(): int;
  readBytes(bytes: ByteArray, offset?: uint, length?: uint): void;
  readDouble(): number;
  readFloat(): number;
  readInt(): int;
  /**
   * Callers must expect null: a `SubByteArray` window read to its end answers that.
   */
  readMultiByte(length: uint, charSet: string): string | null;
  readObject(): any;
  readShort(): int;
  readUnsignedByte(): uint;
  readUnsignedInt(): uint;
  readUnsignedShort(): uint;
  readUTF(): string;
  readUTFBytes(length: uint): string;
}

export const IDataInput = as3interface<IDataInput>('flash.utils::IDataInput');
