/*
 * Checks how text blocks break content into lines, keep those lines linked and measured, and react
 * when the content is edited. Content is a text, a picture or a group of such elements; a block
 * makes its lines one after another, each from the line before, and `linesOf` and `textsOf` do
 * that walk and turn lines back into the slices of raw text they hold. Many widths are measured
 * from sample texts, so the expectations follow the font. Two tests feed in seeded random input
 * and check rules instead of fixed results. The shared format exists only once `beforeAll` has
 * loaded the fonts.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import type { Vector } from '../../core/vector/defineVector';
import { Matrix } from '../../core/geom/Matrix';
import { VectorContentElement } from '../../core/vector/vectors';
import { SimpleButton } from '../../display/SimpleButton';
import { Sprite } from '../../display/Sprite';
import { makeStage } from '../../display/testing/tree';
import { EventDispatcher } from '../../events/EventDispatcher';
import { MouseEvent } from '../../events/input/MouseEvent';
import { seeded } from '../../testing/seeded';
import { FontManager } from '../FontManager';
import { loadDeviceFonts } from '../testing/fonts';
import type { ContentElement } from './ContentElement';
import { ElementFormat } from './ElementFormat';
import { FontDescription } from './FontDescription';
import { GraphicElement } from './GraphicElement';
import { GroupElement } from './GroupElement';
import { SpaceJustifier, TextJustifier } from './justifiers';
import type { LineElementGlyph } from './LineElement';
import { TextBlock } from './TextBlock';
import { TextElement } from './TextElement';
import { TextLine } from './TextLine';

/**
 * Set in `beforeAll`, so it may be read only while tests run. A `text(...)` inside the table of a
 * `test.each`, which is evaluated earlier, would get undefined.
 */
let format: ElementFormat;
beforeAll(async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  await loadDeviceFonts();
  format = new ElementFormat(new FontDescription('Arial'), 20);
});

const text = (value: string | null): TextElement => new TextElement(value, format);
/**
 * `vector` is declared below, which works because `group` isn't called before the whole module has
 * been evaluated.
 */
const group = (...elements: ContentElement[]): GroupElement => new GroupElement(vector(...elements));
const vector = (...elements: ContentElement[]): Vector<ContentElement> => VectorContentElement.from(elements);

/** All lines, each of the same width. */
function linesOf(block: TextBlock, width?: number): TextLine[] {
  const lines: TextLine[] = [];
  // Null comes back at the end of the text, but also when nothing fits the width, so a width that
  // is too small ends the list early.
  for (let line = block.createTextLine(null, width); line; line = block.createTextLine(line, width)) lines.push(line);
  return lines;
}
/**
 * Begin and length count places in the raw text of the whole content, where a picture takes one
 * place and a mark its own.
 */
const textsOf = (block: TextBlock, lines: readonly TextLine[]): string[] =>
  lines.map(({ textBlockBeginIndex: begin, rawTextLength }) =>
    block.content!.rawText!.slice(begin, begin + rawTextLength),
  );
/** The width of a text on a line of its own, up to the right edge of its last character. */
function widthOf(value: string): number {
  const [line] = linesOf(new TextBlock(text(value)));
  // Measured by the last cluster because `textWidth` leaves out spaces at the end of a line, while
  // widthOf('nn ') has to include them. An empty text has no line, so `value` must hold something.
  const { _x, _width } = line!._clusters[line!.atomCount - 1]!;
  return _x + _width;
}

// Words go to the next line whole, with the spaces behind them; a word that is too long for any line is cut.
test.each<[string, string, string[]]>([
  ['hello world', 'hello w', ['hello ', 'world']],
  ['W il', 'W', ['W ', 'il']],
  ['ab  c', 'ab', ['ab  ', 'c']],
  ['and/or', 'and/o', ['and/', 'or']],
  ['anti-war', 'anti-', ['anti-', 'war']],
  ['nnnn uuuu', 'nnn', ['nnn', 'n ', 'uuu', 'u']],
  ['nn  \nuu  ', 'nn', ['nn  \n', 'uu  ']],
  ['nn  / u', 'nn', ['nn  ', '/ u']],
  ['a\r\nb\rc\nd', 'mmmm', ['a\r\n', 'b\r', 'c\n', 'd']],
  ['e\u0301e\u0301 e', 'ee', ['e\u0301e\u0301 ', 'e']],
  // A mark on a slash begins the next word with it.
  ['/\u0301uuu', '/uu', ['/\u0301uu', 'u']],
  ['', 'a', []],
])('%j in the width of %j is %j', (value, width, lines) => {
  // The second string of a row is only measured. 'nnnn uuuu' in the width of 'nnn' shows the rules
  // together: 'nnnn' is cut after three letters, the rest makes the line 'n ' because 'uuuu'
  // doesn't fit behind it, and 'uuuu' is cut in turn.
  const block = new TextBlock(text(value));
  expect(textsOf(block, linesOf(block, widthOf(width)))).toEqual(lines);
});

