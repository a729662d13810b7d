import { as3 } from '../kernel/class';
import { as } from '../kernel/types';

interface Types {
  Number: number;
  Boolean: boolean;
  String: string | null;
  Object: any;
}
/** A figure's name and type; the default makes its parameter optional. */
type Figure = readonly [name: string, type: keyof Types, initial?: unknown];

const convert: { [K in keyof Types]: (value: unknown) => Types[K] } = {
  Number,
  Boolean,
  String: value => as(value, String),
  Object: value => value,
};

type Figures<F extends readonly Figure[]> = { readonly [G in F[number] as G[0]]: Types[G[1]] };

/** Makes a class of figures that its constructor takes in their order. `shown` is the order in which its text has them. */
export function defineStatistics<const F extends readonly Figure[]>(
  qualifiedName: string,
  figures: F,
  shown: readonly F[number][0][] = figures.map(([name]) => name),
  keys: Readonly<Record<string, string>> = {},
): new (...values: unknown[]) => Figures<F> {
  const cls = class {
    constructor(...values: unknown[]) {
      figures.forEach(([name, type, initial], i) => {
        (this as Record<string, unknown>)[`m_${name}`] = convert[type](values[i] === undefined ? initial : values[i]);
      });
    }

    toString(): string {
      return shown.map(name => `${keys[name] ?? name}=${String((this as Record<string, unknown>)[name])}`).join(' ');
    }
  };
  for (const [name] of figures)
    Object.defineProperty(cls.prototype, name, {
      configurable: true,
      get(this: Record<string, unknown>) {
        return this[`m_${name}`];
      },
    });
  const record = {
    new: figures.map(([, type, initial]) => (initial === undefined ? type : `${type}?`)),
    accessors: Object.fromEntries(figures.map(([name, type]) => [name, `readonly ${type}`])),
    methods: { toString: ['String'] },
  };
  as3(cls, qualifiedName, { final: true }, JSON.stringify(record));
  return cls as never;
}
