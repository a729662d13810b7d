/** Makes ready what the application carries inside itself: registers its fonts, decodes its movies, sounds and pictures. */
import { ByteArray } from '../core/utils/ByteArray';
import { Bitmap } from '../display/Bitmap';
import { Loader } from '../display/loading/Loader';
import { fromBase64 } from '../kernel/base64';
import { gameHash } from '../kernel/class';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { Error, stackTraceOf } from '../kernel/errors';
import { debugLog, warn } from '../kernel/log';
import { getMimeType } from '../kernel/mimeType';
import { contentHash } from '../kernel/movieHash';
import { Sound } from '../media/Sound';
import { files, fonts, relation, type BuiltinFile, type BuiltinFont } from '../movies/embedded';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import { SWF } from '../swf/SWF';
import { Font } from '../text/Font';
import { FontManager } from '../text/FontManager';

/** The content of an entry; its source is let go. */
function takeContent(entry: BuiltinFile | BuiltinFont): Uint8Array<ArrayBuffer> | undefined {
  // `load` goes before base64. The comparison with undefined lets an empty base64 text still count
  // as content.
  const content = entry.load?.() ?? (entry.base64 === undefined ? undefined : fromBase64(entry.base64));
  // With both sources deleted, a second call on the same entry gives undefined. `construct` relies
  // on this to skip an entry met again under another key.
  delete entry.load;
  delete entry.base64;
  return content;
}

const MOVIE = 'application/x-shockwave-flash';

/** Registers the fonts and prepares all files. A damaged one is reported and stops nothing, unless it is the game itself. */
export async function construct(): Promise<void> {
  // With an empty heap the fonts are passed over and keep their sources, so a later call can still
  // register them.
  if (ModuleCPP.HEAPU8.length) registerFonts();
  log('start prepare files...');
  // Decodes are started one after another without waiting for each other, and are awaited together
  // at the end.
  const decodes: Promise<void>[] = [];
  let gameError: unknown;
  for (const [key, entry] of Object.entries(files)) {
    const content = takeContent(entry);
    // A file that stands under two keys is prepared under the first one.
    if (!content) continue;
    // The whole underlying buffer is handed over, not the range of the view, so content must fill
    // its buffer from the first byte.
    entry.bytes = new ByteArray().__fromArrayBuffer(content.buffer);
    const type = getMimeType(entry.bytes);
    // Each decode gets its own catch, so `Promise.all` never rejects early and the other files
    // finish even after a failure.
    const decode = prepare(key, entry, entry.bytes, type).catch((error: unknown) => {
      const reason = error instanceof Error ? error.message : stackTraceOf(error);
      warn(`${type === MOVIE ? 'SWF decoding' : 'Decoding'} "${key}" failed with error: ${reason}`);
      // Compared by entry and not by key, since the game stands under its hash as well as its path
      // and the loop may meet either first.
      if (files[gameHash] === entry) gameError = error;
    });
    decodes.push(decode);
  }
  await Promise.all(decodes);
  if (gameError !== undefined) throw gameError;
}

/**
 * `log('done', 'a.swf')` prints `[embed] a.swf done`; without a key no second space is left.
 */
const log = (text: string, key = ''): void => debugLog(`[embed] ${key && `${key} `}${text}`);

function registerFonts(): void {
  FontManager.init();
  for (const [key, entry] of Object.entries(fonts)) {
    // Passes over fonts whose source was already taken, so a repeated `construct` does not
    // register them twice.
    if (!entry.load && entry.base64 === undefined) continue;
    try {
      // Cuts the library prefix: `{Gamepad}/embedded|regular::good` becomes
      // `embedded|regular::good`.
      const font = Font.__registerTranspiled(key.replace(/^\{.*?\}\//, ''));
      if (!font) continue;
      // The check above guarantees content here. If loading throws, `fontName` stays unset, the
      // source is gone, and the loop goes on with the next font.
      FontManager.loadFont(font, takeContent(entry)!);
      entry.fontName = font.__getWebFontName()!;
    } catch (error) {
      warn(`Font "${key}" failed with error: ${stackTraceOf(error)}`);
    }
  }
}

/** Makes the object that a file stands for. */
async function prepare(key: string, entry: BuiltinFile, bytes: ByteArray, type: string): Promise<void> {
  if (type === MOVIE) {
    // Noted before decoding, so the path can be found by content hash even if the movie then
    // fails.
    relation.compressed[contentHash(bytes.__data())] = key;
    const movie = SWF.createInstance(bytes, key);
    // Movies and sounds are stored before their decoding ends and stay in the entry on failure; a
    // picture is stored only after success.
    entry.instance = movie;
    log('decoding...', key);
    await prepareMovie(movie);
  } else if (type === 'audio/mpeg') {
    const sound = new Sound();
    entry.instance = sound;
    log('decoding...', key);
    // The listeners must be in place before loading starts, or an event sent during that call
    // would be missed.
    const decoded = completion(sound);
    sound.loadCompressedDataFromByteArray(bytes, bytes.length);
    await decoded;
  } else if (/^image\/(gif|jpeg|png|svg|svg-xml)$/.test(type)) {
    // The bitmap data is created at this size before decoding and given to the loader; the
    // finished `Bitmap` wraps the same object.
    const { width = 32, height = 32 } = entry;
    const data = new SystemBitmapData(SystemBitmapData.EMBED, width, height, type !== 'image/jpeg', 0);
    const loader = new Loader();
    loader._predefinedData = data;
    log('decoding...', key);
    const decoded = completion(loader.contentLoaderInfo);
    loader.__loadBytes(bytes, null, 1);
    await decoded;
    entry.instance = new Bitmap(data);
  } else entry.instance = bytes;
  log('done', key);
}

/**
 * Turns the two callbacks into a promise; a failure without an event or reason still gets a
 * message.
 */
const prepareMovie = (movie: SWF): Promise<void> =>
  new Promise((resolve, reject) =>
    SWF.prepareInstance(
      movie,
      () => resolve(),
      event => reject(new Error(event?.reason ?? 'it failed before')),
    ),
  );

/**
 * Settles on whichever of the two events comes first; a later one changes nothing.
 */
const completion = (dispatcher: {
  addEventListener(type: string, listener: (event: any) => void): void;
}): Promise<void> =>
  new Promise((resolve, reject) => {
    dispatcher.addEventListener('complete', () => resolve());
    dispatcher.addEventListener('ioError', ({ text }: { text: string | null }) =>
      reject(new Error(text || 'it is damaged')),
    );
  });
