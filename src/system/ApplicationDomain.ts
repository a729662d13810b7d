import { VectorString, type Vector } from '../core/vector/vectors';
import { catalog } from '../kernel/catalog';
import { as3, definitionOf, isClass, ownStatic } from '../kernel/class';
import { ArgumentError } from '../kernel/errors';
import { as, strict } from '../kernel/types';
import { movies } from '../movies/movies';

/**
 * Finds classes, functions and constants by their names: in its own catalog, then in its parent, and at the end of that chain
 * among everything there is. The domain class of a movie extends this one and looks into the movie first.
 */
export class ApplicationDomain {
  static {
    as3(this, 'flash.system::ApplicationDomain');
  }

  static readonly MIN_DOMAIN_MEMORY_LENGTH: uint = 1024;
  private static __currentDomain: ApplicationDomain | null = null;

  /** @internal 1 for a domain that throws where others answer null. */
  __strictMode: int = 0;
  /** @internal Domains may share a catalog: what a movie brings to one of them, all find. */
  __catalogName: string = catalog.new();
  /** @internal The movie that the domain belongs to. */
  declare __swfInstanceUID?: uint;
  /** @internal */
  __parentDomain: ApplicationDomain | null;

  constructor(parentDomain: ApplicationDomain | null = null) {
    this.__parentDomain = strict(parentDomain, ApplicationDomain);
  }

  /** The application's own domain. The domain class of a movie has one for the movie. */
  static get currentDomain(): ApplicationDomain {
    if (!ownStatic(this, '__currentDomain')) this.__currentDomain = new this().__strict();
    return this.__currentDomain!;
  }

  /** A domain that was made without a parent hangs below the current one, unless its catalog is searched from there. */
  get parentDomain(): ApplicationDomain | null {
    if (!this.__parentDomain) {
      const { currentDomain } = this.constructor as typeof ApplicationDomain;
      if (!searches(currentDomain, this.__catalogName)) this.__parentDomain = currentDomain;
    }
    return this.__parentDomain;
  }

  /** "flash.utils::Timer" and "flash.utils.Timer" name the same definition. */
  getDefinition(name: string): any {
    const wanted = as(name, String);
    if (wanted === null) return this.__missing('ArgumentError: Error #1507: Argument name cannot be null.', 1507);
    const found = this.__getDefinition(wanted);
    if (found === null)
      return this.__missing(`Error #1065: Variable ${wanted} is not defined.${this.__otherWay(wanted)}`, 1065);
    return this.__swfInstanceUID !== undefined && isClass(found)
      ? movies.boundDefinition(this.__swfInstanceUID, found)
      : found;
  }

  hasDefinition(name: string): boolean {
    const wanted = as(name, String);
    return wanted !== null && this.__getDefinition(wanted) !== null;
  }

  /** The names in the domain's own catalog. */
  getQualifiedDefinitionNames(): Vector<string | null> {
    return VectorString.from([...(catalog.names(this.__catalogName) ?? [])]);
  }

  domainMemory(): null {
    return null;
  }

  toString(): string {
    return '[object ApplicationDomain]';
  }

  /** @internal The definition, or null. Constants may be anything else, `NaN` among them. */
  __getDefinition(name: string): unknown {
    const own = catalog.get(this.__catalogName, name) ?? null;
    if (own !== null) return own;
    const { parentDomain } = this;
    return parentDomain ? parentDomain.__getDefinition(name) : (definitionOf(name) ?? null);
  }

  /** @internal */
  __strict(): this {
    this.__strictMode = 1;
    return this;
  }

  /** @internal Shares the other's catalog, and those of its parents. */
  __copyFrom(domain: ApplicationDomain | null): this {
    if (!domain) return this;
    this.__catalogName = domain.__catalogName;
    if (domain.__parentDomain) this.__parentDomain = this.__copyOf(domain.__parentDomain);
    return this;
  }

  /** @internal */
  __clone(): ApplicationDomain {
    return this.__copyOf(this);
  }

  private __copyOf(domain: ApplicationDomain): ApplicationDomain {
    return new (this.constructor as typeof ApplicationDomain)().__copyFrom(domain);
  }

  /** Most movies from elsewhere come without their classes. What belongs to these is there all the same. */
  private __otherWay(name: string): string {
    const movie = movies.__instances.get(this.__swfInstanceUID ?? -1)?.movie;
    const symbol = movie?.getSWFSymbol(name);
    const isShown = symbol && movie!.displayObjectConstructorByTag(movie!.getDefinitionTag(symbol.tagId));
    return isShown
      ? ` The movie has come without that class. Its Loader makes the symbol: createSymbol("${name}").`
      : '';
  }

  private __missing(message: string, id: int): null {
    if (this.__strictMode) throw new ArgumentError(message, id);
    return null;
  }
}

function searches(domain: ApplicationDomain, catalogName: string): boolean {
  let at: ApplicationDomain | null = domain;
  while (at && at.__catalogName !== catalogName) at = at.__parentDomain;
  return at !== null;
}
