import { describe, expect, test } from 'vitest';
import { battles } from './battles';
import { achievements } from './achievements';
import { fields } from '../framework/progress';
import { statOfItem } from '../screens/itemTip';
import { symbols } from '../symbols/contract';
import { items, kinds, twoDigits, type Item } from './items';
import { newGame } from '../testing/career';
import { finest, stock, type Choice } from './stock';

describe('everything that a player can own', () => {
  const progress = newGame();
  const loot = Object.values(battles).flatMap(battle => Object.values(battle.loot));
  const goods = new Set([...[...stock, finest].flat(2), ...loot]);
  const rewards = new Set(achievements.map(({ reward }) => reward));

  test.each<[what: string, fault: string, has: (id: int, item: Item) => boolean]>([
    [
      'a price',
      'no row in weapons.ts or skins.ts',
      (id, { kind }) => kind === 'class' || statOfItem(id)!.costPrice > 0,
    ],
    [
      'a way to the player',
      'no place in stock.ts, no loot in battles.ts, no reward in achievements.ts',
      (id, { field }) => goods.has(id) || rewards.has(field) || progress[field] > 0,
    ],
  ])('has %s', (_, fault, has) => {
    const others = [...items].filter(([id, item]) => item.isDrawn && !has(id, item));
    const names = others.map(([, { kind, number }]) => `${kind} ${number}`);
    expect(names, fault).toEqual([]);
  });
});

test('between two kinds of items a number is free, which shows that there is none', () => {
  const crowded = Object.entries(kinds).flatMap(([kind, { first }]) => (items.has(first - 1) ? [kind] : []));
  expect(crowded, 'in items.ts the kind before has too many').toEqual([]);
});

const places = Object.keys(symbols.shop_mc.children!).filter(name => name.startsWith('item_')).length;
test.each<[what: string, fault: string, isWrong: (row: readonly Choice[]) => boolean]>([
  ['has a place for each of its choices', `more than ${places} choices`, row => row.length > places],
  ['sells what there is', 'items that nobody has drawn', row => row.flat().some(item => !items.get(item)?.isDrawn)],
])('the shop %s', (_, fault, isWrong) => {
  const wrong = [...stock, finest].flatMap((row, i) => (isWrong(row) ? [stock[i] ? `row ${i + 1}` : 'finest'] : []));
  expect(wrong, `${fault} in stock.ts`).toEqual([]);
});

test('every award is kept in the record', () => {
  const numbers = achievements.map((_, i) => twoDigits(i + 1));
  const kept = new Set<string>(fields.map(({ name }) => name));
  const missing = numbers.filter(number => !kept.has(`achive_${number}`));
  expect(missing, 'missing in framework/progress.ts').toEqual([]);
});
