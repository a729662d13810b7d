import { addAccessor } from './accessors';
import { as3, hidden, ownStatic, type Class, type ClassSpec } from './class';
import type { Statics } from './surface';
import { converterTo, type TypeName, type TypeNamed } from './types';

/**
 * A property: name, ActionScript's name for its type, and what it holds where nothing is given. A function makes such a value for
 * each object, also in the place of null. The last is the name of the field, where that is not the property's own with the prefix.
 */
type Property = readonly [name: string, type: TypeName, initial?: unknown, field?: string];

type Properties<P extends readonly Property[]> = { -readonly [Q in P[number] as Q[0]]: TypeNamed<Q[1]> };

interface RecordSpec extends ClassSpec<any> {
  /** Stands before the names of the fields behind the accessors. "" makes the properties plain fields. */
  prefix?: '' | '_' | 'm_';
  readonly?: boolean;
  /**
   * False where the constructor has no parameters. Else it takes the properties in their order, or in the one given here, after those
   * of the base class.
   */
  takes?: boolean | readonly string[];
}

/**
 * Makes and registers a class of records, which keep what they are given:
 *
 *     export const AVTagData = defineRecord('flash.media::AVTagData', Object, [['data', 'String'], ['localTime', 'Number']]);
 */
export function defineRecord<
  B extends Class,
  const P extends readonly Property[],
  const C extends Readonly<Record<string, string | number>> = {},
>(
  qualifiedName: string,
  base: B,
  properties: P,
  { prefix = '_', readonly = false, takes = true, ...spec }: RecordSpec & { constants?: C } = {},
): (new (...values: any[]) => InstanceType<B> & Properties<P>) & Statics<B> & C {
  const inherited = (ownStatic(base, '__takes') as string[] | undefined) ?? [];
  const order = typeof takes === 'object' ? takes : takes ? properties.map(([name]) => name) : [];
  const rows = properties.map(([name, type, initial, field = prefix + name]: Property) => {
    const make = typeof initial === 'function' ? (initial as () => unknown) : undefined;
    const convert = converterTo(type);
    return { name, type, convert, initial: make ? undefined : initial, make, field, at: order.indexOf(name) };
  });

  const cls = class extends (base as unknown as new (...values: unknown[]) => Record<string, unknown>) {
    constructor(...values: unknown[]) {
      super(...values.slice(0, inherited.length));
      for (const { convert, initial, make, field, at } of rows) {
        const value = at < 0 ? undefined : values[inherited.length + at];
        this[field] = convert(value === undefined ? initial : value) ?? make?.() ?? null;
      }
    }
  };
  for (const { name, convert, field } of rows)
    if (field !== name) addAccessor(cls, name, field, readonly ? undefined : convert);

  const taken = inherited.slice();
  for (const { type, initial, make, at } of rows)
    if (at >= 0) taken[inherited.length + at] = initial === undefined && !make ? type : `${type}?`;
  hidden(cls, '__takes', taken);
  const kept = rows.filter(({ name, field }) => field !== name);
  const record = {
    new: taken.length ? taken : undefined,
    fields: Object.fromEntries(rows.map(({ field, type }) => [field, type])),
    accessors: Object.fromEntries(kept.map(({ name, type }) => [name, readonly ? `readonly ${type}` : type])),
    hidden: kept.map(({ field }) => field),
  };
  as3(cls, qualifiedName, spec, record);
  return cls as never;
}
