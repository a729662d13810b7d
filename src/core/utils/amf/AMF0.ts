/*
 * Writes and reads AMF0, where a marker byte tells the kind of the value that follows. Objects and
 * arrays go out as lists of names and values that recurse into `writeAMF0`; `readMembers` takes
 * them back in up to the end marker. The format as written here has no references, so cycles are
 * refused. Dates, byte arrays, dictionaries and XML are passed to AMF3 behind a marker of their
 * own.
 */
import { Error } from '../../../kernel/errors';
import type { ByteArray } from '../ByteArray';
import { readUtf8, utf8Length, writeUtf8 } from '../text/utf8';
import { AMF3Reader, AMF3Writer, hasFormOfItsOwn } from './AMF3';
import { dynamicNames, setMember } from './serialMembers';

/**
 * `ObjectEnd` is accepted only behind an empty name, not as the start of a value. `StrictArray` is
 * read but not written.
 */
const enum Marker {
  Number = 0,
  Boolean = 1,
  String = 2,
  Object = 3,
  Null = 5,
  Undefined = 6,
  EcmaArray = 8,
  ObjectEnd = 9,
  StrictArray = 10,
  /** An AMF3 value follows. */
  Avmplus = 17,
}

/** The longest run of empty places behind an array's last element that is believed. */
const MAX_HOLES = 0x10000;

/** Writes one AMF0 value. Numbers are in network order whatever the byte order of the array. */
export function writeAMF0(bytes: ByteArray, value: unknown, ancestors: object[] = []): void {
  switch (typeof value) {
    case 'boolean':
      bytes.writeByte(Marker.Boolean);
      bytes.writeByte(value ? 1 : 0);
      return;
    case 'number':
      bytes.writeByte(Marker.Number);
      writeDouble(bytes, value);
      return;
    case 'string':
      bytes.writeByte(Marker.String);
      writeString(bytes, value);
      return;
    case 'object':
      if (value === null) bytes.writeByte(Marker.Null);
      else writeObject(bytes, value, ancestors);
      return;
    default:
      // Functions and the like have no form.
      bytes.writeByte(Marker.Undefined);
  }
}

function writeObject(bytes: ByteArray, value: object, ancestors: object[]): void {
  // The AMF3 writer is new each time: references work inside this value, but not between two such
  // values.
  if (hasFormOfItsOwn(value)) {
    bytes.writeByte(Marker.Avmplus);
    new AMF3Writer(bytes).write(value);
    return;
  }
  // `ancestors` is the path from the outermost value to this one, not all that was sent. `[shared,
  // shared]` passes, as the first is popped before the second begins.
  if (ancestors.includes(value)) throw new Error('AMF0 has no references, and this value contains itself');
  ancestors.push(value);
  if (Array.isArray(value)) {
    bytes.writeByte(Marker.EcmaArray);
    // The full length, gaps included. The elements follow as members named by their index, so gaps
    // take no bytes.
    writeUint32(bytes, value.length);
  } else bytes.writeByte(Marker.Object);
  for (const name of dynamicNames(value)) {
    writeString(bytes, name);
    writeAMF0(bytes, (value as Record<string, unknown>)[name], ancestors);
  }
  // The empty name tells `readMembers` to stop.
  writeString(bytes, '');
  bytes.writeByte(Marker.ObjectEnd);
  ancestors.pop();
}

/** Reads one AMF0 value. */
export function readAMF0(bytes: ByteArray): any {
  const marker = bytes.readByte();
  switch (marker) {
    case Marker.Number:
      return readDouble(bytes);
    case Marker.Boolean:
      return bytes.readBoolean();
    case Marker.String:
      return readString(bytes);
    case Marker.Object:
      return readMembers(bytes, {});
    case Marker.Null:
      return null;
    case Marker.Undefined:
      return undefined;
    case Marker.EcmaArray: {
      const length = readUint32(bytes);
      const array = readMembers(bytes, [] as unknown[]);
      // The announced length can add gaps at the end but not cut elements off. With no element, 3
      // gives a length of 3; with one element, 4294967295 is beyond the limit and the length stays
      // 1.
      if (length > array.length && length <= array.length + MAX_HOLES) array.length = length;
      return array;
    }
    case Marker.StrictArray: {
      const length = readUint32(bytes);
      const array: unknown[] = [];
      // The array grows with what is read and not by the announced length. Each value takes at
      // least one byte, so a false count stops at the end of the data.
      for (let i = 0; i < length; i++) array.push(readAMF0(bytes));
      return array;
    }
    case Marker.Avmplus:
      return new AMF3Reader(bytes).read();
    default:
      throw `AMF0 Unknown marker ${marker}`;
  }
}

function readMembers<T extends object>(bytes: ByteArray, object: T): T {
  // The value is read before `setMember` decides about it, so the position is right for the next
  // name in any case.
  for (let name = readString(bytes); name !== ''; name = readString(bytes)) setMember(object, name, readAMF0(bytes));
  if (bytes.readByte() !== Marker.ObjectEnd) throw 'AMF0 End marker is not found';
  return object;
}

function writeString(bytes: ByteArray, text: string): void {
  const length = utf8Length(text);
  // Counted in UTF-8 bytes, not characters: "é" takes two. The limit holds for member names as
  // well.
  if (length > 0xffff) throw 'AMF short string exceeded';
  const at = bytes.__give(2 + length);
  // `DataView` uses network order unless told otherwise, which makes the result independent of
  // `endian`.
  bytes._dataView.setUint16(at, length);
  writeUtf8(text, bytes.__bytes, at + 2);
}

function readString(bytes: ByteArray): string {
  const length = bytes._dataView.getUint16(bytes.__take(2));
  const from = bytes.__take(length);
  return readUtf8(bytes.__bytes, from, from + length);
}

function writeUint32(bytes: ByteArray, value: number): void {
  const at = bytes.__give(4);
  bytes._dataView.setUint32(at, value);
}

const readUint32 = (bytes: ByteArray): number => bytes._dataView.getUint32(bytes.__take(4));

function writeDouble(bytes: ByteArray, value: number): void {
  const at = bytes.__give(8);
  bytes._dataView.setFloat64(at, value);
}

const readDouble = (bytes: ByteArray): number => bytes._dataView.getFloat64(bytes.__take(8));
