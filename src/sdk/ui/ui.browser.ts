import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { makeNoAds } from '../ads/AdManager';
import defaults from '../settings.json';
import { makeSdk } from '../testing/makeSdk';
import type { Sdk } from '../Sdk';
import { PhoneWindow } from './PhoneWindow';
import { Preloader } from './Preloader';
import { QuillfenPanel } from './QuillfenPanel';

let sdk: Sdk;
const root = document.createElement('div');

beforeEach(() => {
  sdk = makeSdk();
  root.style.cssText = 'position:absolute;left:0;top:0;width:1000px;height:500px';
  document.body.append(root);
  sdk.layers.setRoot(root);
});
afterEach(() => void (root.textContent = ''));

const placeOf = (element: Element): number[] => {
  const { x, y, width, height } = element.getBoundingClientRect();
  return [x, y, width, height].map(value => Math.round(value * 10) / 10);
};

test('layers are numbered from the bottom up, without gaps', () => {
  const make = (id: string): HTMLElement => Object.assign(document.createElement('div'), { id });
  const [a, b, c] = [make('a'), make('b'), make('c')] as const;
  const order = (): string[] => [0, 1, 2].map(index => sdk.layers.layerAt(index)?.id ?? '-');
  [a, b, c].forEach(layer => sdk.layers.addLayer(layer));
  expect(order()).toEqual(['a', 'b', 'c']);
  sdk.layers.removeChild('b');
  expect(order()).toEqual(['a', 'c', '-']);
  sdk.layers.insertLayer(b, 0);
  expect(order()).toEqual(['b', 'a', 'c']);
  sdk.layers.swapLayers(b, 'c');
  sdk.layers.moveLayer(a, 2);
  expect(order()).toEqual(['c', 'b', 'a']);
  sdk.layers.insertLayer(document.createElement('div'));
  expect(sdk.layers.layerCount()).toBe(3);
});

test('the loading screen shrinks into the game, which starts then', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  const seen: unknown[] = [];
  new Preloader(sdk).start();
  const loader = document.getElementById('sdk_loader_div')!;
  const rect = { x: 0, y: 0, width: 700 * devicePixelRatio, height: 470 * devicePixelRatio };
  sdk.face.ui.animateTo(rect, (value, isOver) => {
    if (isOver) seen.push('over', value);
    throw new Error('A bad listener');
  });
  const started = sdk.face.startGameAsync().then(() => seen.push('started'));
  await Promise.resolve();
  await new Promise(resolve => setTimeout(resolve));
  expect(placeOf(loader)).toEqual([0, 0, 1000, 500]);
  vi.advanceTimersByTime(500);
  expect(placeOf(loader)).toEqual([75, 37, 850, 425]);
  vi.advanceTimersByTime(490);
  expect(seen).toEqual([]);
  vi.advanceTimersByTime(10);
  expect(placeOf(loader)).toEqual([150, 75, 700, 350]);
  await started;
  expect(seen).toEqual(['over', 1, 'started']);
  expect(loader.isConnected).toBe(false);
});

test('a browser that holds timers back holds up no game', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  new Preloader(sdk).start();
  const isOver = vi.fn();
  sdk.face.ui.animateTo({ x: 0, y: 0, width: 700, height: 470 }, (_, over) => over && isOver());
  const started = sdk.face.startGameAsync();
  await new Promise(resolve => setTimeout(resolve));
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000);
  vi.advanceTimersByTime(10);
  await started;
  expect(isOver).toHaveBeenCalledTimes(1);
});

test.each([
  ['who has followed a link', 'https://portal.example/', '?utm_source=facebook', true],
  ['in a frame of a social network, which has one of its own', 'https://apps.facebook.com/game', '', false],
])('%s: the loading screen', (_, referrer, query, isShown) => {
  const address = location.href;
  vi.spyOn(document, 'referrer', 'get').mockReturnValue(referrer);
  history.replaceState(null, '', query || address);
  new Preloader(sdk).start();
  history.replaceState(null, '', address);
  expect(!!document.getElementById('sdk_loader_div')).toBe(isShown);
});

