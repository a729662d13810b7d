/** What descriptions are made of, beside single fields. */
import { ByteArray } from '../core/utils/ByteArray';
import { SubByteArray } from '../core/utils/SubByteArray';
import type { Codec } from './codecs';
import type { Members, Part } from './layout';
import type { SWFData } from './SWFData';

/** Where the body of the tag that is being read ends, seen from the position. */
const bytesLeft = (data: SWFData): number => Math.max(0, data.tagEnd - data.position);

const shiftOf = (mask: uint): uint => 31 - Math.clz32(mask & -mask);

/** One byte of flags and small numbers, each with its mask. The other bits are ignored, and written as 0. */
export function byte<F extends string, N extends string = never>(
  flags: Record<F, uint>,
  numbers = {} as Record<N, uint>,
): Part<Record<F, boolean> & Record<N, number>> {
  const flagList = Object.entries<uint>(flags);
  const numberList = Object.entries<uint>(numbers).map(([name, mask]) => [name, mask, shiftOf(mask)] as const);
  return {
    read(record, data) {
      const value = data.readUI8();
      for (const [name, mask] of flagList) record[name] = (value & mask) !== 0;
      for (const [name, mask, shift] of numberList) record[name] = (value & mask) >>> shift;
    },
    write(record, data) {
      let value = 0;
      for (const [name, mask] of flagList) if (record[name]) value |= mask;
      for (const [name, mask, shift] of numberList) value |= (record[name] << shift) & mask;
      data.writeUI8(value);
    },
    members: [
      ...flagList.map(([name]) => ({ name, type: 'Boolean' as const, initial: false })),
      ...numberList.map(([name]) => ({ name, type: 'uint' as const, initial: 0 })),
    ],
  };
}

/** Bytes without a meaning: dropped when read, as far as the tag has them, and written with these values. */
export function reserved(...values: readonly uint[]): Part<unknown> {
  return {
    read: (_, data) => data.skipBytes(Math.min(bytesLeft(data), values.length)),
    write: (_, data) => values.forEach(value => data.writeUI8(value)),
    members: [],
  };
}

/** Objects that are only there sometimes may be null. */
type Optional<F> = { [K in keyof F]: F[K] extends number | boolean | readonly unknown[] ? F[K] : F[K] | null };

/** Several parts as one. */
export function group<const P extends readonly Part<any>[]>(...parts: P): Part<Members<P>> {
  if (parts.length === 1) return parts[0]!;
  return {
    read(record, data, variant, version) {
      for (const part of parts) part.read(record, data, variant, version);
    },
    write(record, data, variant, version) {
      for (const part of parts) part.write(record, data, variant, version);
    },
    members: parts.flatMap(part => part.members),
  };
}

/** Parts that are only there when the record, as far as it is read, says so. */
export function when<const P extends readonly Part<any>[]>(
  test: (record: any, variant: uint) => unknown,
  ...parts: P
): Part<Optional<Members<P>>> {
  const whole = group(...parts);
  return {
    read(record, data, variant, version) {
      if (test(record, variant)) whole.read(record, data, variant, version);
    },
    write(record, data, variant, version) {
      if (test(record, variant)) whole.write(record, data, variant, version);
    },
    members: whole.members,
  };
}

/** Members of the class that this form of it does not store. */
export const notStored = <const P extends readonly Part<any>[]>(...parts: P): Part<Optional<Members<P>>> => ({
  read() {},
  write() {},
  members: group(...parts).members,
});

/** The level that the record was read at; a copy has none. */
export const level = <N extends string>(name: N, initial?: uint): Part<Record<N, number | undefined>> => ({
  read: (record, _, variant) => (record[name] = variant),
  write() {},
  members: [{ name, type: 'uint', initial, copy: () => initial }],
});

/** @internal A new buffer. SWFData itself needs every record, so records cannot import it. */
export const bufferLike = (data: SWFData): SWFData => new (data.constructor as new () => SWFData)();

/** Parts behind their length in bytes, which is written and not believed. */
export function sized<const P extends readonly Part<any>[]>(length: Codec<number>, ...parts: P): Part<Members<P>> {
  const whole = group(...parts);
  return {
    read(record, data, variant, version) {
      length.read(data, variant, version);
      whole.read(record, data, variant, version);
    },
    write(record, data, variant, version) {
      const body = bufferLike(data);
      whole.write(record, body, variant, version);
      length.write(data, body.length, variant, version);
      data.writeBytes(body);
    },
    members: whole.members,
  };
}

function readItems<T>(count: number, item: Codec<T>, data: SWFData, variant: uint, version: uint): T[] {
  const items: T[] = [];
  while (items.length < count && data.position < data.tagEnd) items.push(item.read(data, variant, version));
  return items;
}

