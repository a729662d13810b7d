import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import sans from '../../../art/fonts/sans.ttf?bytes';
import type { Bitmap } from '../../display/Bitmap';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { Sprite } from '../../display/Sprite';
import { drawTree } from '../../display/testing/drawTree';
import { makeStage } from '../../display/testing/tree';
import { clock } from '../../kernel/testing/clock';
import { openDrawing, type TestContext } from '../../render2d/testing';
import { Capabilities } from '../../system/Capabilities';
import { addFont, forgetGlyphs, loadDeviceFonts } from '../../text/testing/fonts';
import { expectPicture } from '../../testing/picture';
import type { SWF } from '../../swf/SWF';
import '../../swf/instance/DynamicText';
import '../../swf/instance/Shape';
import type { BaseControl } from '../controls/base/BaseControl';
import { ControlArrows } from '../controls/ControlArrows';
import { ControlButton } from '../controls/ControlButton';
import { ControlCamera } from '../controls/ControlCamera';
import { ControlCheckBox } from '../controls/ControlCheckBox';
import { ControlJoystick } from '../controls/ControlJoystick';
import { ControlPedal } from '../controls/ControlPedal';
import { ControlPedalBrake } from '../controls/ControlPedalBrake';
import { ControlPedalGas } from '../controls/ControlPedalGas';
import { ControlShooterFire } from '../controls/ControlShooterFire';
import { ControlWheelRotate } from '../controls/ControlWheelRotate';
import { library } from '../libraries';
import { embedArtwork, embedThemes } from '../testing/libraries';
import type { BaseComponent } from '../ui/base/BaseComponent';
import { kindOf } from './controlKinds';
import { DevButton, DevCheckBox } from './developer/captioned';
import { DeveloperTheme } from './developer/DeveloperTheme';

beforeAll(async () => {
  await loadDeviceFonts();
  addFont(`embedded|regular::${library.controls}|81|Myriad Pro`, sans());
  embedThemes();
});

const makeControls = (): BaseControl[] => [
  new ControlArrows(),
  new ControlJoystick(),
  new ControlCamera(),
  new ControlWheelRotate(),
  new ControlPedal('left'),
  new ControlPedal('right'),
  new ControlPedalGas(),
  new ControlPedalBrake(),
  new ControlShooterFire(),
  new ControlButton(),
  new ControlCheckBox('right', 16),
];

const SCALE = 0.5;

let drawing: TestContext;
let artwork: SWF;
let stage: DisplayObjectContainer;

function open(width: number, height: number, version: 1 | 2 = 2): void {
  stage = makeStage().stage;
  drawing = openDrawing(version, width, height);
  artwork = embedArtwork();
  // Captions take their colours in turn.
  for (const Button of [DevButton, DevCheckBox]) Object.assign(Button, { _controlNum: 0 });
}

beforeEach(() => {
  clock.stop();
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(Capabilities, 'pixelAspectRatio', 'get').mockReturnValue(1);
});
afterEach(() => {
  // Its pictures belong to the context.
  artwork.unregister();
  forgetGlyphs();
});

/** Puts a control on the stage. */
function show(control: BaseControl, theme: DeveloperTheme, x: number, y: number): BaseComponent {
  const { model } = kindOf(control.controlType)!;
  control.guiModel = theme.__model(model);
  control.updateRectScale(SCALE);
  control.model.controlBoundsX = x;
  control.model.controlBoundsY = y;
  const component = theme.__component(model, control.model);
  component.update();
  stage.addChild(component);
  return component;
}

/** A finger in the middle of the control, which then moves a little. */
function press(control: BaseControl): void {
  const { x, y, width, height } = control.model.controlBounds;
  // A wheel comes to the finger with its upper part.
  const middle = control instanceof ControlWheelRotate ? y + height / 4 : y + 0.6 * height;
  control.onMouseDown(x + width / 2, middle, 0);
  control.onMouseMove(x + width / 2 + 8, middle, 0);
}

test.each([
  ['window', 2],
  ['window', 1],
  ['transparent', 2],
  ['transparent', 1],
] as const)('all controls, free, held and disabled, in mode "%s" on WebGL %i', async (mode, version) => {
  open(780, 270, version);
  const ground = new Sprite();
  ground.graphics.beginFill(mode === 'window' ? 0x2a1745 : 0x7f9a6a);
  ground.graphics.drawRect(0, 0, 780, 270);
  stage.addChild(ground);
  const theme = new DeveloperTheme(mode);
  const rows = [makeControls(), makeControls(), makeControls()];
  rows.forEach((controls, row) => {
    let x = 2;
    for (const control of controls) {
      show(control, theme, x, 2 + 90 * row);
      x += control.model.controlBounds.width + 4;
    }
  });
  rows[1]!.forEach(press);
  clock.pass(800);
  for (const control of rows[2]!) control.enabled = false;
  drawTree(drawing, stage);
  await expectPicture(drawing.canvas, `src/wrapper/pictures/${mode}`, { mayDiffer: 60 });
});

test.each([new ControlJoystick(), new ControlCamera(), new ControlWheelRotate()])(
  '$controlType is drawn where its finger is',
  control => {
    open(100, 100);
    const picture = show(control, new DeveloperTheme('window'), 0, 0);
    const { controlBounds: bounds, controlHitArea: area } = control.model;
    area.width = area.height = 600;
    control.onMouseDown(300, 300, 0);
    control.onMouseMove(320, 320, 0);
    expect([picture.x, picture.y]).toEqual([bounds.x, bounds.y]);
    expect(bounds.contains(320, 320)).toBe(true);
    control.onMouseUp(320, 320, 0);
    expect([picture.x, picture.y]).toEqual([0, 0]);
  },
);

test('a tap is seen for a while, and a key that is held after a tap stays pressed', () => {
  open(100, 100);
  const fire = new ControlShooterFire();
  const picture = show(fire, new DeveloperTheme('window'), 0, 0).getChildAt(1) as Bitmap;
  const up = picture.bitmapData;
  const isUp = (): boolean => picture.bitmapData === up;
  const tap = (): void => {
    press(fire);
    fire.onMouseUp(0, 0, 0);
  };
  tap();
  clock.pass(100);
  expect(isUp()).toBe(false);
  clock.pass(100);
  expect(isUp()).toBe(true);
  tap();
  // A keyboard has the key too, and releases it.
  fire.onKeyUp(88);
  press(fire);
  clock.pass(300);
  expect(isUp()).toBe(false);
});
