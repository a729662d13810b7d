import { as3 } from '../../kernel/class';
import { compress, uncompress, type Packing } from '../../kernel/codec/compress';
import { ModuleCPP } from '../../kernel/codec/ModuleCPP';
import { ArgumentError, Error, RangeError } from '../../kernel/errors';
import { EOFError } from '../errors/EOFError';
import { IOError } from '../errors/IOError';
import { AMF } from './amf/AMF';
import { CompressionAlgorithm } from './CompressionAlgorithm';
import { Endian } from './Endian';
import { IDataInput } from './IDataInput';
import { IDataOutput } from './IDataOutput';
import { completeIndexAccess } from './indexAccess';
import { decodeText, encodeText } from './text/charsets';
import { readUtf8, utf8Length, writeUtf8 } from './text/utf8';

const NOTHING = new Uint8Array(0);
const NO_VIEW = new DataView(NOTHING.buffer);

const isPacking = (algorithm: string): algorithm is Packing =>
  algorithm === 'zlib' || algorithm === 'deflate' || algorithm === 'lzma';

const endOfFile = (): never => Error.throwError(EOFError, 2030);

/**
 * A growing buffer of bytes, read and written as a stream or by index.
 *
 * Byte i lies at index i of `__bytes`, which may be longer than the data. Growing replaces `__bytes`, so nobody keeps it
 * across a write.
 */
export class ByteArray implements IDataInput, IDataOutput {
  static {
    as3(this, 'flash.utils::ByteArray', { implements: [IDataInput, IDataOutput] });
    completeIndexAccess(this.prototype);
  }

  /** The smallest storage of an array that grows by itself. */
  static readonly DEFAULT_ARRAY_BUFFER_LENGTH: int = 256;
  private static _defaultObjectEncoding: uint = 3;

  /** @internal The storage. */
  __bytes: Uint8Array<ArrayBuffer>;
  /** @internal The storage again, for numbers of several bytes. */
  _dataView: DataView<ArrayBuffer>;
  _length: int;
  _position: int;
  _isLittleEndian: boolean;
  _objectEncoding: uint;
  _fixed: boolean;
  shareable: boolean;

  constructor() {
    this.__bytes = NOTHING;
    this._dataView = NO_VIEW;
    this._length = 0;
    this._position = 0;
    this._isLittleEndian = false;
    this._objectEncoding = ByteArray._defaultObjectEncoding;
    this._fixed = false;
    this.shareable = false;
  }

  /** The AMF version that new arrays begin with. */
  static get defaultObjectEncoding(): uint {
    return ByteArray._defaultObjectEncoding;
  }
  static set defaultObjectEncoding(version: uint) {
    ByteArray._defaultObjectEncoding = version >>> 0;
  }

  get length(): uint {
    return this._length;
  }
  set length(value: uint) {
    const before = this._length;
    this.__setLength(value >>> 0);
    if (this._length > before) this.__bytes.fill(0, before, this._length);
    if (this._position > this._length) this._position = this._length;
  }

  get position(): uint {
    return this._position;
  }
  set position(value: uint) {
    this._position = value >>> 0;
  }

  get bytesAvailable(): uint {
    return this._position < this._length ? this._length - this._position : 0;
  }

  get endian(): string {
    return this._isLittleEndian ? Endian.LITTLE_ENDIAN : Endian.BIG_ENDIAN;
  }
  set endian(value: string) {
    if (value !== Endian.LITTLE_ENDIAN && value !== Endian.BIG_ENDIAN) Error.throwError(ArgumentError, 2008, 'endian');
    this._isLittleEndian = value === Endian.LITTLE_ENDIAN;
  }

  get objectEncoding(): uint {
    return this._objectEncoding;
  }
  set objectEncoding(version: uint) {
    this._objectEncoding = version >>> 0;
  }

  /** The whole storage: byte i of the data lies at offset i; what lies behind the length is no data. */
  get buffer(): ArrayBuffer {
    return this.__bytes.buffer;
  }

  // Reading

