import type { Matrix } from '../../core/geom/Matrix';
import type { CacheDisplayObject } from './CacheDisplayObject';

/** Finds a cache that another instance of the same symbol already has. */
export class SharedCaches<Holder extends object, Key> {
  private readonly holders = new Map<Key, Set<Holder>>();

  constructor(
    private readonly keyOf: (holder: Holder) => Key,
    private readonly cacheOf: (holder: Holder) => CacheDisplayObject | null,
  ) {}

  add(holder: Holder): void {
    const key = this.keyOf(holder);
    const group = this.holders.get(key);
    if (group) group.add(holder);
    else this.holders.set(key, new Set([holder]));
  }

  /** Before the holder forgets its symbol. */
  remove(holder: Holder): void {
    const key = this.keyOf(holder);
    const group = this.holders.get(key);
    if (group?.delete(holder) && group.size === 0) this.holders.delete(key);
  }

  /** Somebody else who uses this very cache. */
  borrowerOf(holder: Holder, cache: CacheDisplayObject): Holder | null {
    for (const other of this.holders.get(this.keyOf(holder)) ?? [])
      if (other !== holder && this.cacheOf(other) === cache) return other;
    return null;
  }

  /** Somebody else whose cache is of the type and serves under the matrix. */
  find(holder: Holder, worldTransform: Matrix, qualityScale: number, type: int): Holder | null {
    for (const other of this.holders.get(this.keyOf(holder)) ?? []) {
      const cache = other === holder ? null : this.cacheOf(other);
      if (cache?.getType() === type && cache.isCacheValid(worldTransform, qualityScale)) return other;
    }
    return null;
  }
}
