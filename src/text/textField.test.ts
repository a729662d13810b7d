/*
 * Checks how a text field keeps the formats of its parts while code, the player or HTML change the
 * text. `parts` runs the layout and lists each piece of text with chosen properties of its format,
 * which most tests compare. Formats pass from the defaults through ranges, tags and style sheets,
 * each changing only what it names. The later tests put HTML in, read it back, and check when it
 * is parsed anew.
 */
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import merry from '../../art/fonts/merry.ttf?bytes';
import sans from '../../art/fonts/sans.ttf?bytes';
import { Font } from './Font';
import { StyleSheet } from './StyleSheet';
import { addFont, loadDeviceFonts } from './testing/fonts';
import { format } from './testing/format';
import { TextField } from './TextField';
import { TextFormat } from './TextFormat';

/**
 * Tells apart embedded faces that have the same name. The faces registered at the start share it,
 * and a later test adds one with another.
 */
const hash = `__${'c'.repeat(32)}`;

// The device's fonts come first because loading them waits for the codec, which `addFont` needs
// but doesn't wait for.
beforeAll(async () => {
  await loadDeviceFonts();
  addFont(`embedded|regular::${hash}|7|Body`, sans());
  addFont(`embedded|regular::${hash}|9|Title`, merry());
});

let field: TextField;
beforeEach(() => void (field = new TextField()));

/** The parts of the text with what their formats have in these fields. */
const parts = (...fields: (keyof TextFormat)[]): unknown[] => {
  field.__format();
  // Empty runs are left out, as they would add rows without text. A part that goes over several
  // lines gives a row for each.
  return field._lines.flatMap(({ _ranges }) =>
    _ranges
      .filter(({ _start, _end }) => _start < _end)
      .map(run => [field.text.slice(run._start, run._end), ...fields.map(name => run._format[name])]),
  );
};

describe('formats', () => {
  test('leave open what nobody has said, and become complete', () => {
    const made = new TextFormat('Body', 0.5, 0);
    // Nothing is corrected yet: the size stays at 0.5. A color of 0 counts as unsaid, so `_color`
    // is null while `color` answers 0.
    expect([made.font, made.size, made._color, made.color, made.bold, made.letterSpacing]).toEqual(
      ['Body', 0.5, null, 0, null, 0], // prettier-ignore
    );
    // Completing fills each gap with a default and raises the size to 1. The color now carries
    // full opacity in its top byte, which `color` leaves out.
    expect(made.__validate()).toMatchObject({ _size: 1, _color: 0xff000000, _align: 'left', _bold: false, _url: '' });
    expect(new TextFormat().__validate().font).toBe('Segoe UI');
    expect(new TextFormat(null, null, 0x123456)).toMatchObject({ _color: 0xff123456, color: 0x123456 });
    expect(() => (made.tabStops = 5 as never)).toThrow('cannot convert 5 to Array');
  });

  // A font that nobody has falls back to the device's family, in the style asked for. The full
  // name of a face wins over the flags: "Segoe UI Italic" stays italic and doesn't become bold.
  test.each([
    [{}, 'Segoe UI Regular'],
    [{ font: 'Nobody', bold: true }, 'Segoe UI Bold'],
    [{ font: 'Segoe UI Italic', bold: true }, 'Segoe UI Italic'],
    [{ bold: true, italic: true }, 'Segoe UI Bold Italic'],
  ])('%j finds a face of the device', (values, name) => {
    expect(format(values).__getCssFontName()).toBe(Font.__findDeviceFont(name)!.__getWebFontName());
  });

  test('look for their face again after every change, whichever way it comes', () => {
    // With embedded fonts there is no falling back to the device: a name that isn't found can't be
    // drawn and has the id -1.
    const made = format({ font: 'Nobody' }).__setEmbedFonts(true);
    expect([made.__isDrawable(), made.__fontID()]).toEqual([false, -1]);
    const face = (name: string): string | null => Font.__findEmbeddedFont(name)!.__getWebFontName();
    made.font = 'Body';
    expect(made.__getCssFontName()).toBe(face('Body'));
    // This copies the private field and so goes past the setter of `font`. A face remembered from
    // "Body" has to be dropped here as well.
    TextFormat.__assign(made, format({ _font: 'Title' }));
    expect(made.__getCssFontName()).toBe(face('Title'));
    // The device has no "Title", so the regular face of its family is taken.
    expect(made.__setEmbedFonts(false).__getCssFontName()).toBe(
      Font.__findDeviceFont('Segoe UI Regular')!._webFontName,
    );
  });
});

