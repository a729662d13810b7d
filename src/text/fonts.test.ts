/*
 * Loads fonts from bytes and checks how they are registered, found, measured and drawn, as device
 * fonts and as fonts that a movie brings. A key string makes a `Font`; `add` registers it and
 * loads a file for it, and `face` goes from that font by its web name to the `FontInstance` that
 * measures and draws. The registry isn't emptied between the tests, so they use different names,
 * and ids depend on what was loaded before. The codec has to be ready first, since loading and
 * drawing work in its memory.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import narrow from '../../art/fonts/narrow.ttf?bytes';
import sans from '../../art/fonts/sans.ttf?bytes';
import { Matrix } from '../core/geom/Matrix';
import { gameClass } from '../kernel/class';
import { gameHash } from '../kernel/class';
import { ASM } from '../kernel/codec/ASM';
import { ASMMemOwner } from '../kernel/codec/ASMMemOwner';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { codecReady } from '../kernel/codec/start';
import { fixtures } from '../kernel/codec/testing/fixtures';
import { Movie } from '../swf/author/Movie';
import { FontAsset } from '../swf/instance/assets';
import { play } from '../swf/testing/play';
import { Font } from './Font';
import { FontInstance } from './FontInstance';
import { FontManager } from './FontManager';

beforeAll(codecReady);
beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue());

const hash = (digit: string): string => `__${digit.repeat(32)}`;
const add = (key: string, file = sans()): Font => {
  // A malformed key, or one that is taken, gives null, so `add` needs a key that is still free.
  const font = Font.__registerTranspiled(key)!;
  FontManager.loadFont(font, file);
  return font;
};
const face = (font: Font): FontInstance => FontManager._fonts[FontManager.getFontID(font.__getWebFontName())]!;

test('fonts are found by name, or by the movie that brought them', () => {
  // Ids are expected to count from 0 below, so this test has to be the first one here that adds a
  // font.
  expect(FontManager.getFontID('webfont__0')).toBe(-1);
  const device = add('device|bold::Segoe UI Bold');
  const [first, second] = ['a', 'b'].map(digit => add(`embedded|regular::${hash(digit)}|81|Myriad Pro`));
  expect([device.fontName, device.fontStyle, device.fontType]).toEqual(['Segoe UI Bold', 'bold', 'device']);
  expect([Font.enumerateFonts(), Font.enumerateFonts(true)]).toEqual([
    [first, second],
    [device, first, second],
  ]);
  expect(['Segoe UI Bold', 'Segoe UI', 'Myriad Pro'].map(name => Font.__findDeviceFont(name))).toEqual(
    [device, null, null], // prettier-ignore
  );
  // Both embedded fonts have the same name and the id 81. Without a hash the one registered first
  // is found; with a hash the id has to match as well, so 82 finds nothing.
  expect(Font.__findEmbeddedFont('Myriad Pro')).toBe(first);
  expect(Font.__findEmbeddedFont('Myriad Pro', 81, hash('b'))).toBe(second);
  expect(Font.__findEmbeddedFont('Myriad Pro', 82, hash('b'))).toBe(null);
  expect([device, first, second].map(font => FontManager.getFontID(font!.__getWebFontName()))).toEqual([0, 1, 2]);
  for (const key of ['', 'nonsense', 'device|bold::Segoe UI Bold', `embedded|regular::${hash('a')}|81|Myriad Pro`])
    expect(Font.__registerTranspiled(key)).toBe(null);

  Font.clearMemory(hash('b'));
  expect(Font.enumerateFonts()).toEqual([first]);
  expect([FontManager._fonts[2], FontManager.getFontMetrics(2, 10)]).toEqual([null, null]);
  // The slot of the cleared font stays null and its id isn't given out again: the same key gets 3,
  // not 2.
  expect(FontManager.getFontID(add(`embedded|regular::${hash('b')}|81|Myriad Pro`).__getWebFontName())).toBe(3);
});

test('a damaged font leaves nothing behind, and a sound one may take its name', () => {
  // Taken before the failures, so memory that a refused file doesn't give back shows up as a
  // difference.
  const used = ModuleCPP.heapUsageSize();
  // All three files use the same name. The second and third get as far as loading only if the
  // failure before them has given the name back.
  for (const file of [sans().slice(0, 300), new Uint8Array(0), new TextEncoder().encode('no font')])
    expect(() => add('device|regular::Cracked', file)).toThrow(`The ${file.length} bytes of the font are no TrueType`);
  expect(ModuleCPP.heapUsageSize()).toBe(used);
  expect(Font.__findDeviceFont('Cracked')).toBe(null);
  expect(face(add('device|regular::Cracked')).textHeight(10)).toBeGreaterThan(10);
});

test('measures', () => {
  const font = face(add('device|regular::Measured'));
  // At a size of `em` the widths come out in the units of the font itself.
  const { _unitsPerEm: em } = font;
  const width = (text: string, start?: int, end?: int): number => font.textWidth(em, text, start, end);
  // Kerning moves the two letters together, so the pair is narrower than both apart.
  expect(width('AV')).toBeLessThan(width('A') + width('V'));
  expect(width('xAVx', 1, 3)).toBe(width('AV'));
  // An end beyond the text counts as its end, so 1 to 99 measures the 'V' alone.
  expect(width('AV', 1, 99)).toBe(width('V'));
  expect(width('', 0, 5)).toBe(0);
  expect(font.textWidth(em / 2, 'AV')).toBe(width('AV') / 2);
  // Characters that the face lacks are as wide as its sign for them.
  expect(width('\u4e00')).toBe(width('\uffff'));
  expect(width('\u4e00')).toBeGreaterThan(0);

  const line = font.textHeight(em);
  expect(line).toBe(font.textAscent(em) + font.textDescent(em));
  const metrics = font.getFontMetrics(em);
  expect(metrics).toMatchObject({
    emBox: { y: -font._typoAscent, height: font._typoAscent + font._typoDescent },
    underlineThickness: font._cppFont.underlineThickness,
  });
  // Above the baseline is negative.
  expect(Math.sign(metrics.strikethroughOffset) + Math.sign(metrics.superscriptOffset)).toBe(-2);
  expect([metrics.underlineOffset > 0, metrics.subscriptOffset > 0]).toEqual([true, true]);
  font.setParams(7, 3);
  expect([font.textHeight(em), font.textAscent(em), font.textDescent(em)]).toEqual([10, 7, 3]);
  // The new ascent and descent change the height of a line, 7 + 3 = 10, but not these metrics,
  // whose box is built from the typographic values.
  expect(font.getFontMetrics(em)).toEqual(metrics);
});

test('a face without a no-break space has its space', () => {
  const font = face(add('device|regular::Small', fixtures['sans.ttf']));
  expect(font.loadGlyph(160)._found).toBe(false);
  // The same glyph object comes back for 160 as for 32, not merely one that looks alike.
  expect(font.getGlyph(160)).toBe(font.getGlyph(32));
});

test('draws a glyph with an empty border', () => {
  const font = face(add('device|regular::Drawn'));
  const glyph = font.getGlyph('I'.charCodeAt(0));
  const form = font.getNewGlyphTransform(glyph, font.getScale(20), new Matrix());
  const size = form._width * form._height * 4;
  // This memory has to be given back with `freeBuffer`. The rows are turned into booleans before
  // that, because `subarray` only views the heap and copies nothing.
  const buffer = ASM.getBuffer(size, ASMMemOwner.OWNER_FONT);
  const picture = font.renderGlyphToCppBuffer(buffer, size, glyph, form);
  const rows = Array.from({ length: form._height }, (_, y) => {
    const row = ModuleCPP.HEAPU8.subarray(picture + y * form._width * 4, picture + (y + 1) * form._width * 4);
    // Of the four bytes of a pixel the last is its alpha; one that isn't 0 means the row has ink.
    return row.filter((_value, i) => i % 4 === 3).some(alpha => alpha > 0);
  });
  ASM.freeBuffer(buffer);
  // Two empty rows lie above and below the glyph. An 'I' has ink in every row between them, so the
  // border can be told exactly.
  expect(rows).toEqual([false, false, ...Array(form._height - 4).fill(true), false, false]);
});

test("a movie's fonts get their style and the height of their lines, whichever comes first", () => {
  class Headline extends FontAsset {
    static {
      gameClass(this, 'test::Headline');
    }
  }
  const movie = new Movie({ width: 100, height: 100, frameRate: 21 });
  const early = movie.font(sans(), { name: 'Early', isBold: true });
  const late = movie.font(narrow(), { name: 'Late', isItalic: true });
  const lost = movie.font(sans(), { name: 'Lost' });
  movie.link('test::Headline', late);
  // Both keys say 'regular', so the bold and italic styles expected below can only come from the
  // movie.
  const key = (id: uint, name: string): string => `embedded|regular::${gameHash}|${id}|${name}`;
  const fonts = [add(key(early.id, 'Early'))];
  // This font is loaded before the movie plays. The wrong height of 1 and 1 shows afterwards
  // whether playing has put the face's own values in.
  face(fonts[0]!).setParams(1, 1);
  play(movie);
  // The other order: the movie has already played when this font is loaded.
  fonts.push(add(key(late.id, 'Late'), narrow()));
  expect(fonts.map(({ fontStyle }) => fontStyle)).toEqual(['bold', 'italic']);
  for (const font of fonts) {
    const { _usWinAscent, _usWinDescent, _cppFont } = face(font);
    expect([_usWinAscent, _usWinDescent]).toEqual([_cppFont.usWinAscent, _cppFont.usWinDescent]);
  }
  const headline = new Headline();
  expect([String(headline), headline.fontName, headline.__getWebFontName()]).toEqual(
    ['[object FontAsset]', 'Late', fonts[1]!.__getWebFontName()], // prettier-ignore
  );
  const unbound = new FontAsset();
  unbound.constructFromTag(lost.tag);
  // The movie has this font's tag, but no font was registered for it with `add`, so the asset has
  // no name.
  expect(unbound.fontName).toBe(null);
});
