import { expect, test } from 'vitest';
import { countSave, isFurther, mayReplace, succeed } from './progress';

const game = (data: string, saves: Record<string, number>, playTime = 0): Record<string, unknown> => ({
  user: { data, saves },
  stats: { install: { playTime } },
});
const old = { user: { data: 'b' } };

test.each([
  ['one save more on the same device', game('b', { x: 2 }), game('a', { x: 1 }), true, true],
  ['one save less', game('a', { x: 1 }), game('b', { x: 2 }), false, false],
  ['the same', game('a', { x: 1 }), game('a', { x: 1 }), false, true],
  ['another device has gone on', game('a', { x: 1 }), game('b', { x: 1, y: 1 }), false, false],
  // Pages that are only left open gather time too.
  ['both have gone on, this one further', game('a', { x: 4 }), game('b', { x: 1, y: 2 }, 9e6), true, false],
  ['both have gone on, the other one further', game('a', { x: 2 }, 9e6), game('b', { x: 1, y: 2 }), false, false],
  ['both have gone on as far, this one longer', game('a', { x: 2 }, 9), game('b', { x: 1, y: 1 }), true, false],
  ['nothing on the other side', game('a', { x: 1 }), {}, true, true],
  ['nothing on this side', game('', { x: 5 }), game('a', { x: 1 }), false, true],
  ['nothing on either side', {}, {}, false, true],
  ['going on from a text before saves were counted', game('c', countSave(old, 'x')), old, true, true],
  ['a text from before saves were counted', game('a', { x: 1 }), old, false, false],
])('of two games, %s', (_, document, other, further, replaces) => {
  expect([isFurther(document, other), mayReplace(document, other)]).toEqual([further, replaces]);
});

test('the chosen one goes on from both', () => {
  const [mine, other] = [game('a', { x: 4 }), game('b', { x: 1, y: 2 })];
  const chosen = succeed(mine, other);
  expect([mayReplace(chosen, mine), mayReplace(chosen, other)]).toEqual([true, true]);
  expect(chosen).toMatchObject({ user: { data: 'a' } });
});
