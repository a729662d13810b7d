/** The application domain of a movie whose classes are part of the application. */
import { fragments } from './builtin';
import { catalog } from './catalog';
import { as3, definitionOf, definitions, dotted, ownStatic } from './class';
import { upper } from './upper';

/** A domain, as its subclasses see it. */
export interface Domain {
  __catalogName: string;
  __parentDomain: Domain | null;
  /** The movie that the domain belongs to. */
  __swfInstanceUID?: uint;
  __strict(): Domain;
  __getDefinition(name: string): unknown;
  __copyFrom(domain: Domain | null): Domain;
  __clone(): Domain;
}
export interface DomainClass {
  new (parent?: Domain | null): Domain;
  readonly prototype: Domain;
  readonly currentDomain: Domain;
}

/**
 * The domain class of a movie, or undefined when its classes are not here. It finds the movie's own definitions first, by the
 * names that they have inside the movie.
 */
export function domainClassOf(hash: string): DomainClass | undefined {
  if (!fragments[hash]) return undefined;
  const name = `${hash}.__internal.flash.system::ApplicationDomain`;
  const known = definitions.get(dotted(name));
  if (known) return known as DomainClass;
  const slot = `__currentDomain${hash}`;

  class MovieDomain extends (upper.ApplicationDomain as unknown as new (parent?: Domain | null) => Domain) {
    static readonly MIN_DOMAIN_MEMORY_LENGTH: uint = 1024;

    static get currentDomain(): Domain {
      return (ownStatic(MovieDomain, slot) ??
        ((MovieDomain as unknown as Record<string, Domain>)[slot] = new MovieDomain().__strict())) as Domain;
    }

    override __getDefinition(wanted: string): unknown {
      const own = definitions.get(dotted(`${hash}.${wanted}`));
      return own ?? definitionOf(wanted) ?? catalog.get(this.__catalogName, wanted) ?? null;
    }

    override __copyFrom(domain: Domain | null): Domain {
      if (!domain) return this;
      this.__catalogName = domain.__catalogName;
      if (domain.__parentDomain) this.__parentDomain = new MovieDomain().__copyFrom(domain.__parentDomain);
      return this;
    }

    override __clone(): Domain {
      return new MovieDomain().__copyFrom(this);
    }
  }
  as3(MovieDomain, name);
  return MovieDomain as unknown as DomainClass;
}
