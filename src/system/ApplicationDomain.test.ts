/*
 * Checks how domains look up names: the order of catalogs and parents, the end of the chain, what
 * happens to unknown names, and how a movie's symbols are bound. Definitions are registered
 * globally and stay for the tests that follow, so several of them rely on the one "units::Hero"
 * made at the top. The contexts that carry domains to a loader are checked at the end.
 */
import { expect, test } from 'vitest';
import { catalog } from '../kernel/catalog';
import { as3, register } from '../kernel/class';
import { movies } from '../movies/movies';
import type { SWF } from '../swf/SWF';
import { ApplicationDomain } from './ApplicationDomain';
import { JPEGLoaderContext } from './JPEGLoaderContext';
import { LoaderContext } from './LoaderContext';
import { getDefinitionByName } from './packageFunctions';
import { SecurityDomain } from './SecurityDomain';

/** Puts a class "units::Hero" of its own into a domain's catalog. */
function bring(domain: ApplicationDomain, digit: string): object {
  // The hash stands in front of the registered name, and mapping it to the catalog lets the domain
  // find the class without it. Each call needs another digit to keep its class apart.
  const hash = `__${digit.repeat(32)}`;
  const Hero = class {};
  as3(Hero, `${hash}.units::Hero`);
  catalog.map(domain.__catalogName, hash);
  return Hero;
}
/**
 * Belongs to no catalog, so it is found only after the whole chain has nothing.
 */
const Hero = class {};
as3(Hero, 'units::Hero');

test('the own catalog comes first, then that of the parent, then everything', () => {
  const parent = new ApplicationDomain();
  const child = new ApplicationDomain(parent);
  const clone = child.__clone();
  // Both spellings must lead to the same definition.
  const found = (domain: ApplicationDomain): unknown[] =>
    ['units::Hero', 'units.Hero'].map(name => domain.getDefinition(name));
  expect(found(child)).toEqual([Hero, Hero]);
  const ofParent = bring(parent, 'a');
  expect(found(child)).toEqual([ofParent, ofParent]);
  // Brought to the clone but found through the child, as the two share a catalog. The parent must
  // not see it.
  const own = bring(clone, 'b');
  expect([found(child), found(parent)]).toEqual([
    [own, own],
    [ofParent, ofParent],
  ]);
  expect([...child.getQualifiedDefinitionNames()]).toEqual(['units::Hero']);
  expect(clone.parentDomain!.__catalogName).toBe(parent.__catalogName);
  // Cloning copies the parents too: other objects, same catalogs.
  expect(clone.parentDomain).not.toBe(parent);
});

test('constants are found whatever they are', () => {
  // 0 and NaN are falsy, so the search may take only null and undefined for a miss.
  register(0, 'units::NONE');
  expect(['NaN', 'Infinity', 'units::NONE', 'parseInt'].map(getDefinitionByName)).toEqual([NaN, Infinity, 0, parseInt]);
  expect(ApplicationDomain.currentDomain.hasDefinition('NaN')).toBe(true);
});

test('who is whose parent', () => {
  const { currentDomain } = ApplicationDomain;
  expect(ApplicationDomain.currentDomain).toBe(currentDomain);
  expect(currentDomain.parentDomain).toBe(null);
  // The clone has the current domain's catalog. Hanging it below that domain would search the same
  // catalog twice.
  expect(currentDomain.__clone().parentDomain).toBe(null);
  expect(new ApplicationDomain().parentDomain).toBe(currentDomain);
  // A plain object is refused at once, not at the first lookup.
  expect(() => new ApplicationDomain({} as never)).toThrow('Type Coercion failed');
});

test('a name that nothing has ends the search, however long the chain above the current domain is', () => {
  class MovieDomain extends ApplicationDomain {}
  const given = new ApplicationDomain(new ApplicationDomain(new ApplicationDomain()));
  // The topmost copy has no parent of its own, and the current domain now stands at the bottom of
  // the same chain. Were it taken as the parent, the search would go round forever.
  MovieDomain.currentDomain.__copyFrom(given);
  expect(MovieDomain.currentDomain.hasDefinition('nobody')).toBe(false);
  expect(MovieDomain.currentDomain.getDefinition('units.Hero')).toBe(Hero);
});

