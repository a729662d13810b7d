import type { ObjectPool } from '../core/utils/pools/ObjectPool';
import { addAccessor } from '../kernel/accessors';
import { as3, hidden, shortName, type Class, type MetaTag } from '../kernel/class';
import { conversionOf, type Accepted, type PropertyType, type ValueOf } from '../kernel/propertyTypes';
import type { ClassRecord } from '../kernel/record';
import type { TypeName } from '../kernel/types';
import { Event, eventPool } from './Event';

/**
 * A property: name, type, default, backing field. With a backing field it is an accessor that converts what is written,
 * read-only if marked so; without one it is a plain field. In the place of the field, `inherited` marks a parameter that the
 * base class keeps, and `unkept` an accessor that reads as its default whatever is written.
 */
type Property = readonly [
  name: string,
  type: PropertyType,
  initial?: unknown,
  field?: string,
  access?: 'readonly' | 'uncopied',
];
export const inherited = 'inherited';
export const unkept = 'unkept';

/** A method without parameters: name, ActionScript's name for its result's type, what it does. */
type Method = readonly [name: string, result: TypeName, run: () => unknown, access?: 'private'];

interface EventRow {
  /** Defaults of the constructor's first three parameters; "", false and false where missing. */
  type?: string;
  bubbles?: boolean;
  cancelable?: boolean;
  /** The properties that the constructor's further parameters set, in their order. */
  own?: readonly Property[];
  /**
   * Properties that no parameter sets. A function as default makes a value for each event. `clone` copies what has an accessor,
   * unless it is marked as uncopied.
   */
  more?: readonly Property[];
  methods?: readonly Method[];
  /** The properties as reflection lists them, where that is not the order above. */
  order?: readonly string[];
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

type ReadOnly = readonly [string, PropertyType, unknown, string, 'readonly'];
type Properties<P extends Property> = {
  -readonly [Q in Exclude<P, ReadOnly> as Q[0]]: ValueOf<Q[1]>;
} & { readonly [Q in Extract<P, ReadOnly> as Q[0]]: ValueOf<Q[1]> };

type Own<R extends EventRow> = R['own'] extends readonly Property[] ? R['own'] : [];
type More<R extends EventRow> = R['more'] extends readonly Property[] ? R['more'][number] : never;
type Methods<R extends EventRow> = R['methods'] extends readonly Method[]
  ? { [M in R['methods'][number] as M[0]]: M[2] }
  : unknown;
type Parameters<R extends EventRow> = [
  ...(R['type'] extends string ? [type?: string] : [type: string]),
  bubbles?: boolean,
  cancelable?: boolean,
  ...own: Accepted<Own<R>>,
];

/** @internal Events that can be used again: the constructor's work as a method. */
interface Reusable<A extends unknown[]> {
  __init(...values: A): this;
}

type EventOf<B extends Class<Event>, R extends EventRow> = InstanceType<B> &
  Properties<Own<R>[number] | More<R>> &
  Methods<R> &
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
  const {
    bubbles = false,
    cancelable = false,
    clones = true,
    shows,
    constants,
    pooled,
    final,
    order,
  } = row as EventRow;
  const own = (row.own ?? []).map(spellOut);
  const more = (row.more ?? []).map(spellOut);
  const declared = [...own, ...more].filter(({ isInherited }) => !isInherited);
  if (order) declared.sort((a, b) => order.indexOf(a.name) - order.indexOf(b.name));
  const Base = base as unknown as new (type: unknown) => Event;

  const cls = class extends Base {
    constructor(...values: unknown[]) {
      super(values[0]);
      init.apply(this, values);
    }
  };

  function init(this: any, ...values: unknown[]): Event {
    const [type = row.type, bubbling = bubbles, canceling = cancelable, ...given] = values;
    const kept = own.map(({ convert, initial }, i) => convert(given[i] !== undefined ? given[i] : initial));
    const forBase = row.base?.(...kept, type) ?? [];
    Base.prototype.__init.call(this, type as string, !!bubbling, !!canceling, ...(forBase as []));
    own.forEach(({ field, isKept }, i) => {
      if (isKept) this[field] = kept[i];
    });
    for (const { field, initial } of more) if (typeof initial === 'function') this[field] = initial();
    return this;
  }

  function clone(this: any): Event {
    const copy: any = new cls(this._type, this._bubbles, this._cancelable, ...own.map(({ name }) => this[name]));
    for (const { name, isCopied } of more) if (isCopied) copy[name] = this[name];
    return copy;
  }
  function toString(this: Event): string {
    return this.__show(shortName(qualifiedName), shows!);
  }
  const methods: Method[] = [...(row.methods ?? [])];
  if (shows !== undefined) methods.unshift(['toString', 'String', toString]);
  if (clones) methods.unshift(['clone', 'flash.events::Event', clone]);
  hidden(cls.prototype, '__init', init);
  for (const [name, , run] of methods) hidden(cls.prototype, name, run);
  for (const property of declared) if (property.isAccessor) addProperty(cls, property);

  const spec = {
    final,
    constants,
    fields: Object.fromEntries(
      more
        .filter(({ isKept }) => isKept)
        .map(({ field, initial }) => [field, typeof initial === 'function' ? null : initial]),
    ),
    meta: row.tags,
    memberMeta: row.memberTags,
  };
  const parameters = [
    row.type === undefined ? 'String' : 'String?',
    'Boolean?',
    'Boolean?',
    ...own.map(({ type }) => `${type}?`),
  ];
  as3(cls, qualifiedName, spec, recordOf(declared, parameters, methods));
  if (pooled) Object.assign(cls, { __pool: eventPool(cls) });
  return cls as never;
}

function addProperty(cls: Class, { name, field, initial, convert, isKept, isReadOnly }: Spelled): void {
  const set = isReadOnly ? undefined : convert;
  if (isKept) addAccessor(cls, name, field, set);
  else Object.defineProperty(cls.prototype, name, { get: () => initial, set, configurable: true });
}

/** A property's row with names for its parts. */
function spellOut([name, given, initial, field, access]: Property) {
  const { name: type, convert } = conversionOf(given);
  const isInherited = field === inherited;
  const isAccessor = field !== undefined && !isInherited;
  return {
    name,
    type,
    convert,
    initial,
    field: field ?? name,
    isAccessor,
    isInherited,
    isKept: !isInherited && field !== unkept,
    isReadOnly: access === 'readonly',
    isCopied: isAccessor && access === undefined,
  };
}

type Spelled = ReturnType<typeof spellOut>;

/** What the build writes down for classes that are declared. */
function recordOf(properties: readonly Spelled[], parameters: string[], methods: readonly Method[]): ClassRecord {
  const accessors = properties.filter(({ isAccessor }) => isAccessor);
  const kept = properties.filter(({ isKept }) => isKept);
  return {
    new: parameters,
    fields: Object.fromEntries(kept.map(({ field, type }) => [field, type])),
    accessors: Object.fromEntries(
      accessors.map(({ name, type, isReadOnly }) => [name, isReadOnly ? `readonly ${type}` : type]),
    ),
    methods: Object.fromEntries(methods.map(([name, result]) => [name, [result]])),
    hidden: [
      ...kept.filter(({ isAccessor }) => isAccessor).map(({ field }) => field),
      ...methods.filter(([, , , access]) => access).map(([name]) => name),
    ],
  };
}
