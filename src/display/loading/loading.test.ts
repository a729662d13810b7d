import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { ByteArray } from '../../core/utils/ByteArray';
import type { Event } from '../../events/Event';
import type { ProgressEvent } from '../../events/loading/ProgressEvent';
import { ASM } from '../../kernel/codec/ASM';
import { codecReady } from '../../kernel/codec/start';
import { fixtures } from '../../kernel/codec/testing/fixtures';
import { current } from '../../kernel/current';
import { clock } from '../../kernel/testing/clock';
import { fragments } from '../../movies/embedded';
import { URLRequest } from '../../net/URLRequest';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { Movie } from '../../swf/author/Movie';
import '../../swf/instance/MovieClip';
import '../../swf/instance/Shape';
import { SWF } from '../../swf/SWF';
import { ApplicationDomain } from '../../system/ApplicationDomain';
import { LoaderContext } from '../../system/LoaderContext';
import { domainClassOf } from '../../system/movieDomain';
import type { Bitmap } from '../Bitmap';
import { Loader } from './Loader';
import { exitTimelines } from '../stage/timelines';

const bytesOf = (data: Uint8Array): ByteArray => {
  const bytes = new ByteArray();
  bytes.__write(data);
  return bytes;
};

/** Writes down the events of a loader's content. */
function hear(loader: Loader): string[] {
  const log: string[] = [];
  const note = (event: Event): void => {
    const { bytesLoaded, bytesTotal } = event as ProgressEvent;
    const { text } = event as Event & { text?: string };
    log.push(
      event.type + (bytesLoaded === undefined ? '' : ` ${bytesLoaded}/${bytesTotal}`) + (text ? `: ${text}` : ''),
    );
  };
  for (const type of ['progress', 'construct', 'init', 'complete', 'ioError', 'unload'])
    loader.contentLoaderInfo.addEventListener(type, note);
  return log;
}

beforeAll(codecReady);
beforeEach(() => {
  clock.stop();
  vi.stubGlobal('location', { href: 'https://game.example/play' });
  vi.stubGlobal('document', { baseURI: 'https://game.example/play' });
});
afterEach(() => void (current.stage = null));

describe('pictures from bytes', () => {
  test.each([
    ['alpha.png', 'image/png', true],
    ['baseline.jpg', 'image/jpeg', false],
    ['interlaced.gif', 'image/gif', true],
    ['rgb.jxr', 'image/vnd.ms-photo', true],
  ])('%s is there at once, and complete with the next frame', (file, type, transparent) => {
    const loader = new Loader();
    const log = hear(loader);
    const bytes = bytesOf(fixtures[file]!);
    loader.loadBytes(bytes);
    const { bitmapData } = loader.content as Bitmap;
    const { contentType, width } = loader.contentLoaderInfo;
    expect([loader.getChildAt(0), contentType, width]).toEqual([loader.content, type, bitmapData!.width]);
    expect(bitmapData!.transparent).toBe(transparent);
    // It is decoded when it is drawn, and until then nobody keeps the caller from using his byte array.
    bytes.clear();
    expect(bitmapData!._encoded!.length).toBe(fixtures[file]!.length);
    expect(log).toEqual([]);
    clock.frame(50);
    expect(log).toEqual(['init', 'complete']);
  });

  test('old movies put two marks in front of their JPEG files', () => {
    const loader = new Loader();
    loader._predefinedType = SystemBitmapData.SWF;
    const log = hear(loader);
    loader.__loadBytes(bytesOf(Uint8Array.of(0xff, 0xd9, 0xff, 0xd8, ...fixtures['baseline.jpg']!)), null, 1);
    expect(log).toEqual(['init', 'complete']);
    expect((loader.content as Bitmap).bitmapData!._type).toBe(SystemBitmapData.SWF);
  });

  test('what is unloaded is not reported any more, and what follows once', () => {
    const loader = new Loader();
    const log = hear(loader);
    const load = (): void => loader.loadBytes(bytesOf(fixtures['alpha.png']!));
    load();
    loader.unload();
    clock.frame(50);
    expect(log.splice(0)).toEqual(['unload']);
    load();
    load();
    clock.frame(50);
    expect([log.splice(0), loader.numChildren]).toEqual([['init', 'complete'], 1]);
    loader.contentLoaderInfo.addEventListener('init', () => loader.unload());
    load();
    clock.frame(50);
    expect([log, loader.numChildren]).toEqual([['init', 'unload'], 0]);
  });

  test('a damaged file is reported', () => {
    const loader = new Loader();
    const log = hear(loader);
    loader.loadBytes(bytesOf(fixtures['alpha.png']!.slice(0, 12)));
    expect(log).toEqual(['ioError: Decode head error']);
    vi.mocked(console.error).mockClear();
  });

  test('arguments', () => {
    const loader = new Loader();
    expect(() => loader.loadBytes(null!)).toThrow('Parameter bytes must be non-null.');
    expect(() => loader.loadBytes(new ByteArray())).toThrow('must have length greater than 0.');
    expect(() => loader.load(null!)).toThrow('Parameter request must be non-null.');
    expect(() => loader.createSymbol('Hero')).toThrow('No swf file is uploaded.');
  });
});

