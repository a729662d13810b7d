/**
 * What scripts need that were translated from ActionScript elsewhere and are fetched at run time. Their classes are plain
 * functions; here they enter the same registry as ours. Nothing else imports this file: the page publishes it on `asc`.
 *
 * The page also runs scripts of other people, so `Function.prototype` and `Array.prototype` stay as they are: where translated
 * code expects an operation on every function or array, it finds it on `asc`, with the function or array as first argument.
 */
import {
  definitionOf,
  definitions,
  dotted,
  hidden,
  isClass,
  ownStatic,
  register,
  registrations,
  shortName,
  walk,
  type Class,
  type Fn,
} from '../kernel/class';
import { memberTypes } from '../kernel/classInfo';
import { ArrayKeys, keysOf, valuesOf } from '../kernel/iteration';

type Holder = Record<string, any>;

const isObject = (value: unknown): value is Holder =>
  (typeof value === 'object' && value !== null) || typeof value === 'function';

// ---------------------------------------------------------------------------------------------------- Classes

/** Makes `derived` a subclass of `base`, which may be null. Statics are not inherited. */
export function __extends(derived: Fn, base: Fn | null): void {
  derived.prototype = Object.create(base && base.prototype, {
    constructor: { value: derived, writable: true, configurable: true },
  });
  hidden(derived, '__extends', base);
}

/** The same, and the statics of `base` are found on `derived`. */
export function __extendsWithStatics(derived: Fn, base: Fn): void {
  Object.setPrototypeOf(derived, base);
  __extends(derived, base);
}

/** Registers a class, or nothing when it has a name already. */
export function cl$(cls: unknown, qualifiedName: string): void {
  if (typeof cls !== 'function' || '__className' in cls) return;
  registerFunction(cls as Fn, qualifiedName, 'class');
  Object.defineProperty(cls, '__classMembers', {
    configurable: true,
    get: () => Object.assign(Object.create(null), Object.fromEntries(memberTypes(cls))),
  });
  const shared = cls.prototype as Holder;
  for (const name in shared) Object.defineProperty(shared, name, { ...memberOf(shared, name), ...fixed });
  if (shared.hasOwnProperty === Object.prototype.hasOwnProperty) hidden(shared, 'hasOwnProperty', hasDeclared);
  hidden(cls, 'super', baseAccessor);
}

const fixed = { enumerable: false, configurable: false };

function registerFunction(value: Fn, qualifiedName: string, kind: 'class' | 'function'): void {
  register(value, qualifiedName, { kind });
  hidden(value, '__className', qualifiedName);
  if (!ownStatic(value, 'toString')) hidden(value, 'toString', () => `[class ${shortName(qualifiedName)}]`);
}

/** ActionScript's own-member test: declared members count like those that the object holds. */
function hasDeclared(this: object, name: string): boolean {
  return Object.prototype.hasOwnProperty.call(this, name) || !!memberTypes(this.constructor).get(String(name));
}

/** The definition of a member on an object or the nearest parent that has it. */
function memberOf(holder: object | null, name: string): PropertyDescriptor | undefined {
  for (; holder; holder = Object.getPrototypeOf(holder)) {
    const member = Object.getOwnPropertyDescriptor(holder, name);
    if (member) return member;
  }
  return undefined;
}

/** `Base.super(object, 'name')` reads a member as the base class has it, with a third argument it writes. */
function baseAccessor(this: Class, object: object, name: string, ...value: unknown[]): unknown {
  // Our classes have the method itself where translated ones have its implementation under a name of its own.
  const member = memberOf(this.prototype, name) ?? memberOf(this.prototype, name.replace(/^bound__/, ''));
  if (value.length) {
    member!.set!.call(object, value[0]);
    return value[0];
  }
  if (member!.get) return member!.get.call(object);
  return typeof member!.value === 'function' ? __bind(member!.value, object) : member!.value;
}

const blocks = new WeakMap<object, Fn[]>();

/** Keeps a static block of a class until the class is used. */
export function stb(cls: object, block: Fn): void {
  const known = blocks.get(cls);
  if (known) known.push(block);
  else blocks.set(cls, [block]);
}

/** Runs the static blocks of a class and its bases, once and bases first. */
export function st$(cls: unknown): void {
  if (!isObject(cls)) return;
  st$(ownStatic(cls, '__extends'));
  const waiting = blocks.get(cls) ?? [];
  blocks.delete(cls);
  for (const block of waiting) block();
}

