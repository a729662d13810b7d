/*
 * Builds small movies with the authoring helper, plays them, and checks what a text field takes
 * from its tag: settings, look, font and first text. Several tests go through place(), which puts
 * the field in the second frame, so that the root can be prepared before the field is built. The
 * font tests first register files under the keys that the movie gives for gameHash, or leave them
 * out to see what the field falls back on. The device's fonts are loaded once for all tests.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import merry from '../../../art/fonts/merry.ttf?bytes';
import type { LoaderInfo } from '../../display/loading/LoaderInfo';
import { gameClass, gameHash, type Class } from '../../kernel/class';
import { Font } from '../../text/Font';
import { FontManager } from '../../text/FontManager';
import { addFont, loadDeviceFonts } from '../../text/testing/fonts';
import { defineEditText, type FieldOptions } from '../author/texts';
import { Movie } from '../author/Movie';
import { HAS_FONT_CLASS, type TagDefineEditText } from '../tags/TagDefineText';
import { play } from '../testing/play';
import { DynamicText } from './DynamicText';
import { FontAsset } from './assets';

beforeAll(loadDeviceFonts);
// The void matters: Vitest takes a function returned from this hook for a cleanup and would call
// it, and a spy is a function.
beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue());

const makeMovie = (): Movie => new Movie({ width: 100, height: 100, frameRate: 21 });

/** The text field as a loaded movie places it. */
function place(options: Partial<FieldOptions>, movie = makeMovie()): DynamicText {
  const label = movie.textField({ width: 104, height: 24, ...options });
  movie.stage.frame().place(label, { x: 10, y: 20, name: 'field' });
  const { root, pass } = play(movie);
  // The field is placed in the second frame, so pass() builds it, when the root already has a
  // loader info. Without one, __findFont would accept any embedded font of the same name, whatever
  // movie it belongs to.
  root.__internal._loaderInfo = {} as LoaderInfo;
  pass();
  return (root as unknown as { field: DynamicText }).field;
}

test('a field has its settings, its look and its first text from the movie', () => {
  const movie = makeMovie();
  const font = movie.font(merry(), { name: 'Anything' });
  const look = { font, size: 14, color: 0x336699, align: 'center', leading: -1.5, hasBorder: true } as const;
  const field = place({ text: 'a<b', ...look }, movie);
  expect(field).toBeInstanceOf(DynamicText);
  expect(field).toMatchObject({
    x: 10,
    y: 20,
    width: 104,
    height: 24,
    text: 'a<b',
    type: 'dynamic',
    selectable: false,
  });
  expect(field).toMatchObject({ wordWrap: false, multiline: false, autoSize: 'none', border: true, background: true });
  // The leading of -1.5 pixels is -30 twips in the tag, and pixels() truncates towards zero, which
  // gives -1 and not -2.
  expect(field.defaultTextFormat).toMatchObject({ _size: 14, _color: 0xff336699, _align: 'center', _leading: -1 });
  expect(field.defaultTextFormat.__isDrawable()).toBe(true);

  const input = place({ isInput: true, maxLength: 5, isPassword: true, isAutoSize: true, wrapsWords: true });
  expect(input).toMatchObject({ type: 'input', maxChars: 5, displayAsPassword: true, selectable: true, text: '' });
  expect(input).toMatchObject({ wordWrap: true, autoSize: 'left', border: false, background: false });

  // The field has no font, so __formatAs leaves the size at the default of 12. The 20 comes from
  // the markup and holds for its characters alone.
  const html = place({ isHTML: true, isMultiline: true, text: '<p align="right"><font size="20">a</font></p>' });
  expect([html.text, html.__getTextFormatOfChar(0).size, html.defaultTextFormat.size]).toEqual(['a', 20, 12]);
});

