import { as3, hidden, shortName, type Class, type MetaTag } from '../kernel/class';
import { native } from '../kernel/metaTags';
import { conversionOf, type Accepted, type PropertyType, type ValueOf } from '../kernel/propertyTypes';
import type { ClassRecord } from '../kernel/record';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import type { BitmapFilter } from './BitmapFilter';
import type { WBitmapFilter } from './WBitmapFilter';
import { WGL10FilterManager, WGL20FilterManager } from './WFilterManager';

/** A parameter of the constructor, which sets the field of its name: type, default, and whether reflection calls it an accessor. */
export type Parameter = readonly [name: string, type: PropertyType, initial: unknown, shown?: 'accessor'];

/** The fields that such parameters set. */
export type FieldsOf<P extends readonly Parameter[]> = { -readonly [Q in P[number] as Q[0]]: ValueOf<Q[1]> };

interface FilterRow {
  /** Draws for the filter. Its settings are a copy of the filter as it is at its first use. */
  implementation: new (settings: any) => WBitmapFilter;
  /** Fields of the base class that no parameter sets. */
  inherited?: (filter: any) => object;
  /** Each use takes the settings anew. */
  isLive?: boolean;
  /** The values whose texts make the hash, where those are not the parameters'. */
  hash?: (filter: any) => readonly unknown[];
  /** What reflection tells of the class besides its parameters. */
  record?: Pick<ClassRecord, 'fields' | 'accessors' | 'methods'>;
  tags?: readonly MetaTag[];
}

/** A radius that is no number would spread to the bounds of the object, and nothing of it would be seen. */
const numberOrZero = (value: unknown): unknown => (Number.isNaN(value) ? 0 : value);

/**
 * Makes and registers a filter: the class that the game's code uses, those that draw for it on both WebGL versions, and the methods
 * of the filter managers that make these.
 *
 *     const parameters = [['blurX', 'Number', 4], ['blurY', 'Number', 4], ['quality', 'int', 1]] as const;
 *     export const BlurFilter = defineFilter('flash.filters::BlurFilter', BitmapFilter, parameters, { implementation: WBlurFilter });
 *     export type BlurFilter = InstanceType<typeof BlurFilter>;
 */
export function defineFilter<B extends Class<BitmapFilter>, const P extends readonly Parameter[]>(
  qualifiedName: string,
  base: B,
  parameters: P,
  { implementation, inherited, isLive = false, hash, record, tags = [] }: FilterRow,
): new (...values: Accepted<P>) => InstanceType<B> & FieldsOf<P> {
  const name = shortName(qualifiedName);
  const Base = base as unknown as new (...values: unknown[]) => BitmapFilter;
  const valuesOf = (filter: any): unknown[] => parameters.map(([field]) => filter[field]);
  const types = parameters.map(([, type]) => conversionOf(type));

  // The base's constructor calls `__fill`, so that no class sets fields which the next one sets again.
  const cls = class extends Base {};
  const methods = {
    __fill(this: any, values: ArrayLike<unknown>): void {
      parameters.forEach(([field, , initial], i) => {
        this[field] = types[i]!.convert(values[i] === undefined ? initial : values[i]);
      });
      if (inherited) Object.assign(this, inherited(this));
    },
    clone(this: BitmapFilter): BitmapFilter {
      return new cls(...valuesOf(this));
    },
    __getHash(this: BitmapFilter): string {
      return this.__fixedHash ?? (hash ?? valuesOf)(this).join();
    },
    __init(this: BitmapFilter, ctx: WebGLContext2D): void {
      if (!this.__wfilter) this.__wfilter = ctx.filterManager[`create${name}`]!(...valuesOf(this));
      else if (isLive) this.__wfilter.settings = this.clone();
    },
  };
  for (const [method, run] of Object.entries(methods)) hidden(cls.prototype, method, run);
  const known = Object.keys(new Base());
  const typesOf = (shown?: 'accessor'): Record<string, string> =>
    Object.fromEntries(
      parameters.flatMap(([field, , , as], i) =>
        as === shown && !known.includes(field) ? [[field, types[i]!.name]] : [],
      ),
    );
  const full: ClassRecord = {
    new: types.map(({ name: type }) => `${type}?`),
    fields: { ...typesOf(), ...record?.fields },
    accessors: { ...typesOf('accessor'), ...record?.accessors },
    methods: { clone: ['flash.filters::BitmapFilter'], ...record?.methods },
  };
  as3(cls, qualifiedName, { meta: [native(`${name}Object`, `${name}Class`), ...tags] }, full);

  for (const [version, manager] of [[20, WGL20FilterManager] as const, [10, WGL10FilterManager] as const]) {
    const twin = class extends implementation {};
    as3(twin, `flash.__native.filters.webgl.webgl${version}::WGL${version}${name}`);
    hidden(
      manager.prototype,
      `create${name}`,
      (...values: unknown[]) => new twin(new cls(...values.map(numberOrZero))),
    );
  }
  return cls as never;
}
