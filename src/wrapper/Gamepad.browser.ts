import { expect, test } from 'vitest';
import { Point } from '../core/geom/Point';
import { Sprite } from '../display/Sprite';
import { mouse, openStage } from '../display/testing/page';
import { Event } from '../events/Event';
import type { MouseEvent } from '../events/input/MouseEvent';
import { Gamepad } from './Gamepad';
import type { GamepadEvent } from './events/GamepadEvent';
import { embedThemes } from './testing/libraries';
import { ThemeBackground } from './ui/base/ThemeBackground';

embedThemes();

test('the game hears of its place at once and after each resize, and the border stays around it and keeps its fingers', () => {
  const { stage, canvas } = openStage();
  const heard: string[] = [];
  stage.addEventListener('viewport', ({ data }: GamepadEvent) => heard.push(String(data)));
  expect(Gamepad.viewport).toBeNull();
  expect(() => Gamepad.initialize(stage, 5)).toThrow('Wrong type');

  Gamepad.initialize(stage, new Point(200, 300), []);
  expect(heard).toEqual(['(x=100, y=0, w=200, h=300)']);
  expect(Gamepad.viewport!.x).toBe(100);
  expect(() => Gamepad.initialize(stage, new Point(1, 1))).toThrow("can't call initialize more then once");

  const top = () => stage.getChildAt(stage.numChildren - 1) as Sprite;
  const layer = top();
  const border = layer.getChildAt(0)!;
  expect(border).toBeInstanceOf(ThemeBackground);
  stage.addChild(new Sprite());
  expect(top()).toBe(layer);
  expect([50, 200, 350].map(x => border.hitTestPoint(x, 150, true))).toEqual([true, false, true]);

  const pressed: number[] = [];
  stage.addEventListener('click', ({ stageX }: MouseEvent) => pressed.push(stageX));
  for (const x of [50, 200, 350]) {
    mouse(canvas, 'mousedown', x, 150);
    mouse(canvas, 'mouseup', x, 150);
  }
  expect(pressed).toEqual([200]);

  // Whoever touched the border still plays.
  stage.focus = border as Sprite;
  stage.dispatchEvent(new Event(Event.RESIZE));
  expect(heard).toHaveLength(2);
  expect(stage.focus).toBeNull();
});
