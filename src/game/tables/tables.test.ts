import { describe, expect, test, vi } from 'vitest';
import { getClassInfo } from '../../kernel/classInfo';
import { gameHash } from '../../kernel/class';
import { chance } from '../chance';
import type { GameFramework } from '../framework/GameFramework';
import { ATKDamageStat } from './ATKDamageStat';
import { ATKDefenseStat } from './ATKDefenseStat';
import { ATKEffectStat } from './ATKEffectStat';
import { BOOSTStat } from './BOOSTStat';
import { CHRClassStat } from './CHRClassStat';
import { CHRSkinStat } from './CHRSkinStat';
import { CHRWeaponStat } from './CHRWeaponStat';
import { heroes } from './heroes';
import { kinds, weaponsOf } from './items';
import { SPELLStat } from './SPELLStat';

/** What a record holds after each of these loads, one upon the other. */
describe('loading rows one upon the other', () => {
  const cases: [string, object, object][] = [
    ['no class 0: the numbers go, the rest stays', load(new CHRClassStat(), 'init', 0), { health: 0, speed: 0, isSoldier: false, name: 'Warrior', hitFrame: 112, hitActionDelay: 1.2, CLIP_FRAME_ID: 1 }],
    ['a zombie', load(new CHRClassStat(), 'init', 101), { health: 400, isUndead: true, CLIP_FRAME_ID: 1 }],
    ['a warrior after a zombie', load(new CHRClassStat(101), 'init', 1), { isUndead: true, isSoldier: true, slash: 0.2 }],
    ['the last class as an item', load(new CHRClassStat(), 'init2', 9), { name: 'Tanker' }],
    ['no class as an item', load(new CHRClassStat(), 'init2', 10), { name: 'Warrior' }],
    ['a look as an item', load(new CHRSkinStat(), 'init2', 68), { id: 48, name: 'The Warden' }],
    ['no look as an item', load(new CHRSkinStat(2), 'init2', 80), { id: 2, name: 'Shinobi' }],
    ['no look', load(new CHRSkinStat(12), 'init', 100), { health: 0, costMana: 0, soundVoice: '', name: '' }],
    ['the first weapon', new CHRWeaponStat(), { power: 25, element: 2, soundSwing: 'swing_sword', soundHit: 'hit_sword_wood', costPrice: 1000, CLIP_FRAME_ID: 81, addStun: 0.5 }],
    ['a staff', new CHRWeaponStat(3, 7), { name: 'Beholder Staff', addStun: 0.3, addCritical: 0.1, addStop: 0.5, desc: 'Effect: Stop' }],
    ['no thrown weapon', load(new CHRWeaponStat(), 'init', 7, kinds.thrown.count + 1), { power: 0, name: 'Wooden Sword', soundHit: 'hit_stone' }],
    ['the boss without an attack of his own', load(new CHRWeaponStat(), 'init', 667, 666), { power: 0, element: 2, soundSwing: 'swing_sword', addStun: 0.5 }],
    ['the boss with one', new CHRWeaponStat(666, 5), { power: 100, element: 1, soundHit: 'explode_nuclear' }],
    ['a portal', new CHRWeaponStat(2500, 7), { name: 'dummy', power: 0 }],
    ['no undead attack', new CHRWeaponStat(150, 7), { power: 0, soundHit: 'hit_punch' }],
    ['the chain saw after the giant axe', load(new CHRWeaponStat(1, 5), 'init', 1, 6), { addCritical: 0.2, desc: 'Effect: Crit Up' }],
    ['a weapon as an item', load(new CHRWeaponStat(), 'init2', 225), { name: 'Poison Tube', id: 5 }],
    ['a gun as an item', load(new CHRWeaponStat(), 'init2', 201), { name: 'Pistol' }],
    ['no weapon as an item', load(new CHRWeaponStat(), 'init2', 140), { name: 'Wooden Sword' }],
    ['a spell by name', load(new SPELLStat(), 'setByName', 'iceLv3'), { name: 'Freezing Storm', power: 210, costMana: 62, costUpgrade: 24000, addFreeze: 0.5, element: 5 }],
    ['no spell', load(new SPELLStat(7), 'setByName', 'Ice'), { id: 0, power: 0, addStun: 1, name: 'Poison', timerActive: 240 }],
    ['a level too low', load(new SPELLStat(2, 2), 'setLevel', 0), { power: 100 }],
    ['a level too high', load(new SPELLStat(2), 'setLevel', 5), { power: 320 }],
    ['a spell after one that lasts', load(new SPELLStat(7), 'init', 1), { name: 'Rain of Arrows', timerActive: 240, addPoison: 0 }],
    ['a boost by name', load(new BOOSTStat(), 'setByName', 'manaLv2'), { id: 3, addValue: 100, costUpgrade: 20000 }],
    ['a boost beyond its levels', load(new BOOSTStat(1, 3), 'setLevel', 4), { addValue: 50, costUpgrade: 2000 }],
  ]; // prettier-ignore
  for (const [name, stat, expected] of cases) test(name, () => expect(stat).toMatchObject(expected));
});

