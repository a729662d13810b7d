import { expect, test } from 'vitest';
import { seeded } from '../../testing/seeded';
import { copyIn, edit, joinCopies, type Copy } from './joinCopies';

test('copies of a text that nobody can join come to the same one, the last where each knew of the others', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const draw = seeded(seed);
    // Somebody's clock is a day fast.
    const savedAt = Date.now() + 86_400_000;
    const copies: Copy[] = [copyIn({}), copyIn({}), { ...copyIn({}), savedAt }];
    const meet = (here: number, there: number): void => {
      copies[here] = joinCopies(copies[here]!, copies[there]!, null);
    };
    const meetAll = (): void => {
      for (let i = 0; i < 12; i++) meet(i % 3, (i + 1 + (i >> 2)) % 3);
    };
    for (let step = 0; step < 20; step++) {
      const here = Math.floor(draw() * 3);
      if (draw() < 0.5) copies[here] = edit(copies[here]!, `text ${step}`);
      else meet(here, Math.floor(draw() * 3));
    }
    meetAll();
    expect(new Set(copies.map(({ data }) => data)).size, `seed ${seed}`).toBe(1);
    const last = Math.floor(draw() * 3);
    copies[last] = edit(copies[last]!, 'last');
    meetAll();
    expect(copies.map(({ data }) => data)).toEqual(['last', 'last', 'last']);
  }
});
