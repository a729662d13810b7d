/*
 * Tries the texts that the page itself shows in a real browser, since their scrolling, focus and
 * keyboard are the browser's own. Each text is put on the page before anything is measured or
 * typed, and the page is emptied after each test. Sizes go in as pixels of the stage and come back
 * from the page divided by the pixel ratio, so the tests multiply them by it again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import bold from '../../../art/fonts/sans-bold.ttf?url';
import italic from '../../../art/fonts/sans-italic.ttf?url';
import { NativeInput } from './NativeInput';
import { NativeText } from './NativeText';
import { expectView } from '../../app/host/testing/overlays';

/**
 * An element has sizes, scrolls and takes the focus only while it is in the document. The text is
 * handed back with its own type, so that it can be made and shown in one expression.
 */
function show<T extends NativeText>(text: T): T {
  document.body.append(text.body);
  return text;
}
afterEach(() => void (document.body.textContent = ''));
/**
 * The outer element only cuts off and places. Text, scroll position and the styles of the text are
 * those of its one child.
 */
const innerOf = ({ body }: NativeText): HTMLElement => body.firstElementChild as HTMLElement;

test('shows plain text, a line for each line', () => {
  const text = show(new NativeText());
  text.setText('<b>one</b>\r\ntwo');
  // The tags come back as they were written, so they were taken as characters and not as markup.
  // The "\r\n" has become a single break.
  expect(innerOf(text).innerText).toBe('<b>one</b>\ntwo');
  expect(innerOf(text).scrollHeight).toBeGreaterThan(0);
  const styles = [
    [false, true, 'nowrap'],
    [true, true, 'pre-line'],
    [true, false, 'pre'],
  ] as const;
  // Wrapping matters only with several lines: with `multiline` off the style is "nowrap" even
  // while `wordWrap` is on.
  for (const [isMultiline, wraps, whiteSpace] of styles) {
    text.setMultiline(isMultiline);
    text.setWordWrap(wraps);
    expect(innerOf(text).style.whiteSpace).toBe(whiteSpace);
  }
});

test.each([1, 2])('scrolls by lines at a pixel ratio of %s', ratio => {
  // Has to come before the text is made: the ratio is read whenever a size, format or transform is
  // set, also in the constructor.
  vi.stubGlobal('devicePixelRatio', ratio);
  const text = show(new NativeText());
  text.setTextFormat('Arial', 12, 0xff0000, true, false, false, 'left', 0, 0, 0, 2);
  text.setMultiline(true);
  text.setSize(200, 170);
  text.setText('line\n'.repeat(20).trim());
  // A line is 15 high, 12 * 1.185 rounded up, and has a leading of 2. Twenty lines make 340, of
  // which 170 are in sight. The other 170 are ten lines, so the last position is 11.
  expect(text.getMaxScrollV()).toBe(11);
  text.setScrollV(3);
  // Two lines above the view are 34 pixels of the stage, which at a ratio of 2 are 17 of the page.
  expect([innerOf(text).scrollTop * ratio, text.getScrollV()]).toEqual([34, 3]);
});

test.each([1, 2])('the text lies where the matrix says at a pixel ratio of %s', ratio => {
  vi.stubGlobal('devicePixelRatio', ratio);
  const text = show(new NativeText());
  text.setTransform(2, 0, 0, 3, 40, 60);
  // The inner element lies inside the outer one by the width of a scroll bar, which the matrix
  // scales too. With a bar of 15 that would be 30 to the right and 45 down, and negative margins
  // have to take exactly this back.
  const { left, top } = innerOf(text).getBoundingClientRect();
  expect([left * ratio, top * ratio]).toEqual([40, 60]);
});

test('a wheel that is off neither scrolls nor tells', () => {
  const text = show(new NativeText());
  const handler = vi.fn();
  text.setMouseHandler(handler);
  // `dispatchEvent` answers false once a listener has prevented the default, which works only on
  // an event that is cancelable.
  const turn = (): boolean => innerOf(text).dispatchEvent(new WheelEvent('wheel', { cancelable: true }));
  expect([turn(), handler.mock.calls.length]).toEqual([true, 1]);
  text.setMouseWheel(false);
  expect([turn(), handler.mock.calls.length]).toEqual([false, 1]);
});

test('an input takes what its limits allow, and tells of keys and changes', async () => {
  const input = show(new NativeInput());
  const keys = vi.fn();
  const texts: string[] = [];
  input.setKeyboardHandler(({ type }) => keys(type));
  input.setChangeHandler(() => texts.push(input.getText()));
  input.setRestrict('a-z');
  input.setFocus(true);
  expect(input.isFocused()).toBe(true);
  await userEvent.keyboard('a1b');
  // The "1" is typed and taken out again before the change is told, so "a" is reported twice. Keys
  // are told whatever the limits say: three of them, each down and up, make 6.
  expect([texts, keys.mock.calls.length]).toEqual([['a', 'a', 'ab'], 6]);

  input.setSelection(1, 1);
  await userEvent.keyboard('2');
  // Writing the value anew would move the caret to the end. It is put back to the length of what
  // remains before it: of "a2" that is "a", hence 1.
  expect([input.getText(), input.getSelectionBegin(), input.getSelectionEnd()]).toEqual(['ab', 1, 1]);

  input.setRestrict('');
  input.setText('1\r\n23456');
  // A limit also cuts the text that is already there. The break was made a single "\n" before and
  // counts as one character, so three of them are "1\n2".
  input.setMaxChars(3);
  expect(input.getText()).toBe('1\n2');
  // 0 lifts the limit, but what was cut is gone, so the text is set again.
  input.setMaxChars(0);
  input.setText('123456');
  expect(input.getText()).toBe('123456');
  input.setFocus(false);
  expect(input.isFocused()).toBe(false);
});

test('looks like this', async () => {
  // Fonts of our own, since each machine has others.
  const faces = [
    new FontFace('Tale', `url(${italic})`, { style: 'italic' }),
    new FontFace('Tale', `url(${bold})`, { weight: 'bold' }),
  ];
  // The faces must be loaded before the picture is taken, or the texts could appear in another
  // font.
  for (const face of faces) document.fonts.add(await face.load());
  const [text, input] = [show(new NativeText()), show(new NativeInput())];
  // The lines are 26 apart: 18 * 1.185 rounded up is 22, and the leading adds 4. At a height of 75
  // the third one is cut off a little at the bottom.
  text.setTextFormat('Tale', 18, 0x203050, false, true, false, 'left', 10, 60, 0, 4);
  text.setMultiline(true);
  text.setSize(300, 75);
  text.setTransform(1, 0, 0, 1, 20, 15);
  text.setText('Hold the gate.\r\nThe riders come at dawn, and there are more of them than we have arrows.');
  input.setTextFormat('Tale', 24, 0x802020, true, false, true, 'center', 0, 0, 0, 0);
  input.setSize(300, 30);
  input.setTransform(1, 0, 0, 1, 20, 105);
  input.setText('Brannoc');
  const stage = document.createElement('div');
  stage.style.cssText = 'position: absolute; left: 0; top: 0; width: 340px; height: 150px; background: #e9dfc8';
  // Appending moves both elements out of the body, so that they lie over the background of the
  // stage and are part of its picture.
  stage.append(text.body, input.body);
  document.body.append(stage);
  await expectView(stage, 'texts', 500);
});
