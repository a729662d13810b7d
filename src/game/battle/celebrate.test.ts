import { expect, test } from 'vitest';
import { startBattle } from '../testing/startBattle';
import { celebrate } from './celebrate';

test.each([
  ['enemy', 1300, 0, true],
  ['ally', 100, 1300, false],
] as const)(
  'when the hero of the %s falls, the view turns to him, and all of his side fall asleep',
  (side, x, before, isWon) => {
    const { mGF, bSys, unit, units, pass, sounds, texts } = startBattle(1);
    const beaten = [0, 30].map(way => unit(side, x - way));
    pass(3);
    mGF.contSCROLL.x = -before;
    const hero = units(side).find(({ chrClass }) => chrClass.isHero)!;
    hero['setDead']();
    sounds.length = 0;
    pass(60);
    expect([hero.x, hero.x + mGF.contSCROLL.x >= 0, hero.x + mGF.contSCROLL.x <= 700]).toEqual([x, true, true]);
    const cheers = sounds.filter(name => name.includes('victory'));
    expect([cheers.length > 2, texts.includes('You have won. Good night!')]).toEqual([isWon, isWon]);
    // Lanterns rise from the land.
    expect(mGF.contBG.numChildren > 5).toBe(isWon);
    pass(50);
    // All who have lost sleep where the player can see them.
    expect([hero, ...beaten].map(({ currentLabel, parent }) => [currentLabel, parent])).toEqual(
      Array(3).fill(['dead', mGF.contUNIT]),
    );
    bSys.destroy();
    expect([mGF.contBG.numChildren, mGF.contUNIT.numChildren]).toEqual([0, 0]);
  },
);

test('practice that is won goes on, but no more lanterns rise', () => {
  const { mGF, bSys } = startBattle();
  for (let frame = 1; frame < 2000; frame++) celebrate(mGF, bSys, frame, true);
  expect(mGF.contBG.numChildren).toBeLessThan(25);
});
