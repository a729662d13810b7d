import { describe, expect, test, vi } from 'vitest';
import { chance } from '../chance';
import { collectUntil } from '../../testing/garbage';
import { startBattle, type TestBattle } from '../testing/startBattle';

/** Lets frames pass and writes down the phases that the battle goes through. */
function phases({ bSys, pass }: TestBattle, frames: int): string[] {
  const seen = [bSys.battleEvent];
  pass(frames, () => {
    if (bSys.battleEvent !== seen[seen.length - 1]) seen.push(bSys.battleEvent);
    return false;
  });
  return seen;
}

test('a mission that is won brings the hero on, once', () => {
  const battle = startBattle(0, { progress: { mission_stage: 12, hero_type: 3 } });
  const { bSys, hud, mGF, pass, unit } = battle;
  const endBattle = vi.spyOn(hud, 'endBattle');
  unit('ally', 500);
  expect(phases(battle, 5)).toEqual(['init', 'engage_init', 'engage']);
  // Both heroes fall in one frame.
  bSys.battleAllyHeroKill = bSys.battleEnemyHeroKill = 1;
  expect(phases(battle, 60)).toEqual(['engage', 'win', 'result_delay']);
  expect(battle.units('ally').map(({ currentLabel }) => currentLabel)).toEqual(['standby', 'win']);
  pass(62);
  expect(endBattle).not.toHaveBeenCalled();
  pass(100);
  expect(endBattle).toHaveBeenCalledTimes(1);
  expect(mGF.datMgr).toMatchObject({ mission_stage: 13, hero_3_competed: 1, hero_1_competed: 0, stat_total_battle: 1 });
});

test('a battle that is lost leaves no trace in the record', () => {
  const { bSys, pass, mGF } = startBattle();
  pass(3);
  const before = Object.entries(mGF.datMgr);
  bSys.battleAllyHeroKill = 1;
  pass(200);
  expect([bSys.battleResult, bSys.battleEvent]).toEqual(['lose', '']);
  expect(Object.entries(mGF.datMgr)).toEqual(before);
});

test.for([
  ['normal', { battleEnemyBossKill: 1 }, 'engage'],
  ['normal', { battleEnemyHeroKill: 1 }, 'win'],
  ['boss', { battleEnemyHeroKill: 1 }, 'engage'],
  ['boss', { battleEnemyBossKill: 1 }, 'win'],
  ['time', { battleEnemyHeroKill: 1 }, 'win'],
  ['time', { battleEnemyBossKill: 1 }, 'win'],
  ['time', { battleTimeSec: 299 }, 'engage'],
  ['time', { battleTimeSec: 300 }, 'win'],
] as const)('the objective "%s" with %o: %s', ([objective, done, phase]) => {
  const { bSys, pass } = startBattle();
  pass(3);
  Object.assign(bSys, { battleObjective: objective }, done);
  pass();
  expect(bSys.battleEvent).toBe(phase);
});

test('the screen tells what wins, how many are out, and the mana', () => {
  const { bSys, hud, pass, unit } = startBattle();
  const shown = (): string[] => [hud.info.htmlText, hud.total.htmlText, hud.mana.value.htmlText];
  expect(shown()).toEqual(['Battle Start !!', '0 / 8', '0 / 200']);
  bSys.battleObjective = 'time';
  for (let i = 0; i < 9; i++) unit('ally', 500);
  pass(12);
  expect(shown()).toEqual(['Battle Start !!', '0 / 8', '81 / 200']);
  pass(12);
  expect(shown()).toEqual(['Survive! \t\t[ 4:59 ]', '8 / 8', '82 / 200']);
  expect(hud.mana.bar.scaleX).toBe(82 / 200);
  bSys.battleObjective = 'boss';
  pass(24);
  expect(shown()[0]).toBe('Slay target enemy!');
});

test.for([
  [0, 200, 80, 1],
  [1, 250, 100, 2],
  [2, 300, 120, 2],
  [3, 400, 160, 3],
] as const)(
  'a mana boost of %i: %i at most, %i at first, and %i more every half second',
  ([boost, max, start, more]) => {
    const { bSys, pass } = startBattle(0, { progress: { hero_boost_mana: boost } });
    expect([bSys.battleManaMax, bSys.battleMana]).toEqual([max, start]);
    pass(24);
    expect(bSys.battleMana).toBe(start + 2 * more);
    for (const [value, kept] of [
      [-1, 0],
      [81.9, 81],
      [999, max],
    ] as const) {
      // prettier-ignore
      bSys.setMana(value);
      expect(bSys.battleMana).toBe(kept);
    }
  },
);

