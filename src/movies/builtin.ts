/** What the application carries inside itself: movies, fonts and data files, decoded before the stage starts. */
import { ByteArray } from '../core/utils/ByteArray';
import { fromBase64 } from '../kernel/base64';
import { definitionOf, gameHash } from '../kernel/class';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { Error, stackTraceOf } from '../kernel/errors';
import { debugLog, warn } from '../kernel/log';
import { getMimeType } from '../kernel/mimeType';
import { contentHash } from '../kernel/movieHash';
import { upper, type Movie } from '../kernel/upper';

export interface BuiltinFile {
  /** Gives the content; scripts that are fetched at run time bring `base64` instead. */
  load?: () => Uint8Array<ArrayBuffer>;
  base64?: string;
  byteLength?: uint;
  /** 0 for a library's own movie, 1 for a file of the project. */
  domainType?: 0 | 1;
  /** Size of a picture; 32 × 32 where it is not known. */
  width?: int;
  height?: int;
  bytes?: ByteArray;
  /** What was made of the file: a movie, sound or bitmap, else its bytes. */
  instance?: unknown;
  /** True for movies that were loaded later and only stand here to be found. */
  runtime?: boolean;
}

export interface BuiltinFont {
  load?: () => Uint8Array<ArrayBuffer>;
  base64?: string;
  byteLength?: uint;
  /** The name under which the page knows the font, once it is registered. */
  fontName?: string;
}

const record = <T>(): Record<string, T> => Object.create(null);

/** By "{library}/path", movies also by their hash name. */
export const files = record<BuiltinFile>();
/** By "{library}/kind|style::name". */
export const fonts = record<BuiltinFont>();
/** Libraries and movies whose classes are part of the application. */
export const fragments = record<{ timestamp: number }>();
export const relation = {
  /** Path of a movie → its hash name. */
  fragments: record<string>(),
  /** Hash of a movie's content → its path. */
  compressed: record<string>(),
};

export interface Library {
  /** As it stands in paths: "Gamepad". */
  name: string;
  /** The library's movie: its path and the hash name of its classes. */
  movie?: { path: string; hash: string; load?: () => Uint8Array<ArrayBuffer>; domainType?: 0 | 1 };
  /** Other files by their paths. */
  files?: Record<string, () => Uint8Array<ArrayBuffer>>;
  /** Fonts: "device|bold::Segoe UI Bold", or "embedded|regular::hash name|character id|family". */
  fonts?: Record<string, () => Uint8Array<ArrayBuffer>>;
}

/** Files what a library brings. */
export function embedLibrary({ name, movie, files: data = {}, fonts: faces = {} }: Library): void {
  const own = (path: string): string => `{${name}}/${path}`;
  for (const [path, load] of Object.entries(data)) files[own(path)] ??= { load, domainType: 1 };
  for (const [key, load] of Object.entries(faces)) fonts[own(key)] ??= { load };
  fragments[name] = { timestamp: Date.now() };
  if (!movie) return;
  const { path, hash, load, domainType = 0 } = movie;
  if (load) files[hash] = files[own(path)] ??= { load, domainType };
  fragments[hash] = { timestamp: Date.now() };
  relation.fragments[own(path)] = hash;
}

/** The content of an entry; its source is let go. */
function takeContent(entry: BuiltinFile | BuiltinFont): Uint8Array<ArrayBuffer> | undefined {
  const content = entry.load?.() ?? (entry.base64 === undefined ? undefined : fromBase64(entry.base64));
  delete entry.load;
  delete entry.base64;
  return content;
}

const MOVIE = 'application/x-shockwave-flash';

/** Registers the fonts and prepares all files. A damaged one is reported and stops nothing, unless it is the game itself. */
export async function construct(): Promise<void> {
  if (ModuleCPP.HEAPU8.length) registerFonts();
  log('start prepare files...');
  const decodes: Promise<void>[] = [];
  let gameError: unknown;
  for (const [key, entry] of Object.entries(files)) {
    const content = takeContent(entry);
    // A file that stands under two keys is prepared under the first one.
    if (!content) continue;
    entry.bytes = new ByteArray().__fromArrayBuffer(content.buffer);
    const type = getMimeType(entry.bytes);
    const decode = prepare(key, entry, entry.bytes, type).catch((error: unknown) => {
      const reason = error instanceof Error ? error.message : stackTraceOf(error);
      warn(`${type === MOVIE ? 'SWF decoding' : 'Decoding'} "${key}" failed with error: ${reason}`);
      if (files[gameHash] === entry) gameError = error;
    });
    decodes.push(decode);
  }
  await Promise.all(decodes);
  if (gameError !== undefined) throw gameError;
}

const log = (text: string, key = ''): void => debugLog(`[embed] ${key && `${key} `}${text}`);

function registerFonts(): void {
  // A runtime without a text engine has no use for fonts.
  if (!definitionOf('flash.__native.text::FontManager')) return;
  upper.FontManager.init();
  for (const [key, entry] of Object.entries(fonts)) {
    if (!entry.load && entry.base64 === undefined) continue;
    try {
      const font = upper.Font.__registerTranspiled(key.replace(/^\{.*?\}\//, ''));
      if (!font) continue;
      upper.FontManager.loadFont(font, takeContent(entry)!);
      entry.fontName = font.__getWebFontName()!;
    } catch (error) {
      warn(`Font "${key}" failed with error: ${stackTraceOf(error)}`);
    }
  }
}

/** Makes the object that a file stands for. */
async function prepare(key: string, entry: BuiltinFile, bytes: ByteArray, type: string): Promise<void> {
  if (type === MOVIE) {
    relation.compressed[contentHash(bytes.__data())] = key;
    const movie = upper.SWF.createInstance(bytes, key);
    entry.instance = movie;
    log('decoding...', key);
    await prepareMovie(movie);
  } else if (type === 'audio/mpeg') {
    const sound = new upper.Sound();
    entry.instance = sound;
    log('decoding...', key);
    const decoded = completion(sound);
    sound.loadCompressedDataFromByteArray(bytes, bytes.length);
    await decoded;
  } else if (/^image\/(gif|jpeg|png|svg|svg-xml)$/.test(type)) {
    const { width = 32, height = 32 } = entry;
    const { SystemBitmapData } = upper;
    const data = new SystemBitmapData(SystemBitmapData.EMBED, width, height, type !== 'image/jpeg', 0);
    const loader = new upper.Loader();
    loader._predefinedData = data;
    log('decoding...', key);
    const decoded = completion(loader.contentLoaderInfo);
    loader.__loadBytes(bytes, null, 1);
    await decoded;
    entry.instance = new upper.Bitmap(data);
  } else entry.instance = bytes;
  log('done', key);
}

const prepareMovie = (movie: Movie): Promise<void> =>
  new Promise((resolve, reject) =>
    upper.SWF.prepareInstance(movie, resolve, event => reject(new Error(event?.reason ?? 'it failed before'))),
  );

const completion = (dispatcher: {
  addEventListener(type: string, listener: (event: any) => void): void;
}): Promise<void> =>
  new Promise((resolve, reject) => {
    dispatcher.addEventListener('complete', () => resolve());
    dispatcher.addEventListener('ioError', ({ text }: { text: string | null }) =>
      reject(new Error(text || 'it is damaged')),
    );
  });
