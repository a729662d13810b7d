import { declares, hidden } from '../kernel/class';

/**
 * What a class extends that has many methods of one kind: `make` answers what the method of a name does, as a function that takes the
 * object first. Reflection counts them as the class's own; `types` are those of the result and the parameters.
 */
export function madeMethods<Name extends string, Values extends unknown[]>(
  names: readonly Name[],
  make: (name: Name, index: int) => (object: any, ...values: Values) => void,
  types: string[],
  access: 'public' | 'private' = 'private',
): new () => Record<Name, (...values: Values) => void> {
  const cls = class {};
  names.forEach((name, index) => {
    const act = make(name, index);
    hidden(cls.prototype, name, function (this: unknown, ...values: Values) {
      act(this, ...values);
    });
  });
  declares(cls, {
    methods: Object.fromEntries(names.map(name => [name, types])),
    hidden: access === 'private' ? [...names] : [],
  });
  return cls as never;
}
