/**
 * Classes of the programming interface that this runtime does not carry out. Content finds the members that it expects, and
 * each answers that nothing was done:
 *
 *     export const Mutex = defineSurface('flash.concurrent::Mutex', Object, {
 *       methods: { lock: ['void'], tryLock: ['Boolean'] },
 *       static: { accessors: { isSupported: 'readonly Boolean' } },
 *     });
 *
 * A class that carries out a part of its members is written by hand and extends the rest:
 *
 *     export class Updater extends surface(Object, { empty: { _isADL: 'Boolean' }, missing: { _launch: ['Boolean', 'String'] } }) {
 */
import { as3, classNameOf, declares, hidden, type Class, type ClassSpec } from './class';
import { TypeError } from './errors';
import type { ClassRecord, MemberRecord } from './record';
import { coerce, type TypeName, type TypeNamed } from './types';

type Answer<T> = T extends `${'readonly' | 'writeonly'} ${infer U}`
  ? TypeNamed<U>
  : T extends string
    ? TypeNamed<T>
    : T;
type Results<M> = {
  -readonly [K in keyof M]: M[K] extends readonly [infer R, ...unknown[]] ? (...values: any[]) => Answer<R> : any;
};
type Values<A> = { -readonly [K in keyof A]: Answer<A[K]> };

type Signature = readonly [result: TypeName, ...parameters: (TypeName | `${TypeName}?` | '...')[]];
type Access = TypeName | `${'readonly' | 'writeonly'} ${TypeName}`;

/** Types are written as ActionScript names them, classes by their qualified names. */
interface Side {
  /** Convert their arguments and answer the default of their result's type. */
  methods?: Readonly<Record<string, Signature>>;
  /** Answer the default of their type, or the value that stands here; what is written to them is dropped. */
  accessors?: Readonly<Record<string, Access | number | boolean>>;
  /** Answer undefined, whatever their type. Methods convert their arguments. */
  empty?: Readonly<Record<string, Access | Signature>>;
  /** Declared only: even reading them fails. */
  missing?: Readonly<Record<string, Access | Signature>>;
  /** The same, and not public: what a platform would do for the class. */
  hooks?: Readonly<Record<string, Access | Signature>>;
  /** Names of the members above that are not public. */
  hidden?: readonly string[];
}
interface Surface extends Side {
  static?: Side;
}

type Members<S> = (S extends { methods: infer M } ? Results<M> : unknown) &
  (S extends { accessors: infer A } ? Values<A> : unknown) &
  (S extends { empty: infer E }
    ? { -readonly [K in keyof E]: E[K] extends string ? any : (...values: any[]) => any }
    : unknown) &
  (S extends { missing: infer M } ? Results<M> : unknown) &
  (S extends { hooks: infer H } ? Results<H> : unknown);
/** The statics of a class, without its constructor. */
export type Statics<B> = Omit<B, 'prototype'>;
type SurfaceClass<B extends Class, S> = (new (...values: any[]) => InstanceType<B> & Members<S>) &
  Statics<B> &
  (S extends { static: infer T } ? Members<T> : unknown);

const defaults: Record<string, unknown> = {
  Boolean: false,
  int: 0,
  uint: 0,
  Number: 0,
  void: undefined,
  '*': undefined,
};
const defaultOf = (type: string): unknown => (type in defaults ? defaults[type] : null);
const typeOf = (answer: string | number | boolean): string =>
  typeof answer === 'string' ? answer : typeof answer === 'number' ? 'readonly Number' : 'readonly Boolean';

function fill(target: object, { methods = {}, accessors = {}, empty = {}, missing, hooks }: Side): void {
  const addMethod = (name: string, types: readonly string[], answer: unknown): void =>
    hidden(target, name, (...values: unknown[]) => {
      types.forEach((type, i) => coerce(values[i], type.replace('?', '')));
      return answer;
    });
  for (const [name, [result, ...types]] of Object.entries(methods)) addMethod(name, types, defaultOf(result));
  const define = (name: string, get?: () => unknown, set?: (value: unknown) => void): void => {
    Object.defineProperty(target, name, { configurable: true, get, set });
  };
  for (const [name, given] of Object.entries(accessors)) {
    const [type, access] = typeOf(given).split(' ').reverse() as [string, string?];
    const answer = typeof given === 'string' ? defaultOf(type) : given;
    define(
      name,
      access === 'writeonly' ? undefined : () => answer,
      access === 'readonly' ? undefined : value => void coerce(value, type),
    );
  }
  for (const [name, type] of Object.entries(empty))
    if (typeof type !== 'string') addMethod(name, type.slice(1), undefined);
    else
      define(
        name,
        () => undefined,
        () => {},
      );
  for (const name of Object.keys({ ...missing, ...hooks })) {
    const fail = function (this: unknown): never {
      throw new TypeError(`${classNameOf(this)} does not implement ${name}.`);
    };
    define(name, fail, fail);
  }
}

/** Reflection lists the members in the order in which they stand in the table. */
function recordOf({ hidden = [], ...groups }: Side): MemberRecord {
  const methods: Record<string, string[]> = {};
  const accessors: Record<string, string> = {};
  for (const group of Object.values(groups))
    for (const [name, member] of Object.entries(group))
      if (typeof member === 'object') methods[name] = member.slice();
      else accessors[name] = typeOf(member);
  return { methods, accessors, hidden: [...hidden, ...Object.keys(groups.hooks ?? {})] };
}

const classRecordOf = ({ static: side = {}, ...members }: Surface): ClassRecord => ({
  ...recordOf(members),
  static: recordOf(side),
});

function fillClass(cls: Class, members: Surface): void {
  fill(cls.prototype as object, members);
  fill(cls, members.static ?? {});
}

/** A class with the members of the table, for one to extend that is written by hand. Reflection shows them as that one's own. */
export function surface<B extends Class, const S extends Surface>(base: B, members: S): SurfaceClass<B, S> {
  const cls = class extends (base as unknown as new (...values: unknown[]) => object) {};
  fillClass(cls, members);
  declares(cls, classRecordOf(members));
  return cls as never;
}

/** Makes and registers a class from the table of its members. */
export function defineSurface<
  B extends Class,
  const S extends Surface,
  const C extends Readonly<Record<string, string | number>> = {},
>(
  qualifiedName: string,
  base: B,
  members: S,
  spec: ClassSpec<InstanceType<B>> & { constants?: C } = {},
): SurfaceClass<B, S> & C {
  const cls = class extends (base as unknown as new () => object) {
    constructor() {
      super();
    }
  };
  fillClass(cls, members);
  as3(cls, qualifiedName, spec as object, classRecordOf(members));
  return cls as never;
}
