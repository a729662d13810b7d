import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { makeStage } from '../../display/testing/tree';
import { Event } from '../../events/Event';
import { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { MouseEvent } from '../../events/input/MouseEvent';
import { TextEvent } from '../../events/TextEvent';
import { Keyboard } from '../../events/ui/Keyboard';
import { clipboard } from '../../kernel/clipboard';
import { FontInstance } from '../FontInstance';
import { loadDeviceFonts } from '../testing/fonts';
import { TextField } from '../TextField';
import { TextFormat } from '../TextFormat';

beforeAll(loadDeviceFonts);
beforeEach(() => {
  vi.spyOn(clipboard, 'setDataSync').mockImplementation((_format, text) => void (copied = text));
  vi.spyOn(clipboard, 'getDataSync').mockImplementation(() => copied);
  copied = '';
});
let copied: string;

/** "ab|c" has its caret behind the b, and in "a[b|c]d" the b and the c are selected, with the caret between them: any place will do. */
function write(state: string, options: Partial<TextField> = {}): TextField {
  const field = Object.assign(new TextField(), { type: 'input', multiline: true, ...options });
  field.text = state.replace(/[[\]|]/g, '');
  const indexOf = (mark: string): int => state.slice(0, state.indexOf(mark)).replace(/[[\]|]/g, '').length;
  if (state.includes('|')) field.__changeCarretIndex(indexOf('|'));
  if (state.includes('[')) field.__changeSelection(indexOf('['), indexOf(']'));
  return field;
}

function read({ text, caretIndex, selectionBeginIndex: begin, selectionEndIndex: end }: TextField): string {
  const marks: [int, string][] = begin < end ? [[end, ']'], [begin, '[']] : [[caretIndex, '|']]; // prettier-ignore
  return marks.reduce((result, [at, mark]) => result.slice(0, at) + mark + result.slice(at), text);
}

const key = (field: TextField, name: string): void => {
  const shift = name.startsWith('shift ');
  const code = Keyboard[name.replace('shift ', '') as 'LEFT'];
  field.__dispatchInteractive(new KeyboardEvent(KeyboardEvent.KEY_DOWN, true, false, 0, code, 0, false, false, shift));
};
const type = (field: TextField, text: string): void =>
  void field.__dispatchInteractive(new TextEvent(TextEvent.TEXT_INPUT, false, false, text));
const command = (field: TextField, name: string): void => void field.__dispatchInteractive(new Event(name));

test.each([
  ['ab|c', 'LEFT', 'a|bc'],
  ['|abc', 'LEFT', '|abc'],
  ['abc|', 'RIGHT', 'abc|'],
  ['a😀|b', 'LEFT', 'a|😀b'],
  ['a|😀b', 'RIGHT', 'a😀|b'],
  ['a[b|]c', 'LEFT', 'a|bc'],
  ['a[b|c]d', 'RIGHT', 'abc|d'],
  ['ab\nc|d', 'HOME', '|ab\ncd'],
  ['a|b\ncd', 'END', 'ab\ncd|'],
  ['ab|c', 'BACKSPACE', 'a|c'],
  ['|abc', 'BACKSPACE', '|abc'],
  ['a😀|b', 'BACKSPACE', 'a|b'],
  ['a[bc|]d', 'BACKSPACE', 'a|d'],
  ['ab|c', 'DELETE', 'ab|'],
  ['a|😀b', 'DELETE', 'a|b'],
  ['abc|', 'DELETE', 'abc|'],
  ['a|b', 'ENTER', 'a\n|b'],
  ['a[b|]c', 'ENTER', 'ab\n|c'],
  ['ab|c', 'UP', 'ab|c'],
  ['abcde|f', 'shift LEFT', 'abcd[e]f'],
  ['abcde|f', 'shift LEFT,shift LEFT', 'abc[de]f'],
  ['ab|cdef', 'shift RIGHT,shift RIGHT,shift LEFT', 'ab[c]def'],
  ['ab|cdef', 'shift RIGHT,shift LEFT,shift LEFT', 'a[b]cdef'],
])('%j and %s give %j', (before, keys, after) => {
  const field = write(before);
  for (const name of keys.split(',')) key(field, name);
  expect(read(field)).toBe(after);
});

test.each<[string, string, string, Partial<TextField>?]>([
  ['ab|c', 'xy', 'abxy|c'],
  ['a[bcd|]ef', 'x', 'ax|ef'],
  ['a[|bcd]ef', 'x', 'ax|ef'],
  ['abc|', 'defg', 'abcde|', { maxChars: 5 }],
  ['abc|', 'd😀', 'abcd|', { maxChars: 5 }],
  ['[abcde|]', 'xyz', 'xyz|', { maxChars: 5 }],
  ['|', 'a1-b2', 'AB|', { restrict: 'A-Z' }],
  ['|', 'one\r\ntwo\nthree', 'one\ntwo\nthree|'],
  ['|', 'one\ntwo', 'onetwo|', { multiline: false }],
  ['ab|', 'c', 'ab|', { type: 'dynamic' }],
  // The font has no emojis.
  ['ab|', '1😀2', 'ab12|'],
])('%j becomes with %j typed %j', (before, text, after, options) => {
  const field = write(before, options);
  type(field, text);
  expect(read(field)).toBe(after);
});

test('listeners hear of a text once, and may prevent it', () => {
  const field = write('a|');
  const heard: string[] = [];
  field.addEventListener(TextEvent.TEXT_INPUT, (event: TextEvent) => {
    heard.push(event.text!);
    if (event.text === 'x') event.preventDefault();
  });
  field.addEventListener(Event.CHANGE, () => heard.push('change'));
  type(field, 'x');
  type(field, 'y');
  expect([read(field), heard]).toEqual(['ay|', ['x', 'y', 'change']]);
});

test('a listener may write the rest of a word that the player has begun, and select it', () => {
  const field = write('|');
  field.addEventListener(Event.CHANGE, () => {
    const { length } = field.text;
    if (!'banana'.startsWith(field.text)) return;
    field.appendText('banana'.slice(length));
    field.setSelection(length, 6);
  });
  for (const letter of 'ban') type(field, letter);
  expect(read(field)).toBe('ban[ana]');
  type(field, 'd');
  expect(read(field)).toBe('band|');
});

test.each<[string, (field: TextField) => void, int]>([
  ['|ab', field => key(field, 'BACKSPACE'), 0],
  ['ab|', field => key(field, 'DELETE'), 0],
  ['ab|', field => type(field, '1'), 0],
  ['abcd|', field => type(field, 'e'), 0],
  ['a[b|]', field => type(field, 'b'), 0],
  ['a[b|]', field => type(field, '1'), 1],
  ['a[b|]', field => command(field, Event.CUT), 1],
  ['ab|', field => key(field, 'ENTER'), 1],
])('of %j, %s tells of %i changes', (before, act, count) => {
  const field = write(before, { restrict: 'a-z', maxChars: 4 });
  const changed = vi.fn();
  field.addEventListener(Event.CHANGE, changed);
  act(field);
  expect(changed).toHaveBeenCalledTimes(count);
});

test('copy, cut and paste, but never of a password', () => {
  const field = write('a[bc|]d');
  command(field, Event.CUT);
  expect([copied, read(field)]).toEqual(['bc', 'a|d']);
  command(field, Event.COPY);
  command(field, Event.PASTE);
  expect([copied, read(field)]).toEqual(['bc', 'abc|d']);
  command(field, Event.SELECT_ALL);
  field.displayAsPassword = true;
  copied = 'before';
  command(field, Event.COPY);
  command(field, Event.CUT);
  expect([copied, read(field)]).toEqual(['before', '[abcd]']);
});

test('a password shows nothing but its length', () => {
  const [first, second] = ['iiii', 'WWWW'].map(text => write(`${text}|`, { displayAsPassword: true }));
  expect(first!._caretRect).toEqual(second!._caretRect);
  expect([first!.textWidth, first!.text]).toEqual([second!.textWidth, 'iiii']);
});

test('the caret stands behind its character and stays in sight', () => {
  const field = write('|', { width: 60, height: 20, multiline: false });
  expect([field._caretRect!.x, field._caretRect!.y]).toEqual([2, 2]);
  type(field, 'much longer than the field');
  expect(field.scrollH).toBeGreaterThan(50);
  expect(field._caretRect!.x).toBeLessThanOrEqual(58);
  key(field, 'HOME');
  expect([field.scrollH, field._caretRect!.x]).toEqual([0, 2]);
  const lines = write('one\n\nthree\nfour|', { width: 60, height: 40 });
  expect(lines.scrollV).toBeGreaterThan(1);
  key(lines, 'HOME');
  expect(lines.scrollV).toBe(1);
  lines.__changeCarretIndex(4);
  expect(lines._caretRect!.x).toBe(2);
  expect(lines._caretRect!.y).toBeGreaterThan(10);
});

/** Sends the pointer to a character: before it, or past its middle. */
function point(field: TextField, type: string, index: int, part = 0.1, clickCount = 1): void {
  const { x, y, width, height } = field.getCharBoundaries(index)!;
  const event = new MouseEvent(type, true, false, x + width * part, y + height / 2);
  event._clickCount = clickCount;
  field.__dispatchMouse(event);
}

test('the pointer places the caret, selects, and selects words', () => {
  const { stage } = makeStage();
  const field = write('one two, three');
  stage.addChild(field);
  const drag = (index: int): void => {
    const { x, y } = field.getCharBoundaries(index)!;
    vi.spyOn(field, 'mouseX', 'get').mockReturnValue(x);
    vi.spyOn(field, 'mouseY', 'get').mockReturnValue(y);
    stage.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_MOVE));
  };
  point(field, MouseEvent.MOUSE_DOWN, 4, 0.9);
  expect(read(field)).toBe('one t|wo, three');
  drag(2);
  expect(read(field)).toBe('on[e t]wo, three');
  drag(7);
  expect(read(field)).toBe('one t[wo], three');
  point(field, MouseEvent.MOUSE_UP, 7);
  drag(0);
  expect(read(field)).toBe('one t[wo], three');
  point(field, MouseEvent.MOUSE_DOWN, 5, 0.1, 2);
  expect(read(field)).toBe('one [two], three');
  point(field, MouseEvent.MOUSE_DOWN, 5, 0.1, 3);
  expect(read(field)).toBe('[one two, three]');
});

