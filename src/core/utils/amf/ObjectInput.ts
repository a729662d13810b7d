/*
 * Answers the whole reading interface without a source behind it: value reads return at once with
 * zero, false, null or undefined, and both setters drop what they are given. No state is kept, so
 * calls may come in any order and no read runs past an end.
 */
import { as3 } from '../../../kernel/class';
import { strict } from '../../../kernel/types';
import { ByteArray } from '../ByteArray';
import { IDataInput } from '../IDataInput';

/** Exists for scripts that name it; there is never anything to read. */
export class ObjectInput implements IDataInput {
  static {
    as3(this, 'flash.utils::ObjectInput', { implements: [IDataInput] });
  }

  get bytesAvailable(): uint {
    return 0;
  }
  get objectEncoding(): uint {
    return 0;
  }
  set objectEncoding(version: uint) {}
  get endian(): any {
    return null;
  }
  set endian(value: string) {}

  readBoolean(): boolean {
    return false;
  }
  readByte(): int {
    return 0;
  }
  /**
   * Only the type of the target is looked at; its contents, the offset and the length stay unused.
   */
  readBytes(bytes: ByteArray, offset: uint = 0, length: uint = 0): void {
    strict(bytes, ByteArray);
  }
  readDouble(): number {
    return 0;
  }
  readFloat(): number {
    return 0;
  }
  readInt(): int {
    return 0;
  }
  readMultiByte(length: uint, charSet: string): any {
    return null;
  }
  readObject(): any {}
  readShort(): int {
    return 0;
  }
  readUnsignedByte(): uint {
    return 0;
  }
  readUnsignedInt(): uint {
    return 0;
  }
  readUnsignedShort(): uint {
    return 0;
  }
  readUTF(): any {
    return null;
  }
  readUTFBytes(length: uint): any {
    return null;
  }
}
