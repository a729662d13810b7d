import { expect, test } from 'vitest';
import type { MovieClip } from '../../../swf/instance/MovieClip';
import { chance } from '../../chance';
import type { SymbolName } from '../../symbols/contract';
import { create } from '../../symbols/create';
import { ATKDamageStat } from '../../tables/ATKDamageStat';
import { startBattle } from '../../testing/startBattle';
import type { Arrow } from './Arrow';

/** A missile of the player flies at a place, over a field on which four enemies stand at x 600. */
function shot(symbol: SymbolName, from: [x: int, y: int], at: [x: int, y: int], foesAt = 600) {
  const battle = startBattle();
  battle.pass(3);
  const foes = [0, 1, 2, 3].map(() => battle.unit('enemy', foesAt));
  for (const foe of foes) {
    foe.setEnableMove(false);
    foe.setHealthAdjust(100_000);
  }
  chance.source = () => 0.5;
  const missile = create<Arrow & MovieClip>(symbol);
  const attack = Object.assign(new ATKDamageStat(), { power: 100, addStun: 0, addCritical: 0, soundHit: 'hit' });
  missile.init(battle.mGF, battle.bSys, 'ally', attack, ...from, ...at);
  const isGone = (): boolean => !missile.parent;
  return { ...battle, missile, isGone, struck: () => foes.filter(({ health }) => health < 100_000).length };
}

test.for([
  ['ARROW_FIRE', 1],
  ['MAGIC_ICE', 1],
  ['THROW_04_RADIO', 1],
  ['THROW_06_TNT', 3],
] as const)('%s strikes %i of those who stand together', ([symbol, count]) => {
  const { pass, isGone, struck, sounds, mGF } = shot(symbol, [450, 340], [600, 330]);
  const frames = pass(300, isGone);
  expect([struck(), sounds.filter(name => name === 'hit').length]).toEqual([count, 1]);
  expect(frames).toBeLessThan(120);
  expect(mGF.contEFFECT.numChildren).toBe(0);
});

test('an arrow that meets the ground bounces off, and harms nobody on its way out', () => {
  const { pass, isGone, struck, missile } = shot('ARROW_MELEE', [400, 370], [500, 400], 900);
  pass(300, () => missile['isDeflect'] || isGone());
  expect([missile['isDeflect'], struck()]).toEqual([true, 0]);
  missile.x = 900;
  pass(300, isGone);
  expect([struck(), isGone()]).toEqual([0, true]);
});

test.for([
  ['an arrow', 'ARROW_MELEE', 1],
  ['a bomb', 'THROW_03_GRENADE', 1],
  ['a stone', 'THROW_01_EGG', 1],
  // It bursts first.
  ['a bolt', 'MAGIC_FIRE', 13],
] as const)('%s that leaves the field is gone', ([, symbol, frames]) => {
  const { pass, isGone } = shot(symbol, [-5, 200], [-100, 200]);
  expect(pass(300, isGone)).toBe(frames);
});

test('a bolt that meets nobody bursts after ten seconds', () => {
  const { pass, missile, mGF } = shot('MAGIC_FIRE', [100, 200], [2900, 200], 2500);
  mGF.areaWidth = 9999;
  expect(pass(300, () => missile.currentLabel === 'explode')).toBe(240);
});

test('a stone bounces twice and then falls through the ground', () => {
  const { pass, missile, isGone } = shot('THROW_01_EGG', [900, 200], [1000, 300]);
  let bounces = 0;
  let { y } = missile;
  let wasFalling = true;
  pass(600, () => {
    const isFalling = missile.y >= y;
    if (wasFalling && !isFalling) bounces++;
    wasFalling = isFalling;
    ({ y } = missile);
    return isGone();
  });
  expect([bounces, isGone()]).toEqual([2, true]);
  expect(y).toBeGreaterThan(525);
});

test('what is thrown at somebody out of reach falls short', () => {
  const { pass, missile, isGone, bSys } = shot('THROW_01_EGG', [100, 300], [900, 300], 900);
  pass(99, () => missile.y > bSys.bgMgr.getPointY(missile.x));
  expect(missile.x).toBeGreaterThan(300);
  expect(missile.x).toBeLessThan(700);
  pass(600, isGone);
  expect(isGone()).toBe(true);
});

test('missiles wait while the game is paused', () => {
  const { pass, missile, mGF } = shot('ARROW_MELEE', [100, 200], [900, 200]);
  pass(3);
  const { x } = missile;
  mGF.isPaused = true;
  pass(20);
  expect(missile.x).toBe(x);
});

test('a grave crumbles when nobody raises it', () => {
  const { mGF, bSys, pass } = startBattle();
  create<any>('RIP').init(mGF, bSys, 1, 1, 1, 900);
  // It rises for 20 frames, rests for 480, and falls to pieces in 29.
  expect(pass(999, () => mGF.contUNITDEAD.numChildren === 0)).toBe(529);
});

test.each(['mini', 'giant'])('whoever throws reaches whom he has just seen, also when he is %s', size => {
  const { bSys, unit, units, pass } = startBattle();
  pass(3);
  bSys.charMgr.createEnemyHero('snake', 0, 0, 1500);
  const [hero] = units('enemy');
  const thrower = unit('ally', 900, 7, 1, 3);
  thrower.hitEffect(size, 1, 9999);
  // He throws as weakly as ever.
  chance.source = () => 0;
  pass(999, () => thrower.currentLabel === 'attack');
  const { healthMax } = hero!;
  pass(200, () => hero!.health < healthMax || thrower._act_delay === 1);
  expect(hero!.health).toBeLessThan(healthMax);
});
