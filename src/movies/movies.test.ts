/*
 * Checks how movies get their hash names and numbers, and how objects are built and placed before
 * the constructors of their subclasses go on. Plain objects stand in for parsed movies, and small
 * display classes take their birth as the real instance classes do. The registry, `files` and
 * `relation` are shared by all tests here, so numbers and root names depend on the order of the
 * tests, and the tests that register movies also unregister them.
 */
import { expect, test, vi } from 'vitest';
import { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import { catalog } from '../kernel/catalog';
import { as3, type Class } from '../kernel/class';
import { contentHash } from '../kernel/movieHash';
import type { SWF } from '../swf/SWF';
import { placeDocument, takeBirth } from './construction';
import { files, relation } from './embedded';
import { movies } from './movies';

type Container = Parameters<typeof movies.constructSymbol>[2];

const bytes = (...data: number[]): { __data(): Uint8Array } => ({ __data: () => Uint8Array.from(data) });
/**
 * Two underscores and 32 hex digits, the form that `homeOf` looks for in class names.
 */
const hashes = ['a', 'b'].map(digit => `__${digit.repeat(32)}`);

/** A movie with the symbols "Hero" (5) and, exported as an asset, "horn" (9). */
const movie = (hash = hashes[0]!): SWF =>
  ({
    bytes: { hash },
    getSWFAsset: (name: string) => (name === 'horn' ? { characterId: 9 } : null),
    getSWFSymbol: (name: string) => (name === 'units.Hero' ? { tagId: 5 } : null),
    getDefinitionTag: (id: uint) => ({ id }),
  }) as unknown as SWF;

test('the hash name of a movie is that of its address, else one of its content', () => {
  // MD5 of "36787838387": the length, the bytes, and the last ones backwards.
  expect(contentHash(Uint8Array.of(0x43, 0x57, 0x53))).toBe('__d32efe1d3cd415ece095d5145f9678b2');
  // Empty content still has a length, so this is the MD5 of "0".
  expect(contentHash(new Uint8Array())).toBe('__cfcd208495d565ef66e7dff9f98764da');
  relation.fragments['{17-Thornwatch}/assets/Thornwatch.swf'] = hashes[1]!;
  // In turn: a hash name stands for itself; backslashes are turned into slashes; a query is cut
  // off and the project's library put in front; an address that only begins like a hash name, and
  // a missing one, fall back to the content.
  for (const [url, name] of [
    [hashes[0], hashes[0]],
    ['{17-Thornwatch}\\assets\\Thornwatch.swf', hashes[1]],
    ['assets/Thornwatch.swf?v=2', hashes[1]],
    [`__/../../../elsewhere/${'a'.repeat(10)}`, contentHash(Uint8Array.of(1))],
    [null, contentHash(Uint8Array.of(1))],
  ])
    expect(movies.hash(bytes(1), url)).toBe(name);
});

test('registration gives numbers that are never used again', () => {
  const [one, two] = [movie(), movie(hashes[1])];
  // `register` only answers the number. The caller must store it, because `iterate` and
  // `unregister` read `uid` from the movie.
  one.uid = movies.register(one);
  expect(one.uid).toBe(0);
  expect(movies.register(one)).toBe(0);
  two.uid = movies.register(two);
  const found: SWF[] = [];
  movies.iterate(item => found.push(item));
  expect(found).toEqual([one, two]);
  expect(movies.tag(hashes[0]!, 'horn')).toEqual({ id: 9 });
  expect(movies.tag(hashes[0]!, 'units.Hero')).toEqual({ id: 5 });
  expect(movies.tag(hashes[0]!, 'nobody')).toBe(null);
  movies.unregister(two);
  expect([files[hashes[1]!], movies.isRegistered(hashes[1]!), movies.isRegistered(hashes[0]!)]).toEqual([
    undefined,
    false,
    true,
  ]);
  // The counter only rises: 0 and 1 were given, so 2 follows although 1 is free again.
  expect(movies.register()).toBe(2);
  expect(() => movies.select(1)).toThrow('swf with uid: 1 is not registered');
  // The same file, loaded again, goes on without the first one.
  const again = movie();
  again.uid = movies.register(again);
  // `again` has the same hash, so it takes over the entry in `files` and the hash stays
  // registered.
  movies.unregister(one);
  expect([movies.isRegistered(hashes[0]!), files[hashes[0]!]!.instance]).toEqual([true, again]);
  movies.unregister(again);
  expect([movies.isRegistered(hashes[0]!), files[hashes[0]!]]).toEqual([false, undefined]);
});

/** Stands for the instance classes: they take their birth and build from its definition. */
class Clip extends DisplayObjectContainer {
  static {
    as3(this, 'test::Clip');
  }
  declare built: unknown;
  declare sword: string;
  constructor() {
    super();
    const birth = takeBirth(this);
    // Under plain `new` there is no birth. The search then starts at `new.target`, the class
    // actually constructed, and climbs to its bases.
    this.built = birth?.definition ?? movies.definitionOfClass(new.target);
    if (this.built) this.sword = 'sword';
    birth?.place?.(this);
  }
  /**
   * `boundDefinition` binds only classes that have this method on their prototype; the body is
   * never needed here.
   */
  constructFromTag(): void {}
}
class Hero extends Clip {
  static {
    as3(this, `${'__'}${'a'.repeat(32)}.units::Hero`);
  }
  /**
   * A field initialiser runs as soon as `super()` returns, so it records what the constructor of a
   * subclass would find.
   */
  seen = [this.sword, this.parent, this.name];
}
class Coward extends Hero {
  constructor() {
    super();
    // Thrown after `super()`, when the object is already placed, so `construct` can still answer
    // it.
    throw new TypeError('I run');
  }
}

test('a timeline child is placed and built when the constructor of its class runs', () => {
  const parent = new Clip() as unknown as Container & Clip;
  parent.__placeObject = (child, { name }: any) => void (child.__name = name);
  const hero = movies.constructSymbol(Hero, { id: 5 }, parent, 0, { name: 'arn' })!;
  expect(hero.seen).toEqual(['sword', parent, 'arn']);
  const coward = movies.constructSymbol(Coward as Class<Clip>, { id: 5 }, parent, 1, { name: 'bo' })!;
  expect([coward.parent, coward.built]).toEqual([parent, { id: 5 }]);
  expect(console.error).toHaveBeenCalledWith(expect.stringContaining('I run'));
  vi.mocked(console.error).mockClear();
});

test('roots are counted and know their loader; a document needs no definition', () => {
  class Document extends DisplayObjectContainer {
    seen: unknown;
    constructor() {
      super();
      // With a null definition this places the document at once. Otherwise `give` would do so only
      // after the constructor, and `seen` would be null.
      placeDocument(this);
      this.seen = this.parent;
    }
  }
  const parent = new Clip() as unknown as Container & Clip;
  const loaderInfo = { _content: null };
  const root = movies.constructRoot(Document, null, parent, 0, loaderInfo)!;
  expect([root.seen, root.name, loaderInfo._content]).toEqual([parent, 'root1', root]);
  expect(movies.constructRoot(Clip, movie(), parent, 1, loaderInfo)!.name).toBe('root2');
});

test('a class found by name builds from its symbol, also below a subclass', () => {
  const loaded = movie();
  loaded.uid = movies.register(loaded);
  // Squire has no registration of its own; its definition is found one step up, at Hero.
  class Squire extends Hero {}
  expect([new Hero().built, new Squire().built, new Clip().built]).toEqual([{ id: 5 }, { id: 5 }, null]);
  const found = movies.boundDefinition(loaded.uid, Hero) as typeof Hero;
  const hero = new found();
  expect([hero.built, hero instanceof Hero, String(found)]).toEqual([{ id: 5 }, true, '[class Hero]']);
  const tag = { id: 7 };
  // Bound classes are kept by the identity of the definition, so the same `tag` object must be
  // passed twice.
  expect(movies.boundClass(loaded.uid, Clip, tag)).toBe(movies.boundClass(loaded.uid, Clip, tag));
  expect(movies.boundDefinition(loaded.uid, Document)).toBe(Document);
  expect(movies.ownSymbolNames(loaded.uid)).toEqual(['units::Hero']);

  const name = catalog.new();
  catalog.map(name, hashes[0]!);
  catalog.map(name, hashes[0]!);
  expect([catalog.names(name), catalog.get(name, 'units.Hero'), catalog.get('other', 'units::Hero')]).toEqual(
    [['units::Hero'], Hero, undefined], // prettier-ignore
  );
  // Clip's name carries no movie hash, so it is found only once "global" is mapped too.
  catalog.map(name, 'global');
  expect(catalog.get(name, 'test.Clip')).toBe(Clip);
  movies.unregister(loaded);
});
/**
 * Lacks `constructFromTag`, so `boundDefinition` hands it back unchanged. The tests run after the
 * module is evaluated, so it may stand below them.
 */
class Document {}
