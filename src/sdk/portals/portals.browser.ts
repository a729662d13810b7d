import { afterEach, expect, test, vi } from 'vitest';
import { domainOf } from '../core/domain';
import type { Sdk } from '../Sdk';
import { fakeServer } from '../testing/fakeServer';
import { hurry, makeSdk, newGame, recorder, settle } from '../testing/makeSdk';

const calls: string[] = [];
const record = recorder(calls);
/** What happened since the last look. */
const seen = (): string[] => calls.splice(0);

const files: Record<string, string> = {
  'GDConfig.json': '{ "api_key": "gd" }',
  'SWConfig.json': '{ "api_key": "sw" }',
  'instFB.json': '{ "cta": "Play", "image": "i", "text": "t" }',
};

/** Puts portals' scripts on the page, and the files that belong beside it. */
function stub(objects: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(objects)) vi.stubGlobal(name, value);
  fakeServer(files);
}
afterEach(() => void seen());

/** Starts a game and listens to what the portal wants of it. */
async function start(portal: string, settings = {}): Promise<Sdk> {
  const sdk = makeSdk({ portal, settings });
  for (const name of ['pause', 'resume', 'quit', 'store.ready']) sdk.face.on(name, () => calls.push(name));
  await sdk.face.initializeAsync(newGame());
  await sdk.face.startGameAsync();
  return sdk;
}

test('iWin hears of the game, and keeps the progress of players who are signed in', async () => {
  const events: Record<string, () => void> = {};
  const answer = (value: unknown) => ({ result: (done: (value: unknown) => void) => done(value) });
  const game = {
    ready: record('ready'),
    onEvent: (name: string, listener: () => void) => (events[name] = listener),
    loaded: record('loaded'),
    loadProgress: record('loadProgress'),
    hideConsoleWindow: record('hide'),
    postHighScore: record('score'),
    setGameData: vi.fn(),
    getGameData: () => answer(JSON.stringify({ user: { data: 'hosted' } })),
  };
  stub({ iConsole: { game, social: { facebook: { requestLogin: () => answer(true) } } } });
  const { face } = await start('iwin');
  expect(face.user.getData()).toBe('hosted');
  face.setLoadingProgress(41.6);
  await face.game.startAsync();
  await face.game.endAsync('win', 7);
  expect(seen()).toEqual(['ready()', 'loaded()', 'loadProgress({"progress":42})', 'hide()', 'score({"score":7})']);
  face.user.setData('further');
  window.dispatchEvent(new Event('pagehide'));
  expect(game.setGameData).toHaveBeenLastCalledWith(expect.stringContaining('"data":"further"'));
  events.signedOut!();
  game.setGameData.mockClear();
  face.user.setData('not theirs');
  window.dispatchEvent(new Event('pagehide'));
  expect(game.setGameData).not.toHaveBeenCalled();
});

test('MSN pauses and quits the game', async () => {
  const msn: Record<string, any> = {};
  for (const name of [
    'readyForComm',
    'startAdPlayback',
    'gamePaused',
    'gameStarted',
    'gameEnded',
    'completedLevel',
    'submitScore',
  ])
    // prettier-ignore
    msn[name] = record(name);
  stub({ msnAdWrapper: msn, ZoneAdWrapper() {}, InitMsnAdWrapper: record('init') });
  const { face } = await start('msn');
  expect(seen()).toEqual(['init()', 'readyForComm()', 'gameStarted()']);
  expect(face.game.pauseIsExpected).toBe(true);
  msn.onReceivingPlayAd();
  msn.onAdPlaybackCompleted();
  expect(seen()).toEqual(['pause', 'startAdPlayback()', 'resume']);
  msn.onReceivingPauseGame();
  msn.onReceivingPauseGame();
  expect(seen()).toEqual(['pause', 'gamePaused(1)', 'resume', 'gamePaused(0)']);
  msn.onReceivingPauseGame();
  // The portal has forgotten it, and the player goes on.
  face.game.resume();
  msn.onReceivingPauseGame();
  expect(seen()).toEqual(['pause', 'gamePaused(1)', 'gamePaused(0)', 'pause', 'gamePaused(1)']);
  await face.game.endAsync('win', 30, 4);
  msn.onQuitGame();
  msn.onQuitGame();
  expect(seen()).toEqual(['completedLevel(4)', 'gameEnded()', 'submitScore(30)', 'quit']);
});

