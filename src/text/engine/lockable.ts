import type { Class } from '../../kernel/class';
import { as } from '../../kernel/types';

interface Lockable {
  /** Throws while the object must not change. */
  __checkLocked(): boolean;
}

/** Adds accessors that convert what is written to them, and take it only while the object isn't locked. */
export function addLockable<T extends Lockable>(
  cls: Class<T>,
  converters: { [K in keyof T]?: (value: unknown) => T[K] },
): void {
  for (const [name, convert] of Object.entries(converters) as [string, (value: unknown) => unknown][]) {
    const field = `_${name}`;
    Object.defineProperty(cls.prototype, name, {
      configurable: true,
      get(this: Record<string, unknown>) {
        return this[field];
      },
      set(this: Record<string, unknown> & Lockable, value: unknown) {
        const converted = convert(value);
        this.__checkLocked();
        this[field] = converted;
      },
    });
  }
}

/** Null stays null. */
export const text = (value: unknown): string => as(value, String) as string;