  readBoolean(): boolean {
    return this.readUnsignedByte() !== 0;
  }

  readByte(): int {
    return this._dataView.getInt8(this.__take(1));
  }

  readUnsignedByte(): uint {
    return this._dataView.getUint8(this.__take(1));
  }

  readShort(): int {
    return this._dataView.getInt16(this.__take(2), this._isLittleEndian);
  }

  readUnsignedShort(): uint {
    return this._dataView.getUint16(this.__take(2), this._isLittleEndian);
  }

  readInt(): int {
    return this._dataView.getInt32(this.__take(4), this._isLittleEndian);
  }

  readUnsignedInt(): uint {
    return this._dataView.getUint32(this.__take(4), this._isLittleEndian);
  }

  readFloat(): number {
    return this._dataView.getFloat32(this.__take(4), this._isLittleEndian);
  }

  readDouble(): number {
    return this._dataView.getFloat64(this.__take(8), this._isLittleEndian);
  }

  /** Copies bytes into another array, all that are left when no length is given. */
  readBytes(bytes: ByteArray, offset: uint = 0, length: uint = 0): void {
    const count = length >>> 0 || this.bytesAvailable;
    const from = this.__take(count);
    const to = offset >>> 0;
    if (count === 0) return;
    const position = bytes._position;
    bytes._position = to;
    bytes.__beforeWrite(count);
    bytes._position = position;
    bytes.__bytes.set(this.__bytes.subarray(from, from + count), to);
  }

  readUTF(): string {
    return this.readUTFBytes(this.readUnsignedShort());
  }

  readUTFBytes(length: uint): string {
    const from = this.__take(length >>> 0);
    const text = readUtf8(this.__bytes, from, this._position);
    return text.charCodeAt(0) === 0xfeff ? text.slice(1) : text;
  }

  readMultiByte(length: uint, charSet: string): string | null {
    const from = this.__take(length >>> 0);
    return decodeText(this.__bytes.subarray(from, this._position), charSet);
  }

  /** Reads a value that `writeObject` wrote. */
  readObject(): any {
    return AMF.read(this._objectEncoding, this);
  }

  // Writing

  writeBoolean(value: boolean): void {
    this.writeByte(value ? 1 : 0);
  }

  writeByte(value: int): void {
    const at = this._position;
    if (at >= this._length) this.__beforeWrite(1);
    this.__bytes[at] = value;
    this._position = at + 1;
  }

  writeShort(value: int): void {
    const at = this.__give(2);
    this._dataView.setInt16(at, value, this._isLittleEndian);
  }

  writeInt(value: int): void {
    const at = this.__give(4);
    this._dataView.setInt32(at, value, this._isLittleEndian);
  }

  writeUnsignedInt(value: uint): void {
    this.writeInt(value);
  }

  writeFloat(value: number): void {
    const at = this.__give(4);
    this._dataView.setFloat32(at, value, this._isLittleEndian);
  }

  writeDouble(value: number): void {
    const at = this.__give(8);
    this._dataView.setFloat64(at, value, this._isLittleEndian);
  }

  /** Copies bytes from another array, all from the offset on when no length is given. */
  writeBytes(bytes: ByteArray, offset: uint = 0, length: uint = 0): void {
    const from = Math.min(offset >>> 0, bytes._length);
    const rest = bytes._length - from;
    const count = Math.min(length >>> 0 || rest, rest);
    if (count === 0) return;
    const at = this.__give(count);
    this.__bytes.set(bytes.__bytes.subarray(from, from + count), at);
  }

  writeUTF(value: string): void {
    const text = String(value);
    const count = utf8Length(text);
    if (count > 0xffff) Error.throwError(RangeError, 2006);
    this.writeShort(count);
    const at = this.__give(count);
    writeUtf8(text, this.__bytes, at);
  }

  writeUTFBytes(value: string): void {
    const text = String(value);
    const at = this.__give(utf8Length(text));
    writeUtf8(text, this.__bytes, at);
  }