test('lines hold all of the text, and no word sticks out, whatever stands in it', () => {
  for (let seed = 1; seed <= 2000; seed++) {
    // The seed alone decides the text and the width, so a seed named in a failure can be run again
    // by itself.
    const random = seeded(seed);
    const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
    const value = Array.from({ length: 20 }, () => pick('aW-/  \t\r\n\u0301'.split(''))).join('');
    // The cut after nine characters may part '\r' from '\n', or a letter from its mark, with the
    // picture between them.
    const root = group(text(value.slice(0, 9)), new GraphicElement(null, 30, 30, format), text(value.slice(9)));
    const isJustified = seed % 2 === 0;
    const justifier = new SpaceJustifier('en', isJustified ? 'allIncludingLast' : 'unjustified');
    const block = new TextBlock(root, null, justifier);
    // The picture is 30 wide and so fits even the narrowest line. If something didn't fit, no line
    // would be made and the joined text would come out short.
    const width = pick([31, 50, 90]);
    const lines = linesOf(block, width);
    expect(textsOf(block, lines).join(''), `seed ${seed}`).toBe(root.rawText);
    if (!isJustified) expect(Math.max(...lines.map(line => line.textWidth)), `seed ${seed}`).toBeLessThanOrEqual(width);
  }
});

test('a line takes nothing, or one character, where not even that fits', () => {
  const block = new TextBlock(text('ab'));
  // Widths of 1 and 0 are valid but too narrow for 'a': no line is made, and the block stays
  // without a first one.
  expect([block.createTextLine(null, 1), block.createTextLine(null, 0), block.firstLine]).toEqual([null, null, null]);
  // The last argument makes the line take a character that doesn't fit. With it even -1 is
  // accepted, which the next call refuses.
  expect(textsOf(block, [block.createTextLine(null, -1, 0, true)!])).toEqual(['a']);
  expect(() => block.createTextLine(null, -1)).toThrow('One of the parameters is invalid.');
  expect(() => block.createTextLine(null, 1000001)).toThrow('One of the parameters is invalid.');
  // Without content the answer is null, and the width of -1 raises no error.
  expect(new TextBlock().createTextLine(null, -1)).toBe(null);
  const bare = new TextBlock(new TextElement('a'));
  // Asked twice, since a failed attempt must not leave behind a state in which the next one no
  // longer throws.
  for (let i = 0; i < 2; i++) expect(() => bare.createTextLine()).toThrow('null ElementFormat');
});

test('a character may have any number of marks', () => {
  // One letter with 100,000 marks is still one atom, and 'b' is the second. Code that went one
  // call deeper for each mark could run out of stack here.
  const value = `a${'\u0301'.repeat(100_000)}b`;
  const [line] = linesOf(new TextBlock(text(value)));
  expect([line!.atomCount, line!.rawTextLength]).toEqual([2, value.length]);
});

test('marks stand on their own character', () => {
  // Nothing is painted: the spy takes the calls, and their fifth argument is the x compared below.
  const drawn = vi.spyOn(FontManager, 'drawElement').mockReturnValue();
  const { _clusters } = new TextBlock(text('xe\u0301\u0323')).createTextLine()!;
  const { _element, _x, _unjustWidth } = _clusters[1]!;
  // The first mark is drawn to the left of the pen; the second is as wide as a character.
  _element._combElement!._width = 0;
  _element._combElement!._combElement!._width = _unjustWidth;
  _clusters[1]!.__draw(null!, false, new Matrix(), null);
  // The order is letter, first mark, second mark, as they hang on each other by `_combElement`.
  // The mark without width starts at the right edge of the letter, the one as wide as the letter
  // at the letter's own x.
  expect(drawn.mock.calls.map(call => call[4])).toEqual([_x, _x + _unjustWidth, _x]);
});

