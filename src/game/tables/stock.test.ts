import { expect, test } from 'vitest';
import { battles } from './battles';
import { achievements } from './achievements';
import { items, kinds } from './items';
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
