import { as3 } from '../../kernel/class';
import { classInfo } from '../../kernel/classInfo';
import { Error, RangeError } from '../../kernel/errors';
import { sort, sortOn } from '../../kernel/sort';
import { vectorInfo } from './vectorInfo';

/** The longest vector that can be made at once. Longer arrays are hash maps inside, far too slow and big to fill. */
const MAX_LENGTH = 1 << 25;

/** What `slice` copies at most when it is given no end. */
const SLICE_END = 0xffffff;

/**
 * ActionScript's vector of any elements, and the base of the typed ones: an array that may have a fixed length. Typed
 * classes say in three members what becomes of elements; everything else is done here, once.
 *
 * Our own code reads and writes elements directly, `v[i]`; scripts go through `__get` and `__set`.
 */
export class VectorAny<T = any> extends Array<T> {
  static {
    // On the prototype, so that a vector has no key of its own beside its elements until somebody writes one.
    as3(this, '__AS3__.vec::Vector$any', { fields: { fixed: false, __empty: undefined } as object });
    for (const name of ['has', 'get', 'set', 'delete', 'preinc', 'predec', 'postinc', 'postdec'])
      Object.defineProperty(this.prototype, `__${name}__F`, {
        configurable: true,
        value(this: any, ...values: unknown[]) {
          return this[`__${name}`](...values);
        },
      });
  }

  /** The results of the array's own methods are plain arrays, which costs least; ours are made vectors here. */
  static get [Symbol.species](): ArrayConstructor {
    return Array;
  }

  /** While true, the length changes only by writing `length`. */
  declare fixed: boolean;
  /** @internal What new vectors are filled with, and what reads of nothing give. */
  declare readonly __empty: T | undefined;

  constructor(length: uint = 0, fixed: boolean = false) {
    super();
    const count = length >>> 0;
    if (count > MAX_LENGTH) Error.throwError(RangeError, 1125, count, MAX_LENGTH);
    this.length = count;
    if (count && this.__empty !== undefined) this.fill(this.__empty);
    if (fixed) this.fixed = true;
  }

  /** A vector of the values. */
  static create(...values: unknown[]): VectorAny {
    const result = new this();
    for (let i = 0; i < values.length; i++) result[i] = result.__coerce(values[i], this);
    return result;
  }

  /** Makes the array itself a vector of this class; nothing is copied. */
  static override from(...values: unknown[]): VectorAny {
    if (!values.length) Error.throwError(Error, 1112, 0);
    const [value] = values;
    if (!Array.isArray(value)) Error.throwError(Error, 1034, value, nameOf(this));
    const result = Object.setPrototypeOf(value, this.prototype) as VectorAny;
    if (result.fixed) result.fixed = false;
    if (this !== VectorAny) for (let i = 0; i < result.length; i++) result[i] = result.__coerce(result[i], this);
    return result;
  }

  override concat(...vectors: any[]): this {
    const result = this.__copy(0, this.length);
    for (const vector of vectors) {
      if (!(vector instanceof this.constructor)) Error.throwError(Error, 1034, vector, nameOf(this.constructor));
      const { length } = vector as VectorAny<T>;
      for (let i = 0; i < length; i++) result[result.length] = (vector as VectorAny<T>)[i]!;
    }
    return result;
  }

  override filter(callback: (value: T, index: number, vector: any) => unknown, receiver?: unknown): any {
    const result = this.__copy(0, 0);
    const { length } = this;
    for (let i = 0; i < length; i++) {
      const value = this[i]!;
      if (callback.call(receiver, value, i, this)) result[result.length] = value;
    }
    return result;
  }

  override map(callback: (value: T, index: number, vector: any) => any, receiver?: unknown): any {
    const result = this.__copy(0, 0);
    const { length } = this;
    for (let i = 0; i < length; i++) result[i] = this.__coerce(callback.call(receiver, this[i]!, i, this), this);
    return result;
  }

  /** A negative index counts from the end. */
  insertAt(index: int, element: T): void {
    const value = this.__insert(element);
    this.__mayResize();
    super.splice(index | 0, 0, value);
  }

