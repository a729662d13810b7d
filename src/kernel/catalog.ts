/**
 * Catalogs: through which names an application domain finds its definitions. A catalog maps the roots of loaded movies, and
 * "global" for the application itself, into one list of names; the first root that has a name keeps it while its movie lives.
 */
import { definitionOf, definitions, dotted, registrations } from './class';

const movieRoot = /^(__[0-9a-f]{32})(?:\.|::)/;

/** Names that scripts bring along which are fetched at run time: root → its definitions. */
export const catalogInfo: Record<string, string[]> = Object.create(null);

/** The names that a root defines, as content writes them; undefined for an unknown root. */
export function catalogNames(root: string): readonly string[] | undefined {
  const names = new Set(catalogInfo[root]);
  for (const { name } of registrations.values())
    if ((movieRoot.exec(name)?.[1] ?? 'global') === root) names.add(name.replace(movieRoot, ''));
  return names.size ? [...names] : undefined;
}

interface Catalog {
  readonly roots: string[];
  /** Name → the root that answers for it. */
  readonly values: Map<string, string>;
}

const catalogs = new Map<string, Catalog>();

const resolve = (name: string, root: string): unknown =>
  root === 'global' ? definitionOf(name) : definitions.get(dotted(`${root}.${name}`));

/** Set by the registry of movies: whether a movie of that hash name is loaded. */
export const catalogHooks = { isLoaded: (_hash: string): boolean => true };

export const catalog = {
  /** A new, empty catalog's name. */
  new(): string {
    const name = `catalog${catalogs.size + 1}`;
    catalogs.set(name, { roots: [], values: new Map() });
    return name;
  },

  /** Adds the names of a root to a catalog, once. */
  map(catalogName: string, root: string): void {
    const names = catalogName && root && catalogNames(root);
    if (!names) return;
    let target = catalogs.get(catalogName);
    if (!target) catalogs.set(catalogName, (target = { roots: [], values: new Map() }));
    if (target.roots.includes(root)) return;
    target.roots.push(root);
    for (const name of names) {
      const owner = target.values.get(name);
      const isOrphaned = owner !== undefined && owner !== 'global' && !catalogHooks.isLoaded(owner);
      if (owner === undefined || isOrphaned) target.values.set(name, root);
    }
  },

  /** The definition of a name, in either form, or undefined. */
  get(catalogName: string, name: string): unknown {
    const qualified = name.includes('::') ? name : name.replace(/\.([^.]*)$/, '::$1');
    const root = catalogs.get(catalogName)?.values.get(qualified);
    return root === undefined ? undefined : resolve(qualified, root);
  },

  names(catalogName: string): readonly string[] | undefined {
    const found = catalogs.get(catalogName);
    return found && [...found.values.keys()];
  },
};
