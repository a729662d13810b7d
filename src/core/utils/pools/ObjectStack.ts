/*
 * Keeps values in an array that `grow` enlarges and nothing shrinks, with `__size` as the count of
 * slots in use. Since `push` ignores null and undefined, a null from `pop` means that the stack is
 * empty.
 */
import { as3 } from '../../../kernel/class';
import { grow } from './ObjectPool';

/** A stack that keeps its storage. */
export class ObjectStack {
  static {
    as3(this, 'flash.__native.utils::ObjectStack');
  }

  private __stack: unknown[] = [];
  private __size: int = 0;

  push(value: unknown): void {
    if (value === null || value === undefined) return;
    if (this.__size === this.__stack.length) grow(this.__stack);
    this.__stack[this.__size++] = value;
  }

  /** The top value, or null. */
  pop(): any {
    if (this.__size === 0) return null;
    const value = this.__stack[--this.__size];
    // A slot left filled would keep the value from being collected.
    this.__stack[this.__size] = null;
    return value;
  }

  size(): number {
    return this.__size;
  }

  clear(): void {
    this.__stack.fill(null, 0, this.__size);
    this.__size = 0;
  }
}
