import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ByteArray } from '../../core/utils/ByteArray';
import type { Bitmap } from '../../display/Bitmap';
import { Loader } from '../../display/loading/Loader';
import { Event } from '../../events/Event';
import type { EventDispatcher } from '../../events/EventDispatcher';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { compress } from '../../kernel/codec/compress';
import { codecReady } from '../../kernel/codec/start';
import { Sound } from '../../media/Sound';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { FontDefferedParams } from '../../text/FontDefferedParams';
import { SWF } from '../SWF';
import { SWFData } from '../SWFData';
import { foreignMovies, load, publish } from '../testing/fixtures';
import { TagDefineSound } from './soundTags';
import { TagImportAssets } from './symbolTags';
import { TagDefineBits, TagJPEGTables } from './TagDefineBits';
import { TagDefineBitsLossless2 } from './TagDefineBitsLossless';
import { TagDefineFont3 } from './TagDefineFont';
import { unpackPixels } from './unpackPixels';

beforeAll(codecReady);

/** What the engines get to load. They end when the test says so. */
const loads: { bytes?: ByteArray; url?: string; end(type: string): void }[] = [];
beforeEach(() => {
  const began = (what: object, dispatcher: EventDispatcher): void => {
    loads.push({ ...what, end: type => void dispatcher.dispatchEvent(new Event(type)) });
  };
  vi.spyOn(Loader.prototype, 'content', 'get').mockReturnValue({ bitmapData: {} } as Bitmap);
  vi.spyOn(Loader.prototype, '__loadBytes').mockImplementation(function (this: Loader, bytes) {
    began({ bytes }, this.contentLoaderInfo);
  });
  vi.spyOn(Loader.prototype, '__loadSWFAsset').mockImplementation(function (this: Loader, url) {
    this._swf = { bytesURL: 'b.swf' } as SWF;
    began({ url }, this.contentLoaderInfo);
  });
  vi.spyOn(Sound, '__getMP3ArrayBuffer').mockImplementation(buffer => buffer);
  vi.spyOn(Sound.prototype, '__loadCompressedDataFromArrayBuffer').mockImplementation(function (this: Sound, buffer) {
    began({ bytes: new ByteArray().__fromArrayBuffer(buffer) }, this);
  });
});
afterEach(() => void (loads.length = 0));

const written = (tag: { publish(data: SWFData, version: number): void }): Uint8Array => {
  const data = new SWFData();
  tag.publish(data, 8);
  return data.__data();
};

test('movies of other programs load: pictures become bitmaps, sounds and videos keep their data', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const movie = load(foreignMovies.pictures());
  expect([movie.version, movie.frameRate, movie.frameCount, movie.frameSize?.width]).toEqual([4, 10, 0, 32]);
  const pictures = movie._tags.filter((tag): tag is TagDefineBits => tag instanceof TagDefineBits);
  expect(pictures).toHaveLength(3);
  const before = written(pictures[0]!);
  const onComplete = vi.fn();
  pictures[0]!.decode(onComplete);
  expect(loads[0]!.bytes!.__data(0, 2)).toEqual(Uint8Array.of(0xff, 0xd8));
  loads[0]!.end(Event.COMPLETE);
  expect(onComplete).toHaveBeenCalledOnce();
  expect(pictures[0]!.bitmapData).toBeNull();
  // Decoding let go of the data, but the movie holds them.
  expect(written(pictures[0]!)).toEqual(before);
  expect(written(pictures[0]!.clone())).toEqual(before);
  expect(() => written(pictures[0]!)).not.toThrow();

  // Tags without a class cannot be written; the container reports them.
  const textOf = (bytes: Uint8Array): string[] =>
    load(bytes)
      ._tags.filter(({ version }) => version > 0)
      .map(String);
  for (const file of [foreignMovies.pictures(), foreignMovies.video()])
    expect(textOf(publish(load(file)))).toEqual(textOf(file));
  vi.mocked(console.error).mockClear();
});

