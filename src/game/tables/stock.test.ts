import { expect, test } from 'vitest';
import { battles } from './battles';
import { achievements } from './achievements';
import { fields } from '../framework/progress';
import { symbols } from '../symbols/contract';
import { items, kinds, twoDigits } from './items';
import { newGame } from '../testing/career';
import { finest, stock } from './stock';

test('everything that a player can own is sold, found, earned or there from the start', () => {
  const progress = newGame();
  const loot = Object.values(battles).flatMap(battle => Object.values(battle.loot));
  const goods = new Set([...[...stock, finest].flat(2), ...loot]);
  const rewards = new Set(achievements.map(({ reward }) => reward));
  const missing = [...items].filter(
    ([item, { kind, number, field }]) =>
      number <= kinds[kind].count && !goods.has(item) && !rewards.has(field) && !progress[field],
  );
  expect(missing).toEqual([]);
});

test('every award is kept in the record, and has its badge on the board', () => {
  const numbers = achievements.map((_, i) => twoDigits(i + 1));
  const kept = new Set<string>(fields.map(({ name }) => name));
  const badges = symbols.achievement_mc.children!;
  expect
    .soft(
      numbers.filter(number => !kept.has(`achive_${number}`)),
      'missing in framework/progress.ts',
    )
    .toEqual([]);
  expect
    .soft(
      numbers.filter(number => !(`achiev_${number}` in badges)),
      'missing in symbols/contract.ts',
    )
    .toEqual([]);
});
