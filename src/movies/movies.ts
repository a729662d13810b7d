/**
 * The registry of loaded movies, and the birth of everything that they place: `asc.swf` for scripts.
 *
 * A movie is two things: its file (tags, characters, timelines) and a namespace of classes under its hash name. This
 * registry brings a class together with the definition that it is built from.
 */
import type { DisplayObject } from '../display/DisplayObject';
import type { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import { DisplayObjectInternal } from '../display/internal/DisplayObjectInternal';
import { absoluteURL, relativeURL } from '../kernel/baseAddress';
import { catalogHooks, catalogNames } from '../kernel/catalog';
import { registrationOf, type Class } from '../kernel/class';
import { Error, reportUncaught } from '../kernel/errors';
import { debugLog } from '../kernel/log';
import { contentHash, isHashName } from '../kernel/movieHash';
import type { SWF } from '../swf/SWF';
import { announce, construct, type Birth } from './construction';
import { files, relation } from './embedded';

/** Clips with a timeline also place their children. */
type Container = DisplayObjectContainer & {
  __placeObject?(child: DisplayObject, placement: unknown, reset: boolean): void;
};

interface MovieRecord {
  hash?: string;
  movie?: SWF;
  /** Classes that are bound to a definition, so that a plain `new` builds from it. */
  bound: Map<unknown, Class>;
}

/** The project's library, to which addresses without a library belong. */
const project = '{17-Thornwatch}/';

class Movies {
  readonly __instances = new Map<uint, MovieRecord>();
  /** Read once a frame: an object whose movie is not in it any more is unloaded. */
  readonly __instancesUids: uint[] = [];
  readonly __instancesHashes: string[] = [];
  __instancesThroughID = 0;
  currentInstanceUID = 0;
  private roots = 0;

  /** Gives a movie its number; without one, a number for a document that is made of classes alone. */
  register(movie?: SWF): uint {
    let uid = movie?.uid;
    if (uid === null || uid === undefined) {
      uid = this.__instancesThroughID++;
      const hash = movie?.bytes.hash ?? undefined;
      this.__instances.set(uid, { hash, movie, bound: new Map() });
      this.__instancesUids.push(uid);
      if (hash !== undefined && !this.__instancesHashes.includes(hash)) this.__instancesHashes.push(hash);
      this.report('register', hash, uid);
    }
    if (movie) files[movie.bytes.hash!] ??= { instance: movie, runtime: true };
    return uid;
  }

  unregister(movie: SWF): void {
    const { uid } = movie;
    const hash = movie.bytes.hash!;
    const isRegistered = typeof uid === 'number' && this.__instances.delete(uid);
    // The same file may be loaded a second time. That movie then answers for both.
    const heir = [...this.__instances.values()].find(record => record.hash === hash)?.movie;
    if (isRegistered) {
      remove(this.__instancesUids, uid);
      if (!heir) remove(this.__instancesHashes, hash);
      this.report('unregister', hash, uid);
    }
    const entry = files[hash];
    if (!entry?.runtime || entry.instance !== movie) return;
    if (heir) entry.instance = heir;
    else delete files[hash];
  }

  private report(what: string, hash: string | undefined, uid: uint): void {
    const total = this.__instancesUids.length;
    debugLog(`[swf] ${what} with hash: ${hash}, uid: ${uid} (total registered: ${total})`);
  }

  isRegistered(hash: string): boolean {
    return this.__instancesHashes.includes(hash);
  }

  /** The definition of a symbol or exported asset in the movie that stands under the hash name, or null. */
  tag(hash: string, name: string): unknown {
    const movie = files[hash]?.instance as SWF | undefined;
    const id = movie?.getSWFAsset(name)?.characterId ?? movie?.getSWFSymbol(name)?.tagId;
    return id === undefined ? null : movie!.getDefinitionTag(id);
  }

  /** The path of a movie whose content has this hash, or null. */
  url(hash: string): string | null {
    return relation.compressed[hash] ?? null;
  }

  /** The hash name of a movie: that of its address where one is known, else one made from its content. */
  hash(bytes: { __data(): Uint8Array }, url?: string | null): string {
    if (typeof url === 'string') {
      const path = url.replace(/\\/g, '/');
      if (isHashName(path)) return path;
      const known = relation.fragments[withLibrary(path)];
      if (known) return known;
      if (!path.startsWith('{')) {
        const relative = relativeURL(absoluteURL(path)).replace(/\/?\?.*$/, '');
        const found = relation.fragments[withLibrary(relative)];
        if (found) return found;
      }
    }
    return contentHash(bytes.__data());
  }

  /** Calls back with every registered movie. */
  iterate(callback: (movie: SWF) => void): void {
    const movies = Object.values(files).map(({ instance }) => instance as SWF | undefined);
    for (const movie of new Set(movies))
      if (typeof movie?.uid === 'number' && this.__instancesUids.includes(movie.uid)) callback(movie);
  }

  /** Makes a registered movie the current one and answers its record. */
  select(uid: uint): MovieRecord {
    this.currentInstanceUID = uid;
    return this.getCurrentInstance();
  }

  getCurrentInstance(): MovieRecord {
    const found = this.__instances.get(this.currentInstanceUID);
    if (!found) throw new Error(`swf with uid: ${this.currentInstanceUID} is not registered`);
    return found;
  }

  /** The names of the classes that belong to a movie. */
  ownSymbolNames(uid: uint): readonly string[] | undefined {
    const { hash } = this.select(uid);
    return hash === undefined ? undefined : catalogNames(hash);
  }

  /**
   * The definition that a class of a movie is linked to, or null. The search goes from the class towards its bases, so a
   * class that extends a symbol's class is built from that symbol.
   */
  definitionOfClass(cls: Class): unknown {
    for (let at: object | null = cls; at; at = Object.getPrototypeOf(at) as object | null) {
      const home = homeOf(at);
      const found = home && this.tag(home.hash, home.name);
      if (found) return found;
    }
    return null;
  }

  // -------------------------------------------------------------------------------------------------- Birth

  /**
   * Constructs an object for a timeline: placed and built when the constructor of its class runs. `reuse` is one that comes back
   * to the timeline.
   */
  constructSymbol<T extends DisplayObject>(
    cls: Class<T>,
    definition: unknown,
    parent: Container,
    depth: int,
    placement: unknown,
    reuse?: T,
  ): T | undefined {
    const place = (child: DisplayObject): void => {
      child.__internal._createdByTimeline = 1;
      parent.__placeObject?.(child, placement, false);
      parent.__addChildAt(child, depth, true, false);
    };
    const object = this.give(cls, definition, place, reuse);
    if (object) broadcastPlace(object, parent);
    return object;
  }

  /** Constructs an object for a state of a button. */
  constructButtonPart<T extends DisplayObject>(
    cls: Class<T>,
    definition: unknown,
    parent: Container,
    depth: int,
    button: { __placeObjectButtonRecord(child: DisplayObject, placement: unknown): void },
    placement: unknown,
  ): T | undefined {
    return this.give(cls, definition, child => {
      child.__internal._createdByTimeline = 1;
      button.__placeObjectButtonRecord(child, placement);
      parent.__addChildAt(child, depth, true, false);
    });
  }

  /** Constructs the root of a loaded movie, or without a movie the document class of the stage. */
  constructRoot<T extends DisplayObject>(
    cls: Class<T>,
    movie: object | null,
    parent: Container,
    index: int,
    loaderInfo: { _content: unknown },
  ): T | undefined {
    const name = `root${++this.roots}`;
    const object = this.give(cls, movie, child => {
      const root = child as DisplayObject & { _root?: int };
      root._root = 1;
      root.__name = name;
      root.__internal._loaderInfo = loaderInfo as never;
      loaderInfo._content = root;
      parent.__addChildAt(root, index, true, false);
    });
    if (object) broadcastPlace(object, parent);
    return object;
  }

  /** Everything after the placement is code of the movie: the constructors of its classes. */
  private give<T extends DisplayObject>(
    cls: Class<T>,
    definition: unknown,
    place: (child: DisplayObject) => void,
    reuse?: T,
  ): T | undefined {
    const scope = DisplayObjectInternal.__setPublicScope(0);
    let isPlaced = false;
    const birth: Birth = {
      definition,
      reuse,
      place: child => {
        isPlaced = true;
        place(child);
        DisplayObjectInternal.__setPublicScope(1);
      },
    };
    try {
      const object = construct(cls, birth, reportUncaught);
      // A class that shows nothing of its symbol is placed all the same.
      if (object && !isPlaced) place(object);
      return object;
    } finally {
      DisplayObjectInternal.__setPublicScope(scope);
    }
  }

  /** A class whose every instance is built from the definition; the same one for the same class and definition. */
  boundClass<T extends object>(uid: uint, cls: Class<T>, definition: unknown): Class<T> {
    const { bound } = this.select(uid);
    const known = bound.get(definition);
    if (known && Object.getPrototypeOf(known) === cls) return known;
    const Base = cls as unknown as new (...values: any[]) => object;
    const made = class extends Base {
      constructor(...values: any[]) {
        const birth = announce({ definition });
        try {
          super(...values);
        } catch (error) {
          if (!birth.object) throw error;
          reportUncaught(error);
          return birth.object;
        }
      }
    };
    bound.set(definition, made);
    return made as unknown as Class<T>;
  }

  /** What an application domain hands out: a symbol's class comes bound to its definition, anything else as it is. */
  boundDefinition(uid: uint, definition: unknown): unknown {
    const shared = typeof definition === 'function' ? (definition.prototype as object | undefined) : undefined;
    if (!shared || !('constructFromTag' in shared)) return definition;
    const name = registrationOf(definition)
      ?.name.replace(/^__[0-9a-f]{32}(\.|::)/, '')
      .replace('::', '.');
    const { hash } = this.select(uid);
    const tag = name === undefined || hash === undefined ? null : this.tag(hash, name);
    return tag ? this.boundClass(uid, definition as Class<object>, tag) : definition;
  }
}

/** The movie that a class belongs to, by its hash name, and the class's name there. */
interface Home {
  hash: string;
  name: string;
}

const homes = new WeakMap<object, Home>();

/** Undefined for what belongs to no movie. */
function homeOf(cls: object): Home | undefined {
  const known = homes.get(cls);
  if (known) return known;
  const [, hash, name] = /^(__[0-9a-f]{32})(?:\.|::)(.+)$/.exec(registrationOf(cls)?.name ?? '') ?? [];
  if (!hash) return undefined;
  const home = { hash, name: name!.replace('::', '.') };
  homes.set(cls, home);
  return home;
}

/** An address inside the project is one of its library. */
const withLibrary = (path: string): string => (path.startsWith('{') ? path : project + path.replace(/^(\.?\/)+/, ''));

function remove<T>(list: T[], item: T): void {
  const index = list.indexOf(item);
  if (index >= 0) list.splice(index, 1);
}

function broadcastPlace(object: DisplayObject, parent: Container): void {
  // Its constructor may have taken it elsewhere, with all that belongs to that.
  if ((object.parent as unknown) !== parent) return;
  const scope = DisplayObjectInternal.__setPublicScope(1);
  object.__broadcastSetParent(parent as never, false);
  const { _stage, __stageInternal } = object.__internal;
  object.__broadcastSetStage(_stage, __stageInternal, false);
  DisplayObjectInternal.__setPublicScope(scope);
}

export const movies = new Movies();
catalogHooks.isLoaded = hash => movies.isRegistered(hash);