test('a text that has lost its format is drawn as it was measured', () => {
  const element = text('aa');
  const root = group(element);
  const block = new TextBlock(root);
  const width = widthOf('a');
  const first = block.createTextLine(null, width)!;
  // In a new group the element no longer tells the block of its changes.
  root.groupElements(0, 1);
  // Measuring again would throw for the missing format, so the second line has to come from what
  // was measured for the first.
  element.elementFormat = null;
  const { _element } = block.createTextLine(first, width)!._clusters[0]!;
  expect((_element as LineElementGlyph)._elementFormat === format).toBe(true);
});

test('boundaries of characters and words', () => {
  // The places are 0 space, 1 'e', 2 its mark, 3 'a', 4 space, 5 'b', 6 slash, 7 'c', 8 space, and
  // 9 is the end.
  const block = new TextBlock(text(' e\u0301a b/c '));
  const all = [-1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10];
  // From 1 the next atom begins at 3, since the mark at 2 belongs to the 'e'. Places outside the
  // text don't throw: -1 answers like 0, and 10 like 9.
  expect(all.map(i => block.findNextAtomBoundary(i))).toEqual([1, 1, 3, 3, 4, 5, 6, 7, 8, 9, 9, 9]);
  expect(all.map(i => block.findPreviousAtomBoundary(i))).toEqual([0, 0, 0, 1, 1, 3, 4, 5, 6, 7, 8, 9]);
  // A space is a stretch of its own, and a slash belongs to the word before it: from 5 the next
  // boundary is 7, behind 'b/', and from 7 it is 8.
  expect(all.map(i => block.findNextWordBoundary(i))).toEqual([1, 1, 4, 4, 4, 5, 7, 7, 8, 9, 9, 9]);
  expect(all.map(i => block.findPreviousWordBoundary(i))).toEqual([0, 0, 0, 1, 1, 1, 4, 5, 5, 7, 8, 9]);
  expect(new TextBlock().findNextWordBoundary(3)).toBe(0);
});

test('justified lines end where the width does', () => {
  const places = (block: TextBlock, width: number): number[][] =>
    linesOf(block, width).map(line => line._clusters.map(({ _x }) => Math.round(_x)));
  const all = new SpaceJustifier('en', 'allIncludingLast');
  const m = Math.round(widthOf('m'));
  const space = Math.round(widthOf(' '));
  // Four letters take 4 m of the 6, so the space grows to 2 m and the second word starts at 4 m.
  const block = new TextBlock(text('mm mm'), null, all);
  // The space takes all that is left.
  expect(places(block, 6 * m)).toEqual([[0, m, 2 * m, 4 * m, 5 * m]]);
  // The width from before the stretching stays known: four letters and a space of its natural
  // size.
  expect(linesOf(block, 6 * m)[0]!.unjustifiedTextWidth).toBeCloseTo(4 * m + space, 0);
  // The only line is also the last one, which this mode leaves as it is, so the second word starts
  // right behind a natural space.
  block.textJustifier = new SpaceJustifier('en', 'allButLast');
  expect(places(block, 6 * m)).toEqual([[0, m, 2 * m, 2 * m + space, 3 * m + space]]);
  // A word alone is spread when it is the whole text. In a longer one the space behind it begins the next line.
  expect(places(new TextBlock(text('mmm'), null, all), 5 * m)).toEqual([[0, 2 * m, 4 * m]]);
  const longer = new TextBlock(text('mm mmm'), null, all);
  expect(textsOf(longer, linesOf(longer, 3.5 * m))).toEqual(['mm', ' mmm']);
  // A title's line break never makes an empty line.
  const titled = new TextBlock(text('mm\nmm mm'), null, all);
  expect(textsOf(titled, linesOf(titled, 6 * m))).toEqual(['mm\n', 'mm mm']);
});

