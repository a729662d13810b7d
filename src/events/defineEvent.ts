import type { ObjectPool } from '../core/utils/ObjectPool';
import { as3, classNameOf, shortName, type Class, type MetaTag } from '../kernel/class';
import type { ClassRecord } from '../kernel/record';
import { slot } from '../kernel/slot';
import { as, strict } from '../kernel/types';
import { Event, eventPool } from './Event';

/** A type of event properties: its name in reflection, and what makes values of it. `In` is what constructors take. */
interface PropertyType<T, In = T> {
  name: string;
  coerce: (value: unknown) => T;
  /** Carries In; never set. */
  accepts?: In;
}

/** What a constructor gets without a value is the property's default, or undefined where it has none. */
const type = <T, In = T>(name: string, coerce: (value: unknown) => T): PropertyType<T, In> => ({ name, coerce });

export const text = type<string | null>('String', value => as(value, String));
export const number = type<number>('Number', Number);
export const integer = type<int>('int', value => (value as number) | 0);
export const unsigned = type<uint>('uint', value => (value as number) >>> 0);
export const flag = type<boolean>('Boolean', Boolean);
export const list = type<any[] | null>('Array', value => strict(value, Array));
export const anything = type<any>('*', value => value);
export const object = <T = any>(qualifiedName: string): PropertyType<T | null> =>
  type(qualifiedName, slot<T>(qualifiedName));
/** A number that the event hands out as a new object of the class. */
export const code = <T>(name: string, cls: new (code: int) => T): PropertyType<T, int> =>
  type(name, value => new cls((value as number) | 0));

/**
 * A property: name, type, default (a function makes one for each event), backing field. With a backing field it is an
 * accessor that converts what is written, read-only if marked so; without one it is a plain field. `inherited` marks a
 * parameter that the base class takes and keeps.
 */
type Property<T = any, In = any> = readonly [
  name: string,
  type: PropertyType<T, In>,
  initial?: unknown,
  field?: string,
  access?: 'readonly',
];
export const inherited = 'inherited';

interface EventRow {
  /** Defaults of the constructor's first three parameters; "", false and false where missing. */
  type?: string;
  bubbles?: boolean;
  cancelable?: boolean;
  /** The properties that the constructor's further parameters set, in their order. */
  own?: readonly Property[];
  /** Properties that no parameter sets. */
  more?: readonly Property[];
  /** The base constructor's further arguments, made from the own parameters and the type, which comes last. */
  base?: (...own: any[]) => readonly unknown[];
  /** False where `clone` makes an event of the base class. */
  clones?: boolean;
  /** What `toString` shows after type, bubbles and cancelable; without it the base class's text. */
  shows?: string;
  constants?: Readonly<Record<string, string | number>>;
  pooled?: boolean;
  final?: boolean;
  tags?: readonly MetaTag[];
  memberTags?: Readonly<Record<string, readonly MetaTag[]>>;
}

type Arguments<P extends readonly Property[]> = {
  [I in keyof P]?: P[I] extends readonly [string, PropertyType<any, infer In>, ...unknown[]] ? In : never;
};
type ValueOf<P> = P extends readonly [string, PropertyType<infer T, any>, ...unknown[]] ? T : never;
type ReadOnly = readonly [string, PropertyType<any, any>, unknown, string, 'readonly'];
type Properties<P extends Property> = {
  -readonly [Q in Exclude<P, ReadOnly> as Q[0]]: ValueOf<Q>;
} & { readonly [Q in Extract<P, ReadOnly> as Q[0]]: ValueOf<Q> };

type Own<R extends EventRow> = R['own'] extends readonly Property[] ? R['own'] : [];
type More<R extends EventRow> = R['more'] extends readonly Property[] ? R['more'][number] : never;
type Parameters<R extends EventRow> = [
  ...(R['type'] extends string ? [type?: string] : [type: string]),
  bubbles?: boolean,
  cancelable?: boolean,
  ...own: Arguments<Own<R>>,
];

/** @internal Events that can be used again: the constructor's work as a method. */
interface Reusable<A extends unknown[]> {
  __init(...values: A): this;
}

type EventOf<B extends Class<Event>, R extends EventRow> = InstanceType<B> &
  Properties<Own<R>[number] | More<R>> &
  Reusable<Parameters<R>>;

/** The class that `defineEvent` makes of a row. */
export type EventClass<B extends Class<Event>, R extends EventRow> = (new (...values: Parameters<R>) => EventOf<B, R>) &
  Readonly<R['constants']> &
  (R['pooled'] extends true ? { readonly __pool: ObjectPool<EventOf<B, R>> } : unknown);

