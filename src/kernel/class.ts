/**
 * The class registry: one line gives an ordinary class its qualified name, its interfaces and its reflection record.
 *
 *     export class Timer extends EventDispatcher {
 *       static { as3(this, 'flash.utils::Timer'); }
 */

import { readRecord, type ClassRecord } from './record';

export type Class<T = any> = abstract new (...args: any[]) => T;
export type Fn = (...args: any[]) => any;

/** An interface at run time: `const IDataInput = as3interface<IDataInput>('flash.utils::IDataInput')`. */
export interface Interface<T = any> {
  readonly __interfaceName: string;
  readonly __className: string;
  readonly __bases: readonly Interface[];
  /** Carries T for type guards; never set. */
  readonly __type?: T;
}

/** The type of a member that a class declares and gets as an accessor: `addAccessors` makes them, and reflection knows them. */
export type Accessor<T> = T;

export interface ClassSpec<T> {
  /** Defaults that can be read before the class's own constructor runs: what a base constructor or a timeline looks at. */
  fields?: Partial<T>;
  implements?: readonly Interface[];
  /** Statics that need other classes: each is made at its first read. */
  lazy?: Record<string, () => unknown>;
  /** Statics that come from a table, and ActionScript's name for the type of the numbers, "uint" by default. */
  constants?: Readonly<Record<string, string | number>>;
  constantType?: 'int' | 'uint' | 'Number';
  /** Instances take members that the class does not declare. */
  dynamic?: boolean;
  final?: boolean;
  /** Metadata tags of the class, and of its members by name. */
  meta?: readonly MetaTag[];
  memberMeta?: Readonly<Record<string, readonly MetaTag[]>>;
  /** Only where `register` cannot see it: a plain function that stands for a type. */
  kind?: Kind;
}

export type Kind = 'class' | 'interface' | 'function' | 'var';

export interface MetaTag {
  n: string;
  c?: string;
  v?: readonly { k: string; v: string }[];
}

/** What reflection needs beyond the class itself. */
export interface Registration {
  readonly name: string;
  readonly kind: Kind;
  readonly spec: ClassSpec<any>;
  /** The build writes it, as a text, from the class's own declaration. Factories give what they make. */
  readonly record: ClassRecord | string;
}

/** Every registered definition, under its dotted name ("flash.utils.Timer"). */
export const definitions = new Map<string, unknown>();
/** What is known of each registered definition. */
export const registrations = new Map<unknown, Registration>();

/** "flash.utils::Timer" and "flash.utils.Timer" name the same definition. */
export const dotted = (qualifiedName: string): string => qualifiedName.replace('::', '.');

/** The part of a qualified name behind its package. */
export const shortName = (qualifiedName: string): string =>
  qualifiedName.slice(qualifiedName.lastIndexOf('::') + (qualifiedName.includes('::') ? 2 : 1));

/** Defines a member that loops and key lists pass over. */
export const hidden = (target: object, name: PropertyKey, value: unknown): void => {
  Object.defineProperty(target, name, { value, writable: true, configurable: true });
};

/** Own statics only: classes inherit the statics of their bases, which ActionScript's do not. */
export const ownStatic = (cls: unknown, name: string): any =>
  Object.prototype.hasOwnProperty.call(cls, name) ? (cls as any)[name] : undefined;

/** True for classes, registered or not, and for registered interfaces; false for plain functions. */
export function isClass(value: unknown): value is Class {
  const kind = registrations.get(value)?.kind;
  if (kind) return kind === 'class' || kind === 'interface';
  // Unlike that of a function, the `prototype` of a class can't be replaced.
  return typeof value === 'function' && Object.getOwnPropertyDescriptor(value, 'prototype')?.writable === false;
}

/** Registers a definition that is no class of its own file: a package function, a constant, a class made by a factory. */
export function register(
  definition: unknown,
  qualifiedName: string,
  spec: ClassSpec<any> = {},
  record: ClassRecord = {},
): void {
  if (!definitions.has(dotted(qualifiedName))) definitions.set(dotted(qualifiedName), definition);
  // Constants of a package may be plain numbers or texts; only the name leads to those.
  if (Object(definition) !== definition || registrations.has(definition)) return;
  const kind = spec.kind ?? (isClass(definition) ? 'class' : typeof definition === 'function' ? 'function' : 'var');
  registrations.set(definition, { name: qualifiedName, kind, spec, record });
}

/** Registers a class. The build adds the last argument. */
export function as3<C extends Class>(
  cls: C,
  qualifiedName: string,
  spec: ClassSpec<InstanceType<C>> = {},
  record: ClassRecord = {},
): void {
  if (ownStatic(cls, '__className') !== undefined) return;
  register(cls, qualifiedName, spec, record);
  hidden(cls, '__className', qualifiedName);
  if (!ownStatic(cls, 'toString')) hidden(cls, 'toString', () => `[class ${shortName(qualifiedName)}]`);
  for (const type of spec.implements ?? []) mark(cls.prototype, type);
  for (const [name, value] of Object.entries(spec.fields ?? {})) hidden(cls.prototype, name, value);
  Object.assign(cls, spec.constants);
  for (const [name, make] of Object.entries(spec.lazy ?? {}))
    Object.defineProperty(cls, name, {
      configurable: true,
      get: () => {
        // Replaced before use, so that a maker which reads the static again cannot run twice.
        hidden(cls, name, undefined);
        return ((cls as any)[name] = make());
      },
      set(value) {
        hidden(cls, name, value);
      },
    });
}

