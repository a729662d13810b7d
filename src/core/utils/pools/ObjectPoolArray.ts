import { as3 } from '../../../kernel/class';

/**
 * Recycled argument lists of one length. They are taken one after the other and all given back at once; until then a
 * list keeps what it was filled with.
 */
export class ObjectPoolArray {
  static {
    as3(this, 'flash.__native.utils::ObjectPoolArray');
  }
  /** With fewer lists than this, clearing them costs more than it saves. */
  private static readonly LAZY_MIN_SIZE: int = 1024;

  private __pool: unknown[][];
  private __size: int;
  /** The list handed out last. */
  private __index: int;
  private __length: uint;

  constructor(length: uint) {
    this.__pool = [];
    this.__size = 0;
    this.__index = -1;
    this.__length = length >>> 0;
  }

  get(...values: unknown[]): any[] {
    return this.getA(values, 0);
  }

  /** A list of the values that stand in `source` from `offset` on. */
  getA(source: readonly unknown[], offset: number): any[] {
    if (++this.__index === this.__size) this.__size = this.__pool.push([]);
    const list = this.__pool[this.__index]!;
    for (let i = 0; i < this.__length; i++) list[i] = source[offset + i];
    return list;
  }

  /** Takes all lists back; with `lazy`, only once there are many. */
  free(lazy: int): void {
    if (lazy && this.__size < ObjectPoolArray.LAZY_MIN_SIZE) return;
    for (; this.__index >= 0; this.__index--) this.__pool[this.__index]!.fill(undefined);
  }
}