test('pictures of the first generation share tables', () => {
  const picture = new TagDefineBits();
  picture.bitmapData.__write(Uint8Array.of(0xff, 0xd8, 3, 4, 0xff, 0xd9));
  picture.jpegTablesTag = new TagJPEGTables();
  picture.jpegTablesTag.jpegTables.__write(Uint8Array.of(0xff, 0xd9, 0xff, 0xd8, 1, 2, 0xff, 0xd9));
  const onError = vi.fn();
  picture.decode(null, onError);
  expect(loads[0]!.bytes!.__data()).toEqual(Uint8Array.of(0xff, 0xd8, 1, 2, 3, 4, 0xff, 0xd9));
  loads[0]!.end(IOErrorEvent.IO_ERROR);
  expect(onError).toHaveBeenCalledOnce();
  // It was never in a movie.
  expect(() => written(picture)).toThrow('released its data');
});

test('compressed pixels are decoded when somebody looks at them', () => {
  const tag = new TagDefineBitsLossless2();
  Object.assign(tag, { characterId: 5, bitmapFormat: 5, bitmapWidth: 1, bitmapHeight: 1 });
  tag.zlibBitmapData.__write(compress(Uint8Array.of(0x80, 0x40, 0x20, 0x10))!);
  const data = new SWFData();
  tag.publish(data, 8);
  data.position = 0;
  const { contentLength } = data.readTagHeader();
  const back = new TagDefineBitsLossless2();
  back.parse(data, contentLength, 8);
  const bitmap = back.getInstance();
  expect(bitmap).toBeInstanceOf(SystemBitmapData);
  expect(bitmap.__beginModifyPixels()).toEqual(Uint8Array.of(0x40, 0x20, 0x10, 0x80));
  expect(back.getInstance()).toBe(bitmap);
  expect(written(back)).toEqual(data.__data());

  const huge = new TagDefineBitsLossless2();
  Object.assign(huge, { bitmapFormat: 5, bitmapWidth: 65535, bitmapHeight: 65535 });
  huge.zlibBitmapData.__write(compress(new Uint8Array(100))!);
  const movie = new SWF();
  huge.__data = movie.bytes;
  for (let i = 0; i < 2; i++) expect(huge.getInstance()).toBe(TagDefineBitsLossless2.sHelperEmptyInstance);
  expect(console.error).toHaveBeenCalledExactlyOnceWith("Can't decompress image (tagId = 0).");
  vi.mocked(console.error).mockClear();
});

test.each<[string, Parameters<typeof unpackPixels>[0], number[], number[]]>([
  [
    // Two colours of three bytes, then rows of four bytes from a multiple of four on.
    'a table without alpha',
    { level: 1, bitmapFormat: 3, bitmapWidth: 3, bitmapColorTableSize: 1 },
    [1, 2, 3, 4, 5, 6, 9, 9, 1, 0, 1, 9, 0, 0, 1, 9],
    [4, 5, 6, 255, 1, 2, 3, 255, 4, 5, 6, 255, 1, 2, 3, 255, 1, 2, 3, 255, 4, 5, 6, 255],
  ],
  [
    'a table with alpha',
    { level: 2, bitmapFormat: 3, bitmapWidth: 1, bitmapColorTableSize: 0 },
    [1, 2, 3, 4, 0, 9, 9, 9, 0],
    [1, 2, 3, 4, 1, 2, 3, 4],
  ],
  [
    'fifteen bits',
    { level: 1, bitmapFormat: 4, bitmapWidth: 1, bitmapColorTableSize: 0 },
    [0xfc, 0x1f, 9, 9, 0x03, 0xe0],
    [255, 0, 255, 255, 0, 255, 0, 255],
  ],
  [
    'an unused byte and three colours; the rest is missing',
    { level: 1, bitmapFormat: 5, bitmapWidth: 1, bitmapColorTableSize: 0 },
    [9, 1, 2, 3, 9, 1, 2],
    [1, 2, 3, 255, 0, 0, 0, 0],
  ],
])('pixels of %s', (_, layout, source, pixels) => {
  const target = new Uint8Array(pixels.length);
  unpackPixels(layout, Uint8Array.from(source), target, layout.bitmapWidth, 2);
  expect([...target]).toEqual(pixels);
});