test('the ring shows how much is loaded', () => {
  new Preloader(sdk).start();
  const [text, bar] = ['#progressText', '#bar'].map(name => root.querySelector(name)!) as [Element, Element];
  const length = 2 * Math.PI * Number(bar.getAttribute('r'));
  const shown = [0, 10, 50, 75, 96, 150].map(loaded => {
    sdk.hub.dispatch('progress', loaded, 100);
    return [text.textContent, Math.round((1 - Number(bar.getAttribute('stroke-dashoffset')) / length) * 1000) / 10];
  });
  expect(shown).toEqual([['1', 10], ['19', 19], ['75', 55], ['93', 77.5], ['100', 96.4], ['100', 100]]); // prettier-ignore
});

test.each([
  [
    'lying',
    1280,
    720,
    [384, 200, 512, 320],
    [
      [74.7, 192],
      [293.3, 192],
    ],
    [144, 58.4],
  ],
  [
    'standing',
    720,
    1280,
    [184, 464, 352, 352],
    [
      [99.5, 168],
      [99.5, 256],
    ],
    [153.6, 64],
  ],
])('the exit window fits a %s phone', (_, innerWidth, innerHeight, panelPlace, buttons, size) => {
  const exit = new PhoneWindow(sdk, 'exit');
  root.style.cssText = `position:absolute;left:0;top:0;width:${innerWidth}px;height:${innerHeight}px`;
  exit.show();
  Object.defineProperties(window, { innerWidth: { value: innerWidth, configurable: true }, innerHeight: { value: innerHeight, configurable: true } }); // prettier-ignore
  window.dispatchEvent(new Event('resize'));
  const panel = document.querySelector('#screen > div')!;
  expect(placeOf(panel)).toEqual(panelPlace);
  const places = Array.from(panel.querySelectorAll('div')).slice(1).map(placeOf);
  const expected = buttons.map(([x, y]) => [x! + panelPlace[0]!, y! + panelPlace[1]!, ...size]);
  places.forEach((place, i) => place.forEach((value, j) => expect(value).toBeCloseTo(expected[i]![j]!, 0)));
  exit.hide();
  expect(document.querySelector('#screen')).toBeNull();
});

test('the lists of the leaderboard scroll, though the game keeps the page from it', () => {
  new QuillfenPanel(sdk, 'both');
  const keepStill = (event: Event): void => event.preventDefault();
  document.addEventListener('wheel', keepStill, { passive: false });
  const wheel = new WheelEvent('wheel', { bubbles: true, cancelable: true });
  expect(root.querySelector('#qfFBIGLeaderboard')!.dispatchEvent(wheel)).toBe(true);
  document.removeEventListener('wheel', keepStill);
});

test('themes have their colours', () => {
  const { ui } = sdk.face;
  const heard = vi.fn();
  sdk.hub.on('ui.update.theme', heard);
  const style = ui.getStyle();
  ui.setTheme('light');
  expect(style).toEqual({ theme: 'light', alpha: 0.5, color: '#000000' });
  expect(heard).toHaveBeenCalledWith(['light', 0.5, 'default']);
  ui.setTheme('sepia');
  expect(style.color).toBe('default');
  expect([ui.isElementAvailable('logo'), ui.isElementInteractive('logo'), ui.isElementAvailable()]).toEqual([true, false, false]); // prettier-ignore
});

const games = 'https://games.example';
test.each([
  ['nothing', 'other', {}, false],
  ['a page with other games', 'other', { ads: { ...defaults.ads, moreGames: games } }, true],
  [
    "a page of the owner's, where such are the portal's affair",
    'msn',
    { ads: { ...defaults.ads, moreGames: games } },
    false,
  ],
  ["the portal's own page", 'shockwave', { shockwaveHome: games }, true],
  ["the portal's own page, which the settings don't tell", 'shockwave', {}, false],
])('"more games" is offered where it opens something: %s', (_, portal, settings, isOffered) => {
  const { face } = Object.assign(makeSdk({ portal, settings }), { adManager: makeNoAds() });
  expect(face.ui.isElementAvailable()).toBe(isOffered);
});

test('a panel that is opened anew is seen, and whoever waited for it before goes on', async () => {
  const panel = new QuillfenPanel(sdk, 'leaderboard');
  const closed: string[] = [];
  void panel.show('hide_leaderboards').then(() => closed.push('asked for'));
  const round = panel.show('play').then(() => closed.push('after a round'));
  await Promise.resolve();
  const button = root.querySelector<HTMLElement>('#qfFBIGPlay')!;
  expect([closed, getComputedStyle(button).visibility]).toEqual([['asked for'], 'visible']);
  button.click();
  await round;
  expect(getComputedStyle(button).visibility).toBe('hidden');
});