test('a field draws with the face that the application has for its font in this movie', () => {
  const movie = makeMovie();
  const font = movie.font(merry(), { name: 'Two Words' });
  // A rival with the same name and font id but another hash. The field must pass it over for the
  // one under gameHash.
  addFont(`embedded|regular::__${'e'.repeat(32)}|${font.id}|Two Words`, merry());
  for (const [key, file] of Object.entries(movie.fontFiles(gameHash))) addFont(key, file);
  const field = place({ font, text: 'a', size: 20 }, movie);
  expect(field.embedFonts).toBe(true);
  expect(field.defaultTextFormat._font).toBe(Font.__findEmbeddedFont('Two Words', font.id, gameHash));
  // Lines are as high as the file says: the movie's measures are in its units.
  addFont('device|regular::Same File', merry());
  // The same bytes are registered once more as a device font, which gives a way to the parsed file
  // by its id. Its height at size 20 is what the field must report.
  const file = FontManager._fonts[FontManager.getFontID(Font.__findDeviceFont('Same File')!.__getWebFontName())]!;
  expect(field.textHeight).toBe(file.textHeight(20));
});

class Lettering extends FontAsset {
  static {
    gameClass(this, 'test::Lettering');
  }
}
/**
 * Counts its constructions. It is no Font, so __makeFont must turn it down before calling new.
 */
class Trap {
  static readonly sprung = vi.fn();
  constructor() {
    Trap.sprung();
  }
}

test('a font may come from a class, and no other class is constructed for it', () => {
  const movie = makeMovie();
  const font = movie.font(merry(), { name: 'Lettering', id: 50 });
  movie.link('test.Lettering', font);
  for (const [key, file] of Object.entries(movie.fontFiles(gameHash))) addFont(key, file);
  const { swf } = play(movie);
  const classes = new Map<string, Class>([
    ['test.Lettering', Lettering],
    ['test.Trap', Trap],
  ]);
  vi.spyOn(swf, 'getSWFClass').mockImplementation(name => classes.get(name) ?? null);
  const make = (fontClass: string): DynamicText => {
    const tag = Object.assign(defineEditText(99, { width: 9, height: 9 }), { fontClass, root: swf });
    // With this bit alone, and no font id, __findFont goes straight to the class, and its name
    // stays null.
    tag.flags2 |= HAS_FONT_CLASS;
    return new (DynamicText as new (tag: TagDefineEditText) => DynamicText)(tag);
  };
  const field = make('test.Lettering');
  expect([field.embedFonts, field.defaultTextFormat._font]).toEqual([true, expect.any(Lettering)]);
  expect(field.defaultTextFormat.font).toBe('Lettering');
  expect([make('test.Trap').embedFonts, make('nobody').embedFonts]).toEqual([false, false]);
  expect(Trap.sprung).not.toHaveBeenCalled();
});

test('a font that the application lacks gives way to one of the device, and the log tells where a file for it belongs', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const movie = makeMovie();
  const font = movie.font(merry(), { name: 'Lost', isBold: true });
  // A second user of the missing font in the same movie: the warning must still come only once.
  movie.stage.place(movie.text('a', { font }));
  const field = place({ font, text: 'a' }, movie);
  expect([field.embedFonts, field.defaultTextFormat.font, field.textWidth > 0]).toEqual([false, 'Lost', true]);
  const [key] = Object.keys(movie.fontFiles(gameHash));
  expect(warn).toHaveBeenCalledOnce();
  for (const part of [`fragments/${gameHash}.js`, JSON.stringify(key)]) expect(warn.mock.calls[0]![0]).toContain(part);
});

test('a field that comes back begins with its first text, and is the same object', () => {
  const movie = makeMovie();
  const label = movie.textField({ width: 50, height: 20, text: 'first', isInput: true });
  movie.stage.frame();
  const placed = movie.stage.place(label, { name: 'field' });
  movie.stage.frame();
  placed.remove();
  movie.stage.frame();
  const { root, pass } = play(movie);
  pass();
  const { field } = root as unknown as { field: DynamicText };
  field.htmlText = '<b>second</b>';
  field.type = 'dynamic';
  field.width = 99;
  pass(2);
  expect(field.parent).toBe(null);
  // The field was removed in the third frame, and the movie then begins again. The loop has an
  // upper bound, so a field that stays away fails the test and does not hang it.
  for (let i = 0; i < 5 && !field.parent; i++) pass();
  expect([field.parent, field.text, field.type, field.width]).toEqual([root, 'first', 'input', 50]);
  expect(field.getTextFormat().bold).toBe(false);
});
