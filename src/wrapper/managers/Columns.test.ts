import { beforeEach, expect, test, vi } from 'vitest';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import type { Stage } from '../../display/Stage';
import { Event } from '../../events/Event';
import { Capabilities } from '../../system/Capabilities';
import type { BaseControl } from '../controls/base/BaseControl';
import { ControlArrows } from '../controls/ControlArrows';
import { ControlButton } from '../controls/ControlButton';
import { ControlJoystick } from '../controls/ControlJoystick';
import { ControlPedal } from '../controls/ControlPedal';
import { ControlShooterFire } from '../controls/ControlShooterFire';
import { ControlStart } from '../controls/ControlStart';
import { ControlWheelRotate } from '../controls/ControlWheelRotate';
import { GamepadData } from '../models/GamepadData';
import type { JoystickModel } from '../models/stickModels';
import { embedThemes } from '../testing/libraries';
import { ControlsManager } from './ControlsManager';

embedThemes();

/** What the device's camera takes of the sides and bars of the top and the bottom, and whether the page has its panel. */
const page = vi.hoisted(() => ({ insets: [0, 0, 0], hasPanel: false }));
vi.mock('../utils/clearArea', () => ({
  clearArea: ({ stageWidth, stageHeight }: Stage) => {
    const [side, top, bottom] = page.insets as [number, number, number];
    return new Rectangle(side, top, stageWidth - 2 * side, stageHeight - top - bottom);
  },
}));
vi.mock('../settingsPanel', () => ({
  settingsPanel: () =>
    page.hasPanel ? { align: 'right', cover: () => ({ width: CORNER.width, height: CORNER.height }) } : null,
}));
const CORNER = { width: 40, height: 60 };

/** Inches from top to bottom. */
let screen: number;
beforeEach(() => {
  screen = 8;
  Object.assign(page, { insets: [0, 0, 0], hasPanel: false });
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
    [856, 0, 168, 309],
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

const games: Record<string, () => BaseControl[]> = {
  'arrows and two buttons': () => [new ControlArrows(), ...buttons(2)],
  'wheel and pedals': () => [new ControlWheelRotate(), new ControlPedal('right')],
  'stick and four buttons': () => [new ControlJoystick(), ...buttons(4)],
  'a large button between small ones': () => [
    new ControlArrows(),
    ...buttons(1),
    new ControlShooterFire(),
    ...buttons(1),
  ],
};
const screens = [
  [568, 320, 0, 0, 0],
  [667, 375, 0, 0, 0],
  [393, 727, 0, 0, 0],
  [852, 393, 59, 0, 21],
  [393, 852, 0, 59, 34],
  [1024, 768, 0, 0, 0],
  [768, 1024, 0, 0, 0],
] as const;

test('an upright game stands where it is larger, between its controls or above them', () => {
  const { data, manager, stage } = layOut('auto', 'window', 'center', ...games['stick and four buttons']!());
  const isAbove = [
    [700, 720],
    [393, 852],
  ].map(([stageWidth, stageHeight]) => {
    Object.assign(stage, { stageWidth, stageHeight });
    manager._onResize(new Event(Event.RESIZE));
    return data.gameRectangle!.width === stageWidth;
  });
  expect(isAbove).toEqual([false, true]);
});

test.each(
  Object.keys(games).flatMap(game =>
    ['window', 'transparent'].flatMap(mode => ['center', 'bottom'].map(alignment => [game, mode, alignment] as const)),
  ),
)('%s: nothing lies over something else, in mode "%s", alignment "%s"', (game, mode, alignment) => {
  screen = 2.5;
  page.hasPanel = true;
  const controls = games[game]!();
  const { data, manager, stage } = layOut(
    mode === 'window' ? new Point(800, 480) : 'auto',
    mode,
    alignment,
    ...controls,
  );
  for (const [width, height, side, top, bottom] of screens) {
    page.insets = [side, top, bottom];
    Object.assign(stage, { stageWidth: width, stageHeight: height });
    manager._onResize(new Event(Event.RESIZE));
    const bounds = controls.map(({ model }) => model.controlBounds);
    const others = [new Rectangle(width - CORNER.width, 0, CORNER.width, CORNER.height)];
    if (mode === 'window') others.push(data.gameRectangle!);
    const clear = new Rectangle(side, top, width - 2 * side, height - top - bottom);
    const name = `${width} × ${height}`;
    bounds.forEach((place, i) => {
      // Sums of scaled sizes may be off by a trifle.
      place = place.clone();
      place.inflate(-0.01, -0.01);
      expect(clear.containsRect(place), `${name}: ${list(place).join()}`).toBe(true);
      for (const other of [...others, ...bounds.slice(i + 1)])
        expect(place.intersects(other), `${name}: ${list(place).join()} and ${list(other).join()}`).toBe(false);
    });
    // Upright the game takes the whole width.
    if (width < height) expect(data.gameRectangle!.width).toBeCloseTo(width);
  }
});

test('seven are refused', () => {
  expect(() => layOut(new Point(800, 480), 'window', 'center', ...buttons(7))).toThrow(
    'Too many controls on right side.\n You have a capacity of 6 for one side.',
  );
});

test('a stick that is held while the page gets another size comes to the finger when that moves, pushed as before', () => {
  const [held, free] = [new ControlJoystick(), new ControlJoystick()];
  const layouts = [held, free].map(stick => layOut('auto', 'auto', 'bottom', stick));
  const model = held.model as JoystickModel;
  held.onMouseDown(300, 300, 0);
  held.onMouseMove(340, 320, 0);
  const pushed = { x: expect.closeTo(model.x), y: expect.closeTo(model.y) };
  for (const { manager, stage } of layouts) {
    Object.assign(stage, { stageWidth: 538, stageHeight: 1024 });
    manager._onResize(new Event(Event.RESIZE));
  }
  expect([places(held), model]).toEqual([places(free), expect.objectContaining(pushed)]);
  held.onMouseMove(200, 800, 0);
  expect([model.controlBounds.contains(200, 800), model]).toEqual([true, expect.objectContaining(pushed)]);
  held.onMouseUp(200, 800, 0);
  expect(places(held)).toEqual(places(free));
});
