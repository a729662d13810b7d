/**
 * The layout engine of the movie format. One description gives a class its reading, writing, copying, defaults and
 * reflection record:
 *
 *     export class SWFSymbol extends record([ui16('tagId'), text('name')]) {
 *       static {
 *         as3(this, 'flash.__native.format.swf.data::SWFSymbol');
 *       }
 *     }
 *
 * A description lists parts in file order. Codecs (`codecs.ts`) make the parts of single fields; the functions below make
 * the others. A class with a description must not initialise fields of its own: its constructor may already have read them.
 */
import { ByteArray } from '../core/utils/ByteArray';
import { SubByteArray } from '../core/utils/SubByteArray';
import { hidden } from '../kernel/class';
import type { MemberRecord } from '../kernel/record';
import type { Codec } from './codecs';
import type { SWFData } from './SWFData';

/**
 * A stretch of a description; F are the members that it fills.
 *
 * `variant` selects among the forms of a record: the level of the tag that holds it, for some another number. `version` is
 * that of the movie; only tags get it.
 */
export interface Part<F = unknown> {
  read(record: any, data: SWFData, variant: uint, version: uint): void;
  write(record: any, data: SWFData, variant: uint, version: uint): void;
  readonly members: readonly Member[];
  /** Carries F; never set. */
  readonly __members?: F;
}

export interface Member {
  readonly name: string;
  /** ActionScript's name of the type. */
  readonly type: string;
  /** What a new record holds: a value, or what makes one for each record. */
  readonly initial?: unknown;
  readonly make?: () => unknown;
  /** Makes a copy's own value; without it both hold the same one. */
  readonly copy?: (value: any) => unknown;
}

/** The members that a description gives. */
type Members<P extends readonly Part<any>[]> = (
  P[number] extends infer Q ? (Q extends Part<infer F> ? (members: F) => void : never) : never
) extends (members: infer All) => void
  ? { -readonly [K in keyof All]: All[K] }
  : never;

type Constructor = new (...args: any[]) => Described;

export type DescribedClass<B extends Constructor, P extends readonly Part<any>[]> = Omit<B, 'prototype'> &
  (new (...args: ConstructorParameters<B>) => InstanceType<B> & Members<P>);

/** What every class with a description can do. */
export class Described {
  /** @internal The description, all members by name, and those that each object gets a value of its own for. */
  declare readonly __parts: readonly Part[];
  declare readonly __members: ReadonlyMap<string, Member>;
  declare readonly __made: readonly Member[];

  constructor() {
    const made = this.__made;
    for (let i = 0; i < made.length; i++) (this as any)[made[i]!.name] = made[i]!.make!();
  }

  /** @internal */
  __read(data: SWFData, variant: uint, version: uint): void {
    const parts = this.__parts;
    for (let i = 0; i < parts.length; i++) parts[i]!.read(this, data, variant, version);
  }

  /** @internal */
  __write(data: SWFData, variant: uint, version: uint): void {
    for (const part of this.__parts) part.write(this, data, variant, version);
  }

  /** A copy of the same class. */
  clone(): this {
    const copy = new (this.constructor as new () => any)();
    for (const { name, copy: copyOf } of this.__members.values()) {
      const value = (this as any)[name];
      copy[name] = copyOf && value !== null && value !== undefined ? copyOf(value) : value;
    }
    return copy;
  }
}
hidden(Described.prototype, '__parts', []);
hidden(Described.prototype, '__members', new Map());
hidden(Described.prototype, '__made', []);

/** A class to extend: the base with the members of a description. */
export function describe<B extends Constructor, const P extends readonly Part<any>[]>(
  base: B,
  parts: P,
  inherited: MemberRecord = {},
): DescribedClass<B, P> {
  const cls = class extends (base as Constructor) {};
  const { prototype } = cls;
  const members = new Map(prototype.__members);
  const fields: Record<string, string> = {};
  for (const member of parts.flatMap(part => part.members)) {
    if (!members.has(member.name)) {
      fields[member.name] = member.type;
      if (!member.make) hidden(prototype, member.name, member.initial);
    }
    members.set(member.name, member);
  }
  hidden(prototype, '__parts', parts);
  hidden(prototype, '__members', members);
  hidden(
    prototype,
    '__made',
    [...members.values()].filter(({ make }) => make),
  );
  const isPrivate = Object.keys(fields).filter(name => name.startsWith('_'));
  // Reflection adds this to what the class that extends this one declares itself.
  hidden(cls, '__declares', { ...inherited, fields, hidden: isPrivate } satisfies MemberRecord);
  return cls as unknown as DescribedClass<B, P>;
}

/** A record: it reads itself when it is made with a reader. */
export class PlainRecord extends Described {
  constructor(data: SWFData | null = null, variant: uint = 1) {
    super();
    if (data) this.parse(data, variant);
  }

  parse(data: SWFData, variant: uint = 1): void {
    this.__read(data, variant, 0);
  }

  publish(data: SWFData, variant: uint = 1): void {
    this.__write(data, variant, 0);
  }
}

const SWF_DATA = 'flash.__native.format.swf::SWFData';
const protocol: MemberRecord = {
  methods: { parse: ['void', SWF_DATA, 'uint?'], publish: ['void', SWF_DATA, 'uint?'], clone: ['Object'] },
};

export function record<const P extends readonly Part<any>[]>(parts: P): DescribedClass<typeof PlainRecord, P>;
export function record<const P extends readonly Part<any>[], B extends typeof PlainRecord>(
  parts: P,
  base: B,
): DescribedClass<B, P>;
export function record(parts: readonly Part<any>[], base = PlainRecord): unknown {
  return describe(base, parts, protocol);
}

// Parts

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
      ...flagList.map(([name]) => ({ name, type: 'Boolean', initial: false })),
      ...numberList.map(([name]) => ({ name, type: 'uint', initial: 0 })),
    ],
  };
}

/** Bytes without a meaning: dropped when read, unless the tag ends before, and written with these values. */
export function reserved(...values: readonly uint[]): Part<unknown> {
  return {
    read: (_, data) => data.skipBytes(bytesLeft(data) >= values.length ? values.length : 0),
    write: (_, data) => values.forEach(value => data.writeUI8(value)),
    members: [],
  };
}

/** Objects that are only there sometimes may be null. */
type Optional<F> = { [K in keyof F]: F[K] extends number | boolean | readonly unknown[] ? F[K] : F[K] | null };

/** Parts that are only there when the record, as far as it is read, says so. */
export function when<const P extends readonly Part<any>[]>(
  test: (record: any, variant: uint) => unknown,
  ...parts: P
): Part<Optional<Members<P>>> {
  return {
    read(record, data, variant, version) {
      if (test(record, variant)) for (const part of parts) part.read(record, data, variant, version);
    },
    write(record, data, variant, version) {
      if (test(record, variant)) for (const part of parts) part.write(record, data, variant, version);
    },
    members: parts.flatMap(part => part.members),
  };
}

/** Members of the class that this form of it does not store. */
export const notStored = <const P extends readonly Part<any>[]>(...parts: P): Part<Optional<Members<P>>> => ({
  read() {},
  write() {},
  members: parts.flatMap(part => part.members),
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
  return {
    read(record, data, variant, version) {
      length.read(data, variant, version);
      for (const part of parts) part.read(record, data, variant, version);
    },
    write(record, data, variant, version) {
      const body = bufferLike(data);
      for (const part of parts) part.write(record, body, variant, version);
      length.write(data, body.length, variant, version);
      data.writeBytes(body);
    },
    members: parts.flatMap(part => part.members),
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
