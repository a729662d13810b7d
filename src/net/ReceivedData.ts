import { ByteArray } from '../core/utils/ByteArray';
import { IDataInput } from '../core/utils/IDataInput';
import { EventDispatcher } from '../events/EventDispatcher';
import { hidden, recordOf, registrationOf } from '../kernel/class';
import type { MemberRecord } from '../kernel/record';

/** What streams and sockets have in common: the bytes that have come are read from the object itself. */
export abstract class ReceivedData extends EventDispatcher {
  static {
    // Reflection lists the members with the classes that extend this one.
    const { methods } = recordOf(registrationOf(IDataInput)!);
    hidden(this, '__declares', { methods, accessors: { bytesAvailable: 'readonly uint' } } satisfies MemberRecord);
  }

  /** @internal What has come. Its position is that of the reader. */
  _input = new ByteArray();

  get bytesAvailable(): uint {
    return this._input.bytesAvailable;
  }

  readBoolean(): boolean {
    return this._input.readBoolean();
  }

  readByte(): int {
    return this._input.readByte();
  }

  readBytes(bytes: ByteArray, offset: uint = 0, length: uint = 0): void {
    this._input.readBytes(bytes, offset, length);
  }

  readDouble(): number {
    return this._input.readDouble();
  }

  readFloat(): number {
    return this._input.readFloat();
  }

  readInt(): int {
    return this._input.readInt();
  }

  readMultiByte(length: uint, charSet: string): string | null {
    return this._input.readMultiByte(length, charSet);
  }

  readObject(): any {
    return this._input.readObject();
  }

  readShort(): int {
    return this._input.readShort();
  }

  readUnsignedByte(): uint {
    return this._input.readUnsignedByte();
  }

  readUnsignedInt(): uint {
    return this._input.readUnsignedInt();
  }

  readUnsignedShort(): uint {
    return this._input.readUnsignedShort();
  }

  readUTF(): string {
    return this._input.readUTF();
  }

  readUTFBytes(length: uint): string {
    return this._input.readUTFBytes(length);
  }
}
