/**
 * Classes of the programming interface that this runtime does not carry out. Content finds the members that it expects, and
 * each answers that nothing was done:
 *
 *     export const Mutex = defineSurface('flash.concurrent::Mutex', Object, {
 *       methods: { lock: ['void'], tryLock: ['Boolean'] },
 *       static: { accessors: { isSupported: 'readonly Boolean' } },
 *     });
 */
import { as3, definitionOf, hidden, type Class, type ClassSpec } from './class';
import { TypeError } from './errors';
import type { MemberRecord } from './record';
import { strict, type Type } from './types';

/** What TypeScript calls ActionScript's types, and what a member of the type answers. */
interface Answers {
  Boolean: boolean;
  int: number;
  uint: number;
  Number: number;
  String: string | null;
  void: void;
}
type Answer<T> = T extends `readonly ${infer U}`
  ? Answer<U>
  : T extends keyof Answers
    ? Answers[T]
    : T extends string
      ? any
      : T;
type Results<M> = {
  [K in keyof M]: (...values: any[]) => M[K] extends readonly [infer R, ...unknown[]] ? Answer<R> : never;
};
type Values<A> = { -readonly [K in keyof A]: Answer<A[K]> };

type Signature = readonly [result: string, ...parameters: string[]];

/** Types are written as ActionScript names them, classes by their qualified names. */
interface Side {
  /** Convert their arguments and answer the default of their result's type. */
  methods?: Readonly<Record<string, Signature>>;
  /** Answer the default of their type, or the value that stands here; what is written to them is dropped. */
  accessors?: Readonly<Record<string, string | number | boolean>>;
  /** Answer undefined, whatever their type. */
  empty?: Readonly<Record<string, string>>;
  /** Declared only: even reading them fails. */
  missing?: Readonly<Record<string, string | Signature>>;
}
interface Surface extends Side {
  static?: Side;
}

type Members<S> = (S extends { methods: infer M } ? Results<M> : unknown) &
  (S extends { accessors: infer A } ? Values<A> : unknown) &
  (S extends { empty: infer E } ? { -readonly [K in keyof E]: any } : unknown);

const defaults: Record<string, unknown> = { Boolean: false, int: 0, uint: 0, Number: 0, void: undefined };
const defaultOf = (type: string): unknown => (type in defaults ? defaults[type] : null);
const plainTypes = new Set(['*', 'String', ...Object.keys(defaults)]);
const typeOf = (answer: string | number | boolean): string =>
  typeof answer === 'string' ? answer : typeof answer === 'number' ? 'readonly Number' : 'readonly Boolean';

/** Refuses a value that a parameter or field of the type can't take. Numbers and texts take everything. */
function check(value: unknown, type: string): void {
  const name = type.replace('?', '');
  if (!plainTypes.has(name)) strict(value, definitionOf<Type>(name)!);
}

function fill(target: object, owner: string, { methods = {}, accessors = {}, empty = {}, missing = {} }: Side): void {
  for (const [name, [result, ...types]] of Object.entries(methods)) {
    const answer = defaultOf(result);
    hidden(target, name, (...values: unknown[]) => {
      types.forEach((type, i) => check(values[i], type));
      return answer;
    });
  }
  const define = (name: string, get: () => unknown, set?: (value: unknown) => void): void => {
    Object.defineProperty(target, name, { configurable: true, get, set });
  };
  for (const [name, given] of Object.entries(accessors)) {
    const [type, access] = typeOf(given).split(' ').reverse() as [string, string?];
    const answer = typeof given === 'string' ? defaultOf(type) : given;
    define(name, () => answer, access ? undefined : value => check(value, type));
  }
  for (const name of Object.keys(empty))
    define(
      name,
      () => undefined,
      () => {},
    );
  for (const name of Object.keys(missing))
    define(name, () => {
      throw new TypeError(`${owner} does not implement ${name}.`);
    });
}

function recordOf({ methods = {}, accessors = {}, empty = {}, missing = {} }: Side): MemberRecord {
  const record: Required<Pick<MemberRecord, 'methods' | 'accessors'>> = { methods: {}, accessors: {} };
  for (const [name, signature] of Object.entries(methods)) record.methods[name] = signature.slice();
  for (const [name, answer] of Object.entries(accessors)) record.accessors[name] = typeOf(answer);
  for (const [name, type] of Object.entries({ ...empty, ...missing }))
    if (typeof type === 'string') record.accessors[name] = type;
    else record.methods[name] = type.slice();
  return record;
}

/** Makes and registers a class from the table of its members. */
export function defineSurface<B extends Class, const S extends Surface>(
  qualifiedName: string,
  base: B,
  members: S,
  spec: ClassSpec<InstanceType<B>> = {},
): (new (...values: any[]) => InstanceType<B> & Members<S>) & (S extends { static: infer T } ? Members<T> : unknown) {
  const cls = class extends (base as unknown as new () => object) {
    constructor() {
      super();
    }
  };
  fill(cls.prototype, qualifiedName, members);
  fill(cls, qualifiedName, members.static ?? {});
  as3(
    cls,
    qualifiedName,
    spec as object,
    JSON.stringify({ ...recordOf(members), static: recordOf(members.static ?? {}) }),
  );
  return cls as never;
}
