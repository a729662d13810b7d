import { test } from 'vitest';
import { compare } from '../../testing/bench';
import { melee } from '../testing/melee';

test('what a frame of a battle costs before it is drawn', () => {
  const { pass } = melee();
  // Until everybody has done everything.
  pass(2000);
  const plain = Array.from({ length: 25 }, (_, x) => ({ x, nearest: 0 }));
  compare('A frame of a battle with 25 figures', {
    'as many plain objects that look for their neighbours': () => {
      for (const one of plain)
        for (const { x } of plain)
          if (Math.abs(x - one.x) < Math.abs(one.nearest - one.x) && x !== one.x) one.nearest = x;
    },
    'the rules': () => pass(),
  });
});