test('a sound is decoded once, for all who play it', () => {
  const frame = new Uint8Array(417);
  frame.set([0xff, 0xfb, 0x90, 0xc4]);
  const file = new ByteArray();
  file.__write(new TextEncoder().encode('ID3'));
  file.__write(Uint8Array.of(3, 0, 0, 0, 0, 0, 2, 7, 7));
  for (let i = 0; i < 2; i++) file.__write(frame);
  file.__write(new TextEncoder().encode('TAG and a name'));
  const tag = TagDefineSound.createWithMP3(5, file);
  expect(tag.toString()).toBe(
    '[14:DefineSound] SoundID: 5, Format: MP3, Rate: KHZ_44, Size: BIT_16, Type: MONO, Samples: 2304',
  );
  const sound = tag.getInstance();
  expect(tag.getInstance()).toBe(sound);
  expect(loads).toHaveLength(1);
  expect(loads[0]!.bytes!.__data()).toEqual(Uint8Array.from([0, 0, ...frame, ...frame]));
  loads[0]!.end(Event.COMPLETE);
  expect(tag.soundData).toBeNull();

  // The same from a movie, which still holds the data.
  const data = new SWFData();
  TagDefineSound.createWithMP3(5, file).publish(data, 8);
  data.position = 0;
  const { contentLength } = data.readTagHeader();
  const back = new TagDefineSound();
  back.parse(data, contentLength, 8);
  back.getInstance();
  loads[1]!.end(Event.COMPLETE);
  expect(written(back)).toEqual(data.__data());

  frame[2] = 0x94;
  expect(() => TagDefineSound.createWithMP3(5, new ByteArray().__fromSubUint8Array(frame))).toThrow(
    'Unsupported sampling rate: 48000 Hz',
  );
  expect(() => TagDefineSound.createWithMP3(5, new ByteArray())).toThrow('No MP3 data.');
});

test('movies that import each other fail in place of loading for ever', () => {
  // Tags name movies as they like; a movie knows its whole address.
  vi.stubGlobal('document', { baseURI: 'https://x/' });
  const importer = (from: string, url: string): TagImportAssets =>
    Object.assign(new TagImportAssets(), { url, root: { bytesURL: `https://x/${from}` } });
  const onError = vi.fn();
  const first = importer('a.swf', 'b.swf');
  expect(first.decode(null, onError)).toBe(1);
  loads[0]!.end(Event.COMPLETE);
  expect(first.getInstance()!.bytesURL).toBe('b.swf');
  importer('b.swf', 'c.swf').decode(null, onError);
  importer('a.swf', 'c.swf').decode(null, onError);
  expect(onError).not.toHaveBeenCalled();
  importer('c.swf', 'a.swf').decode(null, onError);
  importer('a.swf', 'a.swf').decode(null, onError);
  expect(onError).toHaveBeenCalledTimes(2);
  expect(loads).toHaveLength(3);

  const onComplete = vi.fn();
  expect(importer('a.swf', '').decode(onComplete)).toBe(0);
  expect(onComplete).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});

test('the text engine learns the heights of fonts', () => {
  const push = vi.spyOn(FontDefferedParams, 'push');
  const font = new TagDefineFont3();
  Object.assign(font, { characterId: 7, fontName: 'Sans', bold: true, hasLayout: true, ascent: 1000, descent: 290 });
  const data = new SWFData();
  font.publish(data, 8);
  data.hash = '__0';
  data.position = 0;
  const { contentLength } = data.readTagHeader();
  new TagDefineFont3().parse(data, contentLength, 8);
  expect(push).toHaveBeenCalledExactlyOnceWith('Sans|7|__0', 50, 14, 'bold');
});
