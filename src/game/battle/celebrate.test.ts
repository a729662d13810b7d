import { expect, test } from 'vitest';
import { startBattle } from '../testing/startBattle';

test.each([
  ['enemy', 1300, 0, true],
  ['ally', 100, 1300, false],
] as const)('when the hero of the %s falls, the view turns to him', (side, x, before, isWon) => {
  const { mGF, bSys, units, pass, sounds, texts } = startBattle(1);
  const ground = bSys.bgMgr.getPointY(x);
  pass(3);
  mGF.contSCROLL.x = -before;
  const hero = units(side).find(({ chrClass }) => chrClass.isHero)!;
  hero['setDead']();
  sounds.length = 0;
  pass(60);
  expect([hero.x, hero.x + mGF.contSCROLL.x >= 0, hero.x + mGF.contSCROLL.x <= 700]).toEqual([x, true, true]);
  const cheers = sounds.filter(name => name.includes('victory'));
  expect([cheers.length > 2, texts.includes('You have won. Good night!')]).toEqual([isWon, isWon]);
  expect(mGF.contEFFECT.numChildren > 3).toBe(isWon);
  pass(200);
  bSys.destroy();
  expect(mGF.contEFFECT.numChildren).toBe(0);
  // The field has shaken, and stands where it was when the next battle begins.
  bSys.init();
  bSys.startMission(1);
  expect(bSys.bgMgr.getPointY(x)).toBe(ground);
});
