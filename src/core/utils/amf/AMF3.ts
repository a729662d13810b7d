/*
 * Writes and reads AMF3, in which repeated strings, objects and classes are sent as numbers.
 * Writer and reader each keep three tables, numbered from 0 in the order of first appearance. Both
 * have to enter the same things in the same order, or later numbers point to the wrong entry. The
 * tables belong to one instance, and `AMF` makes a new one for each value. Most values start with
 * a marker and a head whose lowest bit is 1 when the content follows and 0 when the rest is a
 * number in a table.
 */
import type { Class } from '../../../kernel/class';
import { Error } from '../../../kernel/errors';
import { keysOf } from '../../../kernel/iteration';
import { EOFError } from '../../errors/EOFError';
import { XML } from '../../xml/XML';
import { XMLList } from '../../xml/XMLList';
import { ByteArray } from '../ByteArray';
import { Dictionary } from '../Dictionary';
import { readUtf8, utf8Length, writeUtf8 } from '../text/utf8';
import { getAliasByClass, getClassByAlias } from './aliases';
import { dynamicNames, serialClassOf, setMember, type SerialClass } from './serialMembers';

/**
 * The vector markers are known to the reader just to be refused by number; `markerOf` doesn't
 * return them.
 */
const enum Marker {
  Undefined = 0,
  Null = 1,
  False = 2,
  True = 3,
  Integer = 4,
  Double = 5,
  String = 6,
  Date = 8,
  Array = 9,
  Object = 10,
  XML = 11,
  ByteArray = 12,
  VectorInt = 13,
  VectorUint = 14,
  VectorDouble = 15,
  VectorObject = 16,
  Dictionary = 17,
}

/** Integers from here on are written as doubles. */
const INTEGER_LIMIT = 0xfffffff;
/**
 * Exclusive: 29 bits. A head gives one of them to the flag, so the largest length is 2^28 − 1.
 */
const U29_LIMIT = 0x20000000;

/** How an object is written. */
function markerOf(value: object): Marker {
  // What matches no test, such as an instance of a class, is sent as an object with members.
  if (Array.isArray(value)) return Marker.Array;
  if (Object.getPrototypeOf(value) === Object.prototype) return Marker.Object;
  if (value instanceof Date) return Marker.Date;
  if (value instanceof ByteArray) return Marker.ByteArray;
  if (value instanceof Dictionary) return Marker.Dictionary;
  return value instanceof XML ? Marker.XML : Marker.Object;
}

/** True for objects whose content is no member: a list of their members would come out empty. */
export function hasFormOfItsOwn(value: object): boolean {
  // Asking `markerOf` keeps AMF0 in step with the kinds that `writeContent` treats specially:
  // dates, byte arrays, dictionaries and XML.
  const marker = markerOf(value);
  return marker !== Marker.Array && marker !== Marker.Object;
}

/**
 * Writes one value. A string, object or class that was sent before is written as its number. Numbers are in network order
 * whatever the byte order of the array.
 */
export class AMF3Writer {
  private readonly strings = new Map<string, number>();
  /**
   * Compared by identity: two equal objects get two numbers.
   */
  private readonly objects = new Map<object, number>();
  /**
   * Relies on `serialClassOf` giving the same description object for objects of the same class;
   * otherwise the class would be described again each time.
   */
  private readonly classes = new Map<SerialClass, number>();

  constructor(private readonly bytes: ByteArray) {}

  write(value: unknown): void {
    // `typeof` calls wrapped values objects, and they would be sent as such.
    if (value instanceof Number || value instanceof String || value instanceof Boolean) value = value.valueOf();
    const { bytes } = this;
    switch (typeof value) {
      case 'boolean':
        bytes.writeByte(value ? Marker.True : Marker.False);
        return;
      case 'number':
        // `value | 0` rules out fractions, NaN and whatever exceeds 32 bits. Negative numbers go
        // out as doubles, and so does 268435455, though 29 bits with sign could hold it.
        if (value === (value | 0) && value >= 0 && value < INTEGER_LIMIT) {
          bytes.writeByte(Marker.Integer);
          this.writeU29(value);
        } else {
          bytes.writeByte(Marker.Double);
          this.writeDouble(value);
        }
        return;
      case 'string':
        bytes.writeByte(Marker.String);
        this.writeString(value);
        return;
      case 'object':
        if (value === null) bytes.writeByte(Marker.Null);
        else this.writeObject(value);
        return;
      default:
        // Functions and the like have no form.
        bytes.writeByte(Marker.Undefined);
    }
  }