test('justifiers are chosen by language', () => {
  // The match goes by how the string begins, and case matters: 'kok' gets the same kind as
  // 'ja-JP', but 'JA' the same as 'en'.
  const kinds = ['en', 'ja-JP', 'JA', 'kok'].map(locale => String(TextJustifier.getJustifierForLocale(locale)));
  expect(kinds).toEqual(
    ['SpaceJustifier', 'TextJustifier', 'SpaceJustifier', 'TextJustifier'].map(n => `[object ${n}]`),
  );
  expect(TextJustifier.getJustifierForLocale('zh').lineJustification).toBe('allButLast');
  expect(() => TextJustifier.getJustifierForLocale('e')).toThrow('One of the parameters is invalid.');
  // `maximumSpacing` is set after construction, so a clone that only repeated the constructor's
  // arguments would lose it.
  const copy = Object.assign(new SpaceJustifier('en', 'x', true), { maximumSpacing: 3 }).clone();
  expect([copy.lineJustification, copy.letterSpacing, copy.maximumSpacing]).toEqual(['x', true, 3]);
});

test('a new line makes those behind it invalid; made again, a line keeps its place', () => {
  const block = new TextBlock(text('nn uu nn'));
  // This width gives three lines: 'nn ' in a, 'uu ' in b and 'nn' in c.
  const width = widthOf('nn');
  const [a, b, c] = linesOf(block, width) as [TextLine, TextLine, TextLine];
  const names = new Map<unknown, string>([a, b, c].map((line, i) => [line, 'abc'[i]!]));
  // Writes lines as letters, with '-' for null, so that several links are compared at once.
  const named = (...lines: unknown[]): string => lines.map(line => names.get(line) ?? '-').join('');
  expect(named(a.nextLine, b.previousLine, block.lastLine, block.firstInvalidLine)).toBe('bac-');
  // The same object comes back, now holding only 'u'. c stays linked behind it but no longer
  // begins where b ends, so it is the first invalid line, and no new line may be made from it.
  expect(block.recreateTextLine(b, a, widthOf('u')) === b).toBe(true);
  expect(textsOf(block, [b])).toEqual(['u']);
  expect(named(b.nextLine, block.lastLine, block.firstInvalidLine)).toBe('ccc');
  expect(() => block.createTextLine(c)).toThrow('One of the parameters is invalid.');
  // Refused are a missing line, a line as its own predecessor, c as the predecessor of a, and a
  // negative width. The first string is a part of the message that names the argument.
  for (const [error, ...values] of [
    ['textLine', null],
    ['previousLine', a, a],
    ['previousLine', a, c],
    ['width', a, null, -1],
  ] as [string, ...[any, any?, number?]][])
    expect(() => block.recreateTextLine(...values)).toThrow(error);
  // Taking b out ties a and c together and cuts b from its block, which is why b is refused as the
  // end of a range afterwards.
  block.releaseLines(b, b);
  expect([named(a.nextLine, c.previousLine), b.textBlock, c.validity]).toEqual(['ca', null, 'invalid']);
  expect(() => block.releaseLines(a, b)).toThrow('One of the parameters is invalid.');
  // The ends may be given in either order: from c back to a still releases both.
  block.releaseLines(c, a);
  expect([block.firstLine, block.lastLine]).toEqual([null, null]);
});

test('walks along the lines end after any edits, and lines know their neighbours', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const random = seeded(seed);
    const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
    // There are two blocks, so edits are also tried with lines that belong to the other one.
    const blocks = [text('aa bb cc dd ee ff'), text('gg hh ii')].map(content => new TextBlock(content));
    // Released lines stay in the set too, because a link left over in one of them could still lead
    // a walk astray.
    const lines = new Set<TextLine>();
    const log: string[] = [];
    for (let step = 0; step < 40; step++) {
      const block = pick(blocks);
      const [line, other] = [pick([...lines, null]), pick([...lines, null])];
      const edit = pick(['create', 'create', 'recreate', 'recreate', 'release', 'validate', 'write'] as const);
      // Logged before it runs, so an edit that throws halfway is named in the failure as well.
      log.push(edit);
      try {
        const width = pick([1, 25, 60, undefined]);
        if (edit === 'create') lines.add(block.createTextLine(line, width)!);
        if (edit === 'recreate') block.recreateTextLine(line!, other, width);
        if (edit === 'release') block.releaseLines(line!, other!);
        if (edit === 'validate') line!.validity = 'valid';
        if (edit === 'write') (block.content as TextElement).replaceText(0, 1, pick(['', 'x', 'yy ']));
      } catch {
        // Most pairs of lines are refused.
      }
      // `createTextLine` may have given null, which the set takes like a line. It has to go before
      // the walks, which read fields of each entry.
      lines.delete(null!);
      for (const { firstLine, lastLine } of blocks) {
        let end = firstLine;
        // Stops at the last line even if that one has a successor, which the check behind the loop
        // then reports.
        while (end?.nextLine && end !== lastLine) end = end.nextLine;
        if (end !== lastLine || end?.nextLine) expect.fail(`seed ${seed}: the last line is lost after ${log.join()}`);
        for (const start of [...lines, firstLine]) {
          let steps = 0;
          for (let at = start; at; at = at.nextLine) {
            if (at.nextLine && at.nextLine.previousLine !== at)
              expect.fail(`seed ${seed}: one-way after ${log.join()}`);
            // A walk without a ring can't take more steps than there are lines. The count turns
            // what would be an endless loop into a failure that names the seed.
            if (++steps > lines.size) expect.fail(`seed ${seed}: a ring after ${log.join()}`);
          }
        }
      }
    }
  }
});

