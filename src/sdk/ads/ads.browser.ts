import { beforeEach, expect, test, vi } from 'vitest';
import { InternalEvent } from '../core/events';
import { giveUp, startProvider } from '../testing/adProvider';
import { readLog } from '../testing/makeSdk';
import type { AdProviderRow, Attempt, EngineHost } from './engine';
import { loadVendorScript } from './loadVendorScript';
import { AdStatus } from './provider';

beforeEach(() => void vi.useFakeTimers());

const attempts: Attempt[] = [];
let host: EngineHost;
let closed = 0;
const last = (): Attempt => attempts[attempts.length - 1]!;

/** A vendor who does what the test says. */
function makeRow(more: Partial<AdProviderRow> = {}): AdProviderRow {
  attempts.length = closed = 0;
  const makeEngine = (given: EngineHost) => {
    host = given;
    return {
      initialize: () => {},
      request: (attempt: Attempt) => void attempts.push(attempt),
      start: (attempt: Attempt) => void (attempts[attempts.length - 1] = attempt),
      stop: () => {
        closed++;
        last()?.tell(AdStatus.USER_CLOSED);
      },
    };
  };
  return { name: 'test', needs: [], makeEngine, ...more };
}

const { LOADED, STARTED, COMPLETED, NOT_AVAILABLE, LOAD_ERROR, USER_CLOSED } = AdStatus;

test.each([
  ['success', [LOADED, STARTED, COMPLETED, USER_CLOSED], 'CLOSED'],
  ['no ad', [NOT_AVAILABLE, LOADED], 'NOT_AVAILABLE'],
  ['no ad, which its vendor calls closed', [LOADED, USER_CLOSED], 'NOT_AVAILABLE'],
  ['no ad, which its vendor calls over', [LOADED, COMPLETED], 'NOT_AVAILABLE'],
  ['an error', [LOADED, LOAD_ERROR, COMPLETED], 'LOAD_FAILED'],
  ['silence', [], 'NOT_AVAILABLE'],
  ['silence of a loaded ad', [LOADED], 'NOT_AVAILABLE'],
  ['silence of a running ad', [LOADED, STARTED], 'CLOSED'],
])('a show ends once: after %s', (_, statuses, result) => {
  const { results, show } = startProvider(makeRow());
  show();
  expect(attempts).toEqual([]);
  host.inited(true);
  for (const status of statuses) last().tell(status);
  giveUp();
  expect(results).toEqual([result]);
  const late = last();
  show('rewarded', 'rewarded');
  late.tell(COMPLETED);
  expect(results).toEqual([result]);
  expect([last().placement, last().isRewarded]).toEqual(['rewarded', true]);
});

test('a show ends at once where nothing can come of it', () => {
  const { provider, results, show } = startProvider(makeRow());
  show('logo', 'logo_url');
  host.inited(true);
  show();
  show();
  expect(results).toEqual(['NOT_AVAILABLE', 'LOAD_FAILED']);
  provider.abort();
  host.inited(false);
  show();
  expect(results.slice(2)).toEqual(['CLOSED', 'INIT_FAILED']);
  expect([attempts.length, closed]).toEqual([1, 1]);
});

test('a vendor that fails ends the show with a report', () => {
  const fail = (): never => {
    throw new Error('Out of ads');
  };
  const { provider, reports, results, show } = startProvider({
    ...makeRow(),
    makeEngine: host => ({
      initialize: () => host.inited(true),
      request: attempt => attempt.isRewarded || attempt.tell(LOADED),
      start: fail,
      stop: fail,
    }),
  });
  show();
  show('rewarded', 'rewarded');
  provider.abort();
  expect(results).toEqual(['LOAD_FAILED', 'ABORTED']);
  // One that fails on its way out is gone all the same.
  expect(reports).toEqual(['complete_ad: Error: Out of ads']);
});

test('an ad that never came is not reported as seen', () => {
  const { reports, show } = startProvider(makeRow());
  host.inited(true);
  show();
  last().tell(LOADED);
  last().tell(COMPLETED, 'ad shown succesfully');
  expect(reports).toEqual(["complete_ad: ad isn't available"]);
});

test('an ad that was fetched ahead is shown at once', () => {
  const channels = [{ gamePlacementName: 'preroll', gamePlacementType: 'interstitial' }];
  const { results, show } = startProvider(makeRow({ preparesFirst: true }), { channels });
  host.inited(true);
  expect(last().placement).toBe('preroll');
  last().tell(LOADED);
  vi.advanceTimersByTime(60_000);
  show();
  expect([attempts.length, last().placement]).toEqual([1, 'midroll']);
  last().tell(STARTED);
  last().tell(COMPLETED);
  expect(results).toEqual(['CLOSED']);
});

test('an ad that begins before anybody has asked to see it is stopped, and the next one is fetched', () => {
  const channels = [{ gamePlacementName: 'preroll', gamePlacementType: 'interstitial' }];
  const { provider, show } = startProvider(makeRow({ preparesFirst: true }), { channels });
  host.inited(true);
  last().tell(STARTED);
  expect([provider.isShowing, closed]).toEqual([false, 1]);
  show();
  expect(attempts).toHaveLength(2);
});

