import { hidden } from '../kernel/class';
import { defineRecord } from '../kernel/defineRecord';
import { surface } from '../kernel/surface';
import type { TypeName, TypeNamed } from '../kernel/types';

/** A figure's name and type; the default makes its parameter optional. */
type Figure = readonly [name: string, type: TypeName, initial?: unknown];

type Figures<F extends readonly Figure[]> = { readonly [G in F[number] as G[0]]: TypeNamed<G[1]> };

/** Makes a class of figures that its constructor takes in their order. `shown` is the order in which its text has them. */
export function defineStatistics<const F extends readonly Figure[]>(
  qualifiedName: string,
  figures: F,
  shown: readonly F[number][0][] = figures.map(([name]) => name),
  keys: Readonly<Record<string, string>> = {},
): new (...values: unknown[]) => Figures<F> {
  const base = surface(Object, { methods: { toString: ['String'] } });
  const cls = defineRecord(qualifiedName, base, figures, { prefix: 'm_', readonly: true, final: true });
  hidden(cls.prototype, 'toString', function (this: Record<string, unknown>): string {
    return shown.map(name => `${keys[name] ?? name}=${String(this[name])}`).join(' ');
  });
  return cls as never;
}
