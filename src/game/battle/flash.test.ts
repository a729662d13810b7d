import { expect, test } from 'vitest';
import type { MovieClip } from '../../display/MovieClip';
import { frame } from '../../render2d/frame';
import { create } from '../symbols/create';
import { ATKDamageStat } from '../tables/ATKDamageStat';
import { startBattle, type TestBattle } from '../testing/startBattle';
import { FAST } from './clock';
import type { Arrow } from './missiles/Arrow';
import type { Bomb } from './missiles/Bomb';

const cast = ({ bSys }: TestBattle): void => bSys.spellMgr.summonSpell('thunder', 'ally', 1, 600);
const throwBomb = ({ mGF, bSys }: TestBattle): void =>
  create<Arrow>('THROW_09_DYNAMIT').init(mGF, bSys, 'ally', new ATKDamageStat(), 560, 340, 600, 360);

test.for([
  ['lightning', cast, 5, 30],
  ['bombs', throwBomb, 13, 6],
] as const)(
  'no more than three flashes of %s a second are bright; the others strike, too',
  ([, send, brightest, every]) => {
    const battle = startBattle();
    battle.bSys.battleEvent = '';
    frame.rate = FAST;
    const foe = battle.unit('enemy', 600);
    foe.setHealthAdjust(1e9);
    foe.atkDefense.isIgnorehit = true;
    const flashes: int[] = [];
    let strikesInTheDark = 0;
    for (let now = 0; now < 300; now++) {
      if (now % every === 0) send(battle);
      const { health } = foe;
      battle.pass();
      const { contEFFECT } = battle.mGF;
      const lights = Array.from({ length: contEFFECT.numChildren }, (_, i) => contEFFECT.getChildAt(i) as MovieClip);
      if (lights.some(({ currentFrame, alpha }) => currentFrame === brightest && alpha === 1)) flashes.push(now);
      else if (foe.health < health) strikesInTheDark++;
    }
    const inSecondFrom = (start: int): int => flashes.filter(now => now >= start && now < start + FAST).length;
    expect(Math.max(...flashes.map(inSecondFrom))).toBe(3);
    expect(strikesInTheDark).toBeGreaterThan(0);
  },
);

test('bombs that burst together are one flash, and gas is none', () => {
  const battle = startBattle();
  frame.rate = FAST;
  frame.number += FAST;
  /** Bombs that burst in the next frame, and how bright they are then. */
  const burst = (...bombs: Partial<ATKDamageStat>[]): number[] => {
    const clips = bombs.map(attack => {
      const bomb = create<Bomb>('THROW_09_DYNAMIT');
      bomb.init(battle.mGF, battle.bSys, 'ally', Object.assign(new ATKDamageStat(), attack), 560, 340, 600, 360);
      bomb.gotoAndStop(13);
      return bomb;
    });
    battle.pass();
    return clips.map(({ alpha }) => alpha);
  };
  const gas = { addPoison: 1 };
  expect(burst(gas)).toEqual([1]);
  expect(burst({}, {}, gas)).toEqual([1, 1, 1]);
  battle.pass(3);
  const [powder, cloud] = burst({}, gas);
  expect([powder! < 1, cloud]).toEqual([true, 1]);
});