function load<T>(stat: T, method: keyof T, ...values: unknown[]): T {
  (stat[method] as (...values: unknown[]) => void)(...values);
  return stat;
}

test('nobody is so weak that his blows heal, or so slow that he walks backwards', () => {
  const worst = { power: Infinity, speed: Infinity };
  for (let skin = 1; skin <= kinds.look.count; skin++)
    for (let chr = 1; chr <= kinds.class.count; chr++)
      for (let weapon = 1; weapon <= kinds[weaponsOf(chr)].count; weapon++) {
        const parts = [new CHRClassStat(chr), new CHRSkinStat(skin), new CHRWeaponStat(chr, weapon)];
        for (const key of ['power', 'speed'] as const)
          worst[key] = Math.min(worst[key], parts.reduce((sum, part) => sum + part[key], 0)); // prettier-ignore
      }
  expect(worst.power).toBeGreaterThan(0);
  expect(worst.speed).toBeGreaterThan(0);
});

test('names of spells and boosts are known to the letter', () => {
  const names = ['ice', 'rageLv2', 'superLv3', 'Rage', 'iceLv1', 'iceLv4', 'ice\n', 'toString', ''];
  expect(names.filter(name => new SPELLStat().isValidName(name))).toEqual(['ice', 'rageLv2', 'superLv3']);
  expect(['attack', 'manaLv3', 'ice'].filter(name => new BOOSTStat().isValidName(name))).toEqual(['attack', 'manaLv3']);
});

test('a hero has spells in seven slots, at the levels that are learned', () => {
  const framework = { datMgr: { hero_type: 2, hero_spell_regen: 3 } } as GameFramework;
  const stat = new SPELLStat();
  const spell = (slot: int) => [
    stat.getPlayerHeroSpellName(framework, slot),
    stat.getPlayerHeroSpellLevel(framework, slot),
  ];
  expect([spell(3), spell(8)]).toEqual([
    ['regen', 3],
    ['', 0],
  ]);
  framework.datMgr.hero_type = heroes.length + 1;
  expect(spell(1)).toEqual(['', 0]);
});

describe('the damage of a hit', () => {
  const cases: [string, Partial<ATKDamageStat>, Partial<ATKDefenseStat>, Partial<ATKEffectStat>][] = [
    ['rage against a shield', { power: 100, element: 'fire', isRage: true }, { fire: 0.3, isShield: true }, { damage: 52, hitStun: 0, hitCritical: 0.5 }],
    ['a weakness', { power: 45, element: 'ice' }, { ice: -0.3 }, { damage: 58 }],
    ['a sum that is a little less than it should be', { power: 100, element: 'melee' }, { melee: 0.3 + 0.3 + 0.3 }, { damage: 11 }],
    ['an element that nobody resists', { power: 10, element: 'void' }, { melee: 0.9 }, { damage: 10 }],
    ['a small one against a strong one', { power: 1, element: 'melee', isMini: true }, { melee: 0.99 }, { damage: 0 }],
    ['two giants', { power: 15, isGiant: true, addCritical: 0.2 }, { isGiant: true }, { damage: 15, hitStun: 0, hitCritical: 0.1 }],
    ['frozen and poisoned', { power: 101 }, { isFreeze: true, isPoison: true }, { damage: 145 }],
    ['somebody who ignores hits', { power: 10, isSuper: true }, { isMini: true, isIgnorehit: true }, { damage: 25, hitStun: 0, hitCritical: 0 }],
  ]; // prettier-ignore
  for (const [name, attack, defense, expected] of cases)
    test(name, () => {
      vi.spyOn(chance, 'source').mockReturnValue(0);
      const effect = new ATKEffectStat(
        Object.assign(new ATKDamageStat(), attack),
        Object.assign(new ATKDefenseStat(), defense),
      );
      expect(effect).toMatchObject(expected);
    });
});

test('reflection knows the tables as they were declared', () => {
  const info = (name: string) => getClassInfo(`${gameHash}.Game.System.StatDef::${name}`)!;
  expect(info('CHRWeaponStat').fa).toMatchObject({
    pr: { m: expect.arrayContaining([expect.objectContaining({ n: 'initSword' })]) },
  });
  expect(info('ATKEffectStat').fa!.tr!.c).toEqual([{ t: '*' }, { t: '*' }]);
});