  private writeObject(value: object): void {
    const marker = markerOf(value);
    this.bytes.writeByte(marker);
    // An empty byte array takes no number.
    if (marker === Marker.ByteArray && (value as ByteArray).length === 0) this.writeU29(1);
    else if (!this.writeReference(value)) this.writeContent(marker, value);
  }

  private writeContent(marker: Marker, value: any): void {
    switch (marker) {
      case Marker.Array:
        return this.writeArray(value);
      case Marker.Date:
        // A date has no length, so its head is the bare flag.
        this.writeU29(1);
        return this.writeDouble(value.getTime());
      case Marker.ByteArray:
        // Multiplied, not shifted: a shift could wrap a huge length round to a small one, which
        // the range check in `writeU29` would let pass.
        this.writeU29(value.length * 2 + 1);
        this.bytes.__write(value.__data());
        // Changes the array that was sent: its position is at its end afterwards.
        value.position = value.length;
        return;
      case Marker.Dictionary:
        return this.writeDictionary(value);
      case Marker.XML:
        // Goes round the table of strings, as `readText` does on the other side. The markup takes
        // no string number.
        return this.writeText(value.toXMLString());
      default:
        return this.writeMembers(value);
    }
  }

  private writeArray(array: unknown[]): void {
    // Counts the elements before the first gap. For `[1, 2, , 4]` that is 2; the names are "0",
    // "1" and "3", and `slice(2)` leaves "3" to be sent by name.
    let dense = 0;
    while (dense in array) dense++;
    this.writeU29((dense << 1) | 1);
    // The dense indices come first among the names.
    for (const name of dynamicNames(array).slice(dense)) {
      this.writeString(name);
      this.write(array[name as unknown as number]);
    }
    // Needed even if there were no names: the reader looks for names before the dense elements.
    this.writeString('');
    for (let i = 0; i < dense; i++) this.write(array[i]);
  }

  private writeDictionary(dictionary: Dictionary): void {
    // Collected first, because the count has to be sent ahead of the entries.
    const keys = [...keysOf(dictionary)];
    this.writeU29((keys.length << 1) | 1);
    this.bytes.writeByte(dictionary.__weakKeys ? 1 : 0);
    for (const key of keys) {
      this.write(key);
      this.write(dictionary.__get(key));
    }
  }

  private writeMembers(object: Record<string, unknown>): void {
    const type = serialClassOf(object);
    const index = this.classes.get(type);
    if (index === undefined) {
      this.classes.set(type, this.classes.size);
      // Bits 0 and 1 say that neither the object nor its class is a number, bit 3 that dynamic
      // members follow, and the names are counted from bit 4 on. A plain object gives 3 + 8 =
      // 0x0b, a fixed class with one name 3 + 16 = 0x13.
      this.writeU29(3 | (type.isDynamic ? 8 : 0) | (type.names.length << 4));
      // A class without an alias is sent with an empty one and is read as a plain object. Its
      // member names are sent nevertheless.
      this.writeString((type.cls && getAliasByClass(type.cls)) ?? '');
      for (const name of type.names) this.writeString(name);
    } else this.writeU29(1 | (index << 2));
    // Values without names, in the order of the class description; the reader assigns them by that
    // order.
    for (const name of type.names) this.write(object[name]);
    if (!type.isDynamic) return;
    for (const name of dynamicNames(object)) {
      this.writeString(name);
      this.write(object[name]);
    }
    this.writeString('');
  }

  /** True when the object was sent before: its number stands for it. Else it gets one, before any of its members does. */
  private writeReference(object: object): boolean {
    const index = this.objects.get(object);
    if (index === undefined) {
      // The size is taken before the entry is added, so the first object gets 0.
      this.objects.set(object, this.objects.size);
      return false;
    }
    this.writeU29(index << 1);
    return true;
  }

