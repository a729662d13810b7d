import { describe, expect, test } from 'vitest';
import { battles } from './battles';
import { achievements } from './achievements';
import { fields } from '../framework/progress';
import { statOfItem } from '../screens/itemTip';
import { symbols } from '../symbols/contract';
import { items, kinds, twoDigits, type Item } from './items';
import { newGame } from '../testing/career';
import { finest, stock } from './stock';

describe('everything that a player can own', () => {
  const progress = newGame();
  const loot = Object.values(battles).flatMap(battle => Object.values(battle.loot));
  const goods = new Set([...[...stock, finest].flat(2), ...loot]);
  const rewards = new Set(achievements.map(({ reward }) => reward));

  test.each<[string, (id: int, item: Item) => boolean]>([
    ['has a price, in weapons.ts or skins.ts', (id, { kind }) => kind === 'class' || statOfItem(id)!.costPrice > 0],
    [
      'has a place in stock.ts, is loot in battles.ts, a reward in achievements.ts, or there from the start',
      (id, { field }) => goods.has(id) || rewards.has(field) || progress[field] > 0,
    ],
  ])('%s', (rule, holds) => {
    const others = [...items].filter(([id, item]) => item.number <= kinds[item.kind].count && !holds(id, item));
    const names = others.map(([, { kind, number }]) => `${kind} ${number}`);
    expect(names, `Each ${rule}, but not`).toEqual([]);
  });
});

test('the shop has a place for each of its choices', () => {
  const places = Object.keys(symbols.shop_mc.children!).filter(name => name.startsWith('item_')).length;
  const tooLong = [...stock, finest].filter(row => row.length > places);
  expect(tooLong, `rows of stock.ts with more than ${places} choices: the last would never be sold`).toEqual([]);
});

test('every award is kept in the record', () => {
  const numbers = achievements.map((_, i) => twoDigits(i + 1));
  const kept = new Set<string>(fields.map(({ name }) => name));
  const missing = numbers.filter(number => !kept.has(`achive_${number}`));
  expect(missing, 'missing in framework/progress.ts').toEqual([]);
});
