import { beforeEach, expect, test } from 'vitest';
import { groundAt, STEP } from '../../../art/game/lands/grounds';
import '../../display/cache/bitmapCache';
import { Point } from '../../core/geom/Point';
import type { Stage } from '../../display/Stage';
import { openDrawing } from '../../render2d/testing';
import { Gamepad } from '../framework/Gamepad';
import { startBattle } from '../testing/startBattle';
import { BackgroundMgr } from './BackgroundMgr';

beforeEach(() => void openDrawing(2, 700, 470));

test.for([1, 1.4629, 0.5])('units stand on the outline of the land, with a stage %f times as large', scale => {
  const { bSys, mGF } = startBattle();
  const { stageRoot } = mGF;
  stageRoot.scaleX = stageRoot.scaleY = scale;
  stageRoot.x = 13;
  Gamepad.initialize({ stageWidth: 700 * scale + 26, stageHeight: 470 * scale } as Stage, new Point(700, 470));
  BackgroundMgr.ttr = stageRoot.parent as Stage;
  bSys.bgMgr.createBackground(2, 1);
  const heights = Array.from({ length: 3000 }, (_, x) => bSys.bgMgr.getPointY(x));
  expect(heights).toEqual(heights.map((_, x) => Math.round(groundAt('jungle01', x - (x % STEP) + STEP / 2))));
});
