/**
 * What tags need of the engines that show pictures, play sounds and draw text. The engines are looked up when something is
 * decoded: tools read and write movies without them.
 */
import type { ByteArray } from '../core/utils/ByteArray';
import { definitionOf } from '../kernel/class';
import { Error } from '../kernel/errors';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { Font } from '../text/Font';
import type { FontDefferedParams } from '../text/FontDefferedParams';
import type { FontManager } from '../text/FontManager';
import type { SWF } from './SWF';

interface Dispatcher {
  addEventListener(type: string, listener: (event: any) => void): void;
  removeEventListener(type: string, listener: (event: any) => void): void;
}

export interface LoaderLike {
  readonly contentLoaderInfo: Dispatcher;
  /** Has the picture once it is there. */
  readonly content: { bitmapData: BitmapData } | null;
  /** The kind of bitmap to make, the alpha that belongs to the picture, and whether there is any. */
  _predefinedType: int;
  _predefinedAlphaData: ByteArray | null;
  _predefinedTransparent: boolean;
  /** The movie, where one was loaded. */
  _swf: SWF | null;
  __loadBytes(bytes: ByteArray, context: unknown, sync: int): void;
  __loadSWFAsset(url: string): void;
}

export interface SoundLike extends Dispatcher {
  __loadCompressedDataFromArrayBuffer(buffer: ArrayBuffer): void;
}

function engine<T>(name: string): T {
  const found = definitionOf(name) as T | undefined;
  if (found === undefined) throw new Error(`Decoding needs ${name}, and no module that registers it is loaded.`);
  return found;
}

export const engines = {
  get BitmapData() {
    return engine<typeof BitmapData>('flash.display::BitmapData');
  },
  get SystemBitmapData() {
    return engine<typeof SystemBitmapData>('flash.__native.display::SystemBitmapData');
  },
  get Loader() {
    return engine<new () => LoaderLike>('flash.display::Loader');
  },
  get Sound() {
    return engine<{ new (): SoundLike; __getMP3ArrayBuffer(buffer: ArrayBuffer): ArrayBuffer }>('flash.media::Sound');
  },
  /** Null without a text engine: then nobody wants to know about fonts. */
  get fonts() {
    if (!definitionOf('flash.text::Font')) return null;
    return {
      Font: engine<typeof Font>('flash.text::Font'),
      FontManager: engine<typeof FontManager>('flash.__native.text::FontManager'),
      FontDefferedParams: engine<typeof FontDefferedParams>('flash.__native.text::FontDefferedParams'),
    };
  },
};

/** Calls `onEnd` once, with the first of the events. */
export function listenOnce(
  source: Dispatcher,
  types: readonly string[],
  onEnd: (event: { type: string }) => void,
): void {
  const listener = (event: { type: string }): void => {
    for (const type of types) source.removeEventListener(type, listener);
    onEnd(event);
  };
  for (const type of types) source.addEventListener(type, listener);
}

/** How an engine tells the end of a decode; either may be missing. */
export type OnEnd = ((event?: any) => void) | null;
