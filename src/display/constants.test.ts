import { expect, test } from 'vitest';
import { ClipboardTransferMode } from '../air/ClipboardTransferMode';
import { definitionOf } from '../kernel/class';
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

test('there are no screens to ask for', () => {
  expect(Screen.mainScreen).toBeUndefined();
  expect(new Screen().bounds).toBeUndefined();
});