describe('formats of parts', () => {
  beforeEach(() => void (field.text = 'abcd'));

  test('change what they hold, and split those that are there', () => {
    field.setTextFormat(format({ size: 20 }));
    field.setTextFormat(format({ bold: true }), 1, 2);
    expect(parts('size', 'bold')).toEqual([
      ['a', 20, false],
      ['b', 20, true],
      ['cd', 20, false],
    ]);
    // The range covers two parts and half of a third. The size changes in all of them, "b" stays
    // bold, and "cd" is split at 3.
    field.setTextFormat(format({ size: 8 }), 0, 3);
    expect(parts('size', 'bold')).toEqual([
      ['a', 8, false],
      ['b', 8, true],
      ['c', 8, false],
      ['d', 20, false],
    ]);
    // Formatting the whole text leaves the default alone, which still is 12.
    expect(field.defaultTextFormat.size).toBe(12);
    expect(() => field.setTextFormat(null!)).toThrow('Parameter format must be non-null.');
  });

  test('fill gaps between others', () => {
    field.setTextFormat(format({ bold: true }), 1, 2);
    // Only "b" has a format of its own so far. The new one must also reach "a" and "cd" on either
    // side of it, and leave "b" bold.
    field.setTextFormat(format({ size: 20 }));
    expect(parts('size', 'bold')).toEqual([
      ['a', 20, false],
      ['b', 20, true],
      ['cd', 20, false],
    ]);
  });

  test('read back what all have in common with the default', () => {
    field.setTextFormat(format({ size: 20 }), 0, 2);
    // A property that differs within the range reads as null: the whole text has sizes 20 and 12.
    // From 2 on there is only 12, and the font is the same throughout.
    expect([field.getTextFormat().size, field.getTextFormat(2).size, field.getTextFormat().font]).toEqual(
      [null, 12, 'Segoe UI'], // prettier-ignore
    );
    // Without any text there is nothing in common, not even the defaults, and the format is blank.
    field.text = '';
    expect(field.getTextFormat()).toEqual(new TextFormat());
  });

  test('follow what the player writes', () => {
    field.setTextFormat(format({ bold: true }), 1, 3);
    const write = (text: string, caret: int): void => {
      // This is the caret in the old text. It is needed because the new text alone doesn't tell
      // where something was written: in "xabcccd" the added letters could stand before or behind
      // the old "c".
      field._caretIndex = caret;
      field.__setText(text, 1);
    };
    write('xabcd', 0);
    // At the very start there is no character before the caret, so "x" takes the format of the "a"
    // behind it.
    expect(parts('bold')).toEqual([['xa', false], ['bc', true], ['d', false]]); // prettier-ignore
    write('xabcccd', 4);
    // What is written at 4 follows the bold "c" before it and not the plain "d" behind.
    expect(parts('bold')).toEqual([['xa', false], ['bccc', true], ['d', false]]); // prettier-ignore
    write('xad', 6);
    // Taking out 2 to 6 removes the bold part completely, and the plain ones on both sides join
    // into one.
    expect(parts('bold')).toEqual([['xad', false]]);
    field.setTextFormat(format({ italic: true }));
    write('xad!', 3);
    expect(parts('italic')).toEqual([['xad!', true]]);
  });

  // The new text takes the format of the character before it, so "X" behind the bold "a" is bold.
  // Indices past the end are brought back to it: 50 to 99 replaces nothing and appends. A begin
  // behind the end throws.
  test.each([
    [1, 3, 'aX', 'd'],
    [3, 99, 'a', 'bcX'],
    [50, 99, 'a', 'bcdX'],
  ])('follow what code writes in place of %i to %i', (begin, end, bold, rest) => {
    field.setTextFormat(format({ bold: true }), 0, 1);
    field.replaceText(begin, end, 'X');
    expect(parts('bold')).toEqual([[bold, true], [rest, false]]); // prettier-ignore
    expect(() => field.replaceText(2, 1, 'X')).toThrow('The supplied index is out of bounds.');
  });

  test('what code appends keeps the default format of then', () => {
    for (const size of [10, 20, 30]) {
      field.defaultTextFormat = format({ size });
      field.appendText(`${size}`);
    }
    // "abcd" never got a format of its own and follows each new default up to 30. The appended
    // parts were fixed at the default of their moment.
    expect(parts('size')).toEqual([['abcd', 30], ['10', 10], ['20', 20], ['30', 30]]); // prettier-ignore
  });
});