describe('help for the enemy', () => {
  test('comes at once, then after the delay and up to half as much again', () => {
    const { bSys, pass, units } = startBattle();
    Object.assign(bSys, { battleEnemySpawnWaveDelay: 5, battleEnemySpawnWaveLv: 1 });
    const coming = (seconds: int): int => {
      pass(24 * seconds);
      return units('enemy').length;
    };
    chance.source = () => 0.999;
    expect([coming(1), coming(6), coming(1)]).toEqual([1, 1, 2]);
    expect(units('enemy').map(({ chrSkin }) => chrSkin.id)).toEqual([37, 37]);
  });

  test('comes in answer to the wounds of the enemy hero, one wave a second', () => {
    const { bSys, pass, units } = startBattle();
    bSys.charMgr.createEnemyHero('snake', 0, 0, 2900);
    Object.assign(bSys, { battleEnemyRevengeWaveCount: 3, battleEnemyRevengeWaveLv: 4 });
    const counts = [1, 0.71, 0.2, 0.2, 0.2, 0.2].map(part => {
      const [hero] = units('enemy');
      hero!.health = hero!.healthMax * part;
      pass(24);
      return units('enemy').length - 1;
    });
    expect(counts).toEqual([0, 0, 3, 6, 9, 9]);
  });

  test('stays away while sixteen are there', () => {
    const { bSys, pass, units, unit } = startBattle();
    Object.assign(bSys, { battleEnemySpawnWaveDelay: 1, battleEnemySpawnWaveLv: 6 });
    for (let i = 0; i < 16; i++) unit('enemy', 2500).setEnableMove(false);
    pass(72);
    expect(units('enemy').length).toBe(16);
  });
});

test('a battle has lasted after five minutes of fighting; talks and pauses bring that no nearer', () => {
  const { bSys, mGF, pass } = startBattle();
  const secondsUntil = (seconds: int): number => pass(24 * seconds, () => bSys.hasLasted) / 24;
  bSys.battleEvent = 'cutscene';
  expect(secondsUntil(400)).toBe(400);
  bSys.battleEvent = 'engage';
  pass(24 * 200);
  mGF.isPaused = true;
  expect(secondsUntil(400)).toBe(400);
  mGF.isPaused = false;
  expect(secondsUntil(400)).toBe(100);
});

test('practice never ends', () => {
  const { bSys, hud } = startBattle();
  bSys.battleAllyHeroKill = bSys.battleEnemyHeroKill = 1;
  for (let i = 0; i < 48; i++) bSys.updateTutorial();
  expect([bSys.battleEvent, bSys.battleMana, hud.info.htmlText]).toEqual(['engage', 84, 'Defeat enemy hero!']);
});

test('after the battle its layers are empty, and nobody works on', () => {
  const { bSys, pass, mGF, unit } = startBattle(4);
  unit('ally', 500, 2);
  bSys.spellMgr.summonSpell('meteor', 'ally', 1, 400);
  pass(150);
  const layers = Object.entries(mGF).filter(([name]) => /^cont[A-Z]/.test(name) && !/SCROLL|MENU/.test(name));
  const filled = (): string[] => layers.filter(([, layer]) => layer.numChildren).map(([name]) => name);
  expect(filled().length).toBeGreaterThan(5);
  bSys.destroy();
  expect(filled()).toEqual([]);
});

test('battles leave nothing in memory', async () => {
  const { WeakRef } = globalThis as unknown as { WeakRef: new (object: object) => { deref(): object | undefined } };
  const fight = (): { deref(): object | undefined }[] => {
    const { bSys, mGF, pass, unit } = startBattle(4);
    for (let i = 0; i < 8; i++) unit('ally', 300, i + 1);
    pass(200);
    const { contUNIT, contEFFECT, contFILTER } = mGF;
    const made = [contUNIT, contEFFECT, contFILTER].flatMap(layer =>
      Array.from({ length: layer.numChildren }, (_, i) => new WeakRef(layer.getChildAt(i)!)),
    );
    bSys.destroy();
    return made;
  };
  const made = Array.from({ length: 3 }, fight).flat();
  expect(made.length).toBeGreaterThan(500);
  // The last stage is still the current one.
  startBattle();
  await collectUntil(() => expect(made.filter(ref => ref.deref()).length).toBe(0));
});