describe('from an address', () => {
  /** The page's request, answered by the test. */
  let request: { onreadystatechange(): void; onprogress(event: object): void };
  beforeEach(() => {
    vi.stubGlobal(
      'XMLHttpRequest',
      class {
        constructor() {
          request = this as never;
        }
        open(): void {}
        send(): void {}
        abort(): void {}
        getAllResponseHeaders = (): string => '';
      },
    );
  });

  const answer = (status: int, data: Uint8Array): void => {
    Object.assign(request, { readyState: 4, status, response: data.slice().buffer });
    request.onreadystatechange();
  };

  test('a picture: progress, then everything at once', () => {
    const loader = new Loader();
    const log = hear(loader);
    loader.load(new URLRequest('hero.jpg'));
    clock.frame(50);
    request.onprogress({ loaded: 100, total: 300 });
    const { length } = fixtures['baseline.jpg']!;
    answer(200, fixtures['baseline.jpg']!);
    expect(log).toEqual(['progress 100/300', `progress ${length}/${length}`, 'init', 'complete']);
    expect([loader.contentLoaderInfo.url, loader.contentLoaderInfo.bytes!.length]).toEqual([
      'https://game.example/hero.jpg',
      length,
    ]);
  });

  test('a movie that is cut off is named in the log', () => {
    const loader = new Loader();
    const log = hear(loader);
    loader.load(new URLRequest('hero.swf'));
    clock.frame(50);
    const movie = new Movie({ width: 700, height: 470, frameRate: 21 }).publish();
    answer(200, movie.subarray(0, -9));
    expect(log.pop()).toBe('ioError: There was an error decompressing the data.');
    expect(console.error).toHaveBeenCalledExactlyOnceWith(
      expect.stringContaining('https://game.example/hero.swf cannot be read: '),
    );
    vi.mocked(console.error).mockClear();
  });

  test.each<[string, int, Uint8Array, () => void]>([
    ['a missing file', 404, new Uint8Array(3), () => {}],
    [
      'a picture for which the codec has no memory',
      200,
      fixtures['alpha.png']!,
      () =>
        vi.spyOn(ASM, 'getBuffer').mockImplementation(() => {
          throw new Error('Not enough memory');
        }),
    ],
  ])('%s is reported', (_, status, data, prepare) => {
    const loader = new Loader();
    const log = hear(loader);
    prepare();
    loader.load(new URLRequest('hero.png'));
    clock.frame(50);
    answer(status, data);
    expect(log.filter(line => !line.startsWith('progress'))).toEqual([expect.stringMatching(/^ioError/)]);
    vi.mocked(console.error).mockClear();
  });
});

describe('movies', () => {
  const movie = new Movie({ width: 700, height: 470, frameRate: 21 });
  movie.stage.place(
    movie.shape(pen => pen.fill(0xcc3300).rect(0, 0, 30, 20)),
    { x: 5 },
  );
  const file = bytesOf(movie.publish({ isCompressed: false }));
  const HASH = SWF.generateHash(file, null);
  beforeEach(() => {
    // The movie's code is here, though it has none.
    fragments[HASH] = true as never;
  });
  afterEach(() => {
    delete fragments[HASH];
  });

  const end = (loader: Loader): Promise<void> =>
    new Promise(resolve => {
      for (const type of ['complete', 'ioError']) loader.contentLoaderInfo.addEventListener(type, () => resolve());
    });

  test('the root is there between "construct" and "complete"', async () => {
    const loader = new Loader();
    const log = hear(loader);
    loader.addEventListener('added', ({ target }: Event) => {
      if (target === loader.content) log.push('added');
    });
    loader.loadBytes(file);
    const { url } = loader.contentLoaderInfo;
    await end(loader);
    const size = `${file.length}/${file.length}`;
    expect(log).toEqual(['construct', 'added', `progress 0/${file.length}`, `progress ${size}`, 'init', 'complete']);
    const { width, height, frameRate, content, applicationDomain } = loader.contentLoaderInfo;
    expect(url).toBe(`https://game.example/play/App.swf/[[DYNAMIC]]/${Loader.sDynamicDataUID}`);
    expect([width, height, frameRate, content!.width]).toEqual([700, 470, 21, 30]);
    expect([content, content!.name]).toEqual([loader.getChildAt(0), expect.stringMatching(/^root\d+$/)]);
    expect(applicationDomain!.__swfInstanceUID).toBe(loader._swf!.uid);
  });

  test('one that is loaded again right after it was unloaded is complete at once, in the domain of the second call', async () => {
    current.stage = { __exitInternal: exitTimelines } as never;
    const loader = new Loader();
    loader.loadBytes(file);
    await end(loader);
    const swf = loader._swf;
    loader.unloadAndStop();
    const applicationDomain = new ApplicationDomain();
    loader.loadBytes(file, new LoaderContext(false, applicationDomain));
    expect([loader._swf === swf, loader.numChildren]).toEqual([true, 1]);
    const { currentDomain } = domainClassOf(HASH)!;
    const { __catalogName } = applicationDomain;
    expect([loader.contentLoaderInfo.applicationDomain, currentDomain]).toMatchObject([
      { __catalogName },
      { __catalogName },
    ]);
    expect(currentDomain.getDefinition('flash.display.Loader')).toBe(Loader);
  });

  test('one whose code is missing is reported', async () => {
    delete fragments[HASH];
    const loader = new Loader();
    const log = hear(loader);
    loader.loadBytes(file);
    await end(loader);
    expect(log).toEqual(['ioError: Action bytecode loading error']);
    expect(console.error).toHaveBeenCalledWith(expect.stringContaining(`fragmentComplete("${HASH}")`));
    vi.mocked(console.error).mockClear();
  });

  test('a listener that unloads while the movie is built hears no more of it', async () => {
    const loader = new Loader();
    const log = hear(loader);
    const isUnloaded = new Promise<void>(resolve =>
      loader.contentLoaderInfo.addEventListener('construct', () => {
        loader.unloadAndStop();
        setTimeout(resolve);
      }),
    );
    loader.loadBytes(file);
    await isUnloaded;
    expect([log, loader.numChildren]).toEqual([['construct', 'unload'], 0]);
  });
});