describe('HTML text', () => {
  beforeEach(() => void (field.multiline = true));

  // Entities are decoded once, so "&amp;lt;" shows "&lt;" and not "<". A paragraph breaks the line
  // only when something follows it, and a list item brings its own break, spaces and bullet. A "<"
  // that begins no tag is dropped.
  test.each([
    ['12:30\t5', '12:30\t5'],
    ['1 < 2', '1  2'],
    ['&amp;lt;&lt;b&gt;&quot;&apos;&nbsp;', '&lt;<b>"\'\u00a0'],
    ['a<br>b<BR/>c\nd', 'a\nb\nc\nd'],
    ['<p>a</p><p>b</p>', 'a\nb'],
    ['a<ul><li>b</li></ul>', 'a\n      \u2022     b'],
    ['a<b', 'ab'],
    ['<b></b>', ''],
  ])('%j shows %j', (html, text) => {
    field.htmlText = html;
    expect(field.text).toBe(text);
    // As long as nothing has changed the text, the source comes back exactly as it was set.
    expect(field.htmlText).toBe(html);
  });

  test('in one line, only breaks of the source are kept', () => {
    field.multiline = false;
    field.htmlText = '<p>a</p><p>b<br>c</p>\n<li>d</li>';
    // Paragraphs, "br" and list items break nothing here, and the item has no bullet. The "\n" of
    // the source remains.
    expect(field.text).toBe('abc\nd');
    // Condensing takes away the break of the source too. It is set before the HTML, which is
    // parsed under it.
    field.condenseWhite = true;
    field.htmlText = '<p>a</p>\n<p>b</p>';
    expect(field.text).toBe('ab');
  });

  test('tags format their texts', () => {
    field.defaultTextFormat = format({ size: 20 });
    field.htmlText =
      'a<font size="+2" color="#ff0000" face=\'Body\'>b<font size="10">c</font></font>' +
      '<p align="CENTER"><textformat blockindent="1" indent="2" leading="3" leftmargin="4" letterspacing="5">d</textformat></p>' +
      '<a href="event:x&amp;y&gt;z"><b><i><u>e</u></i></b></a><font size="big" color="red">f</font>';
    // A size with a sign is relative, 20 + 2 = 22, and one without is absolute. The inner tag
    // keeps the color and face of the outer one, and "f" shows that closed tags leave nothing
    // behind. "big" and "red" aren't understood, so size and color stay as they were.
    expect(parts('size', 'color', 'font', 'align')).toEqual([
      ['a', 20, 0, 'Segoe UI', 'left'],
      ['b', 22, 0xff0000, 'Body', 'left'],
      ['c', 10, 0xff0000, 'Body', 'left'],
      ['d', 20, 0, 'Segoe UI', 'center'],
      ['e', 20, 0, 'Segoe UI', 'left'],
      ['f', 20, 0, 'Segoe UI', 'left'],
    ]);
    // The address of a link is decoded like text: "&amp;" and "&gt;" have become single
    // characters.
    expect(parts('url', 'bold', 'italic', 'underline').slice(-2)).toEqual([
      ['e', 'event:x&y>z', true, true, true],
      ['f', '', false, false, false],
    ]);
    expect(field.__getTextFormatOfChar(3)).toMatchObject({ indent: 2, leading: 3, leftMargin: 4, letterSpacing: 5 });
  });

  test('a closing tag that fits nothing is reported, and its text lost', () => {
    const log = vi.spyOn(console, 'log').mockReturnValue();
    // The "b" behind the wrong tag is lost with it. The bold tag stays open until its own end, so
    // "c" is plain again.
    field.htmlText = '<b>a</i>b</b>c';
    expect(parts('bold')).toEqual([['a', true], ['c', false]]); // prettier-ignore
    expect(log).toHaveBeenCalledExactlyOnceWith('Invalid HTML, unexpected closing tag ignored: i');
  });

  test.each([
    ['plain', () => (field.text = `a<b & "c" 'd' &lt; <p>`)],
    [
      'formatted',
      () => {
        field.text = '<one> & "two"\n\nthree 4\nfive';
        field.setTextFormat(format({ bold: true, underline: true, _url: `event:"<'&>"` }), 2, 5);
        field.setTextFormat(format({ align: 'right', size: 9, color: 0xff, leftMargin: 8, leading: 2 }), 15, 22);
      },
    ],
    ['written', () => ((field.htmlText = 'a <i>b</i>'), field.__setText('a <bc', 1))],
  ])('a %s text goes round', (_, fill) => {
    fill();
    field.wordWrap = true;
    field.width = 60;
    const look = () => parts('bold', 'italic', 'underline', 'align', 'size', 'color', 'leftMargin', 'leading');
    // All three are read before the field is emptied. Only the HTML goes back in, so whatever
    // matches afterwards must have been written in it.
    const [text, html, before] = [field.text, field.htmlText, look()];
    field.text = '';
    field.htmlText = html;
    expect(field.text).toBe(text);
    expect(look()).toEqual(before);
  });

  test('plain text is written in one element', () => {
    // Every attribute is written, even one at its default, and the color in hexadecimal without
    // leading zeros.
    field.textColor = 0xff;
    field.text = 'a';
    expect(field.htmlText).toBe(
      '<P ALIGN="left"><FONT FACE="Segoe UI" SIZE="12" COLOR="#ff" LETTERSPACING="0" KERNING="0">a</FONT></P>',
    );
  });

  test('a face that it names is taken from the movie of the field', () => {
    addFont(`embedded|regular::__${'d'.repeat(32)}|7|Title`, sans());
    // There are now two faces "Title" with the number 7, apart from the one with 9. Number and
    // hash together single out the one that belongs with "Body".
    addFont(`embedded|regular::${hash}|7|Title`, merry());
    field.embedFonts = true;
    // The default holds the face itself and not its name, which tells the field where to look for
    // the names in the HTML.
    field.__setDefaultTextFormat(format({ _font: Font.__findEmbeddedFont('Body') }).__validate());
    field.htmlText = 'a<font face="Title">b</font><font face="Nobody">c</font>';
    expect(parts('_font')).toEqual([
      ['a', Font.__findEmbeddedFont('Body')],
      ['b', Font.__findEmbeddedFont('Title', 7, hash)],
      ['c', 'Nobody'],
    ]);
    // "Nobody" stays a mere name. With embedded fonts no other face stands in for it, so its run
    // has no width.
    expect(field._lines[0]!._ranges.map(({ _width }) => _width > 0)).toEqual([true, true, false]);
  });

  test('the same text again costs no layout', () => {
    field.htmlText = 'a<b>b</b>';
    field.__format();
    const { _lines } = field;
    field.htmlText = 'a<b>b</b>';
    field.__format();
    // Compares the array itself: a new layout would have put another in its place.
    expect(field._lines).toBe(_lines);
    // A new default makes the same HTML count as new, since sizes that it doesn't name come from
    // there.
    field.defaultTextFormat = format({ size: 30 });
    field.htmlText = 'a<b>b</b>';
    expect(parts('size')).toEqual([['a', 30], ['b', 30]]); // prettier-ignore
  });
});

