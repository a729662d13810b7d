/*
 * Runs the preparation of embedded fonts and movies, then the asset lookup through `getMeta`, with
 * movie decoding and font loading mocked. What `embedLibrary` registers goes into the module-level
 * tables of `movies/embedded`, which are not cleared between tests. The first test therefore
 * registers its library, awaits `construct`, and only then asks for assets. The mocked movie
 * functions share `made` and `broken`: creation records the url and sorts out the damaged movies,
 * and preparation later reports the outcome.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { gameHash } from '../kernel/class';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { getMimeType } from '../kernel/mimeType';
import { embedLibrary, files, fonts, fragments, relation } from '../movies/embedded';
import type { SWFErrorEvent } from '../swf/events/SWFErrorEvent';
import { SWF } from '../swf/SWF';
import type { Font } from '../text/Font';
import { FontManager } from '../text/FontManager';
import { getMeta } from './embed';
import { construct } from './prepare';

const codes = (text: string): Uint8Array<ArrayBuffer> => new TextEncoder().encode(text);

// The two XML rows with a byte order mark differ only in their comment: a `>` inside it makes the
// type fall back to `application/octet-stream`.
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
  // Signatures with high bytes stand as number lists, because a character such as 0xff would
  // become two bytes in UTF-8.
  expect(getMimeType(typeof data === 'string' ? codes(data) : Uint8Array.from(data))).toBe(type);
});

/** Movies end well unless their fourth byte says otherwise. */
const made: (string | null)[] = [];
/**
 * Filled when a movie is created and read when it is prepared, so the outcome follows the movie
 * object and not the order of calls.
 */
const broken = new Set<SWF>();
const loadedFonts: (string | null)[] = [];
beforeEach(() => {
  vi.spyOn(SWF, 'createInstance').mockImplementation((bytes, url) => {
    made.push(url);
    const movie = {
      bytes: { hash: '' },
      getSWFAsset: () => null,
      // Only `Logo` resolves, to tag 3, which the next function turns into `class 3`. Other names
      // take the path of a missing symbol.
      getSWFSymbol: (name: string) => (name === 'Logo' ? { tagId: 3 } : null),
      getDisplayObjectConstructorPublicAPI: (id: uint) => `class ${id}`,
    } as unknown as SWF;
    if (bytes.__data()[3] === 1) broken.add(movie);
    return movie;
  });
  vi.spyOn(SWF, 'prepareInstance').mockImplementation((movie, done, failed) => {
    // The outcome comes in a later task, so `construct` passes only if it really waits for its
    // decodes.
    setTimeout(() => (broken.has(movie) ? failed({ reason: 'bad tag' } as SWFErrorEvent) : done()));
  });

  vi.spyOn(FontManager, 'init').mockReturnValue();
  vi.spyOn(FontManager, 'loadFont').mockImplementation(({ fontName }) => {
    // Thrown before the push, so `loadedFonts` holds successes only.
    if (fontName === 'bad') throw new Error('This is no TrueType file.');
    loadedFonts.push(fontName);
  });
});
// `construct` registers fonts only while this heap has a length other than 0.
ModuleCPP.HEAPU8 = new Uint8Array(1);

const hash = `__${'c'.repeat(32)}`;
/**
 * The source pair comes first, then further pairs: `source('a', ['symbol', 'Logo'])` gives two key
 * and value objects.
 */
const source = (value: string, ...more: string[][]): { key: string; value: string }[] =>
  [['source', value], ...more].map(([key, text]) => ({ key: key!, value: text! }));

test('embedded files are prepared, and a damaged one stops nothing', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  embedLibrary({
    name: 'Gamepad',
    movie: { path: 'component/library.swf', hash, load: () => codes('CWS\0') },
    files: { 'assets/default.json': () => codes('{"a":1}'), 'broken.swf': () => codes('CWS\u0001') },
    fonts: { 'embedded|regular::good': () => codes('font'), 'embedded|regular::bad': () => codes('junk') },
  });
  expect([!!fragments.Gamepad, !!fragments[hash], relation.fragments['{Gamepad}/component/library.swf']]).toEqual(
    [true, true, hash], // prettier-ignore
  );
  // Content given as base64 instead of a `load` function, the other form that an entry may have.
  files['{late}/note.txt'] = { base64: btoa('hi') };
  await construct();
  expect([fonts['{Gamepad}/embedded|regular::good'], loadedFonts]).toEqual([{ fontName: 'webfont__0' }, ['good']]);
  // The library movie stands under its path and its hash but is created once, because its content
  // is gone after the first key.
  expect(made).toEqual(['{Gamepad}/broken.swf', '{Gamepad}/component/library.swf']);
  expect(files[hash]).toBe(files['{Gamepad}/component/library.swf']);
  expect(Object.values(relation.compressed)).toContain('{Gamepad}/component/library.swf');
  // The font warning comes first: fonts are registered before any file is decoded, and the movie
  // fails only after a timeout.
  expect(warn.mock.calls).toEqual([
    [expect.stringMatching(/^WARNING: Font "{Gamepad}\/embedded\|regular::bad" failed with error: .*no TrueType file/)],
    ['WARNING: SWF decoding "{Gamepad}/broken.swf" failed with error: bad tag'],
  ]);

  const Theme = getMeta('Embed', source('{Gamepad}/assets/default.json')) as new () => ByteArray;
  expect([String(new Theme()), new Theme() instanceof ByteArray]).toEqual(['{"a":1}', true]);
  expect(String(files['{late}/note.txt'].instance)).toBe('hi');
  expect(getMeta('Embed', source('{Gamepad}/component/library.swf', ['symbol', 'Logo']))).toBe('class 3');
  // An unknown symbol gives null and a warning, whereas the requests further down, for a missing
  // file or with no source, are only checked for null.
  expect(getMeta('Embed', source('{Gamepad}/component/library.swf', ['symbol', 'Nobody']))).toBe(null);
  expect(warn).toHaveBeenLastCalledWith(`WARNING: Can't find symbol "Nobody" in "{Gamepad}/component/library.swf".`);
  for (const request of [source('{Gamepad}/missing'), [], null]) expect(getMeta('Embed', request as never)).toBe(null);
  expect(getMeta('Event', source('{Gamepad}/assets/default.json'))).toBe(null);
});

test('without its game the project does not start', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // The movie is registered under `gameHash` and its fourth byte is 1, so its failure rejects the
  // whole preparation instead of ending as a warning.
  embedLibrary({ name: '17-Thornwatch', movie: { path: 'a.swf', hash: gameHash, load: () => codes('CWS\u0001') } });
  await expect(construct()).rejects.toThrow('bad tag');
});

test('a font declaration gives a font, whatever files there are', () => {
  // No file is registered here under this source; the `fontFamily` pair is enough to get a font
  // class.
  const Face = getMeta('Embed', source('fonts/x.ttf', ['fontFamily', 'good'])) as new () => Font;
  expect(new Face()).toMatchObject({ fontName: 'good', fontType: 'embedded' });
});
