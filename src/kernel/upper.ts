/**
 * What the kernel needs from the layers above it. It can't import them: they are found by their names when they are needed.
 */
import type { ByteArray } from '../core/utils/ByteArray';
import type { DisplayObject } from '../display/DisplayObject';
import type { DisplayObjectInternal } from '../display/internal/DisplayObjectInternal';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import type { ApplicationDomain } from '../system/ApplicationDomain';
import type { Capabilities } from '../system/Capabilities';
import type { LoaderContext } from '../system/LoaderContext';
import type { Font } from '../text/Font';
import type { FontManager } from '../text/FontManager';
import { definitionOf, type Class } from './class';
import { Error } from './errors';

/** A definition of an upper layer. */
function find<T>(qualifiedName: string): T {
  // Looked up anew at each call and not remembered, so a layer that registers later is found as
  // soon as it is there.
  const definition = definitionOf(qualifiedName);
  // Fails here with the name of the class; otherwise the caller would meet undefined at some later
  // `new` or static call.
  if (definition === undefined)
    throw new Error(`The kernel needs ${qualifiedName}; no module that registers it is loaded.`);
  // Nothing checks this cast. The name and the type in each getter below have to be kept in
  // agreement by hand.
  return definition as T;
}

/** A loaded movie. */
export interface Movie {
  /** Its number in the registry of movies; absent until it is registered. */
  uid?: uint | null;
  bytes: { hash: string };
  getSWFAsset(name: string): { characterId: int } | null;
  /**
   * Answers a tag's id, where getSWFAsset answers a character's; both answer null for want of a
   * match, so test before reading the id.
   */
  getSWFSymbol(name: string): { tagId: int } | null;
  getDefinitionTag(id: int): unknown;
  getDisplayObjectConstructorPublicAPI(id: int, fieldType: string | null): Class;
}

/**
 * The static side of a movie's class: what is called on the class itself and not on a loaded
 * movie.
 */
interface MovieClass extends Class<Movie> {
  createInstance(bytes: ByteArray, url: string | null): Movie;
  /** Answers without an argument when the movie was prepared before. */
  prepareInstance(movie: Movie, onComplete: () => void, onError: (event?: { reason: string }) => void): void;
}

/** The part of an event dispatcher that is used here. */
interface Dispatcher {
  addEventListener(type: string, listener: (event: any) => void): void;
}

export interface SoundLike extends Dispatcher {
  loadCompressedDataFromByteArray(bytes: ByteArray, length: uint): void;
  __fromAudioBuffer(buffer: unknown): void;
  _buffer: unknown;
}

/**
 * Only the members that the kernel touches are declared beyond DisplayObject, so using another one
 * means adding it here first.
 */
export interface LoaderLike extends DisplayObject {
  readonly contentLoaderInfo: Dispatcher;
  _predefinedData: unknown;
  __loadBytes(bytes: ByteArray, context: unknown, sync: int): void;
  __setupLoaderInfo(url: string, context: unknown): LoaderLike;
  __fromSWF(movie: Movie): LoaderLike;
}

/** A container as the registry of movies uses it. */
export interface Container extends DisplayObject {
  __addChildAt(child: DisplayObject, index: int, suppress: boolean, attachMask: boolean): DisplayObject;
  /**
   * Optional, unlike __addChildAt: test for it before the call, since a container may lack it.
   */
  __placeObject?(child: DisplayObject, placement: unknown, reset: boolean): void;
}

/**
 * Getters, so that importing this object looks nothing up. Plain properties would call find while
 * the modules load and throw for each layer not yet registered. The imports of upper classes above
 * are types only and vanish at run time, which keeps the kernel free of import cycles.
 */
export const upper = {
  get Stage() {
    return find<new (main: unknown, width: number, height: number, ...rest: unknown[]) => object>(
      'flash.display::Stage',
    );
  },
  get DisplayObjectInternal() {
    return find<typeof DisplayObjectInternal>('flash.__native.display::DisplayObjectInternal');
  },
  get WebGLContext2D() {
    return find<typeof WebGLContext2D>('flash.__native.renderer.webgl::WebGLContext2D');
  },
  get Capabilities() {
    return find<typeof Capabilities>('flash.system::Capabilities');
  },
  get SWF() {
    return find<MovieClass>('flash.__native.format.swf::SWF');
  },
  // The qualified name ends in MovieClip; the key differs to tell this class from others of that
  // name.
  get TimelineMovieClip() {
    return find<new () => Container>('flash.__native.format.swf.instance::MovieClip');
  },
  get Sound() {
    return find<new () => SoundLike>('flash.media::Sound');
  },
  get Loader() {
    return find<new () => LoaderLike>('flash.display::Loader');
  },
  get LoaderContext() {
    return find<typeof LoaderContext>('flash.system::LoaderContext');
  },
  get ApplicationDomain() {
    return find<typeof ApplicationDomain>('flash.system::ApplicationDomain');
  },
  get SystemBitmapData() {
    return find<typeof SystemBitmapData>('flash.__native.display::SystemBitmapData');
  },
  // Describes just the constructor and `bitmapData.clone()`, the part that can be used through
  // here.
  get Bitmap() {
    return find<
      new (data: unknown, pixelSnapping?: string, smoothing?: boolean) => { bitmapData: { clone(): unknown } }
    >('flash.display::Bitmap');
  },
  get FontManager() {
    return find<typeof FontManager>('flash.__native.text::FontManager');
  },
  get Font() {
    return find<typeof Font>('flash.text::Font');
  },
  // A top-level class, so its name has no package and no double colon.
  get XML() {
    return find<new (source: unknown) => object>('XML');
  },
};