  private writeString(text: string): void {
    // Sent as length 0 and not numbered. The same byte, 01, ends the lists of names.
    if (text === '') {
      this.writeU29(1);
      return;
    }
    const index = this.strings.get(text);
    if (index === undefined) {
      this.strings.set(text, this.strings.size);
      this.writeText(text);
    } else this.writeU29(index << 1);
  }

  private writeText(text: string): void {
    // The length in UTF-8 bytes, which can be more than `text.length`.
    const length = utf8Length(text);
    this.writeU29(length * 2 + 1);
    const at = this.bytes.__give(length);
    writeUtf8(text, this.bytes.__bytes, at);
  }

  private writeDouble(value: number): void {
    const at = this.bytes.__give(8);
    this.bytes._dataView.setFloat64(at, value);
  }

  /** Up to 29 bits: seven to a byte, whose top bit tells that another follows, and eight in the fourth. */
  private writeU29(value: number): void {
    const { bytes } = this;
    // Checked before the first byte, so no part of a number is left behind.
    if (value < 0 || value >= U29_LIMIT) throw new Error('AMF3 U29 range');
    // The last byte carries eight bits here, hence the shifts by 22, 15 and 8. `writeByte` keeps
    // the low eight bits: 0xffffffe gives bf ff ff fe.
    if (value >= 0x200000) {
      bytes.writeByte(0x80 | (value >> 22));
      bytes.writeByte(0x80 | (value >> 15));
      bytes.writeByte(0x80 | (value >> 8));
      bytes.writeByte(value);
      return;
    }
    // Both conditions hold from 0x4000 on, which gives three bytes: 0x4000 becomes 81 80 00.
    if (value >= 0x4000) bytes.writeByte(0x80 | (value >> 14));
    if (value >= 0x80) bytes.writeByte(0x80 | (value >> 7));
    bytes.writeByte(value & 0x7f);
  }
}

/** Reads one value. Damaged data ends in an error; its counts are never trusted before the data is there. */
export class AMF3Reader {
  /**
   * Filled by `readString` alone, and not with the empty string, just as the writer counts.
   */
  private readonly strings: string[] = [];
  private readonly objects: object[] = [];
  private readonly classes: SerialClass[] = [];

  constructor(private readonly bytes: ByteArray) {}

  read(): any {
    const marker = this.bytes.readByte();
    switch (marker) {
      case Marker.Undefined:
        return undefined;
      case Marker.Null:
        return null;
      case Marker.False:
        return false;
      case Marker.True:
        return true;
      // The shifts move bit 28 into the sign: 0x1fffffff becomes −1. The writer sends negative
      // numbers as doubles, but the format allows this form too.
      case Marker.Integer:
        // 29 bits with sign, which only integers have.
        return (this.readU29() << 3) >> 3;
      case Marker.Double:
        return this.readDouble();
      case Marker.String:
        return this.readString();
      case Marker.Date:
      case Marker.Array:
      case Marker.Object:
      case Marker.XML:
      case Marker.ByteArray:
      case Marker.Dictionary: {
        // The object with number 2 has the head 04. For an array of two dense elements the head is
        // 05, and 2 is passed on.
        const head = this.readU29();
        return head & 1 ? this.readContent(marker, head >> 1) : entry(this.objects, head >> 1);
      }
      case Marker.VectorInt:
      case Marker.VectorUint:
      case Marker.VectorDouble:
      case Marker.VectorObject:
        throw `Not implemented AMF3 marker ${marker}`;
      default:
        throw `AMF3 Unknown marker ${marker}`;
    }
  }

  /** Reads an object that is not sent by its number. `head` is a length, or tells of the class. */
  private readContent(marker: Marker, head: number): object {
    switch (marker) {
      case Marker.Date:
        return this.enter(new Date(this.readDouble()));
      case Marker.Array:
        return this.readArray(head);
      case Marker.Dictionary:
        return this.readDictionary(head);
      case Marker.XML:
        return this.enter(xmlFrom(this.readText(head)));
      case Marker.ByteArray: {
        // Returned without `enter`, because the writer gives an empty byte array no number either.
        if (head === 0) return new ByteArray();
        // Raises the error when fewer bytes are left than announced, before anything is made of
        // them.
        const from = this.bytes.__take(head);
        return this.enter(new ByteArray().__fromSubUint8Array(this.bytes.__bytes.subarray(from, from + head)));
      }
      default:
        return this.readObject(head);
    }
  }

