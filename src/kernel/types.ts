/**
 * ActionScript's type tests and coercions, for values of unknown type. The common cases come first, and nothing allocates.
 */
import { definitionOf, isClass, register, registrationOf, type Class, type Fn, type Interface } from './class';
import { Error, TypeError } from './errors';

/** The number types as values, for `is(value, int)`; in declarations `int` and `uint` are global types. */
export const int = ((value?: unknown) => (value as number) | 0) as ((value?: unknown) => number) & NumberRange;
export const uint = ((value?: unknown) => (value as number) >>> 0) as ((value?: unknown) => number) & NumberRange;
/** The type of classes: `is(Sprite, ClassType)`. */
export const ClassType = (): void => {};

interface NumberRange {
  readonly MIN_VALUE: number;
  readonly MAX_VALUE: number;
}
Object.assign(int, { MIN_VALUE: -0x80000000, MAX_VALUE: 0x7fffffff });
Object.assign(uint, { MIN_VALUE: 0, MAX_VALUE: 0xffffffff });
register(int, 'int', { final: true, kind: 'class' });
register(uint, 'uint', { final: true, kind: 'class' });
register(ClassType, 'Class', { kind: 'class' });
for (const type of [Object, Array, Date]) register(type, type.name, { dynamic: true });
for (const type of [Boolean, Number, String]) register(type, type.name, { final: true });
for (const type of [Function, Map]) register(type, type.name);

/** Everything that can stand behind ActionScript's `is`. */
export type Type<T = any> = Class<T> | Interface<T> | Fn;

export function is<T>(value: unknown, type: Interface<T>): value is T;
export function is(value: unknown, type: typeof String): value is string;
export function is(value: unknown, type: typeof Number | typeof int | typeof uint): value is number;
export function is(value: unknown, type: typeof Boolean): value is boolean;
export function is(value: unknown, type: typeof Function): value is Fn;
export function is<T>(value: unknown, type: Class<T>): value is T;
export function is(value: unknown, type: Type): boolean;
export function is(value: unknown, type: Type): boolean {
  if (value === null || value === undefined) return false;
  switch (type) {
    case String:
      return typeof value === 'string' || value instanceof String;
    case Number:
      return typeof value === 'number' || value instanceof Number;
    case int:
      return typeof value === 'number' && value === (value | 0);
    case uint:
      return typeof value === 'number' && value === value >>> 0;
    case Boolean:
      return typeof value === 'boolean' || value instanceof Boolean;
    case Object:
      return true;
    case Function:
      return typeof value === 'function' && !isClass(value);
    case ClassType:
      return isClass(value);
  }
  const marker = (type as Interface).__interfaceName;
  if (marker !== undefined) return typeof value === 'object' && marker in value;
  return value instanceof (type as Class);
}

/** The value where it is of the type, else null. Any value becomes a text for `String`. */
export function as(value: unknown, type: typeof String): string | null;
export function as<T>(value: unknown, type: Interface<T> | Class<T>): T | null;
export function as(value: unknown, type: Type): unknown;
export function as(value: unknown, type: Type): unknown {
  if (type === String) {
    if (typeof value === 'string') return value;
    return value === null || value === undefined ? null : String(value);
  }
  return is(value, type) ? value : null;
}

/** The value for a slot of the type; a value of another type is refused. */
export function strict<T>(value: unknown, type: Interface<T> | Class<T>): T | null;
export function strict(value: unknown, type: Type): any;
export function strict(value: unknown, type: Type): unknown {
  if (value === null || value === undefined) return null;
  if (is(value, type)) return value;
  return Error.throwError(TypeError, 1034, value, registrationOf(type)?.name ?? (type as Fn).name);
}

/**
 * `strict` for a class that is only named: in the row of a table, or on a floor below the class. It is looked up at the first
 * value: whoever has an object of a class has loaded the class.
 */
export function slot<T>(qualifiedName: string): (value: unknown) => T | null {
  let type: Type<T> | undefined;
  return value => {
    if (value === null || value === undefined) return null;
    type ??= definitionOf<Type<T>>(qualifiedName);
    return type ? strict(value, type) : Error.throwError(TypeError, 1034, value, qualifiedName);
  };
}

/** ActionScript's name for a type. A class in a package goes by its qualified name. */
export type TypeName = keyof PlainTypes | `${string}::${string}`;

/** What TypeScript calls the types that ActionScript names so; classes that are only named may be anything. */
export type TypeNamed<Name> = Name extends keyof PlainTypes ? PlainTypes[Name] : any;
interface PlainTypes extends Record<'*' | 'Object' | 'Function' | 'Class' | 'Date' | 'QName' | 'XML', any> {
  Boolean: boolean;
  int: int;
  uint: uint;
  Number: number;
  String: string | null;
  Array: any[] | null;
  void: void;
}

const plain: Record<string, (value: any) => unknown> = {
  '*': value => value,
  '...': value => value,
  Object: value => value,
  void: () => undefined,
  Boolean,
  int,
  uint,
  Number,
  String: value => as(value, String),
};

/** What converts values for slots of the type that ActionScript names so; a value of another class is refused. */
export const converterTo = (type: string): ((value: unknown) => any) => plain[type] ?? slot(type);

/** Converts a value for such a slot. */
export const coerce = (value: unknown, type: string): any => converterTo(type)(value);

/** ActionScript's explicit conversion, `String(value)` or `XML(value)`. */
export function to(value: unknown, type: Type): unknown {
  if (type === String) return String(value);
  return is(value, type) ? value : new (type as new (value: unknown) => unknown)(value);
}

/** ActionScript's `==`. */
// oxlint-disable-next-line eqeqeq
export const equality = (a: unknown, b: unknown): boolean => a == b;

/** True when the first class is the second or extends it. */
export const iscl = (cls: unknown, base: Class): boolean =>
  typeof cls === 'function' && (cls === base || cls.prototype instanceof base);