test('groups are edited by ranges', () => {
  const letters = (element: ContentElement): string =>
    element instanceof GroupElement ? `(${[...element._elements].map(letters).join('')})` : element.rawText!;
  const root = group(text('ab'), new GraphicElement(), text('c'), text('d'));
  expect([root.rawText, root.text]).toEqual(['ab\ufdefcd', 'abcd']);
  // Characters 0 and 1 lie in 'ab', 2 is the picture, and 3 and 4 are the texts behind it.
  expect([0, 1, 2, 3, 4].map(i => root.getElementIndex(root.getElementAtCharIndex(i)))).toEqual([0, 0, 1, 2, 3]);
  // The end of a range is exclusive: 2 to 4 takes the elements 2 and 3.
  const merged = root.mergeTextElements(2, 4);
  expect([letters(root), merged.text]).toEqual(['(ab\ufdefcd)', 'cd']);
  const tail = root.splitTextElement(0, 1);
  expect([root.elementCount, tail.text, tail.elementFormat === format, tail.groupElement === root]).toEqual([
    4,
    'b',
    true,
    true,
  ]);
  // A place beyond the text splits off an empty one. `letters` can't show it, but from here on it
  // counts among the elements, and it is one of the four removed below.
  root.splitTextElement(3, 99);
  const inner = root.groupElements(0, 2);
  expect([letters(root), inner.groupElement === root]).toEqual(['((ab)\ufdefcd)', true]);
  root.ungroupElements(0);
  // The dissolved group keeps its list of two, although the root holds these elements again.
  expect([letters(root), inner.elementCount]).toEqual(['(ab\ufdefcd)', 2]);
  const removed = root.replaceElements(1, 5, vector(text('x')))!;
  expect([letters(root), removed.length, removed[0]!.groupElement]).toEqual(['(ax)', 4, null]);
  // When nothing is removed the result is null, not an empty vector.
  expect(group().replaceElements(0, 0, vector(text('y')))).toBe(null);

  const before = letters(root);
  // The picture becomes the third element behind 'a' and 'x', so valid indices end at 2, and the
  // range 0 to 3 includes something that is no text.
  root.setElements(vector(new GraphicElement()));
  for (const [error, edit] of [
    ['index is out of bounds', () => root.groupElements(2, 1)],
    ['index is out of bounds', () => root.mergeTextElements(1, 0)],
    ['index is out of bounds', () => root.replaceElements(2, 1, null)],
    ['index is out of bounds', () => root.getElementAtCharIndex(3)],
    ['index is out of bounds', () => root.getElementAt(-1)],
    // Nothing is merged when something in the range is no text.
    ['One of the parameters', () => root.mergeTextElements(0, 3)],
    ['One of the parameters', () => root.ungroupElements(0)],
    ['One of the parameters', () => root.setElements(vector(removed[0]!, removed[0]!))],
    ['One of the parameters', () => root.setElements(vector(root))],
    ['One of the parameters', () => inner.setElements(vector(text('z'), root.getElementAt(0)))],
  ] as const)
    expect(edit).toThrow(error);
  expect(letters(root)).toBe(`${before.slice(0, -1)}\ufdef)`);
});

