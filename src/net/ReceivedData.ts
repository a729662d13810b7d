import { ByteArray } from '../core/utils/ByteArray';
import { EventDispatcher } from '../events/EventDispatcher';

/** What streams and sockets have in common: the bytes that have come are read from the object itself. */
export abstract class ReceivedData extends EventDispatcher {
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
