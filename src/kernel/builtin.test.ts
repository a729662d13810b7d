/*
 * Follows embedded files from their bytes to the classes that content asks for. embedLibrary()
 * enters movies, files and fonts in shared tables, construct() prepares them, and getMeta()
 * answers an `Embed` declaration from the result. The small SWF, Font and FontManager below are
 * registered under the full names by which the code finds such classes, so they must be in place
 * before construct() runs. The tables live as long as the module, so what one test embeds is still
 * there in the next.
 */
import { expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { construct, embedLibrary, files, fonts, fragments, relation } from '../movies/builtin';
import { gameHash, register } from './class';
import { ModuleCPP } from './codec/ModuleCPP';
import { getMeta } from '../app/embed';
import { getMimeType } from './mimeType';

const codes = (text: string): Uint8Array<ArrayBuffer> => new TextEncoder().encode(text);

test.each([
  ['CWS', 'application/x-shockwave-flash'],
  [[0xff, 0xd8, 0xff, 0xe0], 'image/jpeg'],
  [[0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a], 'image/png'],
  ['ID3 tag', 'audio/mpeg'],
  [[0xff, 0xfb], 'audio/mpeg'],
  [[0xff], 'application/octet-stream'],
  ['\uFEFF<?xml version="1.0"?>\n<!-- a > b --> <theme/>\n', 'application/octet-stream'],
  ['\uFEFF<?xml version="1.0"?>\n<!-- note --> <theme/>\n', 'text/xml'],
  ['<!DOCTYPE svg><svg/>', 'image/svg-xml'],
  ['<theme> no end', 'application/octet-stream'],
  ['<?open', 'application/octet-stream'],
  ['{"a":1}', 'application/octet-stream'],
])('%j is %s', (data, type) => {
  expect(getMimeType(typeof data === 'string' ? codes(data) : Uint8Array.from(data))).toBe(type);
});

/** Movies end well unless their fourth byte says otherwise. */
class SWF {
  /**
   * The addresses in the order of creation, from which the test reads what was prepared and when.
   */
  static made: string[] = [];
  bytes = { hash: '' };
  constructor(readonly isBroken: boolean) {}
  static createInstance(bytes: ByteArray, url: string): SWF {
    SWF.made.push(url);
    return new SWF(bytes.__data()[3] === 1);
  }
  static prepareInstance(swf: SWF, done: () => void, failed: (event: { reason: string }) => void): void {
    // The answer comes in a later task, so construct() has to wait for it.
    setTimeout(() => (swf.isBroken ? failed({ reason: 'bad tag' }) : done()));
  }
  getSWFAsset(): null {
    return null;
  }
  getSWFSymbol(name: string): { tagId: number } | null {
    return name === 'Logo' ? { tagId: 3 } : null;
  }
  getDisplayObjectConstructorPublicAPI(id: number): unknown {
    // A text with the id in place of a class, so that the result shows which symbol was looked up.
    return `class ${id}`;
  }
}
register(SWF, 'flash.__native.format.swf::SWF');

class Font {
  /**
   * The font carries its key as its name, which makes it recognisable in `fonts` and
   * `loadedFonts`.
   */
  static __registerTranspiled = (key: string): Font => Object.assign(new Font(), { name: key });
  static __findEmbeddedFont = Font.__registerTranspiled;
  name = '';
  __getWebFontName = (): string => `web ${this.name}`;
  __copyFrom({ name }: Font): void {
    this.name = name;
  }
}
register(Font, 'flash.text::Font');

const loadedFonts: string[] = [];
const FontManager = {
  init() {},
  loadFont({ name }: Font) {
    if (name === 'bad') throw new Error('This is no TrueType file.');
    loadedFonts.push(name);
  },
};
register(FontManager, 'flash.__native.text::FontManager');
ModuleCPP.HEAPU8 = new Uint8Array(1);

/**
 * Two underscores and 32 hexadecimal digits, the form in which catalog.ts recognises the root of a
 * movie.
 */
const hash = `__${'c'.repeat(32)}`;
/**
 * The declaration as getMeta() takes it: a list of keys with values, the source first.
 */
const source = (value: string, ...more: string[][]): { key: string; value: string }[] =>
  [['source', value], ...more].map(([key, text]) => ({ key: key!, value: text! }));

test('embedded files are prepared, and a damaged one stops nothing', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  embedLibrary({
    name: 'Gamepad',
    movie: { path: 'component/library.swf', hash, load: () => codes('CWS\0') },
    files: { 'assets/default.json': () => codes('{"a":1}'), 'broken.swf': () => codes('CWS\u0001') },
    fonts: { good: () => codes('font'), bad: () => codes('junk') },
  });
  expect([!!fragments.Gamepad, !!fragments[hash], relation.fragments['{Gamepad}/component/library.swf']]).toEqual(
    [true, true, hash], // prettier-ignore
  );
  // A file can also be entered directly as Base64, as long as this happens before construct().
  files['{late}/note.txt'] = { base64: btoa('hi') };
  await construct();
  expect([fonts['{Gamepad}/good'], loadedFonts]).toEqual([{ fontName: 'web good' }, ['good']]);
  expect(SWF.made).toEqual(['{Gamepad}/broken.swf', '{Gamepad}/component/library.swf']);
  // The movie is one object under two names, its hash and its path.
  expect(files[hash]).toBe(files['{Gamepad}/component/library.swf']);
  expect(Object.values(relation.compressed)).toContain('{Gamepad}/component/library.swf');
  // Exactly two warnings, that of the font first: one failure neither stops the others nor rejects
  // construct().
  expect(warn.mock.calls).toEqual([
    [expect.stringMatching(/^WARNING: Font "{Gamepad}\/bad" failed with error: .*no TrueType file/)],
    ['WARNING: SWF decoding "{Gamepad}/broken.swf" failed with error: bad tag'],
  ]);

  const Theme = getMeta('Embed', source('{Gamepad}/assets/default.json')) as new () => ByteArray;
  expect([String(new Theme()), new Theme() instanceof ByteArray]).toEqual(['{"a":1}', true]);
  expect(String(files['{late}/note.txt'].instance)).toBe('hi');
  expect(getMeta('Embed', source('{Gamepad}/component/library.swf', ['symbol', 'Logo']))).toBe('class 3');
  expect(getMeta('Embed', source('{Gamepad}/component/library.swf', ['symbol', 'Nobody']))).toBe(null);
  expect(warn).toHaveBeenLastCalledWith(`WARNING: Can't find symbol "Nobody" in "{Gamepad}/component/library.swf".`);
  // An unknown file, a declaration without a source and none at all give null instead of throwing.
  for (const request of [source('{Gamepad}/missing'), [], null]) expect(getMeta('Embed', request as never)).toBe(null);
  expect(getMeta('Event', source('{Gamepad}/assets/default.json'))).toBe(null);
});

test('without its game the project does not start', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // The same damage that was a mere warning above rejects construct() here, because the movie
  // bears the hash of the game.
  embedLibrary({ name: '17-Thornwatch', movie: { path: 'a.swf', hash: gameHash, load: () => codes('CWS\u0001') } });
  await expect(construct()).rejects.toThrow('bad tag');
});

test('a font declaration gives a font, whatever files there are', () => {
  // No file of this address was embedded; the `fontFamily` decides, and its value becomes the
  // name.
  const Face = getMeta('Embed', source('fonts/x.ttf', ['fontFamily', 'Gadget'])) as new () => Font;
  expect(new Face()).toMatchObject({ name: 'Gadget' });
});
