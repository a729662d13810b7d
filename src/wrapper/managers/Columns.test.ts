import { beforeEach, expect, test, vi } from 'vitest';
import { Point } from '../../core/geom/Point';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { Stage } from '../../display/Stage';
import { Event } from '../../events/Event';
import { Capabilities } from '../../system/Capabilities';
import type { BaseControl } from '../controls/base/BaseControl';
import { ControlArrows } from '../controls/ControlArrows';
import { ControlButton } from '../controls/ControlButton';
import { ControlJoystick } from '../controls/ControlJoystick';
import { ControlShooterFire } from '../controls/ControlShooterFire';
import { ControlStart } from '../controls/ControlStart';
import { GamepadData } from '../models/GamepadData';
import { embedThemes } from '../testing/libraries';
import { ControlsManager } from './ControlsManager';

embedThemes();

/** Inches from top to bottom. */
let screen: number;
beforeEach(() => {
  screen = 8;
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(Capabilities, 'isMobile', 'get').mockReturnValue(true);
  vi.spyOn(Capabilities, 'screenResolutionY', 'get').mockReturnValue(100);
  vi.spyOn(Capabilities, 'screenDPI', 'get').mockImplementation(() => 100 / screen);
});

/** On a stage of 1024 × 538, on which the theme's sizes are pixels. */
function layOut(gameSize: Point | 'auto', mode: string, alignment: string, ...controls: BaseControl[]) {
  const data = new GamepadData();
  const stage = { stageWidth: 1024, stageHeight: 538 };
  data.initialize(gameSize, stage as Stage, null, controls, mode, alignment);
  const manager = new ControlsManager(data);
  manager.initialize();
  return { data, manager, stage };
}

const list = ({ x, y, width, height }: Rectangle): number[] => [x, y, width, height].map(Math.round);
const places = (...controls: BaseControl[]): number[][] => controls.map(({ model }) => list(model.controlBounds));
const areas = (...controls: BaseControl[]): number[][] => controls.map(({ model }) => list(model.controlHitArea));

test('controls beside the game are stacked in its margins, which are all theirs to touch', () => {
  const [start, arrows, fire, key] = [
    new ControlStart('left'),
    new ControlArrows(),
    new ControlShooterFire(),
    new ControlButton(),
  ];
  const { data } = layOut(new Point(800, 480), 'window', 'center', start, arrows, fire, key);
  expect(list(data.gameRectangle!)).toEqual([168, 63, 688, 413]);
  expect(places(start, arrows, fire, key)).toEqual([
    [42, 0, 84, 42],
    [0, 239, 168, 168],
    [884, 309, 112, 112],
    [898, 225, 84, 84],
  ]);
  expect(areas(arrows, fire, key)).toEqual([
    [0, 0, 168, 538],
    [856, 309, 168, 229],
    [856, 16, 168, 293],
  ]);
});

test('controls over the game stand in the corners, and a stick takes half of the screen', () => {
  const [stick, key, second] = [new ControlJoystick(), new ControlButton(), new ControlButton()];
  const { data } = layOut('auto', 'auto', 'bottom', stick, key, second);
  expect([list(data.gameRectangle!), data.gamepadMode]).toEqual([[0, 0, 1024, 538], null]);
  expect(places(stick, key, second)).toEqual([
    [24, 346, 168, 168],
    [916, 388, 84, 84],
    [916, 304, 84, 84],
  ]);
  expect(areas(stick, key, second)).toEqual([
    [0, 269, 512, 269],
    [916, 388, 108, 150],
    [916, 269, 108, 119],
  ]);
});

test('on a small screen controls grow as far as the margins go', () => {
  screen = 2.5;
  const arrows = new ControlArrows();
  layOut(new Point(500, 538), 'window', 'center', arrows);
  expect(places(arrows)).toEqual([[5, 143, 252, 252]]);
  layOut(new Point(550, 538), 'window', 'center', arrows);
  expect(places(arrows)).toEqual([[1, 151, 235, 235]]);
});

const buttons = (count: int): BaseControl[] => Array.from({ length: count }, () => new ControlButton());

test.each([
  ['window', 'center', 1024, 538],
  ['window', 'center', 844, 390],
  ['transparent', 'center', 1024, 538],
  ['transparent', 'bottom', 667, 375],
  ['transparent', 'bottom', 915, 412],
])('six buttons on a side have room: %s, %s, on %i × %i', (mode, alignment, width, height) => {
  const six = buttons(6);
  const arrows = new ControlArrows();
  const { manager, stage } = layOut(mode === 'window' ? new Point(800, 480) : 'auto', mode, alignment, arrows, ...six);
  Object.assign(stage, { stageWidth: width, stageHeight: height });
  manager._onResize(new Event(Event.RESIZE));
  const [lowest, highest] = [six[0]!.model.controlBounds, six[5]!.model.controlBounds];
  expect(highest.y).toBeGreaterThanOrEqual(0);
  expect(lowest.bottom).toBeLessThanOrEqual(height);
  for (let i = 1; i < 6; i++) expect(six[i]!.model.controlBounds.bottom).toBeCloseTo(six[i - 1]!.model.controlBounds.y);
  // Only the full side shrinks, and not by much.
  expect(arrows.model.controlBounds.height).toBeCloseTo(168 * Math.max(width / 1024, height / 538));
  expect(lowest.height).toBeGreaterThan((height / 6) * 0.75);
});

test.each([
  [393, 727],
  [802, 293],
  [1024, 768],
])('on %i × %i every control answers in its middle, and the game beside them', (width, height) => {
  const controls = [new ControlArrows(), new ControlShooterFire(), ...buttons(2)];
  const { data, manager, stage } = layOut(new Point(800, 480), 'window', 'center', ...controls);
  Object.assign(stage, { stageWidth: width, stageHeight: height });
  manager._onResize(new Event(Event.RESIZE));
  const { x, right, y } = data.gameRectangle!;
  const middles = controls.map(({ model: { controlBounds: at } }) => [at.x + at.width / 2, at.y + at.height / 2]);
  const found = [...middles, [x + 1, y + 1], [right - 1, y + 1]].map(([atX, atY]) =>
    controls.findIndex(control => control.hitTest(atX!, atY!, 0)),
  );
  expect(found).toEqual([0, 1, 2, 3, -1, -1]);
});

test('seven are refused', () => {
  expect(() => layOut(new Point(800, 480), 'window', 'center', ...buttons(7))).toThrow(
    'Too many controls on right side.\n You have a capacity of 6 for one side.',
  );
});

test('a stick that is held while the phone turns goes to its new place', () => {
  const [held, free] = [new ControlJoystick(), new ControlJoystick()];
  const layouts = [held, free].map(stick => layOut('auto', 'auto', 'bottom', stick));
  held.onMouseDown(300, 300, 0);
  for (const { manager, stage } of layouts) {
    Object.assign(stage, { stageWidth: 538, stageHeight: 1024 });
    manager._onResize(new Event(Event.RESIZE));
  }
  expect([held.isControlPressed(0), places(held)]).toEqual([false, places(free)]);
});
