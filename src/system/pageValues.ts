import { Dictionary } from '../core/utils/Dictionary';
import * as reflection from '../core/utils/reflection';
import { ArgumentError } from '../kernel/errors';
import { keysOf } from '../kernel/iteration';

const PUBLIC_MEMBERS =
  reflection.INCLUDE_BASES |
  reflection.INCLUDE_VARIABLES |
  reflection.INCLUDE_ACCESSORS |
  reflection.INCLUDE_TRAITS |
  reflection.USE_ITRAITS |
  reflection.HIDE_OBJECT;

/** The members that the page gets of an object: what its class lets others read, then what was added to it. */
function memberNames(object: object): Iterable<string> {
  const { variables, accessors } = reflection.describeTypeJSON(object, PUBLIC_MEMBERS)?.traits ?? {};
  const read = [
    ...(variables ?? []).filter(({ access }) => access === 'readwrite'),
    ...(accessors ?? []).filter(({ access }) => access !== 'writeonly'),
  ];
  return new Set([...read.map(({ name }) => name), ...(keysOf(object) as Iterable<string>)]);
}

/** The value for scripts of the page, which know plain objects and arrays only. `holders` are those that the value is in. */
export function toPage(value: unknown, holders: readonly object[] = []): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (value instanceof Date) return new Date(value.getTime());
  if (holders.includes(value)) throw new ArgumentError('The page cannot be given a value that contains itself.');
  const inside = [...holders, value];
  if (Array.isArray(value)) return Array.from(value, element => toPage(element, inside));
  const entries: [string, unknown][] = [];
  if (value instanceof Dictionary) for (const key of keysOf(value)) entries.push([String(key), value.__get(key)]);
  else for (const name of memberNames(value)) entries.push([name, (value as Record<string, unknown>)[name]]);
  return Object.fromEntries(entries.map(([name, member]) => [name, toPage(member, inside)]));
}