  private readArray(length: number): unknown[] {
    // Entered while still empty, so that a number inside it can point back to it. `readDictionary`
    // and `readObject` do the same.
    const array = this.enter([] as unknown[]);
    this.readMembers(array);
    // Assigned by index, since `push` would go wrong after a named member such as "3" has already
    // stretched the array. The count reserves nothing; a false one ends where the data does.
    for (let i = 0; i < length; i++) array[i] = this.read();
    return array;
  }

  private readDictionary(length: number): Dictionary {
    const dictionary = this.enter(new Dictionary(this.bytes.readByte() === 1));
    for (let i = 0; i < length; i++) {
      // The key has to be read before its value, in the order in which they were written.
      const key: unknown = this.read();
      dictionary.__set(key, this.read());
    }
    return dictionary;
  }

  private readObject(head: number): object {
    // The head arrives without its lowest bit, and each step takes off another. 0x0b came in as 5,
    // and `readClass` gets 2: dynamic, no names. 0x13 came in as 9, and `readClass` gets 4: one
    // name, not dynamic.
    const { cls, names, isDynamic } = head & 1 ? this.readClass(head >> 1) : entry(this.classes, head >> 1);
    // The constructor runs without arguments and before any member is read, so members missing
    // from the data keep their initial values.
    const object = this.enter<object>(cls ? new (cls as new () => object)() : {});
    // `this.read()` runs even for a member that can't be set; skipping it would shift all that
    // follows.
    for (const name of names) setMember(object, name, this.read());
    if (isDynamic) this.readMembers(object);
    return object;
  }

  private readClass(head: number): SerialClass {
    const alias = this.readString();
    const cls: Class | undefined = alias === '' ? undefined : getClassByAlias(alias);
    const names: string[] = [];
    // Each name takes at least one byte, so a false count ends in an error at the end of the data.
    for (let i = head >> 2; i > 0; i--) names.push(this.readString());
    const type = { cls, names, isDynamic: (head & 2) !== 0 };
    this.classes.push(type);
    return type;
  }

  private readMembers(object: object): void {
    for (let name = this.readString(); name !== ''; name = this.readString()) setMember(object, name, this.read());
  }

  private enter<T extends object>(object: T): T {
    // The place in the list is the number. Call it once for each object sent in full, and before
    // reading what is inside it.
    this.objects.push(object);
    return object;
  }

  private readString(): string {
    const head = this.readU29();
    if (head === 1) return '';
    // An even head is the number of an earlier string: 00 is the first, 02 the second.
    if (!(head & 1)) return entry(this.strings, head >> 1);
    const text = this.readText(head >> 1);
    this.strings.push(text);
    return text;
  }

  private readText(length: number): string {
    const from = this.bytes.__take(length);
    return readUtf8(this.bytes.__bytes, from, from + length);
  }

  private readDouble(): number {
    return this.bytes._dataView.getFloat64(this.bytes.__take(8));
  }

  private readU29(): number {
    let value = 0;
    // Up to three bytes give seven bits each, and a byte below 0x80 is the last. 81 48 gives (1 <<
    // 7) | 0x48 = 200. A fourth byte counts with all its eight bits, so the result stays below
    // 2^29.
    for (let i = 0; i < 3; i++) {
      const byte = this.bytes.readUnsignedByte();
      value = (value << 7) | (byte & 0x7f);
      if (byte < 0x80) return value;
    }
    return (value << 8) | this.bytes.readUnsignedByte();
  }
}

/** The text is markup even without a tag, when it stands for a lone text. */
const xmlFrom = (markup: string): XML => new XML(markup.includes('<') ? markup : new XMLList(markup));

function entry<T>(table: readonly T[], index: number): T {
  // A number beyond the table means damaged data. Without this check `undefined` would be passed
  // on as the entry.
  if (index >= table.length) Error.throwError(EOFError, 2030);
  return table[index]!;
}
