import { keysOf } from '../../kernel/iteration';

/** About how many bytes a value takes with all that it holds. What stands in several places counts once. */
export function getSize(value: unknown, counted = new Set<object>()): number {
  switch (typeof value) {
    case 'number':
      return 8;
    case 'string':
      return 2 * value.length;
    case 'boolean':
      return 4;
    case 'object':
      break;
    default:
      return 0;
  }
  if (value === null || counted.has(value)) return 0;
  counted.add(value);
  if (!Array.isArray(value) && Object.prototype.toString.call(value) !== '[object Object]')
    return 2 * String(value).length;
  let size = 0;
  for (const key of keysOf(value))
    if (Object.prototype.hasOwnProperty.call(value, key))
      size += getSize((value as Record<string, unknown>)[key], counted);
  return size;
}
