/*
 * Checks the conversions between colour numbers and colour texts that need no page.
 */
import { expect, test } from 'vitest';
import { ColorTransform } from '../../geom/ColorTransform';
import { CSSColor } from './CSSColor';

test('colour texts become numbers', () => {
  const texts = ['rgb(255, 128, 0)', 'x rgb( 1 ,2,3 )', 'rgba(1, 2, 3, 0.5)', 'red', 'rgb(300,0,0)'];
  // Channels aren't clamped: 300 << 16 is 0x12c0000. The rgba form and bare names don't match the
  // pattern and give 0.
  expect(texts.map(text => CSSColor.stringToHex(text))).toEqual([0xff8000, 0x010203, 0, 0, 0x12c0000]);
  const numbers = ['#ffffff', 'ff8800', '0x00FF00', '10', '', 'red'];
  expect(numbers.map(text => CSSColor.numberStringToHex(text))).toEqual([0xffffff, 0xff8800, 0xff00, 16, 0, 0]);
});

test('numbers become colour texts', () => {
  expect(CSSColor.hexToString(0xff8000)).toBe('rgb(255,128,0)');
  expect(CSSColor.hexToString(0xff8000, 0.25)).toBe('rgba(255,128,0,0.25)');
  expect(CSSColor.hexToStringSimple(0xff000000)).toBe('rgba(0,0,0,1)');
  expect(CSSColor.hexToStringSimple(0x80ff0000)).toBe('rgba(255,0,0,0.5019607843137255)');
  expect(CSSColor.ButtonFace).toBe('ButtonFace');
});

test('a colour transform darkens and brightens no further than black and white', () => {
  // Red is 100 - 200, held at 0; green is 100 * 0.5 = 50; blue is 200 + 200, held at 255. Alpha
  // becomes 0.5, which selects the rgba form.
  const darker = new ColorTransform(1, 0.5, 1, 0.5, -200, 0, 200);
  expect(CSSColor.hexToString(0x6464c8, 1, darker)).toBe('rgba(0,50,255,0.5)');
});
