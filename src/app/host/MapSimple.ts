import { equality } from '../../kernel/types';

/** A small map whose keys count as ActionScript compares them: 1 is the same key as "1", null the same as undefined. */
export class MapSimple<K = unknown, V = unknown> {
  private readonly _keys: K[] = [];
  private readonly _values: V[] = [];

  get keys(): K[] {
    return this._keys.slice();
  }

  get values(): V[] {
    return this._values.slice();
  }

  indexOf(key: K): number {
    return this._keys.findIndex(other => equality(other, key));
  }

  has(key: K): boolean {
    return this.indexOf(key) >= 0;
  }

  get(key: K): V | undefined {
    return this._values[this.indexOf(key)];
  }

  set(key: K, value: V): V {
    const index = this.indexOf(key);
    if (index >= 0) return (this._values[index] = value);
    this._keys.push(key);
    this._values.push(value);
    return value;
  }

  delete(key: K): boolean {
    const index = this.indexOf(key);
    if (index < 0) return false;
    this._keys.splice(index, 1);
    this._values.splice(index, 1);
    return true;
  }

  clear(): void {
    this._keys.length = this._values.length = 0;
  }
}