  writeMultiByte(value: string, charSet: string): void {
    this.__write(encodeText(String(value), charSet));
  }

  /** Writes any value in the format that `objectEncoding` names. */
  writeObject(value: any): void {
    AMF.write(this._objectEncoding, this, value);
  }

  // The whole array

  /** Leaves the position at the end. Data that cannot be compressed stays as it is. */
  compress(algorithm: string = CompressionAlgorithm.ZLIB): void {
    this.__compress(algorithm);
  }

  /** Leaves the position at the start. The expected length only saves memory. */
  uncompress(algorithm: string = CompressionAlgorithm.ZLIB, expectedLength: int = 0): void {
    this.__uncompress(algorithm, expectedLength);
  }

  deflate(): void {
    this.__compress(CompressionAlgorithm.DEFLATE);
  }

  inflate(): void {
    this.__uncompress(CompressionAlgorithm.DEFLATE);
  }

  clear(): void {
    this.__setLength(0);
    this._position = 0;
  }

  hasOwnProperty(index: PropertyKey): boolean {
    return typeof index !== 'symbol' && this.__has(+index);
  }

  /** The data as text: UTF-8, or the UTF-16 that a byte order mark announces. */
  toString(): string {
    const mark = this._length > 1 ? (this.__bytes[0]! << 8) | this.__bytes[1]! : 0;
    const charSet = mark === 0xfeff ? 'utf-16be' : mark === 0xfffe ? 'utf-16le' : 'utf-8';
    return decodeText(this.__data(), charSet);
  }

  toJSON(key: string): unknown {
    return 'ByteArray';
  }

  /** Stores `newValue` when the integer at the index is the expected one; gives the integer found. */
  atomicCompareAndSwapIntAt(byteIndex: int, expectedValue: int, newValue: int): int {
    if (byteIndex < 0 || byteIndex & 3) Error.throwError(ArgumentError, 2004);
    if (byteIndex + 4 > this._length) Error.throwError(RangeError, 2006);
    const found = this._dataView.getInt32(byteIndex, this._isLittleEndian);
    if (found === (expectedValue | 0)) this._dataView.setInt32(byteIndex, newValue, this._isLittleEndian);
    return found;
  }

  /** Sets the length when it is the expected one; gives the length found. */
  atomicCompareAndSwapLength(expectedLength: int, newLength: int): int {
    const found = this._length;
    if (found === (expectedLength | 0)) this.length = newLength;
    return found;
  }

  // Access by index

  __has(index: int): boolean {
    return index >= 0 && index < this._length;
  }

  __get(index: int): uint | undefined {
    return index < this._length ? this.__bytes[index] : undefined;
  }

  __set(index: int, value: int): int {
    // Scripts may count in texts.
    const at = index | 0;
    if (at >= this._length) this.length = at + 1;
    this.__bytes[at] = value;
    return value;
  }

  /** Bytes cannot be taken out of the middle. */
  __delete(index: int): boolean {
    return false;
  }

  // For the runtime

  /** @internal Moves past `count` bytes that are there and gives the position before them. */
  __take(count: number): number {
    const at = this._position;
    if (at + count > this._length) endOfFile();
    this._position = at + count;
    return at;
  }

  /** @internal Makes room for `count` bytes, moves past them and gives the position before them. */
  __give(count: number): number {
    const at = this._position;
    if (at + count > this._length) this.__beforeWrite(count);
    this._position = at + count;
    return at;
  }

  /** @internal Makes the array reach `count` bytes beyond the position, so that they can be stored straight away. */
  __beforeWrite(count: number): void {
    const before = this._length;
    const end = this._position + count;
    if (end <= before) return;
    this.__setLength(end);
    // A position behind the end leaves a gap, which may hold what was once cut off.
    if (this._position > before) this.__bytes.fill(0, before, this._position);
  }

