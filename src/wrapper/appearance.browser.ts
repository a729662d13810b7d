import { expect, test, vi } from 'vitest';
import { Point } from '../core/geom/Point';
import type { Rectangle } from '../core/geom/Rectangle';
import type { Bitmap } from '../display/Bitmap';
import type { Sprite } from '../display/Sprite';
import { openStage } from '../display/testing/page';
import { Event } from '../events/Event';
import { Gamepad } from './Gamepad';
import type { OnProgress } from './host/HostSDK';
import { embedThemes } from './testing/libraries';

embedThemes();

test('the border comes in from the edges while the picture of the host shrinks into the place of the game', () => {
  const { stage } = openStage();
  const targets: string[] = [];
  let tell!: OnProgress;
  vi.stubGlobal('Quillfen', {
    ui: {
      getStyle: () => ({ preloaderBgColor: '#336699' }),
      animateTo(target: Rectangle, callback: OnProgress) {
        targets.push(String(target));
        tell = callback;
      },
      updateAnimationRect: (target: Rectangle) => targets.push(String(target)),
    },
  });
  Gamepad.initialize(stage, new Point(100, 100));
  const layer = stage.getChildAt(stage.numChildren - 1) as Sprite;
  const cover = () => layer.getChildAt(layer.numChildren - 1) as Bitmap;
  const children = layer.numChildren;

  // At first the game's place fills the screen.
  tell(0);
  expect([layer.numChildren, layer.scaleX]).toEqual([children + 1, 4 / 3]);
  const { x, width } = cover().getBounds(stage);
  expect([x, width]).toEqual([expect.closeTo(0, 1), expect.closeTo(400, 1)]);
  expect(cover().bitmapData!.getPixel(0, 0)).toBe(0x336699);
  tell(0.5);
  expect(cover().getBounds(stage).x).toBeCloseTo(25, 1);
  tell(1);
  tell(1, true);
  expect([layer.numChildren, layer.scaleX, layer.x, layer.y]).toEqual([children, 1, 0, 0]);

  stage.dispatchEvent(new Event(Event.RESIZE));
  expect(new Set(targets)).toEqual(new Set(['(x=50, y=0, w=300, h=300)']));
  expect(targets).toHaveLength(3);
});