test('movies that load each other, each with the domain of the one before, keep the chain short', () => {
  class MovieDomain extends ApplicationDomain {}
  let domain: ApplicationDomain = new ApplicationDomain(ApplicationDomain.currentDomain);
  for (let load = 0; load < 10; load++) {
    // The current domain takes over a copy of the domain before, and its clone goes on to the next
    // round.
    domain = MovieDomain.currentDomain.__copyFrom(domain.__clone()).__clone();
    // The lookup belongs to the test: walking up may store a parent that was missing, and the next
    // copy would carry it along.
    expect(domain.hasDefinition('nobody')).toBe(false);
  }
  expect(domain.parentDomain!.parentDomain).toBe(null);
});

// "constructor" must not be found by way of what every object inherits.
test.each([
  ['nobody.Here', 1065, 'Error #1065: Variable nobody.Here is not defined.'],
  ['constructor', 1065, 'Error #1065: Variable constructor is not defined.'],
  [null, 1507, 'ArgumentError: Error #1507: Argument name cannot be null.'],
])('%s: the current domain throws, others answer null', (name, errorID, message) => {
  expect(() => ApplicationDomain.currentDomain.getDefinition(name!)).toThrow(
    expect.objectContaining({ errorID, message }),
  );
  // Strictness is not copied, so even a clone of the current domain answers null.
  for (const domain of [new ApplicationDomain(), ApplicationDomain.currentDomain.__clone()])
    expect(domain.getDefinition(name!)).toBe(null);
  expect(ApplicationDomain.currentDomain.hasDefinition(name!)).toBe(false);
});

test("a movie's domain gives symbols that build themselves, and everything else as it is", () => {
  const hash = `__${'c'.repeat(32)}`;
  class Symbol {
    constructFromTag(): void {}
  }
  register(Symbol, `${hash}.units::Clip`);
  const tag = {};
  // Just enough of a movie to bind a class: it names a symbol and its tag for whatever it is
  // asked.
  const movie = {
    bytes: { hash },
    getSWFAsset: () => null,
    getSWFSymbol: () => ({ tagId: 5 }),
    getDefinitionTag: () => tag,
  } as unknown as SWF;
  const domain = new ApplicationDomain();
  catalog.map(domain.__catalogName, hash);
  // The domain and the movie must hold the same number, by which the lookup gets from one to the
  // other.
  domain.__swfInstanceUID = movie.uid = movies.register(movie);
  const Bound = domain.getDefinition('units.Clip');
  // What comes back is a class derived from the registered one, and the next lookup must give the
  // same class again.
  expect(Bound.prototype).toBeInstanceOf(Symbol);
  expect(domain.getDefinition('units.Clip')).toBe(Bound);
  expect(domain.getDefinition('units.Hero')).toBe(Hero);
  movies.unregister(movie);
  // The domain keeps its number when the movie goes, so the lookup fails aloud instead of giving
  // an unbound class.
  expect(() => domain.getDefinition('units.Clip')).toThrow('is not registered');
});

test('contexts', () => {
  // The defaults, which the JPEG context shares; its own first argument is the filter.
  const plain = { checkPolicyFile: false, applicationDomain: null, securityDomain: null, allowCodeImport: true };
  expect(new LoaderContext()).toMatchObject(plain);
  expect(new JPEGLoaderContext(2)).toMatchObject({ ...plain, deblockingFilter: 2 });
  const { currentDomain } = SecurityDomain;
  expect(new LoaderContext(true, ApplicationDomain.currentDomain, currentDomain).securityDomain).toBe(currentDomain);
  expect(() => new LoaderContext(false, {} as never)).toThrow('Type Coercion failed');
});
