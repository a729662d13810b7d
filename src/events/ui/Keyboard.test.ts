/*
 * Checks the key tables through the finished Keyboard class, the translation of key events into
 * character codes, and how Multitouch and the virtual keyboard answer for stubbed touch screens.
 */
import { expect, test, vi } from 'vitest';
import { getClassInfo } from '../../kernel/classInfo';
import { Multitouch } from '../../system/Multitouch';
import { Keyboard } from './Keyboard';

test('constants name key codes, texts and characters', () => {
  const { CR, NUMPAD_DIVIDE, F15, QUOTE, PAUSE, SEARCH, KEYNAME_PAGEUP, KEYNAME_F35, STRING_F1, STRING_MODESWITCH } =
    Keyboard;
  expect([CR, NUMPAD_DIVIDE, F15, QUOTE, PAUSE, SEARCH]).toEqual([13, 111, 126, 222, 16777224, 16777247]);
  // F1 follows the four arrows in the table of texts, so its index is 4 and its character U+F704.
  expect([KEYNAME_PAGEUP, KEYNAME_F35, STRING_F1, STRING_MODESWITCH]).toEqual(['PgUp', 'F35', '\uf704', '\uf747']);
  const { CharCodeStrings } = Keyboard;
  expect([CharCodeStrings.length, CharCodeStrings[48]]).toEqual([72, 'Pause']);
  expect(getClassInfo('flash.ui::Keyboard')!.tr!.v!.find(({ n }) => n === 'ENTER')).toMatchObject({ t: 'uint' });
});

// The character comes from the key, not from the code: "1" with code 97 gives 49. Pause has code
// 19 on the page but 16777224 in the table, so it is not silent and is found by its name.
for (const [key, keyCode, charCode] of [
  ['a', 65, 97],
  [' ', 32, 32],
  ['1', 97, 49],
  ['Enter', 13, 13],
  ['Delete', 46, 127],
  ['Shift', 16, 0],
  ['F5', 116, 0],
  ['F16', 127, 0],
  ['Pause', 19, 16777224],
  ['toString', 0, 0],
  ['KEYNAME_UP', 0, 0],
  ['😀', 0, 0],
  ['', 0, 0],
] as const) {
  test(`key "${key}" with code ${keyCode} writes character ${charCode}`, () => {
    expect(Keyboard.__getCharCode({ key, keyCode })).toBe(charCode);
  });
}

test('the input mode follows what the screen can do', () => {
  vi.stubGlobal('navigator', { maxTouchPoints: 0 });
  Multitouch.inputMode = 'touchPoint';
  expect(Multitouch.inputMode).toBe('none');
  vi.stubGlobal('navigator', { maxTouchPoints: 5 });
  Multitouch.inputMode = 'touchPoint';
  // This mode is not taken, and the one set before stays.
  Multitouch.inputMode = 'gesture';
  expect(Multitouch.inputMode).toBe('touchPoint');
  expect(Keyboard.hasVirtualKeyboard).toBe(false);
  Multitouch.inputMode = 'none';
});
