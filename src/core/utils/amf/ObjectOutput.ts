/*
 * Takes the calls of a writer and drops their values: the getters answer 0 and null whatever was
 * set before, and nothing is remembered between calls. `writeBytes` alone looks at an argument.
 */
import { as3 } from '../../../kernel/class';
import { strict } from '../../../kernel/types';
import { ByteArray } from '../ByteArray';
import { IDataOutput } from '../IDataOutput';

/** Exists for scripts that name it; what is written goes nowhere. */
export class ObjectOutput implements IDataOutput {
  static {
    as3(this, 'flash.utils::ObjectOutput', { implements: [IDataOutput] });
  }

  get objectEncoding(): uint {
    return 0;
  }
  set objectEncoding(version: uint) {}
  get endian(): any {
    return null;
  }
  set endian(value: string) {}

  writeBoolean(value: boolean): void {}
  writeByte(value: int): void {}
  /**
   * The source must pass the check for `ByteArray` although none of its bytes are used.
   */
  writeBytes(bytes: ByteArray, offset: uint = 0, length: uint = 0): void {
    strict(bytes, ByteArray);
  }
  writeDouble(value: number): void {}
  writeFloat(value: number): void {}
  writeInt(value: int): void {}
  writeMultiByte(value: string, charSet: string): void {}
  writeObject(value: any): void {}
  writeShort(value: int): void {}
  writeUnsignedInt(value: uint): void {}
  writeUTF(value: string): void {}
  writeUTFBytes(value: string): void {}
}