/** Declares fields: each reads as its default until an instance has a value of its own. */
export function clp$(cls: Fn, defaults: Holder): void {
  for (const [name, value] of Object.entries(defaults)) hidden(cls.prototype, name, value);
}

/** Gives an object its field values. */
export function clpi$(object: object, values: Holder): void {
  Object.assign(object, values);
}

/** `create` of `asc.Object`: the parent's key in weak dictionaries is not the new object's. */
export function create(parent: object | null, members?: PropertyDescriptorMap): object {
  const object = members ? Object.create(parent, members) : Object.create(parent);
  if (object.__weakToken !== undefined && object.__weakToken !== null) hidden(object, '__weakToken', null);
  return object;
}

// ---------------------------------------------------------------------------------------------------- Closures

interface BoundFunction extends Fn {
  BoundThis?: object;
}

/** A function bound to its receiver. One that is bound already stays as it is. */
export function __bind(method: BoundFunction, receiver: object, ...values: unknown[]): Fn {
  if (method.BoundThis !== undefined) return method;
  const bound = method.bind(receiver, ...values) as Fn;
  hidden(bound, 'BoundThis', receiver);
  hidden(bound, 'BoundTargetFunction', method);
  return bound;
}

/** Keeps a closure alive for as long as its receiver. */
export function __registerBound(closure: BoundFunction): boolean {
  const receiver = closure.BoundThis as { __boundSet?: Set<Fn> } | undefined;
  if (!receiver) return false;
  if (!receiver.__boundSet) hidden(receiver, '__boundSet', new Set());
  receiver.__boundSet!.add(closure);
  return true;
}

export function __unregisterBound(closure: BoundFunction): boolean {
  return (closure.BoundThis as { __boundSet?: Set<Fn> } | undefined)?.__boundSet?.delete(closure) ?? false;
}

/** Gives an array `push`, `unshift` and `concat` that can be handed on. */
export function bindArray<T>(array: T): T {
  if (Array.isArray(array) && !ownStatic(array, 'push'))
    for (const name of ['push', 'unshift', 'concat'] as const) hidden(array, name, Array.prototype[name].bind(array));
  return array;
}

// ---------------------------------------------------------------------------------------------------- Loops

/** The keys of a for-in loop, which translated code walks by index. */
export function In(object: unknown): readonly unknown[] {
  const keys = keysOf(object);
  if (!(keys instanceof ArrayKeys)) return keys as unknown[];
  return new Proxy([] as unknown[], {
    get: (list, name) => {
      if (name === 'length') return keys.length;
      const index = typeof name === 'string' ? Number(name) : NaN;
      if (Number.isInteger(index)) return index < keys.length ? keys.at(index) : undefined;
      return name === Symbol.iterator ? keys[Symbol.iterator].bind(keys) : Reflect.get(list, name);
    },
  });
}

export const of = valuesOf;

// ---------------------------------------------------------------------------------------------------- Packages

/** Walks a dotted path. */
export const scope = (path: string, root: unknown = globalThis): { value: unknown } => ({ value: walk(path, root) });

/** The definition of a qualified name, or nothing. */
export const definition = (qualifiedName: string, root?: object): unknown =>
  root === undefined || root === globalThis ? definitionOf(qualifiedName) : walk(dotted(qualifiedName), root);

/** The package object of a path; it and those above it are made where they are missing. */
function packageOf(path: string, root: Holder = globalThis): Holder {
  let holder = root;
  for (const step of path ? path.split('.') : []) {
    if (!isObject(ownStatic(holder, step))) holder[step] = {};
    holder = holder[step];
  }
  return holder;
}

const split = (path: string): [path: string, name: string] => {
  const dot = path.lastIndexOf('.');
  return [path.slice(0, Math.max(dot, 0)), path.slice(dot + 1)];
};

/**
 * Makes every registered definition reachable from the global object, and our classes usable as bases of translated ones.
 * What the page itself has under a name stays.
 */
export function publishPackages(root: Holder = globalThis): void {
  for (const [path, value] of definitions) {
    const [folder, name] = split(path);
    const holder = packageOf(folder, root);
    if (!(name in holder)) holder[name] = value;
  }
  for (const [value, { kind }] of registrations)
    if (kind === 'class' && ownStatic(value, '__className') !== undefined) {
      hidden(value as Class, 'super', baseAccessor);
      // One class has a method of that name.
      if (!ownStatic(value, 'call')) hidden(value as Class, 'call', constructFor);
    }
}

