import { expect, test } from 'vitest';
import { create } from '../../symbols/create';
import { startBattle } from '../../testing/startBattle';
import { viewOf } from '../BackgroundMgr';
import type { Particle } from './particles';

test('drops and flakes fall to the ground of the column below them, and no longer than 120 frames', () => {
  const battle = startBattle();
  const { mGF, bSys } = battle;
  const heights = (x: number): int => (x < 1000 ? 100 : 9999);
  bSys.bgMgr.getPointY = heights as typeof bSys.bgMgr.getPointY;
  viewOf(bSys.bgMgr).stop();
  mGF.contSCROLL.x = -500;
  const drop = (x: int, y: int): void => create<Particle>('rain_drop_mc').initialise(mGF, bSys.bgMgr, x, y);
  const count = (): int => mGF.contFILTER.numChildren;
  drop(400, 101);
  drop(1400, 101);
  create<Particle>('snow_particle_mc').initialise(mGF, bSys.bgMgr, 1400, 0);
  mGF.isPaused = true;
  battle.pass(200);
  expect(count()).toBe(3);
  mGF.isPaused = false;
  battle.pass(1);
  expect(count()).toBe(2);
  battle.pass(118);
  expect(count()).toBe(2);
  battle.pass(1);
  expect(count()).toBe(0);
});