test('no group can come to lie in itself', () => {
  const inner = group(text('a'));
  const middle = group(inner);
  const outer = group(middle);
  // `inner` lies two levels below `outer`, so comparing with the direct parent alone wouldn't find
  // the ring.
  expect(() => inner.setElements(vector(outer))).toThrow('One of the parameters is invalid.');
  // Dissolved, a group still lists what has moved up.
  outer.ungroupElements(0);
  // `inner` now belongs to `outer`, yet `middle` still lists it. If `inner` took `middle` in, each
  // would list the other, and a walk down the elements would never end.
  expect(() => inner.replaceElements(0, 0, vector(middle))).toThrow('One of the parameters is invalid.');
});

test('a text is changed within its bounds, and its block hears of it', () => {
  const element = text('abcd');
  const block = new TextBlock(group(element));
  const [line] = linesOf(block);
  // Each row starts from the result of the one before. Bounds are brought into the text: -5 counts
  // as 0, 99 as the end, and with 99 and 0 the new text goes behind the old.
  for (const [begin, end, value, result] of [
    [1, 3, '', 'ad'],
    [0, 0, 'x', 'xad'],
    [-5, 1, 'y', 'yad'],
    [2, 99, null, 'ya'],
    [99, 0, 'z', 'yaz'],
  ] as const) {
    element.replaceText(begin, end, value);
    expect(element.text).toBe(result);
  }
  expect(line!.validity).toBe('invalid');
  expect(textsOf(block, linesOf(block))).toEqual(['yaz']);
  // Writing what is already there counts as no change, so the line that was just made stays valid.
  element.text = 'yaz';
  element.elementFormat = format;
  expect(block.firstLine!.validity).toBe('valid');
});

/** Text, a picture of 30 × 40 on the baseline, and text with a mirror. */
function pictured(lineRotation = 'rotate0'): { line: TextLine; mirror: EventDispatcher; graphic: Sprite } {
  const mirror = new EventDispatcher();
  const graphic = new Sprite();
  graphic.graphics.beginFill(0);
  // Only 10 of the 30 units that the element claims are painted. The mouse tests rely on the 20
  // empty ones.
  graphic.graphics.drawRect(0, 0, 10, 40);
  const picture = new GraphicElement(graphic, 30, 40, format);
  // Eight characters make seven atoms, since the first mark shares the atom of its letter. The
  // picture is therefore atom 3 but character 4.
  const block = new TextBlock(group(text('n\u0301n '), new GroupElement(vector(picture, text('nn ')), format, mirror)));
  block.lineRotation = lineRotation;
  return { line: block.createTextLine()!, mirror, graphic };
}

test('a line measures its text and its pictures', () => {
  const { line, graphic } = pictured();
  const { ascent, descent, atomCount, rawTextLength, hasGraphicElement, hasTabs } = line;
  expect([atomCount, rawTextLength, hasGraphicElement, hasTabs]).toEqual([7, 8, true, false]);
  expect([line.totalAscent, line.textHeight < line.totalHeight, line.getAtomGraphic(3)]).toEqual([40, true, graphic]);
  // The space at the end of the line isn't counted, so the last term is 'nn' although the text is
  // 'nn '.
  expect(line.textWidth).toBeCloseTo(widthOf('nn ') + 30 + widthOf('nn'), 0);
  // The line places a parent around the graphic: its x is the pen before the picture, and its y
  // lifts the 40 units onto the baseline.
  expect(graphic.parent!.x).toBeCloseTo(widthOf('nn '), 0);
  expect(graphic.parent!.y).toBe(-40);
  // Character 1 is the mark and belongs to atom 0; 8 is past the end and gives -1.
  expect([0, 1, 2, 7, 8].map(i => line.getAtomIndexAtCharIndex(i))).toEqual([0, 0, 1, 6, -1]);
  expect([line.getAtomTextBlockBeginIndex(1), line.getAtomTextBlockEndIndex(6)]).toEqual([2, 8]);
  expect(() => line.getAtomBounds(7)).toThrow('out of bounds');
  const baselines = ['roman', 'ascent', 'descent', 'ideographicCenter', 'useDominantBaseline'];
  expect(baselines.map(name => line.getBaselinePosition(name))).toEqual([
    0,
    -ascent,
    descent,
    (descent - ascent) / 2,
    0,
  ]);
  expect(() => line.getBaselinePosition('top')).toThrow('dominantBaseline must be one of the accepted values');
  expect(() => Reflect.construct(TextLine, [])).toThrow('TextLine$ class cannot be instantiated');
  const tags = line.dump()!.match(/<\w+ /g)!;
  // The mark has a glyph but no cluster: four glyphs before the picture, three behind it, and
  // seven clusters for seven atoms.
  expect(tags.join('')).toBe(`<line ${'<glyph '.repeat(4)}<graphic ${'<glyph '.repeat(3)}${'<cluster '.repeat(7)}`);
});

