import { beforeEach, expect, test, vi } from 'vitest';
import { giveUp, startProvider } from '../testing/adProvider';
import { makeSdk } from '../testing/makeSdk';
import type { Ad, Step } from './Ad';
import { AdOverlay } from './AdOverlay';
import type { AdEngine, Attempt, EngineHost } from './engine';
import { EngineProvider } from './EngineProvider';
import { AdStatus } from './provider';

/**
 * What a vendor may say of an ad, also out of turn, or what happens on our side; and below, for each step, the one that follows and the
 * result of the show. A dash stands for what changes nothing. "late" and "intruding" are only for vendors whom nothing can stop.
 */
const table = `
            LOADED    STARTED     COMPLETED           USER_CLOSED         NOT_AVAILABLE       LOAD_ERROR        time                  button
 fetching   opening   shown       over:NOT_AVAILABLE  over:NOT_AVAILABLE  over:NOT_AVAILABLE  over:LOAD_FAILED  over:NOT_AVAILABLE    over:CLOSED
 fetched    -         shown       over:NOT_AVAILABLE  over:NOT_AVAILABLE  over:NOT_AVAILABLE  over:LOAD_FAILED  over:NOT_AVAILABLE    over:CLOSED
 opening    -         shown       over:NOT_AVAILABLE  over:NOT_AVAILABLE  over:NOT_AVAILABLE  over:LOAD_FAILED  late:NOT_AVAILABLE    late:CLOSED
 shown      -         -           over:CLOSED         over:CLOSED         over:NOT_AVAILABLE  over:LOAD_FAILED  over:CLOSED           over:CLOSED
 late       -         intruding   over                over                over                over              -                     -
 intruding  -         intruding   over                over                over                over              over                  -
 over       -         -           -                   -                   -                   -                 -                     -
`;

const [happenings, ...rows] = table
  .trim()
  .split('\n')
  .map(line => line.trim().split(/\s+/)) as [string[], ...string[][]];

/** What brings an ad there. */
const ways: Record<string, string[]> = {
  fetching: [],
  fetched: ['LOADED'],
  opening: ['LOADED'],
  shown: ['LOADED', 'STARTED'],
  late: ['LOADED', 'time'],
  intruding: ['LOADED', 'time', 'STARTED'],
  over: ['LOADED', 'STARTED', 'COMPLETED'],
};

beforeEach(() => void vi.useFakeTimers());

const cases = rows.flatMap(([step, ...cells]) => cells.map((cell, i) => [step, happenings[i], cell] as string[]));

test.each(cases)('an ad is %s, then %s: %s', (step, happening, cell) => {
  let ad!: Ad;
  const stop = vi.fn();
  // What was fetched waits for a player in another tab.
  if (step === 'fetched') vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const engine: AdEngine = {
    isUnstoppable: true,
    initialize: () => {},
    request: (attempt: Attempt) => void (ad = attempt as Ad),
    start: () => {},
    stop,
  };
  const makeEngine = (host: EngineHost): AdEngine => ({ ...engine, initialize: () => host.inited(true) });
  const { provider, results, sdk, show } = startProvider({ name: 'test', needs: [], makeEngine });
  const happen = (what: string): void => {
    if (what === 'time') giveUp();
    else if (what === 'button') provider.abort();
    else ad.tell(what as AdStatus);
  };
  show();
  ways[step!]!.forEach(happen);
  expect(ad.step).toBe(step);
  const isWaitedFor = ['fetching', 'fetched', 'opening', 'shown'].includes(step!);
  results.length = 0;
  happen(happening!);
  const [next, result] = cell === '-' ? [step] : (cell!.split(':') as [Step, string?]);
  expect([ad.step, results]).toEqual([next, result ? [result] : []]);
  // The game is silent under it, whoever asked for it; and its vendor clears away once.
  expect(sdk.muting.has('late ad of test')).toBe(next === 'intruding');
  expect(stop).toHaveBeenCalledTimes(isWaitedFor && !result ? 0 : 1);
});

test('where ads of two vendors open late, the game is silent until both have gone', () => {
  const late: Attempt[] = [];
  const engine: AdEngine = {
    isUnstoppable: true,
    initialize: () => {},
    request: attempt => attempt.tell(AdStatus.LOADED),
    start: attempt => void late.push(attempt),
    stop: () => {},
  };
  const makeEngine = (host: EngineHost): AdEngine => ({ ...engine, initialize: () => host.inited(true) });
  const sdk = makeSdk();
  const heard: string[] = [];
  for (const event of ['mute', 'unmute']) sdk.face.on(event, () => heard.push(event));
  for (const name of ['first', 'second']) {
    const provider = new EngineProvider(sdk, new AdOverlay(sdk), { name, needs: [], makeEngine });
    provider.configure({});
    provider.show({ gamePlacementType: 'interstitial' }, { limitMs: 10_000, onScreen: () => {}, done: () => {} });
    giveUp();
  }
  for (const ad of late) ad.tell(AdStatus.STARTED);
  late[0]!.tell(AdStatus.COMPLETED);
  expect(heard).toEqual(['mute']);
  late[1]!.tell(AdStatus.COMPLETED);
  expect(heard).toEqual(['mute', 'unmute']);
});
