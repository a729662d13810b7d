import { as3, bindTo, closure, isClass, type Closure, type Fn } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { completeIndexAccess } from './indexAccess';
import { ObjectPool } from './pools/ObjectPool';
import { WeakToken, type WeakKey } from './pools/WeakToken';

const isObject = (value: unknown): value is object =>
  typeof value === 'function' || (typeof value === 'object' && value !== null);

/**
 * ActionScript's map: its keys may be any value, objects count by identity, and 1 is the same key as "1". One with weak
 * keys loses an entry when nothing else holds the key. Our own code uses `Map`.
 */
export class Dictionary {
  static {
    as3(this, 'flash.utils::Dictionary', {
      dynamic: true,
      meta: [native('DictionaryObject', 'DictionaryClass', { gc: 'exact' })],
    });
    completeIndexAccess(this.prototype, (dictionary, key) => dictionary.__storedFunction(key));
  }

  /** @internal */
  static readonly __pool = new ObjectPool<Dictionary>(() => new Dictionary());

  /** The entries in the order of their making; objects of a weak dictionary stand as their weak keys. */
  private readonly __map = new Map<unknown, unknown>();
  /** @internal True when loops find weak keys. */
  readonly __weakKeys: boolean;
  private readonly __weakStorageToken: WeakToken | null;

  constructor(weakKeys: boolean = false) {
    this.__weakKeys = !!weakKeys && WeakToken.SUPPORTED;
    this.__weakStorageToken = this.__weakKeys ? new WeakToken(this) : null;
  }

  __has(key: unknown): boolean {
    return key === 'hasOwnProperty' || this.__map.has(this.__find(key));
  }

  __get(key: unknown): any {
    return key === 'hasOwnProperty' ? closure(this, 'hasOwnProperty') : this.__map.get(this.__find(key));
  }

  /** A function that is no method yet becomes one of the dictionary. Gives the value as stored. */
  __set(key: unknown, value: unknown): any {
    if (typeof value === 'function' && !(value as Partial<Closure>).BoundThis && !isClass(value))
      value = bindTo(this, value as Fn);
    const stored = this.__weakStorageToken && isObject(key) ? this.__weakStorageToken.createWeakKey(key) : plain(key);
    this.__map.set(stored, value);
    return value;
  }

  __delete(key: unknown): boolean {
    if (!this.__map.delete(this.__find(key))) return false;
    if (isObject(key)) this.__weakStorageToken?.deleteWeakKey(key);
    return true;
  }

  /** @internal The values, or the keys as they are stored. */
  __iterator(values: boolean): unknown[] {
    return [...(values ? this.__map.values() : this.__map.keys())];
  }

  /** @internal */
  __clear(): void {
    this.__map.clear();
  }

  /** @internal */
  __finalizeToken(token: WeakToken): void {
    this.__map.delete(token.weakKey);
  }

  hasOwnProperty(name: any = null): boolean {
    return this.__has(name);
  }

  toJSON(key: string): unknown {
    return 'Dictionary';
  }

  /** What a key is stored as; for an object that never was a weak key, the object itself, which no weak dictionary holds. */
  private __find(key: unknown): unknown {
    return this.__weakStorageToken && isObject(key) ? (this.__weakStorageToken.getWeakKey(key) ?? key) : plain(key);
  }

  /**
   * @internal Translated code makes a new closure at every reading of a method: the stored function that stands for the
   * same method of the same receiver.
   */
  __storedFunction(key: unknown): unknown {
    if (typeof key !== 'function' || this.__map.has(this.__find(key))) return key;
    const { BoundThis: receiver = this, BoundTargetFunction: target = key } = key as Partial<Closure>;
    for (const stored of this.__map.keys()) {
      const other = this.__weakKeys && isObject(stored) ? (stored as WeakKey).deref() : stored;
      if (typeof other !== 'function') continue;
      const { BoundThis: otherReceiver, BoundTargetFunction: otherTarget = other } = other as Partial<Closure>;
      if (otherTarget === target && otherReceiver === receiver) return other;
    }
    return key;
  }
}

const plain = (key: unknown): unknown => (typeof key === 'number' ? String(key) : key);