/** Translated constructors run `Base.call(this, …)`, which classes refuse, and go on with the object that it answers. */
function constructFor(this: Class, object: object, ...values: unknown[]): object {
  return Reflect.construct(this as unknown as Fn, values, object.constructor) as object;
}

/** The state of the load protocol: "initialize_idle", "initialize_load" or the name of a step. */
export const init = {
  state: 'initialize_idle',
  complete(): void {
    init.state = 'initialize_idle';
  },
  sync(step: Fn, value?: unknown): void {
    init.state = step.name || 'anonymous';
    step(value);
  },
  async(step: Fn, done?: Fn, value?: unknown): () => void {
    return () => {
      init.state = step.name || 'anonymous';
      step(() => done?.(), value);
    };
  },
};

/** Definitions without a package are announced in the package `global`. */
const withoutGlobal = (path: string): string => path.replace(/^global(\.|$)/, '');

const isLoading = (): boolean => init.state === 'initialize_load' || init.state === 'initialize_idle';
const placeholder = (name: string): Holder => ({ __provide__: name });
const isPlaceholder = (value: unknown): value is { __provide__: string } => isObject(value) && '__provide__' in value;
const listed = { enumerable: true, configurable: true };

interface ProvideRecord {
  provide: string[];
  package: Holder[];
}

/** Announces classes by their dotted names. Until one is assigned, its name reads as a placeholder. */
export function provide(names?: string | readonly string[]): ProvideRecord | undefined {
  if (names === undefined || names === null) return undefined;
  const record: ProvideRecord = { provide: [], package: [] };
  for (const path of [names].flat()) {
    const [folder, name] = split(path);
    const holder = packageOf(folder);
    record.provide.push(path);
    if (!record.package.includes(holder)) record.package.push(holder);
    const prefix = withoutGlobal(folder);
    Object.defineProperty(holder, name, {
      ...listed,
      get: () => (isLoading() ? placeholder(path) : undefined),
      set: value => {
        if (typeof value === 'function') registerAssigned(value, prefix ? `${prefix}::${name}` : name);
        Object.defineProperty(holder, name, { ...listed, value, writable: false });
      },
    });
  }
  return record;
}

/** A class has been through `__extends`; what has not is a function of its package. */
function registerAssigned(value: Fn, qualifiedName: string): void {
  if (isClass(value) || '__extends' in value || '__interfaceName' in value) cl$(value, qualifiedName);
  else if (!('__className' in value)) registerFunction(value, qualifiedName, 'function');
}

/** Ends a block of definitions: from now on the first read of a class runs its static blocks. */
export function initialize(records?: ProvideRecord | readonly ProvideRecord[]): void {
  const holders = new Set([records ?? []].flat().flatMap(record => (record as ProvideRecord).package));
  for (const holder of holders)
    for (const name of Object.keys(holder)) {
      const value = holder[name];
      // Modules keep their imports in their package, some of them from before the class was there.
      const found = isPlaceholder(value) ? definitions.get(withoutGlobal(value.__provide__)) : value;
      if (!isObject(found) || !('__className' in found)) continue;
      Object.defineProperty(holder, name, {
        ...listed,
        get: () => {
          Object.defineProperty(holder, name, { ...listed, value: found, writable: true });
          st$(found);
          return holder[name];
        },
        set: next => {
          Object.defineProperty(holder, name, { ...listed, value: next, writable: true });
        },
      });
    }
}

/** Merges the member object `from` of a holder into the member object `to`, which then stands under both names. */
export function mapping(holder: unknown, from: string, to: string): void {
  if (!isObject(holder)) return;
  const [source, target] = [holder[from] as Holder, holder[to] as Holder];
  for (const name of Object.keys(source)) {
    const value = source[name];
    if (isPlaceholder(value))
      Object.defineProperty(source, name, {
        configurable: true,
        get: () => value,
        set: next => {
          target[name] = next;
          Object.defineProperty(source, name, { ...listed, value: next, writable: true });
        },
      });
    else if (value !== undefined) target[name] = value;
  }
  Object.defineProperty(holder, from, { ...listed, value: target, writable: true });
}