/** A list whose length other members tell. */
export function items<N extends string, T>(
  name: N,
  count: (record: any) => number,
  item: Codec<T>,
): Part<Record<N, T[]>> {
  return {
    read: (record, data, variant, version) =>
      void (record[name] = readItems(count(record), item, data, variant, version)),
    write(record, data, variant, version) {
      for (let i = 0; i < count(record); i++) item.write(data, record[name][i], variant, version);
    },
    members: [{ name, type: 'Array', make: () => [], copy: copyList(item.copy) }],
  };
}

const copyList = (copy?: (value: any) => unknown): ((list: any[]) => unknown[]) =>
  copy ? list => list.map(copy) : list => list.slice();

/**
 * A counted list. It also ends with its tag, whatever the count says. `absent` is what a new record holds in place of an
 * empty list.
 */
export function list<N extends string, T>(name: N, count: Codec<number>, item: Codec<T>): Part<Record<N, T[]>>;
export function list<N extends string, T>(
  name: N,
  count: Codec<number>,
  item: Codec<T>,
  absent: null,
): Part<Record<N, T[] | null>>;
export function list(name: string, count: Codec<number>, item: Codec<unknown>, absent?: null): Part<any> {
  return {
    read(record, data, variant, version) {
      record[name] = readItems(count.read(data, variant, version), item, data, variant, version);
    },
    write(record, data, variant, version) {
      const values = (record[name] ?? []) as unknown[];
      count.write(data, values.length, variant, version);
      for (const value of values) item.write(data, value, variant, version);
    },
    members: [
      { name, type: 'Array', copy: copyList(item.copy), ...(absent === null ? { initial: null } : { make: () => [] }) },
    ],
  };
}

/** A list that fills the rest of its tag. */
export const toTagEnd = <N extends string, T>(name: N, item: Codec<T>): Part<Record<N, T[]>> => ({
  read: (record, data, variant, version) => void (record[name] = readItems(Infinity, item, data, variant, version)),
  write(record, data, variant, version) {
    for (const value of record[name]) item.write(data, value, variant, version);
  },
  members: [{ name, type: 'Array', make: () => [], copy: copyList(item.copy) }],
});

/** A list that ends where `read` gives null, or with its tag. */
export function listToEnd<N extends string, T>(
  name: N,
  read: (data: SWFData, variant: uint) => T | null,
  write: (data: SWFData, item: T, variant: uint) => void,
  writeEnd: (data: SWFData, variant: uint) => void = data => data.writeUI8(0),
): Part<Record<N, T[]>> {
  return {
    read(record, data, variant) {
      const values: T[] = [];
      while (data.position < data.tagEnd) {
        const item = read(data, variant);
        if (item === null) break;
        values.push(item);
      }
      record[name] = values;
    },
    write(record, data, variant) {
      for (const item of record[name] as T[]) write(data, item, variant);
      writeEnd(data, variant);
    },
    members: [{ name, type: 'Array', make: () => [], copy: copyList(item => item.clone()) }],
  };
}

/** @internal A copy in an array of its own, which holds exactly the bytes. */
export const copyBytes = (bytes: ByteArray): ByteArray => ownBytes().__fromSubUint8Array(bytes.__data());

/** @internal An empty array that grows to exactly what is written into it. */
export const ownBytes = (): ByteArray => new ByteArray().__fixed(true);

/** The rest of the tag as a copy. */
export function rest<N extends string>(name: N): Part<Record<N, ByteArray>> {
  return {
    read(record, data) {
      const count = bytesLeft(data);
      if (count > 0) data.readBytes(record[name], 0, count);
    },
    write: (record, data) => data.writeBytes(record[name]),
    members: [{ name, type: 'flash.utils::ByteArray', make: ownBytes, copy: copyBytes }],
  };
}

/** The rest of the tag as a window on the file: nothing is copied. `make` gives new tags something to write into. */
export function view<N extends string>(name: N): Part<Record<N, ByteArray | null>>;
export function view<N extends string>(name: N, make: () => ByteArray): Part<Record<N, ByteArray>>;
export function view(name: string, make?: () => ByteArray): Part<any> {
  return {
    read(record, data) {
      const count = bytesLeft(data);
      if (count > 0) record[name] = new SubByteArray(data, data.position, data.position + count);
      data.skipBytes(count);
    },
    write: (record, data) => record[name] && data.writeBytes(record[name]),
    members: [{ name, type: 'flash.utils::ByteArray', initial: null, make, copy: copyBytes }],
  };
}
