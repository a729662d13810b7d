/** ActionScript's sorting of arrays. */
import { Error } from './errors';
import { as } from './types';

export const CASEINSENSITIVE = 1;
export const DESCENDING = 2;
export const UNIQUESORT = 4;
export const RETURNINDEXEDARRAY = 8;
export const NUMERIC = 16;

type Compare = (a: any, b: any) => number;

/** Orders elements, or their `field`, by text or number. Nulls come first. */
export function createCompareFunction(field?: string | null, flags = 0): Compare {
  if (flags & UNIQUESORT) throw new Error('UNIQUESORT is not implemented');
  const keyOf = (element: any): any => {
    const value = field === undefined || field === null ? element : element[field];
    if (flags & NUMERIC) return Number(value);
    const text = as(value, String);
    return flags & CASEINSENSITIVE && text !== null ? text.toLowerCase() : text;
  };
  const after = flags & DESCENDING ? -1 : 1;
  return (x, y) => {
    const a = keyOf(x);
    const b = keyOf(y);
    if (a > b || (a !== null && b === null) || a !== a) return after;
    if (a < b || (a === null && b !== null) || b !== b) return -after;
    return 0;
  };
}

/** Sorts the array, or for RETURNINDEXEDARRAY answers where each element of the order stands, equal ones at the first. */
function arrange<T>(array: T[], compare: Compare, flags: number): T[] | number[] {
  // The array's own `sort` may be the one that called.
  if (!(flags & RETURNINDEXEDARRAY)) return Array.prototype.sort.call(array, compare);
  const first = new Map<T, number>();
  array.forEach((element, index) => first.has(element) || first.set(element, index));
  return Array.from(array)
    .sort(compare)
    .map(element => first.get(element)!);
}

/** `array.sort(…)`: a compare function, flags, or both. */
export function sort<T>(array: T[]): T[];
export function sort<T>(array: T[], flags: number): T[] | number[];
export function sort<T>(
  array: T[],
  compare: ((a: T, b: T) => number) | null | undefined,
  flags?: number,
): T[] | number[];
export function sort<T>(array: T[], ...options: unknown[]): T[] | number[] {
  // oxlint-disable-next-line typescript/require-array-sort-compare -- by text is what is wanted
  if (!options.length) return array.sort();
  const flagsOnly = options.length === 1 && typeof options[0] === 'number';
  const compare = (flagsOnly ? null : options[0]) as Compare | null | undefined;
  const flags = Number((flagsOnly ? options[0] : options[1]) ?? 0) | 0;
  if (!compare) return arrange(array, createCompareFunction(null, flags), flags);
  // Where the compare function sees no difference, elements stand in descending order.
  const otherwise = createCompareFunction(null, flags | DESCENDING);
  const sign = flags & DESCENDING ? -1 : 1;
  return arrange(array, (a, b) => sign * compare(a, b) || otherwise(a, b), flags);
}

/** `array.sortOn(…)`: one field or several, with flags for all of them or one set for each. */
export function sortOn<T>(array: T[], names: string | readonly string[] | number, options?: unknown): T[] | number[] {
  const flagsOnly = typeof names === 'number' && options === undefined;
  const fields = flagsOnly ? [null] : [names].flat().map(String);
  const wanted = flagsOnly ? names : options;
  const flags = (Array.isArray(wanted) ? wanted : fields.map(() => wanted)).map(value => Number(value ?? 0) | 0);
  const fits = flags.length === fields.length;
  const comparers = fields.map((field, i) => createCompareFunction(field, fits ? flags[i] : 0));
  const compare: Compare = (a, b) => {
    for (const comparer of comparers) {
      const order = comparer(a, b);
      if (order) return order;
    }
    return 0;
  };
  return arrange(array, compare, fits ? (flags[0] ?? 0) : 0);
}