test('style sheets format tags, also those of their own', () => {
  const sheet = new StyleSheet();
  sheet.parseCSS('Name { color: #ff0000; font-weight: bold } /* a */ p { text-align: center; font-size: 14px }');
  sheet.setStyle('big', { fontSize: 30, letterSpacing: '1.5', fontFamily: 'Body' });
  // "__proto__" has to be kept like any other name and must not change the object that holds the
  // styles.
  sheet.setStyle('__proto__', null);
  // Names are in lower case and in the order in which they were added, whether parsed or set.
  expect(sheet.styleNames).toEqual(['name', 'p', 'big', '__proto__']);
  const copy = sheet.getStyle('NAME')!;
  expect(copy).toEqual({ color: '#ff0000', 'font-weight': 'bold' });
  // Each call hands out a copy, so writing into it doesn't reach the sheet.
  copy['color'] = '';
  expect(sheet.getStyle('name')!['color']).toBe('#ff0000');
  // Names that every object inherits, such as "toString", aren't styles.
  expect([sheet.getStyle('nobody'), sheet.getStyle('toString'), sheet.transform(null)]).toEqual([null, null, null]);
  // Names are understood with hyphens and in camel case. A size of 0 counts as unsaid, and a color
  // that isn't written with "#" becomes black.
  expect(sheet.transform({ 'font-size': '0px', textDecoration: 'underline', color: 'red' })).toMatchObject({
    size: null,
    underline: true,
    _color: 0xff000000,
  });

  field.multiline = true;
  field.styleSheet = sheet;
  field.htmlText = '<p><name>a</name>b<big>c</big></p>';
  // Own tags add to the style of the paragraph around them: "a" keeps its size of 14 and is
  // centered. "c" replaces the size by 30, and its spacing has become a number out of a string.
  expect(parts('bold', 'color', 'size', 'align', 'letterSpacing')).toEqual([
    ['a', true, 0xff0000, 14, 'center', 0],
    ['b', false, 0, 14, 'center', 0],
    ['c', false, 0, 30, 'center', 1.5],
  ]);
  expect(field.text).toBe('a\nbc');
  sheet.clear();
  expect(sheet.styleNames).toEqual([]);
});