  removeAt(index: int): T | undefined {
    this.__mayResize();
    return super.splice(index | 0, 1)[0];
  }

  override pop(): T | undefined {
    this.__mayResize();
    return super.pop();
  }

  override push(...values: T[]): uint {
    this.__mayResize();
    for (let i = 0; i < values.length; i++) this[this.length] = this.__coerce(values[i], this);
    return this.length;
  }

  override shift(): T | undefined {
    this.__mayResize();
    return super.shift();
  }

  override unshift(...values: T[]): uint {
    this.__mayResize();
    for (let i = 0; i < values.length; i++) values[i] = this.__coerce(values[i], this);
    return super.unshift(...values);
  }

  override slice(start: int = 0, end: int = SLICE_END): this {
    return this.__copy(this.__clamp(start | 0, this.length), this.__clamp(end | 0, this.length));
  }

  /** Takes a compare function or sort flags. With RETURNINDEXEDARRAY the result is the order, and the vector stays. */
  override sort(order?: ((a: T, b: T) => number) | number): any {
    return typeof order === 'function' ? sort(this, order) : sort(this, order ?? 0);
  }

  /** By one field of the elements, or several. */
  sortOn(names: string | readonly string[], flags?: unknown): any {
    return sortOn(this, names, flags);
  }

  /** The removed elements come back as a vector of anything. */
  override splice(start?: int, deleteCount: uint = 0xffffffff, ...values: T[]): VectorAny<T> {
    this.__mayResize();
    for (let i = 0; i < values.length; i++) values[i] = this.__coerce(values[i], this);
    const count = arguments.length ? deleteCount >>> 0 : 0;
    return VectorAny.from(super.splice(start!, count, ...values));
  }

  /** @internal */
  __clamp(value: number, length: uint): uint {
    if (value < 0) return Math.max(0, value + length);
    return value > length ? length : value || 0;
  }

  /** @internal */
  __has(index: int): boolean {
    const i = index | 0;
    return i >= 0 && i < this.length;
  }

  /** @internal */
  __get(index: int): T | undefined {
    const value = this[index | 0];
    return value === null || value === undefined ? (this.__empty ?? value) : value;
  }

  /** @internal */
  __set(index: int, value: unknown): T {
    const i = index | 0;
    if (i < 0 || i > this.length) Error.throwError(RangeError, 1125, i, this.length);
    if (i === this.length) this.__mayResize();
    return (this[i] = this.__coerce(value, this));
  }

  /** @internal A vector has no gaps. */
  __delete(index: int): boolean {
    return true;
  }

  /** @internal */
  __preinc(index: int): T {
    return this.__set(index, (this.__get(index) as any) + 1);
  }

  /** @internal */
  __predec(index: int): T {
    return this.__set(index, (this.__get(index) as any) - 1);
  }

  /** @internal */
  __postinc(index: int): T | undefined {
    const value = this.__get(index);
    this.__set(index, (value as any) + 1);
    return value;
  }

  /** @internal */
  __postdec(index: int): T | undefined {
    const value = this.__get(index);
    this.__set(index, (value as any) - 1);
    return value;
  }

  /** @internal What is stored for a written value. The receiver is whom functions are bound to. */
  __coerce(value: unknown, receiver: object): T {
    return value as T;
  }

  /** @internal What `insertAt` stores. */
  __insert(value: unknown): T {
    return value as T;
  }

  /** @internal A new vector of the same class with the elements from `start` to before `end`. */
  private __copy(start: uint, end: uint): this {
    const result = new (this.constructor as new () => this)();
    for (let i = start; i < end; i++) result[i - start] = this[i]!;
    return result;
  }

  private __mayResize(): void {
    if (this.fixed) Error.throwError(Error, 1126);
  }
}

classInfo['__AS3__.vec::Vector$any'] = vectorInfo('__AS3__.vec::Vector$any');

/** As error messages write it. */
const nameOf = (cls: unknown): string => (cls as { __className: string }).__className.replace('::', '.');
