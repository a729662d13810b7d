/*
 * Declares the writing side of a byte stream, as a type and as a run-time value of the same name.
 * Bytes and shorts have one write each, though `IDataInput` reads them both signed and unsigned.
 */
import { as3interface } from '../../kernel/class';
import type { ByteArray } from './ByteArray';

/** What can be written as a stream of bytes. */
export interface IDataOutput {
  endian: string;
  objectEncoding: uint;
  writeBoolean(value: boolean): void;
  writeByte(value: int): void;
  writeBytes(bytes: ByteArray, offset?: uint, length?: uint): void;
  writeDouble(value: number): void;
  writeFloat(value: number): void;
  writeInt(value: int): void;
  writeMultiByte(value: string, charSet: string): void;
  writeObject(value: any): void;
  writeShort(value: int): void;
  writeUnsignedInt(value: uint): void;
  writeUTF(value: string): void;
  writeUTFBytes(value: string): void;
}

export const IDataOutput = as3interface<IDataOutput>('flash.utils::IDataOutput');
