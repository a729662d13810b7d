/** Which members of an object are stored, and how they come back. */
import { registeredClassOf, type Class } from '../../../kernel/class';
import { memberTypes } from '../../../kernel/classInfo';
import {
  describeTypeJSON,
  HIDE_OBJECT,
  INCLUDE_ACCESSORS,
  INCLUDE_BASES,
  INCLUDE_TRAITS,
  INCLUDE_VARIABLES,
  USE_ITRAITS,
} from '../reflection';

const FLAGS = INCLUDE_BASES | INCLUDE_VARIABLES | INCLUDE_ACCESSORS | INCLUDE_TRAITS | USE_ITRAITS | HIDE_OBJECT;

export interface SerialClass {
  /** None for plain objects. */
  cls?: Class;
  /** The declared members that can be read and written. */
  names: readonly string[];
  isDynamic: boolean;
}

const plain: SerialClass = { names: [], isDynamic: true };
const known = new Map<Class, SerialClass>();

/** The nearest registered class of an object, whatever members it has; undefined for plain objects. */
function classOf(object: object): Class | undefined {
  const prototype = Object.getPrototypeOf(object) as object | null;
  if (prototype === null || prototype === Object.prototype || prototype === Array.prototype) return undefined;
  const cls = registeredClassOf(prototype.constructor);
  return cls === Object ? undefined : cls;
}

export function serialClassOf(object: object): SerialClass {
  const cls = classOf(object);
  if (!cls) return plain;
  let result = known.get(cls);
  if (result) return result;
  const type = describeTypeJSON(cls, FLAGS);
  const members = [...(type?.traits?.variables ?? []), ...(type?.traits?.accessors ?? [])];
  const names = members.filter(member => member.access === 'readwrite').map(member => member.name);
  known.set(cls, (result = { cls, names, isDynamic: type?.isDynamic ?? true }));
  return result;
}

/** The names of what an object holds beyond the declared members of its class. An empty name would end the list. */
export function dynamicNames(object: object): string[] {
  const names = Object.keys(object).filter(name => name !== '');
  const cls = classOf(object);
  if (!cls) return names;
  const declared = memberTypes(cls);
  return names.filter(name => !declared.has(name));
}

/** Sets a member by a name that comes from outside. */
export function setMember(object: any, name: string, value: unknown): void {
  if (!(name in object)) object[name] = value;
  else if (name === '__proto__')
    // As an assignment it would change what the object is.
    Object.defineProperty(object, name, { value, writable: true, enumerable: true, configurable: true });
  // What a class has made read-only since is left out. Nor may a name set an array's length, to four billion perhaps.
  else if (name !== 'length' || !Array.isArray(object)) Reflect.set(object, name, value);
}
