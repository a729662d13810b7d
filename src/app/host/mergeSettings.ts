const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** The defaults with what a page has set instead, at any depth. What the defaults don't know is left out. */
export function mergeSettings<T extends object>(defaults: T, given: unknown): T {
  const merged = { ...defaults };
  if (!isObject(given)) return merged;
  for (const key of Object.keys(defaults) as (keyof T)[]) {
    const value = (given as Partial<T>)[key];
    if (value === undefined) continue;
    const standard = defaults[key];
    merged[key] =
      isObject(standard) && isObject(value) ? (mergeSettings(standard, value) as T[keyof T]) : (value as T[keyof T]);
  }
  return merged;
}
