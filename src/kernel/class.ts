/**
 * The class registry: one line gives an ordinary class its qualified name, its interfaces and its reflection record.
 *
 *     export class Timer extends EventDispatcher {
 *       static { as3(this, 'flash.utils::Timer'); }
 */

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

export interface ClassSpec<T> {
  /** Defaults that can be read before the class's own constructor runs: what a base constructor or a timeline looks at. */
  fields?: Partial<T>;
  implements?: readonly Interface[];
  /** Statics that need other classes: each is made at its first read. */
  lazy?: Record<string, () => unknown>;
  /** Instances take members that the class does not declare. */
  dynamic?: boolean;
  final?: boolean;
  /** Metadata tags of the class. */
  meta?: readonly MetaTag[];
}

export interface MetaTag {
  n: string;
  c?: string;
  v?: readonly { k: string; v: string }[];
}

/** What reflection needs beyond the class itself. */
export interface Registration {
  readonly name: string;
  readonly spec: ClassSpec<any>;
  /** JSON of a ClassRecord, written by the build from the class's own declaration. */
  readonly record: string;
}

/** Every registered definition, under its dotted name ("flash.utils.Timer"). */
export const definitions = new Map<string, unknown>();
const registrations = new Map<unknown, Registration>();

/** "flash.utils::Timer" and "flash.utils.Timer" name the same definition. */
export const dotted = (qualifiedName: string): string => qualifiedName.replace('::', '.');

/** The part of a qualified name behind its package. */
export const shortName = (qualifiedName: string): string =>
  qualifiedName.slice(qualifiedName.lastIndexOf('::') + (qualifiedName.includes('::') ? 2 : 1));

const hidden = (target: object, name: PropertyKey, value: unknown): void => {
  Object.defineProperty(target, name, { value, writable: true, configurable: true });
};

/** Own statics only: classes inherit the statics of their bases, which ActionScript's do not. */
export const ownStatic = (cls: unknown, name: string): any =>
  Object.prototype.hasOwnProperty.call(cls, name) ? (cls as any)[name] : undefined;

/** Registers a definition that is no class of its own file: a package function, a constant, a class made by a factory. */
export function register(definition: unknown, qualifiedName: string, spec: ClassSpec<any> = {}, record = '{}'): void {
  if (!definitions.has(dotted(qualifiedName))) definitions.set(dotted(qualifiedName), definition);
  if (!registrations.has(definition)) registrations.set(definition, { name: qualifiedName, spec, record });
}

/** Registers a class. The build adds the last argument. */
export function as3<C extends Class>(
  cls: C,
  qualifiedName: string,
  spec: ClassSpec<InstanceType<C>> = {},
  record = '{}',
): void {
  if (ownStatic(cls, '__className') !== undefined) return;
  register(cls, qualifiedName, spec, record);
  hidden(cls, '__className', qualifiedName);
  if (!ownStatic(cls, 'toString')) hidden(cls, 'toString', () => `[class ${shortName(qualifiedName)}]`);
  for (const type of spec.implements ?? []) mark(cls.prototype, type);
  for (const [name, value] of Object.entries(spec.fields ?? {})) hidden(cls.prototype, name, value);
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

function mark(prototype: object, type: Interface): void {
  hidden(prototype, type.__interfaceName, true);
  for (const base of type.__bases) mark(prototype, base);
}

/** Gives a TypeScript interface a marker that `is` can test at run time. */
export function as3interface<T>(qualifiedName: string, ...bases: Interface[]): Interface<T> {
  return {
    __interfaceName: `implements_${qualifiedName.replace('::', '_').replace(/\./g, '_')}`,
    __className: qualifiedName,
    __bases: bases,
    toString: () => `[class ${shortName(qualifiedName)}]`,
  } as Interface<T>;
}

export const registrationOf = (definition: unknown): Registration | undefined => registrations.get(definition);

/** The definition of a qualified name in either form, or undefined. */
export const definitionOf = (qualifiedName: string): unknown => definitions.get(dotted(qualifiedName));

/** The qualified name of the nearest registered class of an object (or of a class itself). */
export function classNameOf(value: unknown): string | undefined {
  let cls: any = typeof value === 'function' ? value : (value as any)?.constructor;
  while (typeof cls === 'function') {
    const name = ownStatic(cls, '__className');
    if (name !== undefined) return name;
    cls = Object.getPrototypeOf(cls);
  }
  return undefined;
}

/** A method bound to its receiver, as ActionScript hands methods around. */
export interface Closure {
  readonly BoundThis: object;
  readonly BoundTargetFunction: Fn;
}

const closures = new WeakMap<object, Map<Fn, Fn>>();

/**
 * A method as a listener, timer callback or dictionary key: the same function at every call for the same receiver and
 * method, so it can be removed again. It lives as long as its receiver.
 */
export function closure<T extends object, K extends keyof T>(receiver: T, name: K): T[K] {
  return bindTo(receiver, receiver[name] as Fn) as T[K];
}

/** @internal `closure` for a function that is at hand. */
export function bindTo(receiver: object, method: Fn): Fn {
  let own = closures.get(receiver);
  if (!own) closures.set(receiver, (own = new Map()));
  let bound = own.get(method);
  if (!bound) {
    bound = method.bind(receiver) as Fn;
    hidden(bound, 'BoundThis', receiver);
    hidden(bound, 'BoundTargetFunction', method);
    own.set(method, bound);
  }
  return bound;
}
