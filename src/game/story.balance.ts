/** `npm run balance` plays the story with each hero and prints how hard it is, for whoever changes the tables. */
import { beforeAll, test } from 'vitest';
import { codecReady } from '../kernel/codec/start';
import { playStory } from './testing/career';

beforeAll(codecReady);

test.each([1, 2, 3])('the story of hero %i', async hero => {
  const { progress, tries } = await playStory(hero, 1);
  for (const { id, money, bought, outcome } of tries) {
    const { isWon, time, lost, health } = outcome;
    const end = `${isWon ? 'won ' : 'lost'} ${time} s, ${lost} fell, hero ${Math.round(100 * health)} %`;
    console.log(`battle ${id}: ${end}; ${money} gold; bought ${bought.join(', ') || 'nothing'}`);
  }
  const hours = tries.reduce((sum, { outcome }) => sum + outcome.time, 0) / 3600;
  const end = progress.mission_stage > 12 ? 'The story is over' : `Stuck at mission ${progress.mission_stage}`;
  console.log(`${end} after ${tries.length} battles and ${hours.toFixed(1)} hours.`);
});
