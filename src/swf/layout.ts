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
 * A description lists parts in file order. Codecs (`codecs.ts`) make those of single fields, `parts.ts` makes the others. A class with a description must not initialise fields of its own: its constructor may already have read them.
 */
import { declares, hidden } from '../kernel/class';
import type { MemberRecord } from '../kernel/record';
import type { TypeName } from '../kernel/types';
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
  readonly type: TypeName;
  /** What a new record holds: a value, or what makes one for each record. */
  readonly initial?: unknown;
  readonly make?: () => unknown;
  /** Makes a copy's own value; without it both hold the same one. */
  readonly copy?: (value: any) => unknown;
}

/** The members that a description gives. */
export type Members<P extends readonly Part<any>[]> = (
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
    return this.__copyTo(new (this.constructor as new () => this)());
  }

  /** @internal */
  __copyTo(copy: this): this {
    for (const { name, copy: copyOf } of this.__members.values()) {
      const value = (this as any)[name];
      (copy as any)[name] = copyOf && value !== null && value !== undefined ? copyOf(value) : value;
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
  declares(cls, { ...inherited, fields, hidden: isPrivate });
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
