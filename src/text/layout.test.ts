/*
 * Checks how a text field cuts its text into lines, places them, sizes itself and scrolls. A new
 * field is made before each test, and the expected places are mostly worked out from widths and
 * heights that FontManager measures with the default format of the field. Tests that look into
 * `_lines` call `__format` first, directly or through `lines`; the public getters are read without
 * it. Most horizontal sums contain a gutter of 2 on either side, which is where the 2, 4 and 196
 * come from.
 */
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { FontManager } from './FontManager';
import { loadDeviceFonts } from './testing/fonts';
import { format } from './testing/format';
import { TextField } from './TextField';

// The faces load asynchronously, and every width below is measured with them, so the hook hands
// its promise to the runner, which waits for it.
beforeAll(loadDeviceFonts);

let field: TextField;
beforeEach(() => void (field = new TextField()));

/** The laid-out lines, each with "|" between its runs. */
const lines = (): string[] => {
  // Changes of text, width or format reach `_lines` through the layout, so it has to run before
  // they are read.
  field.__format();
  // The runs hold places in the whole text, with the end left out. An empty run gives an empty
  // string: "|two" is an empty run before "two", and "ab|" one behind "ab".
  return field._lines.map(({ _ranges }) => _ranges.map(run => field.text.slice(run._start, run._end)).join('|'));
};
/**
 * Measures with the default format alone, so the result fits only texts whose parts have no other
 * size, face or spacing.
 */
const widthOf = (text: string): number => FontManager.textWidth(field.defaultTextFormat, text, 0, text.length);
/** Room for a text, and not for more. */
const fit = (text: string): void => void (field.width = widthOf(text) + 4.01);

describe('lines', () => {
  // A line break belongs to no run. One at the end still opens an empty last line, and an empty
  // text has one empty line rather than none. "\r" and "\n" each break by themselves, so the pair
  // leaves an empty line between "a" and "b".
  test.each([
    ['', ['']],
    ['ab\n', ['ab', '']],
    ['a\r\nb', ['a', '', 'b']],
    ['\n\na', ['', '', 'a']],
    [' a  b ', [' a  b ']],
  ])('%j', (text, expected) => {
    field.text = text;
    expect(lines()).toEqual(expected);
  });

  // White space at the end of a line needs no room: "one two " stays whole where only "one two"
  // fits. A no-break space holds its words together. A word is cut only when it is too long for a
  // line of its own: in the room of "aaai" three letters fit, which makes 3, 3 and 1 out of seven.
  test.each([
    ['one two three', 'one two', ['one two ', 'three']],
    ['one  two', 'one', ['one  ', 'two']],
    // White space may stand alone, a word may not be cut before it must be.
    ['  one', 'on', ['  ', 'on', 'e']],
    ['aaaaaaa', 'aaai', ['aaa', 'aaa', 'a']],
    ['one\u00a0two x', 'one two', ['one\u00a0two ', 'x']],
    ['a b\nc d', 'a b', ['a b', 'c d']],
  ])('%j in the room of %j', (text, room, expected) => {
    field.wordWrap = true;
    field.text = text;
    // The room is the measured width, 4 for the two gutters, and a hundredth so that rounding
    // doesn't push out the last letter.
    fit(room);
    expect(lines()).toEqual(expected);
  });

  test('a field without room has one character on each line, and one without any width does not wrap', () => {
    field.wordWrap = true;
    field.text = 'abc';
    // A width of 4 is used up by the gutters and leaves a room of 0. Each line still takes one
    // character, without which the layout would never get to the end of the text.
    field.width = 4;
    expect(lines()).toEqual(['a', 'b', 'c']);
    // Below 4 the room would be negative, and wrapping is given up altogether.
    field.width = 3;
    expect(lines()).toEqual(['abc']);
  });

  test('letter spacing counts in what fits, also behind the last letter', () => {
    field.defaultTextFormat = format({ _letterSpacing: 10 });
    field.wordWrap = true;
    field.text = 'abcdef';
    // The room is 5 less than all six letters with their spacing need, so "f" has to go. "abcde"
    // lacks the "f" and a spacing of 10, and so has more than 5 to spare.
    field.width = widthOf('abcdef') + 4 - 5;
    expect(lines()).toEqual(['abcde', 'f']);
  });

  test('what wraps where a format ends begins with an empty run of it, which sets the margin', () => {
    field.wordWrap = true;
    field.text = 'one two';
    // The range of 0 to 4 takes in the space, so the format ends exactly where the second line
    // starts.
    field.setTextFormat(format({ leftMargin: 7 }), 0, 4);
    // Of the 15, the gutters take 4 and the margin 7. The 4 that remain behind "one " are too few
    // for "two".
    field.width = widthOf('one ') + 15;
    expect(lines()).toEqual(['one ', '|two']);
    // The 9 is the gutter of 2 and the margin of 7, which comes from the empty run, as "two"
    // itself has no margin. The line goes on with a paragraph and doesn't begin one, hence no
    // indent.
    expect(field._lines[1]).toMatchObject({ _leftMargin: 7, _indent: 0, _paragraph: false, _posX: 9 });
  });

  test('a format that ends at a line break leaves an empty run behind, whose height counts', () => {
    field.text = 'ab\nc';
    field.setTextFormat(format({ size: 8 }), 0, 2);
    expect(lines()).toEqual(['ab|', 'c']);
    // The break at index 2 kept the default size when "ab" was set to 8. Its empty run makes the
    // first line as high as the second.
    expect(field._lines[0]!._height).toBe(field._lines[1]!._height);
  });
});

