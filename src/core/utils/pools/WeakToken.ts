import { as3, type Closure, type Fn } from '../../../kernel/class';
import { WeakTokenStats } from './WeakTokenStats';

/** A weak reference. There is one for each object that is a weak key anywhere. */
export interface WeakKey<T extends object = object> {
  deref(): T | undefined;
}

/** What holds objects weakly: a dictionary, a dispatcher with weak listeners. */
export interface WeakStorage {
  /** Removes what is stored under the token's `weakKey`, whose object is gone. */
  __finalizeToken(token: WeakToken): void;
}

interface Registry {
  register(object: object, token: WeakToken, handle: WeakToken): void;
  unregister(handle: WeakToken): void;
}

// Younger than the oldest browsers that the game runs on.
const { WeakRef, FinalizationRegistry } = globalThis as unknown as {
  WeakRef?: new <T extends object>(object: T) => WeakKey<T>;
  FinalizationRegistry?: new (collected: (token: WeakToken) => void) => Registry;
};

/** The token of each object that is a weak key. */
const tokens = new WeakMap<object, WeakToken>();
/** Method closures that are weak keys, by their receivers: they live as long. */
const closures = new WeakMap<object, Set<object>>();

/** Only functions are asked: other keys may answer for any name. */
const receiverOf = (key: object): object | undefined =>
  typeof key === 'function' ? (key as Partial<Closure>).BoundThis : undefined;

/**
 * Weak keys. A storage makes itself a token, turns objects into weak keys with it and is told when such an object has been
 * collected:
 *
 *     const token = new WeakToken(this);
 *     map.set(token.createWeakKey(object), value);
 *
 * The objects have tokens too, which tell in which storages they are.
 */
export class WeakToken {
  static {
    as3(this, 'flash.__native.utils::WeakToken');
  }

  /** False on platforms without weak references: storages then hold everything strongly. */
  static readonly SUPPORTED: boolean = WeakRef !== undefined && FinalizationRegistry !== undefined;

  private static readonly __finalization =
    FinalizationRegistry &&
    new FinalizationRegistry(token => {
      WeakTokenStats.finalized();
      for (const storage of token.weakStorages) storage.deref()?.__finalizeToken(token);
      token.weakKey = null;
      token.weakStorages.clear();
    });

  /** Of an object's token: the object's weak key, and the storages that it is in. */
  weakKey: WeakKey | null = null;
  readonly weakStorages = new Set<WeakKey<WeakStorage>>();
  /** Of a storage's token. */
  private readonly __weakStorageRef: WeakKey<WeakStorage> | null;

  constructor(storage: WeakStorage | null = null) {
    this.__weakStorageRef = storage && new WeakRef!(storage);
  }

  /** The weak key of an object, or null when it has none. */
  getWeakKey<T extends object>(object: T): WeakKey<T> | null {
    return (tokens.get(object)?.weakKey as WeakKey<T> | undefined) ?? null;
  }

  /** The weak key of an object that this storage is about to hold. */
  createWeakKey<T extends object>(object: T): WeakKey<T> {
    let token = tokens.get(object);
    if (!token) {
      token = new WeakToken();
      token.weakKey = new WeakRef!(object);
      tokens.set(object, token);
      WeakToken.__finalization!.register(object, token, token);
    }
    token.weakStorages.add(this.__weakStorageRef!);
    const receiver = receiverOf(object);
    if (receiver) {
      const kept = closures.get(receiver);
      if (kept) kept.add(object);
      else closures.set(receiver, new Set([object]));
    }
    return token.weakKey as WeakKey<T>;
  }

  /** Gives up an object that this storage holds no longer, and tells its former weak key. */
  deleteWeakKey<T extends object>(object: T): WeakKey<T> | null {
    const token = tokens.get(object);
    if (!token) return null;
    const key = token.weakKey as WeakKey<T>;
    token.weakStorages.delete(this.__weakStorageRef!);
    if (token.weakStorages.size === 0) {
      WeakToken.__finalization!.unregister(token);
      tokens.delete(object);
      token.weakKey = null;
      closures.get(receiverOf(object) ?? object)?.delete(object as Fn);
    }
    return key;
  }
}
