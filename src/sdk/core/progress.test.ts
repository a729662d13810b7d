import { expect, test } from 'vitest';
import { countSave, isFurther, mayReplace } from './progress';

const game = (
  data: string,
  saves: Record<string, number>,
  { uid = 'p', playTime = 0 } = {},
): Record<string, unknown> => ({
  user: { uid, data, saves },
  stats: { install: { playTime } },
});

const old = { user: { data: 'b' } };
const long = { playTime: 9e6 };

test.each([
  ['one save more on the same device', game('b', { x: 2 }), game('a', { x: 1 }), true, true],
  ['one save less', game('a', { x: 1 }), game('b', { x: 2 }), false, false],
  ['the same', game('a', { x: 1 }), game('a', { x: 1 }), false, true],
  ['another device has gone on', game('a', { x: 1 }), game('b', { x: 1, y: 1 }), false, false],
  ['both have gone on, this one longer', game('a', { x: 2 }, long), game('b', { x: 1, y: 1 }), true, false],
  ['both have gone on, the other one longer', game('a', { x: 2 }), game('b', { x: 1, y: 1 }, long), false, false],
  [
    'another player, who has played less',
    game('a', { x: 5 }, { uid: 'q', ...long }),
    game('b', { y: 1 }),
    false,
    false,
  ],
  ['nothing on the other side', game('a', { x: 1 }), {}, true, true],
  ['nothing on either side', {}, {}, false, true],
  ['going on from a text before saves were counted', game('c', countSave(old, 'x')), old, true, true],
  ['a text from before saves were counted', game('a', { x: 1 }), old, false, false],
])('of two games, %s', (_, document, other, further, replaces) => {
  expect([isFurther(document, other), mayReplace(document, other)]).toEqual([further, replaces]);
});
