/** What ActionScript's `for (key in object)` and `for each (value in object)` go through. */
import { registeredClassOf } from './class';
import { memberTypes } from './classInfo';

/** Dictionaries, proxies and XML lists bring their own sequence: keys for false, values for true. */
interface OwnIteration {
  __iterator(values: boolean): Iterable<any>;
  __weakKeys?: boolean;
}

/** Keys that a for-in visits: declared members of a class are left out. */
function listedKeys(object: object): string[] {
  const cls = registeredClassOf(object);
  const declared = cls && cls !== Array && cls !== Object ? memberTypes(cls) : undefined;
  const keys: string[] = [];
  for (const key in object) if (!declared?.get(key)) keys.push(key);
  return keys;
}

/** The keys of an array: a loop over them also meets elements that it appends, and ends early when it removes some. */
export class ArrayKeys implements Iterable<string> {
  private readonly keys: string[];
  private readonly start: number;

  constructor(private readonly array: readonly unknown[]) {
    this.keys = listedKeys(array);
    this.start = array.length;
  }

  get length(): number {
    return Math.max(0, this.keys.length + this.array.length - this.start);
  }

  at(index: number): string {
    return this.keys[index] ?? String(index);
  }

  *[Symbol.iterator](): Iterator<string> {
    for (let i = 0; i < this.length; i++) yield this.at(i);
  }
}

/** The keys of a for-in loop. */
export function keysOf(object: unknown): Iterable<any> {
  if (object === null || object === undefined || typeof object === 'string') return [];
  if (Array.isArray(object) && !('__iterator' in object)) return new ArrayKeys(object);
  const own = object as OwnIteration;
  if (typeof own.__iterator !== 'function') return listedKeys(Object(object));
  const keys = [...own.__iterator(false)];
  return own.__weakKeys ? keys.map(referent).filter(key => key !== undefined) : keys;
}

/** The values of a for-each loop. */
export function valuesOf(object: unknown): any[] {
  if (object === null || object === undefined) return [];
  if (typeof (object as OwnIteration).__iterator === 'function') return [...(object as OwnIteration).__iterator(true)];
  const holder = Object(object) as Record<string, unknown>;
  return listedKeys(holder).map(key => holder[key]);
}

/** What a weak reference among the keys stands for, undefined when it is gone; other keys stand for themselves. */
const referent = (key: any): unknown => (typeof key?.deref === 'function' ? key.deref() : key);