test('GameDistribution shows an ad at the start and after each round, and nothing covers it', async () => {
  const settings = { gameDistributionScript: 'data:text/javascript,' };
  stub({});
  const started = start('gamedistribution', settings);
  const page = window as any;
  await vi.waitUntil(() => page.GD_OPTIONS);
  const tell = (name: string): void => page.GD_OPTIONS.onEvent({ name });
  expect(page.GD_OPTIONS.gameId).toBe('gd');
  vi.stubGlobal('gdsdk', { AdType: { Interstitial: 'i' }, showAd: record('showAd') });
  page.Quillfen.setRoot(document.body);
  const isCovered = (): boolean => document.getElementById('sdk_root_div')!.checkVisibility();
  const covered = ['SDK_READY', 'SDK_GAME_PAUSE', 'SDK_GAME_START'].map(event => (tell(event), isCovered()));
  expect(covered).toEqual([true, false, true]);
  const { face } = await started;
  expect(seen()).toEqual(['showAd("i")', 'pause', 'resume']);
  // Browsers show only what lies in the element that fills the screen.
  vi.spyOn(document, 'fullscreenElement', 'get').mockReturnValue(document.body);
  vi.spyOn(document, 'exitFullscreen').mockImplementation(() => {
    calls.push('window');
    return Promise.reject(new TypeError('Too late'));
  });
  const ended = face.game.endAsync('win').then(() => calls.push('ended'));
  tell('SDK_GAME_PAUSE');
  await settle(20);
  tell('SDK_GAME_START');
  await ended;
  expect(seen()).toEqual(['showAd("i")', 'pause', 'window', 'resume', 'ended']);
});

test('Shockwave knows the player, and shows the scores after a round', async () => {
  const done = Promise.resolve([]);
  const names = [
    'startSession',
    'startGame',
    'endGame',
    'postScore',
    'showDialog',
    'postDatastore',
    'getUserDatastore',
  ];
  const api = Object.fromEntries(names.map(name => [name, record(name, done)]));
  const getInstance = record('getInstance', { ...api, getCurrentEntity: () => ({ memberName: 'Ann' }) });
  stub({ SWAGAPI: { getInstance } });
  const { face } = await start('shockwave', { shockwaveHome: 'https://shockwave.example' });
  expect(seen()[0]).toContain('"api_key":"sw"');
  expect([face.user.getName(), face.game.pauseIsExpected, face.ui.isElementAvailable()]).toEqual(['Ann', true, true]);
  face.game.start();
  await face.game.startAsync();
  // Many games have no scores.
  await face.game.endAsync('win');
  await face.game.endAsync('win', 12);
  expect(seen().filter(call => !call.includes('Datastore'))).toEqual([
    'startGame()',
    'endGame()',
    'postScore("highscore", 12, {"confirmation":false})',
    'endGame()',
    'showDialog("scores", {"title":"Best\\tScores","level_key":"highscore","period":"alltime","value_formatter":""})',
  ]);
});

test('Facebook shows the best players after a round, and friends to invite', async () => {
  const player = (id: string, name: string) => ({
    getID: () => id,
    getName: () => name,
    getPhoto: () => 'data:image/png,',
  });
  const entry = (score: number, rank: number, who: object | null) => ({
    getScore: () => score,
    getFormattedScore: () => String(score),
    getRank: () => rank,
    getPlayer: () => who,
  });
  const me = player('me', '<i>Me</i>');
  const board = {
    setScoreAsync: record('setScore', Promise.resolve()),
    getEntriesAsync: async () => [entry(110, 1, player('you', 'You')), entry(100, 2, me), entry(90, 3, null)],
  };
  const done = Promise.resolve();
  stub({
    FBInstant: {
      initializeAsync: () => done,
      startGameAsync: () => done,
      setLoadingProgress: record('progress'),
      getLocale: () => 'de_DE',
      getSupportedAPIs: () => ['payments.purchaseAsync'],
      getLeaderboardAsync: async () => board,
      payments: { onReady: (listener: () => void) => listener() },
      context: { createAsync: record('context', done) },
      updateAsync: record('update', done),
      player: {
        ...me,
        getDataAsync: async () => ({}),
        setDataAsync: () => done,
        getConnectedPlayersAsync: async () => [player('friend', 'Friend')],
      },
    },
  });
  const { face, layers, storage } = await start('fbinstant');
  layers.attachToBody();
  expect([storage.getSlotName(), face.getLocale(), face.user.getName()]).toEqual(['me', 'de_DE', '<i>Me</i>']);
  [50.4, 40, 50].forEach(percent => face.setLoadingProgress(percent));
  expect(seen()).toEqual(['store.ready', 'progress(50)', 'progress(50)']);
  const ended = face.game.endAsync('win', 120);
  await settle(20);
  const rows = Array.from(document.querySelectorAll('#qfFBIGLeaderboard .qf-row'), row => row.textContent);
  expect(rows).toEqual(['<i>Me</i>120 Points1', 'You110 Points2']);
  document.querySelector<HTMLElement>('.qf-invite')!.click();
  await settle(20);
  const [score, context, update] = seen();
  expect([score, context]).toEqual(['setScore(120, "{ }")', 'context("friend")']);
  expect(update).toContain('"cta":"Play"');
  document.querySelector<HTMLElement>('#qfFBIGPlay')!.click();
  await ended;
  await face.game.endAsync('abandon');
  layers.detachOverlay();
});

