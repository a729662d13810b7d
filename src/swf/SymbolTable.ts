import { DisplayObject } from '../display/DisplayObject';
import type { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import { catalogNames } from '../kernel/catalog';
import { definitionOf, isClass, registeredClassOf, type Class } from '../kernel/class';
import { memberTypes } from '../kernel/classInfo';
import { logError, warn } from '../kernel/log';
import { iscl } from '../kernel/types';
import { movies } from '../movies/movies';
import { frame } from '../render2d/frame';
import type { ApplicationDomain } from '../system/ApplicationDomain';
import { domainClassOf } from '../system/movieDomain';
import type { SWFButtonRecord } from './data/buttons';
import type { SWFAsset, SWFSymbol } from './data/symbols';
import { countObjects } from './instance/countObjects';
import { instanceClass, isInstanceClass } from './instance/kinds';
import type { SimpleButton } from './instance/SimpleButton';
import { ABSENT, CLASSES, tellOnce } from './lacks';
import { LibraryBitmaps } from './LibraryBitmaps';
import { NameTable } from './NameTable';
import type { SWFData } from './SWFData';
import type { SWFTimelineContainer } from './SWFTimelineContainer';
import type { TagDefineButtonSound } from './tags/buttonTags';
import type { ITag } from './tags/ITag';
import type { TagImportAssets } from './tags/symbolTags';
import type { TagDefineSprite } from './tags/TagDefineSprite';
import { HAS_NAME, type TagPlaceObject } from './tags/TagPlaceObject';
import type { TagDefineScalingGrid, TagVideoFrame } from './tags/videoTags';
import type { FrameObject } from './timeline/FrameObject';

/** What a movie may hold. No device draws as many, but a few clips within clips can ask for billions, and for more with each frame. */
const MOST_OBJECTS = 0x10000;

/** The classes that characters are made as, by their names in the movie. Null for one that cannot be shown. */
type Constructors = Map<string, Class<DisplayObject> | null>;

/**
 * Finds what a movie defines, by number or name, and makes display objects of it. A timeline within the movie finds the
 * characters of the whole: they all stand in the table of the root.
 */
export abstract class SymbolTable extends LibraryBitmaps {
  /** By the hash name of the movie. */
  static readonly sDisplayObjectContructorMap = new Map<string, Constructors>();

  /** All tags, in the order of the file. Everything else refers to them by their places here. */
  _tags: ITag[] = [];
  _tagsImportAssets: TagImportAssets[] = [];
  /** The frames of each video, by their numbers. */
  _tagsVideoFrame = new Map<uint, TagVideoFrame[]>();
  _assets: SWFAsset[] = [];
  _symbols: SWFSymbol[] = [];
  /** The place of each character's tag. */
  _dictionary = new Map<uint, uint>();
  _buttonSound = new Map<uint, uint>();
  _scalingGrids = new Map<uint, uint>();
  /** The timeline that defines the characters. */
  rootTimelineContainer: SWFTimelineContainer = this as unknown as SWFTimelineContainer;
  declare bytes?: SWFData;
  declare uid?: uint | null;
  private names: { assets: NameTable<SWFAsset>; symbols: NameTable<SWFSymbol> } | null = null;
  /** Characters that are placed within themselves. */
  private readonly reported = new Set<uint>();
  /** How many objects the movie has made, but for those that were found to be gone, and in which frame of the stage. */
  private objectsMade: uint = 0;
  private objectsMadeIn: uint = 0;
  private _domainClass: typeof ApplicationDomain | undefined = undefined;

  /** @internal */
  __forgetDefinitions(): void {
    this.__forgetBitmaps();
    this._tags = [];
    this._tagsImportAssets = [];
    this._tagsVideoFrame = new Map();
    this._dictionary = new Map();
    this._buttonSound = new Map();
    this._scalingGrids = new Map();
    this.names = null;
  }

  getHash(): string | null {
    return this.bytes?.hash ?? null;
  }
  setHash(hash: string): void {
    if (this.bytes) this.bytes.hash = hash;
  }

  // --- Tags of characters --------------------------------------------------------------------------------------------

  /** Character 0 is the movie itself. */
  getDefinitionTag(id: uint): ITag | SWFTimelineContainer | null {
    const root = this.rootTimelineContainer;
    const tag = root._tags[root._dictionary.get(id) ?? -1];
    if (!tag) return id === 0 ? root : null;
    // Clips are read when somebody wants them.
    return tag instanceof SymbolTable ? (tag as TagDefineSprite).__unfold() : tag;
  }

  getButtonSound(id: uint): TagDefineButtonSound | null {
    const root = this.rootTimelineContainer;
    return (root._tags[root._buttonSound.get(id) ?? -1] as TagDefineButtonSound | undefined) ?? null;
  }

  getScalingGrid(id: uint): TagDefineScalingGrid | null {
    const root = this.rootTimelineContainer;
    return (root._tags[root._scalingGrids.get(id) ?? -1] as TagDefineScalingGrid | undefined) ?? null;
  }

  /** They stand in the timeline that shows them, or in that of the movie: clips need not hold any. */
  getVideoFrames(streamId: uint): TagVideoFrame[] | undefined {
    return this._tagsVideoFrame.get(streamId) ?? this.rootTimelineContainer._tagsVideoFrame.get(streamId);
  }

  // --- Names ---------------------------------------------------------------------------------------------------------

  private get __names(): NonNullable<SymbolTable['names']> {
    const root: SymbolTable = this.rootTimelineContainer;
    return (root.names ??= {
      assets: new NameTable(root._assets, ({ characterId }) => characterId),
      symbols: new NameTable(root._symbols, ({ tagId }) => tagId),
    });
  }

  /** What the movie exports, by its name or the number of the character. */
  getSWFAsset(key: unknown): SWFAsset | null {
    return this.__names.assets.find(key);
  }

  /** What is bound to a class, by the name of that or the number of the character. */
  getSWFSymbol(key: unknown): SWFSymbol | null {
    return this.__names.symbols.find(key);
  }

  // --- Classes of characters -----------------------------------------------------------------------------------------

  /**
   * The class to make a character as: the one that its name leads to, else the runtime's own for its kind. `fieldType` is the
   * type that its parent declares for it.
   */
  getDisplayObjectConstructor(characterId: uint, fieldType: string | null): Class<DisplayObject> | null {
    const tag = this.getDefinitionTag(characterId);
    const name = (this.getSWFAsset(characterId) ?? this.getSWFSymbol(characterId))?.name;
    if (!name) return this.displayObjectConstructorByTag(tag);
    const hash = this.getHash() ?? '';
    const { sDisplayObjectContructorMap: known } = SymbolTable;
    let constructors = known.get(hash);
    if (!constructors) known.set(hash, (constructors = new Map()));
    const key = `${fieldType ?? ''}${name}`;
    if (!constructors.has(key)) constructors.set(key, this.__findConstructor(name, fieldType, tag));
    return constructors.get(key) ?? this.displayObjectConstructorByTag(tag);
  }

  private __findConstructor(
    name: string,
    fieldType: string | null,
    tag: ITag | SWFTimelineContainer | null,
  ): Class<DisplayObject> | null {
    const path = [`${this.getHash()}.${name}`, name].find(candidate => isClass(definitionOf(candidate)));
    let found = path === undefined ? null : definitionOf<Class>(path)!;
    const declared = fieldType === null ? null : definitionOf(fieldType);
    if (isDisplayClass(declared) && (found ? !iscl(found, declared) : 'constructFromTag' in declared.prototype))
      found = declared;
    if (!found) {
      // Most movies from elsewhere have none, and one line says as much as hundreds.
      if (catalogNames(this.getHash() ?? '')) logError(`Error: decompiled class "${name}" wasn't found`);
      else tellOnce(CLASSES, this.rootTimelineContainer);
      return this.displayObjectConstructorByTag(tag);
    }
    if (isDisplayClass(found)) return found;
    const BitmapData = instanceClass('BitmapData');
    // A picture's class makes its pixels; on a timeline an object shows them.
    if (BitmapData && iscl(found, BitmapData)) return instanceClass('Bitmap');
    logError(`Error: decompiled class "${path}" is not DisplayObject`);
    return null;
  }

  displayObjectConstructorByTag(tag: ITag | SWFTimelineContainer | null): Class<DisplayObject> | null {
    const name = tag ? tag.__shownAs : 'MovieClip';
    return name === undefined ? null : instanceClass(name);
  }

  /** The same for `new`: the runtime's own classes come bound to the character. */
  getDisplayObjectConstructorPublicAPI(characterId: uint, fieldType: string | null): Class<DisplayObject> {
    const cls = this.getDisplayObjectConstructor(characterId, fieldType);
    return cls && isInstanceClass(cls) ? this.__bind(cls, characterId) : cls!;
  }

  private __bind(cls: Class<DisplayObject>, characterId: uint): Class<DisplayObject> {
    return movies.boundClass(this.rootTimelineContainer.uid!, cls, this.getDefinitionTag(characterId));
  }

  /** The type that a parent declares for the child that is placed. */
  getFieldType(parent: object | null, frameObject: FrameObject | null): string | null {
    if (!parent || !frameObject) return null;
    const { n, p } = frameObject;
    const placing = this._tags[p ?? -1] as TagPlaceObject | undefined;
    const name =
      (this._tags[n ?? -1] as TagPlaceObject | undefined)?.instanceName ??
      (placing && placing.flags1 & HAS_NAME ? placing.instanceName : null);
    return name ? memberTypes(registeredClassOf(parent)).get(name) || null : null;
  }

  // --- Objects -------------------------------------------------------------------------------------------------------

  /**
   * Makes a character and places it in a parent, or alone. Null where its kind cannot be shown, where it would stand within itself,
   * and in a movie that shows too much.
   */
  newDisplayObject(
    characterId: uint,
    parent: DisplayObjectContainer | null = null,
    index: int = 0,
    frameObject: FrameObject | null = null,
  ): DisplayObject | null {
    const cls = this.getDisplayObjectConstructor(characterId, this.getFieldType(parent, frameObject));
    if (!cls || this.__isWithinItself(characterId, parent) || this.rootTimelineContainer.__isOverfull(parent))
      return null;
    if (!parent) return new (this.__bind(cls, characterId) as new () => DisplayObject)();
    const definition = this.getDefinitionTag(characterId);
    if (characterId && !definition) tellOnce(ABSENT, this.rootTimelineContainer);
    return movies.constructSymbol(cls, definition, parent, index, frameObject) ?? null;
  }

  /** Makes a character for a state of a button. */
  newDisplayObjectButtonRecord(
    characterId: uint,
    parent: DisplayObjectContainer,
    index: int,
    button: SimpleButton,
    record: SWFButtonRecord,
  ): DisplayObject | null {
    const cls = this.getDisplayObjectConstructor(characterId, null);
    if (!cls || this.__isWithinItself(characterId, parent) || this.rootTimelineContainer.__isOverfull(parent))
      return null;
    const definition = this.getDefinitionTag(characterId);
    return movies.constructButtonPart(cls, definition, parent, index, button, record) ?? null;
  }

  /** Damaged movies may hold clips that show themselves, directly or over others: that would never end. */
  private __isWithinItself(characterId: uint, parent: DisplayObject | null): boolean {
    const uid = this.rootTimelineContainer.uid;
    let node = parent?.__internal;
    while (node) {
      if (node.__swfTagUID === characterId && node.__swfUID === uid) {
        // Every frame tries again.
        if (!this.reported.has(characterId))
          warn(`Character ${characterId} is placed within itself, and left out there.`);
        this.reported.add(characterId);
        return true;
      }
      // What code has put somewhere may stand wherever it likes.
      const above = node._createdByTimeline ? node.__parent : node.__stageParent;
      node = above?.__internal;
    }
    return false;
  }

  /** @internal Counts one more object. A movie that has asked for too many gets no more, or it would go on in the next frame. */
  __isOverfull(parent: DisplayObject | null): boolean {
    if (this.objectsMade > MOST_OBJECTS) return true;
    // Between two frames everything is in its place, and can be counted.
    if (this.objectsMadeIn !== frame.number && this.objectsMade > MOST_OBJECTS / 2)
      this.objectsMade = parent ? countObjects(parent) : 0;
    this.objectsMadeIn = frame.number;
    if (++this.objectsMade <= MOST_OBJECTS) return false;
    warn(`The movie shows more than ${MOST_OBJECTS} objects at once. What comes after them is left out.`);
    return true;
  }

  /** The object that a class of the movie stands for. */
  createSymbol(name: string): DisplayObject | null {
    const symbol = this.getSWFSymbol(name);
    return symbol && this.newDisplayObject(symbol.tagId);
  }

  // --- Classes of the movie's code -----------------------------------------------------------------------------------

  getDomainClass(): typeof ApplicationDomain | undefined {
    return (this._domainClass ??= domainClassOf(this.getHash() ?? ''));
  }

  /** A class by its qualified name, from the movie or from one that it imports. */
  getSWFClass(name: string): Class | null {
    return this.__findClass(name, new Set());
  }

  /** @internal Movies may import each other. */
  __findClass(name: string, visited: Set<string | null>): Class | null {
    if (visited.has(this.getHash())) return null;
    visited.add(this.getHash());
    const own = this.getDomainClass()?.currentDomain.__getDefinition(name);
    if (own) return own as Class;
    for (const tag of this._tagsImportAssets) {
      const found = tag.getInstance()?.__findClass(name, visited);
      if (found) return found;
    }
    return null;
  }

  /** The names of all classes that the movie brings. */
  getOwnSymbolNames(): string[] {
    const { uid } = this.rootTimelineContainer;
    return [...((typeof uid === 'number' && movies.ownSymbolNames(uid)) || [])];
  }
}

const isDisplayClass = (cls: unknown): cls is Class<DisplayObject> => iscl(cls, DisplayObject);
