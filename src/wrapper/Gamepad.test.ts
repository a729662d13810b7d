import { expect, test, vi } from 'vitest';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import type { Stage } from '../display/Stage';
import { Capabilities } from '../system/Capabilities';
import { ControlArrows } from './controls/ControlArrows';
import { ControlsManager } from './managers/ControlsManager';
import { GamepadData } from './models/GamepadData';
import { embedThemes } from './testing/libraries';

embedThemes();
vi.mock('./utils/clearArea', () => ({
  clearArea: ({ stageWidth, stageHeight }: Stage) => new Rectangle(0, 0, stageWidth, stageHeight),
}));

const stageOf = (stageWidth: number, stageHeight: number): Stage => ({ stageWidth, stageHeight }) as Stage;

test.each([
  ['a wide stage', 1920, 1080, new Point(700, 470), 'window', [155.7446808510639, 0, 1608.5106382978722, 1080]],
  ['a tall stage', 1080, 1920, new Point(700, 470), 'auto', [0, 597.4285714285713, 1080, 725.1428571428572]],
  ['no stage', 0, 0, new Point(700, 470), 'window', [0, 0, 0, 0]],
  ['a game of any size', 1920, 1080, 'auto', 'window', [0, 0, 1920, 1080]],
  ['a game under its controls', 1920, 1080, 'auto', 'auto', [0, 0, 1920, 1080]],
  ['a game of unknown size', 1000, 600, 'full', 'window', [100, 0, 800, 600]],
])('%s: %i × %i', (_, width, height, size, mode, [x, y, w, h]) => {
  const data = new GamepadData();
  data.initialize(size, stageOf(width, height), null, null, mode, 'center');
  new ControlsManager(data).initialize();
  const { gameRectangle } = data;
  expect(gameRectangle!.x).toBeCloseTo(x!, 9);
  expect(gameRectangle!.y).toBeCloseTo(y!, 9);
  expect(gameRectangle!.width).toBeCloseTo(w!, 9);
  expect(gameRectangle!.height).toBeCloseTo(h!, 9);
});

test.each([
  ['window', 300, new Point(800, 600), 'window', [300, 45, 1320, 990]],
  ['bumper', 300, new Point(800, 600), 'bumper', [240, 0, 1440, 1080]],
  ['bumper', 500, new Point(800, 600), 'window', [500, 195, 920, 690]],
  ['window', 300, 'auto', 'window', [300, 0, 1320, 1080]],
])('in mode "%s" a game has room beside controls of %i pixels', (asked, width, size, chosen, place) => {
  vi.spyOn(Capabilities, 'isMobile', 'get').mockReturnValue(true);
  const data = new GamepadData();
  data.initialize(size, stageOf(1920, 1080), null, [new ControlArrows()], asked, 'center');
  data.currentTheme!.__model('ArrowsModel')!.minAreaWidth = (width * 538) / 1080;
  new ControlsManager(data).initialize();
  const { x, y, width: w, height } = data.gameRectangle!;
  expect([data.gamepadMode, [x, y, w, height].map(Math.round)]).toEqual([chosen, place]);
});

test.each([
  [470, 'window', 'Wrong type of gameRatio property! This propery should be String or Point'],
  [new Rectangle(), 'window', 'Wrong type of gameRatio property! This propery should be String or Point'],
  [new Point(7, 4), 'transparent', "resizeMode 'transparent' can be used only with gameSize == 'auto'!"],
])('the size %s in mode "%s" is refused', (size, mode, message) => {
  expect(() => new GamepadData().initialize(size, stageOf(1, 1), null, null, mode, 'center')).toThrow(message);
});
