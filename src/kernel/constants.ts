import { as3, type Class, type ClassSpec, type MetaTag } from './class';

type Constant = string | number | boolean | null;

/** A class whose only members are constants; each keeps its literal type. */
export type ConstantClass<V> = Class<object> & Readonly<V>;

/**
 * Makes and registers a class that only names values:
 *
 *     export const StageQuality = defineConstants('flash.display::StageQuality', { LOW: 'low', HIGH: 'high' });
 *
 * `type` is ActionScript's name for the type of the numbers ("int" by default), as reflection reports it.
 */
export function defineConstants<const V extends Record<string, Constant>>(
  qualifiedName: string,
  values: V,
  {
    final = false,
    tags = [] as readonly MetaTag[],
    memberMeta = {} as ClassSpec<never>['memberMeta'],
    type = 'int',
  } = {},
): ConstantClass<V> {
  const cls = class {};
  const typeOf = (value: Constant): string =>
    typeof value === 'number' ? type : typeof value === 'boolean' ? 'Boolean' : 'String';
  const fields = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, `readonly ${typeOf(value)}`]));
  as3(cls, qualifiedName, { final, meta: tags, memberMeta }, { static: { fields } });
  return Object.assign(cls, values);
}
