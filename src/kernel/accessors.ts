/** Accessors that keep what is written to them in fields, converted to their types. */
import { declares, recordOf, registrationOf, type Class } from './class';
import { converterTo } from './types';

/** Without a converter it can only be read. `guard` names a method that throws while nothing may change. */
export function addAccessor(
  cls: Class,
  name: string,
  field: string,
  convert?: (value: unknown) => unknown,
  guard?: string,
): void {
  Object.defineProperty(cls.prototype, name, {
    configurable: true,
    get(this: Record<string, unknown>) {
      return this[field];
    },
    set:
      convert &&
      function (this: Record<string, any>, value: unknown) {
        const converted = convert(value);
        if (guard) this[guard]();
        this[field] = converted;
      },
  });
}

/**
 * Adds what a registered class declares as `Accessor<int>`. Its values have the declared type, and stand in fields of their names: `_delta`
 * for `delta`.
 */
export function addAccessors<T>(
  cls: Class<T>,
  { prefix = '_', guard }: { prefix?: string; guard?: keyof T & string } = {},
): void {
  const fields: Record<string, string> = {};
  for (const [name, type] of Object.entries(recordOf(registrationOf(cls)!).accessors ?? {}))
    if (!(name in cls.prototype)) {
      fields[prefix + name] = type;
      addAccessor(cls, name, prefix + name, converterTo(type), guard);
    }
  declares(cls, { fields, hidden: Object.keys(fields) });
}