  /** @internal Sets the length; true when the storage was replaced. Bytes that come to light are those cut off before. */
  __setLength(length: uint): boolean {
    let capacity = this.__bytes.length;
    if (length === 0) this.__store(NOTHING);
    if (length <= capacity) {
      this._length = length;
      return length === 0;
    }
    if (this._fixed) capacity = length;
    else if (capacity === 0) capacity = Math.max(ByteArray.DEFAULT_ARRAY_BUFFER_LENGTH, length);
    else while (capacity < length) capacity *= 2;
    const bytes = new Uint8Array(capacity);
    bytes.set(this.__bytes);
    this.__store(bytes);
    this._length = length;
    return true;
  }

  /** @internal */
  __store(bytes: Uint8Array<ArrayBuffer>): void {
    this.__bytes = bytes;
    this._dataView = bytes.length ? new DataView(bytes.buffer, bytes.byteOffset, bytes.length) : NO_VIEW;
  }

  /** @internal */
  __compress(algorithm: string): void {
    this._position = 0;
    const packed = isPacking(algorithm) && compress(this.__data(), algorithm);
    if (!packed) return;
    this.__wrap(packed);
    this._position = this._length;
  }

  /** @internal Data that cannot be decompressed stays as it is. */
  __uncompress(algorithm: string, expectedLength: int = 0): void {
    this._position = 0;
    let data: Uint8Array<ArrayBuffer> | null = null;
    try {
      if (isPacking(algorithm)) data = uncompress(this.__data(), algorithm, expectedLength);
    } catch {
      // The codec module's memory is exhausted.
    }
    if (data) this.__wrap(data);
    else if (this._length) throw new IOError('There was an error decompressing the data.', 2058);
  }

  /** @internal A fixed array grows to exactly the length it needs, so its buffer can be handed over whole. */
  __fixed(fixed: boolean): this {
    this._fixed = fixed;
    return this;
  }

  /** @internal The data without the spare room, as a view: valid until the next write. */
  __data(start = 0, end = this._length): Uint8Array<ArrayBuffer> {
    return this.__bytes.subarray(start, end);
  }

  /** @internal Writes plain bytes at the position. */
  __write(bytes: Uint8Array): void {
    const at = this.__give(bytes.length);
    this.__bytes.set(bytes, at);
  }

  /** @internal The array becomes the bytes given, all of their buffer, and shares it; position 0. */
  __wrap(bytes: Uint8Array<ArrayBuffer>, length = bytes.length): this {
    this.__store(bytes);
    this._length = length;
    this._position = 0;
    return this;
  }

  /** @internal The array becomes the buffer's bytes; it shares the buffer unless a copy is asked for. */
  __fromArrayBuffer(buffer: ArrayBuffer, copy = false): this {
    return this.__wrap(new Uint8Array(copy ? buffer.slice(0) : buffer));
  }

  /** @internal The array becomes the other one's data; both share it unless a copy is asked for. */
  __fromByteArray(source: ByteArray, copy = false): this {
    // The bytes of a window begin inside their buffer, where `buffer` could not show them.
    if (copy || source.__bytes.byteOffset > 0) return this.__fromSubUint8Array(source.__data());
    return this.__wrap(source.__bytes, source._length);
  }

  /** @internal The array becomes a copy of a stretch of some buffer. */
  __fromSubUint8Array(bytes: Uint8Array): this {
    return this.__wrap(new Uint8Array(bytes));
  }

  /** @internal The array becomes a copy of a block of the codec module's memory. */
  __fromCPPMem(address: uint, size: uint): this {
    return this.__fromSubUint8Array(ModuleCPP.HEAPU8.subarray(address, address + size));
  }

  /** @internal Copies bytes from the position on into the codec module's memory. The position stays. */
  __readBytesToCPPMem(address: uint, count: uint = this.bytesAvailable): void {
    if (count > this.bytesAvailable) endOfFile();
    ModuleCPP.HEAPU8.set(this.__data(this._position, this._position + count), address);
  }

  /** @internal A copy of bytes [begin, end) of a buffer. */
  static __slice(buffer: ArrayBuffer, begin: number, end: number): ArrayBuffer {
    return buffer.slice(begin, end);
  }
}
