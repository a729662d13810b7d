/*
 * Checks the constants that scripts reach by name: the values of a class, their order where it is
 * compared, and that such a class can't be instantiated. The bare imports run their modules, so
 * that `definitionOf` can look the classes up.
 */
import { expect, test } from 'vitest';
import { ClipboardTransferMode } from '../air/desktop/ClipboardTransferMode';
import { definitionOf } from '../kernel/class';
import { BlendMode } from '../render2d/BlendMode';
import { Shape } from './Shape';
import { Screen } from './stage/Screen';
import './stage/StageAlign';
import './loading/SWFVersion';

test('classes of constants are found by their names and hold nothing else', () => {
  expect({ ...(definitionOf('flash.display::StageAlign') as object) }).toEqual({
    TOP: 'T', LEFT: 'L', BOTTOM: 'B', RIGHT: 'R', TOP_LEFT: 'TL', TOP_RIGHT: 'TR', BOTTOM_LEFT: 'BL', BOTTOM_RIGHT: 'BR',
  }); // prettier-ignore
  expect(Object.values(definitionOf('flash.display::SWFVersion') as object)).toEqual([
    1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12,
  ]);
  expect(() => new ClipboardTransferMode()).toThrow('Abstract class Error');
});

test('an object takes every blend mode that scripts can name', () => {
  const shape = new Shape();
  const names = Object.values(BlendMode);
  // One shape takes all the modes in turn, so each must replace the one before and read back
  // unchanged.
  expect(names.map(name => Object.assign(shape, { blendMode: name }).blendMode)).toEqual(names);
  // Joining the keys pins their order as well as their names.
  expect(Object.keys(BlendMode).join(' ')).toBe(
    'NORMAL LAYER MULTIPLY SCREEN LIGHTEN DARKEN DIFFERENCE ADD SUBTRACT INVERT ALPHA ERASE OVERLAY HARDLIGHT SHADER DISABLED ' +
      'INTERSECT_INTERCHANGE ALPHA_RGB ERASE_RGB XOR',
  );
});

test('there are no screens to ask for', () => {
  expect(Screen.mainScreen).toBeUndefined();
  expect(new Screen().bounds).toBeUndefined();
});