test('without what it needs a provider asks nobody', () => {
  const row = makeRow({ needs: ['server', 'zone'] });
  const initialize = vi.fn();
  const withSpy = { ...row, makeEngine: (host: EngineHost) => ({ ...row.makeEngine(host), initialize }) };
  const hosts = { server: 'https://ads.example' };
  const { results, sdk, show } = startProvider(withSpy, { hosts, accounts: { zone: '' } });
  show();
  expect([results, initialize.mock.calls]).toEqual([['INIT_FAILED'], []]);
  // Whoever wonders switches the log on afterwards.
  expect(readLog(sdk)).toContain('test can\'t show ads without "zone": see ads.hosts.test');
  startProvider(withSpy, { hosts, accounts: { zone: 'ours', page: 'p' }, config: { zone: 7, page: '' } });
  expect(initialize.mock.calls).toEqual([[{ zone: '7', page: 'p' }]]);
});

test('the log tells which network had no ad, and why', () => {
  const { sdk, show } = startProvider(makeRow());
  show('preroll');
  giveUp();
  host.inited(true);
  show();
  host.report('request_ad');
  last().tell(NOT_AVAILABLE);
  show();
  last().tell(LOAD_ERROR, new Error('Unknown zone'));
  show();
  last().tell(STARTED);
  last().tell(COMPLETED);
  expect(readLog(sdk).match(/test had .*/g)).toEqual([
    'test had no ad for "preroll": timeout for loading ad(our) 10000',
    'test had no ad for "midroll": it doesn\'t say why',
    'test had no ad for "midroll": Error: Unknown zone',
  ]);
});

test('an ad that arrives while the player is in another tab waits for him, as long as somebody waits for it', () => {
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const comeBack = (): void => {
    isHidden.mockReturnValue(false);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const start = vi.fn();
  const row = makeRow();
  const { results, show } = startProvider({
    ...row,
    makeEngine: given => ({ ...row.makeEngine(given), start }),
  });
  host.inited(true);
  show();
  last().tell(LOADED);
  expect(start).not.toHaveBeenCalled();
  comeBack();
  expect(start).toHaveBeenCalledTimes(1);
  last().tell(STARTED);
  last().tell(COMPLETED);
  isHidden.mockReturnValue(true);
  show();
  last().tell(LOADED);
  giveUp();
  comeBack();
  expect([results, start.mock.calls.length]).toEqual([['CLOSED', 'NOT_AVAILABLE'], 1]);
});

test('a close button comes after its time, but ends no ad before the game that nobody has seen', () => {
  const row = makeRow({ closeButton: { loading: 'first', showing: 'first' } });
  const { overlay, results, sdk, show } = startProvider(row, { config: { closeBtnTimeout: '5000' } });
  const findButton = (): HTMLElement | null => overlay.adContainer.querySelector('#qfHTML5AdsCloseButton');
  overlay.show();
  host.inited(true);
  show('preroll');
  vi.advanceTimersByTime(5000);
  expect([results, findButton()]).toEqual([[], null]);
  sdk.hub.dispatch(InternalEvent.GAME_STARTED);
  last().tell(LOADED);
  last().tell(STARTED);
  vi.advanceTimersByTime(4999);
  expect(findButton()).toBe(null);
  vi.advanceTimersByTime(1);
  const { width, height, top, right, left, bottom } = findButton()!.firstElementChild!.getBoundingClientRect();
  const side = Math.min(innerWidth, innerHeight);
  for (const [found, share] of [
    [width, 0.075],
    [height, 0.075],
    [top, 0.02],
    [innerWidth - right, 0.02],
  ] as const)
    expect(found).toBeCloseTo(share * side, 0);
  // On a phone it's smaller than a thumb.
  expect(document.elementFromPoint(left - 10, bottom + 10)).toBe(findButton());
  findButton()!.click();
  expect([results, findButton()]).toEqual([['CLOSED'], null]);
});

test('the overlay dims the game once that has started', () => {
  vi.useRealTimers();
  const { overlay, sdk } = startProvider(makeRow());
  const [dim, spinner] = Array.from(overlay.adContainer.parentElement!.children) as [HTMLElement, SVGSVGElement];
  const look = () => [dim, spinner].map(({ style }) => style.opacity);
  overlay.show();
  expect(look()).toEqual(['0', '0']);
  overlay.hide();
  sdk.hub.dispatch(InternalEvent.GAME_STARTED);
  overlay.show();
  expect(look()).toEqual(['0.5', '1']);
  // It fades: nothing has changed yet.
  expect(getComputedStyle(dim).opacity).toBe('0');
  sdk.ui.setTheme('light', 0.8);
  expect([dim.style.backgroundColor, spinner.querySelector('path')!.getAttribute('fill')]).toEqual([
    'white',
    '#000000',
  ]);
  expect(look()).toEqual(['0.5', '1']);
  overlay.hide();
  expect(dim.offsetWidth).toBe(0);
});

test('scripts come over https, once, and leave no element', async () => {
  vi.useRealTimers();
  await expect(loadVendorScript('//ads.example/a.js', () => false)).rejects.toThrow('is no https address');
  const scripts: HTMLScriptElement[] = [];
  vi.spyOn(document.head, 'append').mockImplementation(node => void scripts.push(node as HTMLScriptElement));
  let isThere = false;
  const load = (): Promise<void> => loadVendorScript('https://ads.example/a.js', () => isThere);
  const [first, second] = [load(), load()];
  scripts[0]!.onerror!('');
  await expect(first).rejects.toThrow("can't be loaded");
  await expect(second).rejects.toThrow();
  const third = load();
  isThere = true;
  scripts[1]!.onload!(new Event('load'));
  await Promise.all([third, load()]);
  expect(scripts).toHaveLength(2);
});
