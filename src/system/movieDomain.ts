/** The application domain of a movie whose classes are part of the application. */
import { catalog } from '../kernel/catalog';
import { as3, definitionOf, definitions, dotted } from '../kernel/class';
import { fragments } from '../movies/embedded';
import { ApplicationDomain } from './ApplicationDomain';

/**
 * The domain class of a movie, or undefined when its classes are not here. It finds the movie's own definitions first, by the
 * names that they have inside the movie.
 */
export function domainClassOf(hash: string): typeof ApplicationDomain | undefined {
  if (!fragments[hash]) return undefined;
  const name = `${hash}.__internal.flash.system::ApplicationDomain`;
  const known = definitions.get(dotted(name));
  if (known) return known as typeof ApplicationDomain;

  class MovieDomain extends ApplicationDomain {
    override __getDefinition(wanted: string): unknown {
      const own = definitions.get(dotted(`${hash}.${wanted}`));
      return own ?? definitionOf(wanted) ?? catalog.get(this.__catalogName, wanted) ?? null;
    }
  }
  const current = `__currentDomain${hash}`;
  const methods = { __getDefinition: ['Object', 'String'], __copyFrom: [name, name], __clone: [name] };
  const record = {
    methods,
    hidden: Object.keys(methods),
    static: {
      accessors: { currentDomain: `readonly ${name}`, MIN_DOMAIN_MEMORY_LENGTH: 'readonly uint' },
      fields: { [current]: name },
      hidden: [current],
    },
  };
  const internal = [{ n: 'internal' }];
  const memberMeta = Object.fromEntries([...record.hidden, current].map(member => [member, internal]));
  as3(MovieDomain, name, { memberMeta }, record);
  return MovieDomain;
}
