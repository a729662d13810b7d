/**
 * `npm run balance` plays the story with each hero and prints how hard it is, for whoever changes the tables, beside what it was like
 * before. `VITE_BALANCE=write npm run balance` stores the new figures, to be compared with from then on.
 */
import { beforeAll, test } from 'vitest';
import { codecReady } from '../kernel/codec/start';
import before from './story.balance.json';
import { heroes } from './tables/heroes';
import { playStory, type Try } from './testing/career';
import { compare, figuresOf, type Figures } from './testing/figures';

/** A mission that most players win at once takes others five tries: fewer stories would tell more of luck than of the tables. */
const STORIES = 8;
const figures: Record<string, Figures | undefined> = { ...before };

beforeAll(codecReady);

test.each(heroes)('the story of $name', async ({ name, id }) => {
  const stories: Try[][] = [];
  for (let seed = 1; seed <= STORIES; seed++) stories.push((await playStory(id, seed)).tries);
  const now = figuresOf(stories);
  console.log(compare(`${name}, ${STORIES} stories`, figures[name], now));
  figures[name] = now;
  if (import.meta.env.VITE_BALANCE !== 'write') return;
  // The game's own types know nothing of Node.js.
  const { writeFileSync } = (globalThis as any).process.getBuiltinModule('node:fs');
  writeFileSync('src/game/story.balance.json', `${JSON.stringify(figures, null, 2)}\n`);
});
