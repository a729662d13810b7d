import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import buttons from '../../art/built/Buttons.swf?bytes';
import { ByteArray } from '../core/utils/ByteArray';
import { DisplayObject } from '../display/DisplayObject';
import { exitTimelines } from '../display/stage/timelines';
import { makeStage } from '../display/testing/tree';
import { MouseEvent } from '../events/input/MouseEvent';
import { codecReady } from '../kernel/codec/start';
import { SWF } from '../swf/SWF';
import '../swf/instance/Shape';
import { MainTimeline } from './ButtonsTimeline';
import { library } from './libraries';
import { Logo } from './Logo';
import { MoreGames } from './MoreGames';
import { Quillfen } from './Quillfen';

beforeAll(async () => {
  await codecReady();
  new SWF(new ByteArray().__fromSubUint8Array(buttons()), library.buttons).register();
});

// Shadows need a GPU.
beforeEach(() => void vi.spyOn(DisplayObject.prototype, 'filters', 'set').mockReturnValue());

test('badges take the size of their menu and stand in its corners', () => {
  const more = new MoreGames();
  expect([more.x, more.y]).toEqual([Math.trunc(more.width / 2 + 40), Math.trunc(768 - more.height / 2 - 31)]);
  const logo = new Logo(768, 1024, null, false);
  expect(logo.scaleX).toBeCloseTo(1024 / 768, 9);
  expect([logo.x, logo.y]).toEqual([
    Math.trunc(768 - logo.width / 2 - (23 * 4) / 3),
    Math.trunc(1024 - logo.height / 2 - (45 * 4) / 3),
  ]);
  const { x, y } = logo;
  expect(logo.align('middle', 'left').y).toBe(y);
  expect(logo.x).toBeLessThan(x);
});

test('the library shows both badges on a menu of its own', () => {
  const { stage } = makeStage();
  const menu = new MainTimeline();
  stage.addChild(menu);
  exitTimelines(1);
  const badges = [menu.getChildAt(0), menu.getChildAt(1)];
  expect(badges.map(badge => [badge!.constructor, badge!.scaleX])).toEqual([
    [Logo, 1],
    [MoreGames, 1],
  ]);
});

test('the host decides which badges are there and lead somewhere', () => {
  const opened = vi.spyOn(Quillfen.ui, 'openElement');
  const tap = (badge: Logo | MoreGames): boolean => badge.dispatchEvent(new MouseEvent(MouseEvent.CLICK));
  const alone = new Logo(700, 470, Quillfen);
  tap(alone);
  expect([alone.visible, new MoreGames(700, 470, Quillfen).visible, opened.mock.calls]).toEqual([true, false, []]);
  vi.spyOn(Quillfen.ui, 'isElementAvailable').mockReturnValue(true);
  vi.spyOn(Quillfen.ui, 'isElementInteractive').mockReturnValue(true);
  vi.spyOn(console, 'log').mockReturnValue();
  const hosted = [new Logo(700, 470, Quillfen), new MoreGames(700, 470, Quillfen)];
  hosted.forEach(tap);
  expect(hosted.map(({ visible }) => visible)).toEqual([true, true]);
  expect(opened.mock.calls).toEqual([['logo'], []]);
});
