import { hidden } from '../../kernel/class';

interface IndexAccess {
  __get(key: any): any;
  __set(key: any, value: any): any;
}

/**
 * Translated scripts index dictionaries and byte arrays through members of the object. From `__get` and `__set` follow the
 * increments, and every operation has a twin "…__F" for keys that may be functions: `functionKey` finds the key meant.
 */
export function completeIndexAccess<T extends IndexAccess>(
  prototype: T,
  functionKey: (receiver: T, key: unknown) => unknown = (_, key) => key,
): void {
  const increment = (name: string, step: number, post: boolean): void =>
    hidden(prototype, name, function (this: T, key: unknown) {
      const before = Number(this.__get(key));
      this.__set(key, before + step);
      return post ? before : before + step;
    });
  increment('__preinc', 1, false);
  increment('__predec', -1, false);
  increment('__postinc', 1, true);
  increment('__postdec', -1, true);
  for (const name of ['has', 'get', 'set', 'delete', 'preinc', 'predec', 'postinc', 'postdec'])
    hidden(prototype, `__${name}__F`, function (this: any, key: unknown, ...value: unknown[]) {
      return this[`__${name}`](functionKey(this, key), ...value);
    });
}