test('indents, margins and leading place the lines', () => {
  field.wordWrap = true;
  field.width = 60;
  field.defaultTextFormat = format({ indent: 20, leftMargin: 5, leading: 3 });
  field.text = 'some words that wrap\nnext';
  field.__format();
  const { _lines: laid } = field;
  // A line that begins a paragraph stands at 2 + 5 + 20 = 27, a wrapped one at 2 + 5 = 7, without
  // the indent.
  expect(laid.map(({ _posX }) => _posX)).toEqual(laid.map(({ _paragraph }) => (_paragraph ? 27 : 7)));
  const height = FontManager.textHeight(field.defaultTextFormat);
  const ascent = FontManager.textAscent(field.defaultTextFormat);
  // `_posY` is the baseline and not the top of a line. Each line moves it on by its height and the
  // leading of 3.
  laid.forEach(({ _posY }, i) => expect(_posY).toBeCloseTo(2 + ascent + i * (height + 3)));
  // The leading lies between lines, so that of the last one isn't part of the height.
  expect(field.textHeight).toBeCloseTo(laid.length * (height + 3) - 3);
  // Without a range the format goes to the whole text. A negative leading is kept as it is and not
  // raised to 0.
  field.setTextFormat(format({ leading: -2 }));
  field.__format();
  expect(field._lines[0]!._leading).toBe(-2);
});

// Each function gives the expected place from the width of the word in a field of 200. A right
// margin is taken off before the rest is shared out: centered with a margin of 30, a word of 50
// stands at (170 - 50) / 2 = 60.
test.each([
  ['left', 0, (_: number) => 2],
  ['justify', 0, () => 2],
  ['center', 0, (width: number) => (200 - width) / 2],
  ['center', 30, (width: number) => (170 - width) / 2],
  // One gutter more than on the left.
  ['right', 0, (width: number) => 196 - width],
  ['right', 10, (width: number) => 186 - width],
])('%s with a right margin of %d', (align, rightMargin, x) => {
  field.width = 200;
  field.defaultTextFormat = format({ align, rightMargin });
  field.text = 'word  ';
  field.__format();
  // Only "word" is measured, though the text ends with two spaces: white space at the end of a
  // line must not shift what is aligned.
  expect(field._lines[0]!._posX).toBeCloseTo(x(widthOf('word')));
  // A field only as wide as its text has nothing left to share out, and the line stays at the left
  // gutter whatever its alignment.
  field.width = field.textWidth;
  field.__format();
  expect(field._lines[0]!._posX).toBe(2);
});