test.each([
  ['rotate0', [1, 0, 0, 1]],
  ['rotate90', [0, 1, -1, 0]],
  ['rotate180', [-1, 0, 0, -1]],
  ['rotate270', [0, -1, 1, 0]],
  ['auto', [1, 0, 0, 1]],
])('with %s, points find their atoms', (rotation, [a, b, c, d]) => {
  const { line } = pictured(rotation);
  // Takes a point as if the line weren't turned and turns it along, so one list of expectations
  // serves all rotations. With 'rotate90', (x, y) becomes (-y, x).
  const at = (x: number, y: number): int => line.__getAtomIndexAtLocalPoint(a! * x + c! * y, b! * x + d! * y);
  const step = widthOf('n');
  // Below the glyph, above it, within the picture, above it, behind the line and before it.
  expect([at(step / 2, 3), at(step / 2, -30), at(widthOf('nn ') + 5, -30), at(widthOf('nn ') + 5, -41)]).toEqual([
    0, -1, 3, -1,
  ]);
  expect([at(step * 1.5, 0), at(-1, 0), at(1000, 0)]).toEqual([1, -1, -1]);
  const { width, height } = line.getBounds(line);
  // `b` is 0 where the line still lies level, also upside down; there it has to be wider than
  // high.
  expect(b === 0 ? width > height : height > width).toBe(true);
});

test('mirrors hear of the mouse and of the stage', () => {
  const { stage } = makeStage();
  const { line, mirror } = pictured();
  const heard: string[] = [];
  for (const type of ['addedToStage', 'removedFromStage', 'click'])
    mirror.addEventListener(type, ({ type }: { type: string }) => heard.push(type));
  stage.addChild(Object.assign(line, { x: 10, y: 50 }));
  // One region for each element of the group.
  expect(heard.splice(0)).toEqual(['addedToStage', 'addedToStage']);
  const click = (x: number, y: number): number => {
    line.__dispatchMouse(new MouseEvent('click', true, false, x, y));
    // `splice` empties the log as it counts, so no click is counted twice.
    return heard.splice(0).length;
  };
  const picture = widthOf('nn ');
  // The text before, the picture, beside what is drawn of it, and the text behind.
  expect([click(2, -2), click(picture + 5, -20), click(picture + 20, -20), click(picture + 35, -2)]).toEqual([
    0, 1, 0, 1,
  ]);
  // Making the line again while it is on the stage must not look to the mirror like leaving and
  // entering. Leaving later is still heard once for each element.
  line.textBlock!.recreateTextLine(line);
  expect(heard).toEqual([]);
  stage.removeChild(line);
  expect(heard).toEqual(['removedFromStage', 'removedFromStage']);
});

test('the mouse hits the box of a line, and buttons within it', () => {
  const { stage } = makeStage();
  const { line, graphic } = pictured();
  stage.addChild(Object.assign(line, { x: 10, y: 50 }));
  const hit = (x: number, y: number): unknown => {
    const hits: unknown[] = [];
    const { __internal: root } = stage;
    root.__hitTest(x, y, true, hits as never, true, root);
    // The last of the collected objects is the innermost one: the line instead of the stage, and
    // further down the button instead of its line.
    return hits.pop();
  };
  const names = new Map<unknown, string>([
    [line, 'line'],
    [graphic, 'graphic'],
    [stage, 'stage'],
  ]);
  const picture = 10 + widthOf('nn ');
  // A plain sprite in a line isn't hit itself, the line is. The third point lies 20 below the
  // baseline, outside the box.
  expect([hit(12, 48), hit(picture + 5, 30), hit(12, 70)].map(object => names.get(object))).toEqual([
    'line',
    'line',
    undefined,
  ]);
  const button = new SimpleButton(graphic, graphic, graphic, graphic);
  const block = new TextBlock(new GraphicElement(button, 30, 40, format));
  stage.addChild(Object.assign(block.createTextLine()!, { x: 100, y: 150 }));
  // The point is 5 to the right of the line's origin and 20 above it, within the painted part of
  // the button.
  expect(hit(105, 130) === button).toBe(true);
});