/**
 * Makes and registers a class of events:
 *
 *     export const ProgressEvent = defineEvent('flash.events::ProgressEvent', Event, {
 *       own: [['bytesLoaded', number, 0, '_bytesLoaded'], ['bytesTotal', number, 0, '_bytesTotal']],
 *       …
 *     });
 *     export type ProgressEvent = InstanceType<typeof ProgressEvent>;
 */
export function defineEvent<B extends Class<Event>, const R extends EventRow>(
  qualifiedName: string,
  base: B,
  row: R,
): EventClass<B, R> {
  const { own = [], more = [], bubbles = false, cancelable = false, clones = true, shows } = row as EventRow;
  const { constants, pooled, final, tags, memberTags } = row as EventRow;
  const Base = base as unknown as new (type: unknown) => Event;
  const className = shortName(qualifiedName);

  const cls = class extends Base {
    constructor(...values: unknown[]) {
      super(values[0]);
      init.apply(this, values);
    }
  };

  function init(this: any, ...values: unknown[]): Event {
    const given = own.map(([, { coerce }, initial], i) => {
      const value = values[i + 3];
      return coerce(value !== undefined ? value : typeof initial === 'function' ? initial() : initial);
    });
    const [name = row.type, bubbling = bubbles, canceling = cancelable] = values;
    const forBase = row.base?.(...given, name) ?? [];
    Base.prototype.__init.call(this, name as string, !!bubbling, !!canceling, ...(forBase as []));
    own.forEach(([property, , , field], i) => {
      if (field !== inherited) this[field ?? property] = given[i];
    });
    for (const [property, , initial, field] of more)
      if (typeof initial === 'function') this[field ?? property] = initial();
    return this;
  }

  const members: Record<string, (...values: any[]) => unknown> = { __init: init };
  if (clones)
    members.clone = function (this: any) {
      const copy: any = new cls(
        this._type,
        this._bubbles,
        this._cancelable,
        ...own.map(([property]) => this[property]),
      );
      for (const [property, , , field] of more) if (field !== undefined) copy[property] = this[property];
      return copy;
    };
  if (shows !== undefined)
    members.toString = function (this: any) {
      return this.__show(className, shows);
    };
  for (const [name, value] of Object.entries(members))
    Object.defineProperty(cls.prototype, name, { value, writable: true, configurable: true });

  const accessors = [...own, ...more].filter(([, , , field]) => field !== undefined && field !== inherited);
  for (const [property, { coerce }, , field, access] of accessors)
    Object.defineProperty(cls.prototype, property, {
      configurable: true,
      get(this: any) {
        return this[field!];
      },
      set:
        access !== 'readonly'
          ? function (this: any, value: unknown) {
              this[field!] = coerce(value);
            }
          : undefined,
    });

  const initials = more.filter(([, , initial]) => typeof initial !== 'function');
  const fields = Object.fromEntries(initials.map(([property, , initial, field]) => [field ?? property, initial]));
  as3(cls, qualifiedName, { final, fields, meta: tags, memberMeta: memberTags }, JSON.stringify(recordOf(base, row)));
  Object.assign(cls, constants, pooled && { __pool: eventPool(cls) });
  return cls as never;
}

/** What the build writes down for classes that are declared. */
function recordOf(
  base: Class,
  { type: name, own = [], more = [], clones = true, shows, constants }: EventRow,
): ClassRecord {
  const types = (properties: readonly Property[], prefix = ''): Record<string, string> =>
    Object.fromEntries(properties.map(([property, { name }]) => [property, prefix + name]));
  const all = [...own, ...more].filter(([, , , field]) => field !== inherited);
  const backing = all.filter(([, , , field]) => field !== undefined);
  return {
    base: classNameOf(base),
    new: [name === undefined ? 'String' : 'String?', 'Boolean?', 'Boolean?', ...own.map(([, { name }]) => `${name}?`)],
    fields: {
      ...types(all.filter(([, , , field]) => field === undefined)),
      ...Object.fromEntries(backing.map(([, { name }, , field]) => [field!, name])),
    },
    accessors: {
      ...types(backing.filter(([, , , , access]) => access === undefined)),
      ...types(
        backing.filter(([, , , , access]) => access !== undefined),
        'readonly ',
      ),
    },
    methods: {
      ...(clones && { clone: ['flash.events::Event'] }),
      ...(shows !== undefined && { toString: ['String'] }),
    },
    hidden: backing.map(([, , , field]) => field!),
    static: {
      fields: Object.fromEntries(
        Object.entries(constants ?? {}).map(([constant, value]) => [
          constant,
          `readonly ${typeof value === 'number' ? 'int' : 'String'}`,
        ]),
      ),
    },
  };
}