// The share says how much of the change in width moves x. From the initial width of 100 down to
// 40, a field at 50 stays there for "left", goes to 80 for "center" and to 110 for "right", whose
// right edge remains at 150.
test.each([
  ['left', 0],
  ['center', 0.5],
  ['right', 1],
])('a field that sizes itself to the %s', (autoSize, share) => {
  field.x = 50;
  field.autoSize = autoSize;
  field.text = 'word';
  expect(field.width).toBeCloseTo(widthOf('word') + 4);
  expect(field.height).toBeCloseTo(FontManager.textHeight(field.defaultTextFormat) + 4);
  expect(field.x).toBeCloseTo(50 + share * (100 - field.width));
  field.text = 'more words';
  // A place set after the text has changed is the one that counts: the layout that follows must
  // not shift it by the new width.
  field.x = 7;
  field.__format();
  expect(field.x).toBe(7);
  // With word wrap the width belongs to the caller and stays at 30; only the height still follows
  // the text.
  field.wordWrap = true;
  field.width = 30;
  field.text = 'some words that wrap';
  expect([field.width, field.height > 30]).toEqual([30, true]);
});

test('an empty input field has the height of a line, any other has none', () => {
  expect([field.textWidth, field.textHeight, field.maxScrollV]).toEqual([0, 0, 1]);
  field.type = 'input';
  expect(field.textHeight).toBe(FontManager.textHeight(field.defaultTextFormat));
});

test('scrolling ends with the text, and a shorter text is not left out of sight', () => {
  const height = FontManager.textHeight(field.defaultTextFormat);
  field.text = Array.from({ length: 10 }, (_, i) => `line ${i}`).join('\n');
  // The gutters take 4 of the height, so only four of the ten lines are in sight as a whole. The
  // last scroll position is 10 - 4 + 1 = 7.
  field.height = 5 * height;
  expect(field.maxScrollV).toBe(7);
  field.scrollV = 99;
  expect([field.scrollV, field.__textFieldY()]).toEqual([7, expect.closeTo(6 * height)]);
  field.text = 'one';
  expect([field.scrollV, field.__textFieldY()]).toEqual([1, 0]);
  // Each line is taller than the field.
  field.text = 'a\nb';
  // At least one line counts as being in sight, even one that is cut off, so the last position is
  // 2 and not 3.
  field.height = 10;
  expect(field.maxScrollV).toBe(2);

  field.text = 'word';
  // Only three quarters of the field's width count here. A text of 80 in a field of 100 can be
  // scrolled by 80 - 75 + 4 = 9, though it would fit. At a width of 160 the sum is negative, which
  // gives 0.
  field.width = widthOf('word') / 0.8;
  expect(field.maxScrollH).toBe(Math.trunc(field.textWidth - 0.75 * field.width + 4));
  field.width = widthOf('word') * 2;
  expect(field.maxScrollH).toBe(0);
});

test('characters and lines are found where they stand', () => {
  field.width = 200;
  field.defaultTextFormat = format({ size: 20, align: 'right' });
  field.text = 'first\nsecond';
  // Index 7 is the "e" of "second": "first" takes 0 to 4 and the break 5.
  const box = field.getCharBoundaries(7)!;
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  // The left edge of "e" is reached as the end of "se" less the width of "e", so that any kerning
  // between the two is counted.
  expect(box.x).toBeCloseTo(196 - widthOf('second') + widthOf('se') - widthOf('e'));
  // A line is found by y alone, even at an x where it has no character.
  expect([field.getCharIndexAtPoint(x, y), field.getLineIndexAtPoint(0, y)]).toEqual([7, 1]);
  expect([
    field.getCharIndexAtPoint(1, y),
    field.getCharIndexAtPoint(x, 150),
    field.getCharIndexAtPoint(-1, y),
  ]).toEqual(
    [-1, -1, -1], // prettier-ignore
  );
  // The break at 5 has no box, nor has anything outside the text, whose length is 12.
  expect([-1, 5, 12].map(index => field.getCharBoundaries(index))).toEqual([null, null, null]);
  // A break counts to the line that it ends. The place behind the last character, 12, still
  // belongs to the last line, and only 13 is outside.
  expect([0, 5, 6, 12, 13].map(index => field.getLineIndexOfChar(index))).toEqual([0, 0, 1, 1, -1]);
  expect([field.getLineText(1), field.getLineOffset(1), field.getLineLength(1)]).toEqual(['second', 6, 6]);
  field.scrollV = 2;
  field.height = 30;
  // The highest position depends on the height, so it is set once more now that two lines of size
  // 20 no longer fit. The second line then stands at the top gutter.
  field.scrollV = 2;
  expect(field.getCharBoundaries(7)!.y).toBeCloseTo(2);
});
