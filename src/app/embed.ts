/** What stands where the sources had an [Embed] declaration: a class for an embedded file. */
import { ByteArray } from '../core/utils/ByteArray';
import { XML } from '../core/xml/XML';
import { Bitmap } from '../display/Bitmap';
import { Loader } from '../display/loading/Loader';
import type { Class } from '../kernel/class';
import { warn } from '../kernel/log';
import { getMimeType } from '../kernel/mimeType';
import { Sound } from '../media/Sound';
import { files } from '../movies/embedded';
import { MovieClip } from '../swf/instance/MovieClip';
import { SWF } from '../swf/SWF';
import { ApplicationDomain } from '../system/ApplicationDomain';
import { LoaderContext } from '../system/LoaderContext';
import { Font } from '../text/Font';

interface Pair {
  key: string;
  value: string;
}

/**
 * One list serves twice: the type below derives its field names from it, and `getMeta` keeps only
 * pairs whose key is in it.
 */
const keys = ['source', 'mimeType', 'symbol', 'smoothing', 'fontName', 'fontFamily'] as const;
type Declaration = Partial<Record<(typeof keys)[number], string>>;

/** The class for `getMeta('Embed', [{ key: 'source', value: '{Gamepad}/assets/default.json' }])`, or null. */
export function getMeta(tagName: string, pairs: readonly Pair[]): Class | null {
  if (tagName !== 'Embed' || !Array.isArray(pairs)) return null;
  const declared: Declaration = {};
  // Pairs with other keys are dropped; when a key comes twice, the later value wins.
  for (const { key, value } of pairs as readonly Pair[])
    if ((keys as readonly string[]).includes(key)) declared[key as (typeof keys)[number]] = value;
  const { source, fontName, fontFamily } = declared;
  if (typeof source !== 'string') return null;
  // A font name or family is enough, and so is `.ttf` after the first character: `a/b.ttf` gives
  // index 3. This is only a guess for declarations without a `mimeType`, which takes precedence on
  // the next line.
  const isFont = fontName !== undefined || fontFamily !== undefined || source.indexOf('.ttf') > 0;
  const type = declared.mimeType ?? (isFont ? 'application/x-font' : undefined);
  if (type === 'application/x-font' || type === 'application/x-font-truetype')
    return fontClass(fontName ?? fontFamily ?? '');
  // Fonts have returned by now, so they need no entry here. Everything else is looked up by the
  // exact source string.
  const entry = files[source];
  if (!(entry?.bytes instanceof ByteArray)) return null;
  // Without a declared type the bytes decide. A type that has no maker gives null, just as a maker
  // does that can't use the instance.
  return classMakers[type ?? getMimeType(entry.bytes)]?.(entry.instance, declared, entry.bytes) ?? null;
}

type Maker = (instance: unknown, declared: Declaration, bytes: ByteArray) => Class | null;

/**
 * The font is looked up at each construction, not when the class is made, so it may be registered
 * in between.
 */
function fontClass(name: string): Class {
  return class extends Font {
    constructor() {
      super();
      this.__copyFrom(Font.__findEmbeddedFont(name));
    }
  };
}

/**
 * Each construction clones the pixels, so drawing into one picture leaves the others as they are.
 * Values are strings here, hence the comparison with 'true'.
 */
const pictureClass: Maker = (instance, { smoothing }) => {
  if (!(instance instanceof Bitmap)) return null;
  const { bitmapData } = instance;
  return class extends Bitmap {
    constructor() {
      super(bitmapData!.clone(), 'auto', smoothing === 'true');
    }
  };
};

const classMakers: Record<string, Maker> = {
  'application/octet-stream': (_, __, bytes) =>
    class extends ByteArray {
      constructor() {
        super();
        this.__fromByteArray(bytes, true);
      }
    },
  'application/x-shockwave-flash': (instance, { source, symbol }) => {
    const movie = instance as SWF | undefined;
    if (!movie) return null;
    if (symbol === undefined) return movieClass(movie, source!);
    // The asset's id goes before the symbol's. Comparing with undefined lets an id of 0 count as
    // found.
    const id = movie.getSWFAsset(symbol)?.characterId ?? movie.getSWFSymbol(symbol)?.tagId;
    if (id !== undefined) return movie.getDisplayObjectConstructorPublicAPI(id, null);
    warn(`Can't find symbol "${symbol}" in "${source}".`);
    return null;
  },
  'text/xml': instance =>
    instance instanceof ByteArray
      ? class {
          /**
           * Parsed once, while `getMeta` runs, and shared by all users of this class; another
           * `getMeta` call makes a new class and parses again.
           */
          static readonly data = new XML(String(instance));
        }
      : null,
  'audio/mpeg': instance => {
    if (!(instance instanceof Sound)) return null;
    // Taken once when the class is made; every sound constructed from it is given this same
    // buffer.
    const { _buffer } = instance;
    return class extends Sound {
      constructor() {
        super();
        this.__fromAudioBuffer(_buffer);
      }
    };
  },
  ...Object.fromEntries(['gif', 'jpeg', 'png', 'svg', 'svg-xml'].map(kind => [`image/${kind}`, pictureClass])),
};

/** A clip that holds a whole movie, loaded in a domain of its own. */
function movieClass(movie: SWF, source: string): Class {
  return class extends MovieClip {
    constructor() {
      super();
      const loader = new Loader();
      this.__addChildAt(loader, Infinity, false, false);
      // The loader info has to be set up here, before the timer hands over the movie.
      loader.__setupLoaderInfo(
        source,
        new LoaderContext(false, new ApplicationDomain(ApplicationDomain.currentDomain)),
      );
      // The page's own timer: the movie's first frame waits for whoever is constructing the clip now.
      setTimeout(() => loader.__fromSWF(movie), 0);
    }
  };
}
