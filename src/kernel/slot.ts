import { definitionOf } from './class';
import { Error, TypeError } from './errors';
import { strict, type Type } from './types';

/**
 * `strict` for a class that the caller must not import, be it to avoid a cycle or to stay light. It is looked up by name at
 * the first value: whoever has an object of a class has loaded the class.
 */
export function slot<T>(qualifiedName: string): (value: unknown) => T | null {
  let type: Type | undefined;
  return value => {
    if (value === null || value === undefined) return null;
    type ??= definitionOf(qualifiedName) as Type | undefined;
    return type ? strict(value, type) : Error.throwError(TypeError, 1034, value, qualifiedName);
  };
}