/** The hash name of the game's movie, in whose namespace the game's classes live. */
export const gameHash = '__318ade40bc7865bd40725ee67b03f772';

/** `as3` for the classes of the game: 'Game.System.Battle::BattleSystem'. The build adds the last argument. */
export function gameClass<C extends Class>(
  cls: C,
  name: string,
  spec: ClassSpec<InstanceType<C>> = {},
  record: ClassRecord = {},
): void {
  as3(cls, `${gameHash}${name.includes('::') ? '.' : '::'}${name}`, spec, record);
}

function mark(prototype: object, type: Interface): void {
  hidden(prototype, type.__interfaceName, true);
  for (const base of type.__bases) mark(prototype, base);
}

/** Gives a TypeScript interface a marker that `is` can test at run time. The build appends the interface's record. */
export function as3interface<T>(qualifiedName: string, ...bases: Interface[]): Interface<T> {
  const record = typeof bases[bases.length - 1] === 'string' ? (bases.pop() as object) : {};
  const type = {
    __interfaceName: `implements_${qualifiedName.replace('::', '_').replace(/\./g, '_')}`,
    __className: qualifiedName,
    __bases: bases,
    toString: () => `[class ${shortName(qualifiedName)}]`,
  };
  register(type, qualifiedName, { kind: 'interface', implements: bases }, record);
  return type;
}

const read = (record: ClassRecord | string): ClassRecord => (typeof record === 'string' ? readRecord(record) : record);

/** The members that a registered definition declares itself. */
export const recordOf = ({ record }: Registration): ClassRecord => read(record);

/**
 * Adds to what reflection knows of a class, registered or not: members that no compiler sees, or those of a class that isn't
 * registered and that a function hands out to be extended. Those count as declared by the class that extends it.
 * `static { declares(this); }` declares what stands in the class itself: the build adds the last argument.
 *
 * Only what is declared somewhere is kept out of content's loops and stored objects.
 */
export const declares = (cls: object, record: ClassRecord | string = {}): void => hidden(cls, '__declares', record);

/** What `declares` has added to a class. */
export const declaredBeside = (cls: unknown): ClassRecord => read(ownStatic(cls, '__declares') ?? {});

export const registrationOf = (definition: unknown): Registration | undefined => registrations.get(definition);

/** What a dotted path leads to, member by member. Only own members count, so a name from outside reaches no built-in. */
export function walk(path: string, root: unknown = globalThis): unknown {
  let value: any = root;
  for (const step of path ? path.split('.') : []) {
    if (value === null || value === undefined) return undefined;
    value = ownStatic(value, step);
  }
  return value;
}

/**
 * The definition of a qualified name in either form; where none is registered, what the page itself has by that name.
 *
 * Also the one way to a class that a module can't import, because it stands on a higher floor and a page may do without it:
 * `definitionOf<typeof SettingsPanel>('asc.panel.DUZOvezi')`.
 */
export function definitionOf<T = unknown>(qualifiedName: string): T | undefined {
  const name = dotted(qualifiedName);
  return (definitions.has(name) ? definitions.get(name) : walk(name)) as T | undefined;
}

/** The registered class that an object, or a class, is of: its own or the nearest base. */
export function registeredClassOf(value: unknown): Class | undefined {
  let cls: any = isClass(value) ? value : (value as any)?.constructor;
  while (cls !== null && cls !== undefined) {
    if (registrations.has(cls)) return cls;
    cls = Object.getPrototypeOf(cls);
  }
  return undefined;
}

/** The qualified name of the nearest registered class of an object (or of a class itself). */
export const classNameOf = (value: unknown): string | undefined => registrations.get(registeredClassOf(value))?.name;

/** A method bound to its receiver, as ActionScript hands methods around. */
export interface Closure {
  readonly BoundThis: object;
  readonly BoundTargetFunction: Fn;
}

/**
 * Under this key an object keeps its closures itself. Those of others stand in a WeakMap, and the garbage collector frees its keys much
 * later than what simply nobody knows any more.
 */
export const ownClosures: unique symbol = Symbol('closures');

const closures = new WeakMap<object, Map<Fn, Fn>>();

function closuresOf(receiver: { [ownClosures]?: Map<Fn, Fn> | null }): Map<Fn, Fn> {
  if (ownClosures in receiver) return (receiver[ownClosures] ??= new Map());
  let own = closures.get(receiver);
  if (!own) closures.set(receiver, (own = new Map()));
  return own;
}

/**
 * A method as a listener, timer callback or dictionary key: the same function at every call for the same receiver and
 * method, so it can be removed again. It lives as long as its receiver.
 */
export function closure<T extends object, K extends keyof T>(receiver: T, name: K): T[K] {
  return bindTo(receiver, receiver[name] as Fn) as T[K];
}

/** @internal `closure` for a function that is at hand. */
export function bindTo(receiver: object, method: Fn): Fn {
  const own = closuresOf(receiver);
  const known = own.get(method);
  if (known) return known;
  const bound = method.bind(receiver) as Fn & { -readonly [K in keyof Closure]: Closure[K] };
  bound.BoundThis = receiver;
  bound.BoundTargetFunction = method;
  own.set(method, bound);
  return bound;
}
