import { hidden, type Class } from '../../kernel/class';
import { as, int, uint } from '../../kernel/types';

const converters = { int, uint, Boolean, String: (value: unknown) => as(value, String) };
export type Settings = Readonly<Record<string, readonly [type: keyof typeof converters, initial?: unknown]>>;

/** Gives a class settings that convert what is written to them. The class declares each, as `Accessor<int>`. */
export function addSettings(cls: Class, settings: Settings): void {
  for (const [name, [type, initial]] of Object.entries(settings)) {
    const field = `__${name}`;
    hidden(cls.prototype, field, initial);
    Object.defineProperty(cls.prototype, name, {
      configurable: true,
      get(this: Record<string, unknown>) {
        return this[field];
      },
      set(value: unknown) {
        hidden(this, field, converters[type](value));
      },
    });
  }
}
