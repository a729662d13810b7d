import { beforeEach, describe, expect, test, vi } from 'vitest';
import { getClassInfo } from '../../kernel/classInfo';
import { classNameOf } from '../../kernel/class';
import { DataManager } from './DataManager';
import { fields } from './progress';
import { heroes } from '../tables/heroes';
import { kinds, type Kind } from '../tables/items';

beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue());

const counts = (record: DataManager): int[] => [record.getTotalClass(), record.getTotalSkin(), record.getTotalWeapon()];

test('a record declares its fields', () => {
  const variables = getClassInfo(classNameOf(new DataManager())!)!.fa.tr.v!;
  expect(variables.slice(0, 3).map(({ n, t }) => [n, t])).toEqual([
    ['saveFileName', 'String'],
    ['bgm_volume', 'Number'],
    ['se_volume', 'Number'],
  ]);
  expect(variables.slice(1).map(({ n }) => n)).toEqual(fields.map(({ name }) => name));
});

test('a new record is well equipped; a new game begins with little', () => {
  const record = new DataManager();
  expect(counts(record)).toEqual([8, 32, 34]);
  Object.assign(record, { game_completed: 1, stock_weapon_bow16: 2, opt_quality_setup: 0, hero_spell_fire: 3 });
  record.resetGameData();
  expect(counts(record)).toEqual([1, 4, 8]);
  expect(record).toMatchObject({ hero_type: 2, game_completed: 1, stock_weapon_bow16: 2, opt_quality_setup: 3 });
  expect(record).toMatchObject({ char3_skin: 25, stock_skin25: 4, stock_weapon_gun01: 4, hero_spell_fire: 0 });
});

test('what soldiers wear is collected, and counts once', () => {
  const record = new DataManager();
  record.resetGameData();
  Object.assign(record, { char1_skin: 2, char2_skin: 2, char3_weapon: 5, char4_class: 2, char4_weapon: 5 });
  expect(counts(record)).toEqual([1, 5, 10]);
  record.stock_skin02 = 1;
  expect(counts(record)).toEqual([1, 5, 10]);
});

test("a new run sets the hero's progress back, not what was collected", () => {
  const record = new DataManager();
  const kept = { stat_total_battle: 30, hero_2_competed: 1, achive_01: 1, unlock_class04: 1, se_volume: 0.4 };
  Object.assign(record, kept, { stat_money: 500, mission_stage: 13, hero_type: 3, hero_boost_mana: 2 });
  record.resetGameHeroData();
  expect(record).toMatchObject({ ...kept, stat_money: 0, mission_stage: 1, hero_type: 1, hero_boost_mana: 0 });
  expect(record.getTotalPlaythrough()).toBe(1);
});

test('cheats give everything that there is', () => {
  const record = new DataManager();
  record.resetGameData();
  record.cheatMode();
  const weapons = Object.values<Kind>(kinds).reduce((sum, { classId, count }) => sum + (classId ? count : 0), 0);
  expect(counts(record)).toEqual([kinds.class.count, kinds.look.count, weapons]);
  expect(record).toMatchObject({ stat_money: 900000, hero_spell_giant: 1, hero_spell_super: 0, stock_skin13: 4 });
});

describe('achievements', () => {
  const granted = (change: Partial<DataManager>): int[] => {
    const record = new DataManager();
    record.resetGameData();
    Object.assign(record, change);
    const numbers: int[] = [];
    do numbers.unshift(record.achievementUpdate());
    while (numbers[0]);
    return numbers.reverse();
  };

  test.each([
    [{ mission_stage: 4 }, [0]],
    [{ mission_stage: 13 }, [1, 2, 3, 0]],
    [{ hero_2_competed: 1 }, [1, 2, 3, 0]],
    [Object.fromEntries(heroes.map(({ id }) => [`hero_${id}_competed`, id])), [1, 2, 3, 4, 0]],
    [{ stat_total_battle: 100, achive_05: 1, achive_06: 2 }, [7, 0]],
    [{ stat_money: 500000 }, [10, 0]],
  ])('%j earns %j, one at a time', (change, numbers) => expect(granted(change)).toEqual(numbers));

  test('bring a weapon, and are new until they are seen', () => {
    const record = new DataManager();
    record.resetGameData();
    record.mission_stage = 5;
    record.achievementUpdate();
    expect([record.achive_01, record.getItemClipID(164)]).toEqual([2, 1]);
  });
});

test.each([
  [2, 'unlock_class01'],
  [9, 'unlock_class08'],
  [21, 'stock_skin01'],
  [68, 'stock_skin48'],
  [96, 'stock_weapon_sword16'],
  [101, 'stock_weapon_greatsword01'],
  [201, 'stock_weapon_gun01'],
  [221, 'stock_weapon_throw01'],
] as const)('item %i is %s', (id, field) => {
  const record = new DataManager();
  record[field] = 0;
  record.addItemClipID(id);
  expect([record[field], record.getItemClipID(id)]).toEqual([1, 1]);
  record.addItemClipID(id);
  // There are many of a thing in stock, but a class is unlocked only once.
  expect(record[field]).toBe(id < 10 ? 1 : 2);
});

test('other numbers are no items', () => {
  const record = new DataManager();
  for (const id of [0, 1, 10, 20, kinds.look.first + kinds.look.room, 80, 97, 117, 237, -5]) {
    record.addItemClipID(id);
    expect(record.getItemClipID(id)).toBe(0);
  }
  expect(record.getItemClipID()).toBe(0);
  expect(record).toEqual(new DataManager());
});
