import { expect, test } from 'vitest';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import type { Stage } from '../display/Stage';
import { ControlsManager } from './managers/ControlsManager';
import { GamepadData } from './models/GamepadData';
import { embedThemes } from './testing/libraries';

embedThemes();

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
  [470, 'window', 'Wrong type of gameRatio property! This propery should be String or Point'],
  [new Rectangle(), 'window', 'Wrong type of gameRatio property! This propery should be String or Point'],
  [new Point(7, 4), 'transparent', "resizeMode 'transparent' can be used only with gameSize == 'auto'!"],
])('the size %s in mode "%s" is refused', (size, mode, message) => {
  expect(() => new GamepadData().initialize(size, stageOf(1, 1), null, null, mode, 'center')).toThrow(message);
});