test.each<[string, string, (answered: Promise<boolean>, started: () => Promise<void>) => Record<string, object>]>([
  [
    'iwin',
    'who signs in for 15 seconds',
    (answered, loaded) => ({
      iConsole: {
        game: { ready() {}, onEvent() {}, loaded, getGameData: () => ({ result() {} }) },
        social: { facebook: { requestLogin: () => ({ result: (done: () => void) => void answered.then(done) }) } },
      },
    }),
  ],
  [
    'fbinstant',
    'whose portal answers after 15 seconds',
    (answered, startGameAsync) => ({ FBInstant: { initializeAsync: () => answered, startGameAsync } }),
  ],
])('%s: the game starts without a player %s, and the portal hears of it once', async (portal, _, makePortal) => {
  const started = vi.fn(() => Promise.reject(new Error('refused')));
  let answer = (isSignedIn: boolean): void => {};
  const answered = new Promise<boolean>(resolve => (answer = resolve));
  stub(makePortal(answered, started));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { face } = makeSdk({ portal });
  await hurry(face.initializeAsync(newGame()));
  await face.startGameAsync();
  expect(face.game.getState()).toBe('idle');
  answer(true);
  await settle();
  expect([started.mock.calls.length, face.game.getState()]).toEqual([1, 'idle']);
});

test('other pages show the players that a server has told of, once somebody wants a leaderboard', async () => {
  const sdk = makeSdk();
  const { adapter, face, layers } = sdk;
  await face.initializeAsync(newGame());
  layers.attachToBody();
  adapter.setLeaderboardDisabled(0);
  await face.startGameAsync();
  const user = { data: 1, id: 'a', name: 'Ann', photo: 'data:image/png,' };
  adapter.setLeaderboardEntries({
    result: [
      { user, score: 0 },
      { user, score: 9 },
      null,
      { user: { ...user, photo: '' }, score: 8 },
      { user: { ...user, name: 'Bo' }, score: 7 },
    ],
  });
  expect(face.getLeaderboard(5).map(({ rank, score, player }) => [rank, score, player.name])).toEqual([[1, 9, 'Ann'], [2, 7, 'Bo']]); // prettier-ignore
  face.ui.openElement('leaderboards');
  expect(document.querySelectorAll('#qfFBIGLeaderboard .qf-row')).toHaveLength(2);
  layers.detachOverlay();
});

test('a portal without a script has its name and its traits from the settings', async () => {
  stub({});
  const sdk = await start('yandex', { yandexDomain: 'yandex.example' });
  expect([sdk.face.getServiceProvider(), domainOf(sdk)]).toEqual(['yandex', 'yandex.example']);
  // The first copy on the page tells what is wrong.
  vi.stubGlobal('Quillfen', undefined);
  vi.spyOn(console, 'log').mockImplementation(() => {});
  expect(makeSdk({ portal: 'Yandex' }).adapter.name).toBe('other');
  expect(console.log).toHaveBeenCalledWith(
    expect.stringContaining('the portal "Yandex"; known are'),
    expect.anything(),
  );
});

test.each(['iwin', 'msn', 'gamedistribution', 'shockwave', 'fbinstant'])(
  'without its script on the page, %s lets the game start',
  async portal => {
    const { face } = await start(portal);
    await face.game.endAsync('win', 1, 1);
    expect([face.getServiceProvider(), face.game.getState()]).toEqual([portal, 'idle']);
  },
);
