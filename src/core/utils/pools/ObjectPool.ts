import { as3 } from '../../../kernel/class';

/**
 * Spare objects for hot paths. Without a clean function an object comes back as its last user left it, so whoever takes
 * one resets it first. Each `get` allows one `release`: the pool does not notice an object that is given back twice.
 */
export class ObjectPool<T extends object = any> {
  static {
    as3(this, 'flash.__native.utils::ObjectPool');
  }

  /** The parked objects, then empty slots up to the capacity. */
  private __pool: (T | null)[];
  private __size: int;
  private __create: (() => T) | null;
  private __clean: ((object: T) => void) | null;

  constructor(create: (() => T) | null = null, clean: ((object: T) => void) | null = null) {
    this.__pool = [];
    this.__size = 0;
    this.__create = create;
    this.__clean = clean;
  }

  /** The object that was released last, or a new one. */
  get(): T {
    if (this.__size === 0) return this.__create!();
    const object = this.__pool[--this.__size]!;
    this.__pool[this.__size] = null;
    return object;
  }

  release(object: T | null | undefined): void {
    if (object === null || object === undefined) return;
    this.__clean?.(object);
    if (this.__size === this.__pool.length) grow(this.__pool);
    this.__pool[this.__size++] = object;
  }

  /** Resets an object that its owner uses again without giving it back. */
  clean(object: T): T {
    this.__clean?.(object);
    return object;
  }
}

/** @internal Doubles the slots of a store, from 16 on. */
export function grow(store: unknown[]): void {
  const { length } = store;
  store.length = Math.max(2 * length, 16);
  store.fill(null, length);
}