test('the pointer never places the caret inside an emoji', () => {
  const field = write('a😀b');
  point(field, MouseEvent.MOUSE_DOWN, 1, 0.9);
  expect(read(field)).toBe('a|😀b');
  point(field, MouseEvent.MOUSE_DOWN, 2, 0.1);
  expect(read(field)).toBe('a😀|b');
  // Nor does a line begin there.
  Object.assign(field, { text: '😀'.repeat(20), wordWrap: true, width: 60 });
  expect(field.numLines).toBeGreaterThan(5);
  for (let i = 0; i < field.numLines; i++) expect(field.getLineLength(i) % 2).toBe(0);
});

/** How many letters are measured or replaced, some of them again and again. */
function countLetters(run: () => void): number {
  const measure = vi.spyOn(FontInstance.prototype, 'getGlyph');
  const replace = vi.spyOn(String.prototype, 'replace');
  run();
  const count = replace.mock.contexts.reduce(
    (sum: number, text) => sum + String(text).length,
    measure.mock.calls.length,
  );
  measure.mockRestore();
  replace.mockRestore();
  return count;
}

test.each<[string, string, Partial<TextField>]>([
  ['a line', 'letters ', { multiline: false }],
  ['a text without blanks', 'letters', { wordWrap: true }],
  ['a password of many lines', 'secret\n', { displayAsPassword: true }],
])('the work for %s grows evenly with its length', (_name, part, options) => {
  const work = (length: int): number => {
    const field = write('', { width: 200, height: 50, ...options });
    return countLetters(() => {
      type(field, part.repeat(length / part.length));
      field.__getCaretIndexAtPoint(150, 20);
    });
  };
  expect(work(2000) / work(200)).toBeLessThan(15);
});

test('links are followed, and shown by the pointer', () => {
  const field = write('go there now', { selectable: false });
  field.setTextFormat(Object.assign(new TextFormat(), { url: 'event:there' }), 3, 8);
  const followed: unknown[] = [];
  field.addEventListener(TextEvent.LINK, ({ text }: TextEvent) => followed.push(text));
  point(field, MouseEvent.MOUSE_MOVE, 4);
  expect(field._cursorType).toBe(2);
  point(field, MouseEvent.CLICK, 4);
  point(field, MouseEvent.CLICK, 0);
  point(field, MouseEvent.MOUSE_MOVE, 0);
  expect([field._cursorType, followed]).toEqual([0, ['there']]);
});
