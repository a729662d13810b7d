import { expect, test } from 'vitest';
import { parseConfig } from './adConfig';
import { chooseChannels } from './chooseChannels';
import { countShow, findForbidding } from './showRules';

const placementOf = (more: object) =>
  parseConfig({ placements: [{ name: 'p', channels: [], ...more }] }).placements[0]!;

test('a configuration is read with what it leaves out', () => {
  const { placements, providers, type } = parseConfig({
    type: 'no_adsense',
    providers: [{ name: 'aol', active: 1 }, { name: 'ok', active: '0' }, { active: 1 }, null],
    placements: [
      { name: 'midroll', channels: [{ name: 'aol', prob: 30.7, key: 'a' }, {}, { name: 'Corvane' }] },
      { name: 'without channels' },
      { name: 'top', type: 'banner', channels: [{ name: 'aol', prob: '5' }] },
    ],
  });
  expect([type, providers.map(({ name }) => name)]).toEqual(['no_adsense', ['aol']]);
  const ofMidroll = { gamePlacementName: 'midroll', gamePlacementType: 'interstitial' };
  expect(placements).toMatchObject([
    {
      name: 'midroll',
      showNumsPerDay: -1,
      channels: [
        { provider: 'aol', weight: 30, config: { ...ofMidroll, gamePlacementChannelID: 0, key: 'a' } },
        { provider: 'Corvane', weight: 0, config: { ...ofMidroll, gamePlacementChannelID: 1 } },
      ],
    },
    { name: 'top', type: 'unknown', channels: [{ weight: 5, config: { gamePlacementChannelID: 2 } }] },
  ]);
  expect(parseConfig({ providers: 'none', placements: {} })).toEqual({ type: '', providers: [], placements: [] });
});

const now = new Date(2026, 5, 15, 12).getTime();
const player = { now, launches: 3, played: 60_000, playedInSession: 30_000 };
const today = new Date(now).toISOString().slice(0, 10);
const never = { at: 0, count: 0 };

test.each([
  ['no rules', {}, never, ''],
  ['a later launch', { startSession: 4 }, never, "startSession is 4, and so far it's 3"],
  ['this launch', { startSession: 3 }, never, ''],
  ['more play', { startGameplayTime: 61 }, never, "startGameplayTime is 61, and so far it's 60"],
  ['more play now', { startGameplayTimeInSession: 31 }, never, "startGameplayTimeInSession is 31, and so far it's 30"],
  ['an interval that is over', { showInterval: 60 }, { at: now - 60_000, count: 9 }, ''],
  ['an interval', { showInterval: 60 }, { at: now - 59_000, count: 9 }, "showInterval is 60, and so far it's 59"],
  ['an interval, after the clock was put back', { showInterval: 60 }, { at: now + 9e9, count: 9 }, ''],
  ['two a day', { showNumsPerDay: 2 }, countShow({ at: now, count: 1 }, now), 'showNumsPerDay is 2'],
  ['two a day, of which one was yesterday', { showNumsPerDay: 2 }, countShow({ at: now - 9e7, count: 1 }, now), ''],
  ['none a day', { showNumsPerDay: 0 }, never, 'showNumsPerDay is 0'],
  ['a number that is none', { showNumsPerDay: 'two' }, never, ''],
  ['a season to come', { startTime: '2026-06-16' }, never, 'startTime is 2026-06-16'],
  ['a season', { startTime: '2026-06-14', endTime: '2026-06-16' }, never, ''],
  ['the last day of a season', { endTime: today }, never, ''],
  ['a season that is over', { endTime: '2026-06-13' }, never, 'endTime is 2026-06-13'],
  ['a season that has ended today', { endTime: `${today}T00:00Z` }, never, `endTime is ${today}T00:00Z`],
  ['dates that are none', { startTime: 'soon', endTime: 'later' }, never, ''],
])('shows with %s', (_, rules, shows, forbidding) => {
  expect(findForbidding(placementOf(rules), shows, player)).toBe(forbidding);
});

test.each([
  ['the first by chance, then the heaviest', 0.3, false, 'b c a d'],
  ['the last with a weight', 0.999, false, 'c b a d'],
  ['only the partner with a blocker', 0, true, 'd'],
])('asks %s', (_, random, hasBlocker, order) => {
  const weights = { a: 25, b: 30, c: 45, d: 0 };
  const list = Object.entries(weights).map(([name, prob]) => ({ name, prob }));
  if (hasBlocker) list[3] = { name: 'Corvane', prob: 1 };
  const chosen = chooseChannels(placementOf({ channels: list }).channels, hasBlocker, () => random);
  const names = chosen.map(({ provider }) => (provider === 'Corvane' ? 'd' : provider));
  expect(names.join(' ')).toBe(order);
  expect(chooseChannels(placementOf({ channels: [{ name: 'a' }] }).channels, false)).toEqual([]);
});
