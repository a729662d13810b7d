import { beforeEach, expect, test, vi } from 'vitest';
import type { Sdk } from '../Sdk';
import { seeded } from '../../testing/seeded';
import { fakeServer } from '../testing/fakeServer';
import { makeSdk, newGame } from '../testing/makeSdk';

/** Two portals that keep progress. One names its players, the other tells only that somebody is signed in. */
type Portal = 'shockwave' | 'iwin';

/** What lies there. Each test has its own: pages of others may still send something. */
interface Accounts {
  /** Who is signed in, on all pages of the browser. Null while the portal doesn't answer. */
  player: string | null;
  /** Whether pages hear who has signed in on another one. */
  tells: boolean;
  texts: Record<string, string>;
  takes: boolean;
  /** So many characters it keeps for a player. What comes after them is lost. */
  longest: number;
  sent: number;
}
let accounts: Accounts;
/** iWin's pages look for its script each time, and would find that of the next test. */
const signOuts: (() => void)[] = [];

beforeEach(() => {
  signOuts.splice(0).forEach(signOut => signOut());
  const own: Accounts = (accounts = { player: '', tells: false, texts: {}, takes: true, longest: Infinity, sent: 0 });
  fakeServer({ 'SWConfig.json': '{}' });
  const load = (): string => own.texts[own.player!] ?? '';
  const keep = (text: string): void => {
    own.sent++;
    if (own.takes && own.player) own.texts[own.player] = text.slice(0, own.longest);
  };
  const answer = (give: () => unknown) => () => ({ result: (done: (value: unknown) => void) => done(give()) });
  const step = (): Promise<void> => Promise.resolve();
  vi.stubGlobal('SWAGAPI', {
    getInstance() {
      const member = own.player;
      const now = (): string | null => (own.tells ? own.player : member);
      return {
        startSession: () => (member === null ? Promise.reject(new Error('down')) : step()),
        endGame: step,
        postScore: step,
        showDialog: step,
        getCurrentEntity: () => now() && { memberName: now() },
        getUserDatastore: () => (own.player ? Promise.resolve([{ key: 'options', value: load() }]) : Promise.reject()),
        postDatastore: (_: string, text: string) => Promise.resolve(keep(text)),
      };
    },
  });
  vi.stubGlobal('iConsole', {
    game: {
      ready() {},
      onEvent: (_: string, signOut: () => void) => signOuts.push(signOut),
      loaded() {},
      setGameData: keep,
      getGameData: answer(load),
    },
    social: { facebook: { requestLogin: answer(() => !!own.player) } },
  });
});

/** Lets the portal and the database hear of everything. */
async function tellAll({ storage }: Sdk): Promise<void> {
  const { database, portal } = storage as any;
  await vi.waitUntil(() => !portal.isAsking, { interval: 5 });
  // It comes after all others.
  await database.setItem('heard', '');
}

async function open(game: string, portal: Portal = 'shockwave'): Promise<Sdk> {
  const sdk = makeSdk({ portal });
  await sdk.face.initializeAsync(game);
  await sdk.face.startGameAsync();
  await tellAll(sdk);
  return sdk;
}
/** The portal doesn't wait for its turn. */
async function save(sdk: Sdk, text?: string): Promise<void> {
  if (text !== undefined) sdk.face.user.setData(text);
  await tellAll(sdk);
  sdk.storage.saveNow();
  await tellAll(sdk);
}
const textOf = (name: string): string => (JSON.parse(accounts.texts[name] || '{}') as any).user?.data;

test.each<[Portal, string]>([
  ['shockwave', ''],
  // He may have lost what he had.
  ['iwin', 'of Ann'],
])('players who share a browser each have a game of their own: %s', async (portal, newcomers) => {
  const game = newGame();
  const places = new Set<string>();
  const play = async (name: string, text: string): Promise<string> => {
    accounts.player = name;
    const sdk = await open(game, portal);
    const found = sdk.face.user.getData();
    places.add(sdk.face.user.getPlaces()[0]);
    await save(sdk, text);
    return found;
  };
  expect(await play('', 'of nobody')).toBe('');
  expect(await play('Ann', 'of Ann')).toBe('of nobody');
  expect(await play('Bo', 'of Bo')).toBe(newcomers);
  expect(await play('', 'of nobody else')).toBe('');
  expect(await play('Ann', 'of Ann again')).toBe('of nobody else');
  expect(await play('Bo', 'of Bo again')).toBe('of Bo');
  expect([textOf('Ann'), textOf('Bo')]).toEqual(['of Ann again', 'of Bo again']);
  expect(places.size).toBe(3);
  expect(places).toContain('');
});

test('a small account tells whose it is, and has the game as long as that fits', async () => {
  accounts.longest = 2048;
  const draw = seeded(1);
  const texts: Record<string, string> = {
    short: '1, '.repeat(1500),
    // Nobody can make less of it.
    long: btoa(Array.from({ length: 6000 }, () => String.fromCharCode(draw() * 256)).join('')),
  };
  const merge = (one: string, other: string): string =>
    [...new Set([...one.split('|'), ...other.split('|')])].sort().join('|');
  const places = new Set<string>();
  const [here, home] = [newGame(), newGame()];
  /** Answers what the player finds. */
  const play = async (name: string, game: string, text?: string): Promise<string> => {
    accounts.player = name;
    const sdk = await open(game, 'iwin');
    const found = sdk.face.user.getData(merge);
    if (game === here) places.add(sdk.face.user.getPlaces()[0]!);
    // Whoever has sent something looks whether it's there.
    for (const next of [text && (texts[text] ?? text), undefined, undefined]) await save(sdk, next);
    return found
      .split('|')
      .map(each => Object.keys(texts).find(key => texts[key] === each) ?? each)
      .sort()
      .join();
  };
  await play('Bo', newGame(), 'of Bo');
  await play('Ann', here, 'short');
  expect(await play('Ann', home)).toBe('short');
  await play('Ann', here, 'long');
  // What he has there is better than nothing.
  expect(await play('Ann', newGame())).toBe('short');
  await play('', here, 'of nobody');
  expect(await play('Ann', here)).toBe('long,of nobody,short');
  expect(await play('Bo', here)).toBe('of Bo');
  // An earlier version sends more than fits.
  accounts.player = 'Ann';
  accounts.texts.Ann = (await open(here, 'iwin')).storage.getDocumentText().slice(0, 2048);
  expect(await play('Ann', here)).toBe('long,of nobody,short');
  expect(JSON.parse(accounts.texts.Ann).user.uid).toMatch(/^\w+$/);
  expect(places.size).toBe(3);
});

test('who has signed in on another page hears nothing of the one before, whose progress stays on the device', async () => {
  const game = newGame();
  accounts.player = 'Ann';
  const left = await open(game);
  await save(left, 'of Ann');
  await save(left);
  accounts.player = 'Bo';
  await save(left, 'of Ann again');
  expect(accounts.texts.Bo).toBeUndefined();
  await save(await open(game), 'of Bo');
  await save(left, 'of Ann at last');
  window.dispatchEvent(new Event('pagehide'));
  await tellAll(left);
  expect([textOf('Ann'), textOf('Bo')]).toEqual(['of Ann', 'of Bo']);
  accounts.player = 'Ann';
  const { face } = await open(game);
  expect(face.user.getData()).toBe('of Ann at last');
  await vi.waitUntil(() => textOf('Ann') === 'of Ann at last');
});

test('a page that hears of another player sends him nothing when it closes', async () => {
  accounts.player = 'Ann';
  const left = await open(newGame());
  await save(left, 'of Ann');
  Object.assign(accounts, { player: 'Bo', tells: true });
  left.face.user.setData('of Ann again');
  window.dispatchEvent(new Event('pagehide'));
  await tellAll(left);
  expect([textOf('Ann'), textOf('Bo')]).toEqual(['of Ann', undefined]);
});

test('a page that closes writes only what was reached in it, and asks first if the portal may have heard of more', async () => {
  accounts.player = 'Ann';
  const left = await open(newGame());
  await save(left, 'level 1');
  left.face.game.start();
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  window.dispatchEvent(new Event('pagehide'));
  // Its last save was long ago.
  Object.assign(left.storage, { timer: 0 });
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  window.dispatchEvent(new Event('blur'));
  hidden.mockRestore();
  await tellAll(left);
  expect(put.mock.calls.map(([{ key }]) => key)).toEqual(['heard']);
  left.face.user.setData('level 2');
  const phone = await open(newGame());
  await save(phone, 'level 9');
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 100_000);
  window.dispatchEvent(new Event('pagehide'));
  now.mockRestore();
  await tellAll(left);
  expect(textOf('Ann')).toBe('level 9');
});

test('each save of a new player reaches his account, also where the database never answers', async () => {
  accounts.player = 'Ann';
  const database = vi.spyOn(IDBFactory.prototype, 'open').mockReturnValue({} as IDBOpenDBRequest);
  const sdk = makeSdk({ portal: 'shockwave' });
  await sdk.face.initializeAsync(newGame());
  database.mockRestore();
  for (const text of ['level 1', 'level 2']) {
    sdk.face.user.setData(text);
    sdk.storage.saveNow();
    await vi.waitUntil(() => textOf('Ann') === text);
  }
});

test('what was played before signing in reaches an account that takes nothing until the game has started', async () => {
  const game = newGame();
  await save(await open(game, 'iwin'), 'of nobody');
  accounts.player = 'Ann';
  const sdk = makeSdk({ portal: 'iwin' });
  await sdk.face.initializeAsync(game);
  for (let i = 0; i < 3; i++) await save(sdk);
  await sdk.face.startGameAsync();
  await save(sdk);
  expect(textOf('Ann')).toBe('of nobody');
});

test('without an answer of the portal, whoever was here last goes on, and nothing is sent', async () => {
  const game = newGame();
  accounts.player = 'Ann';
  await save(await open(game), 'of Ann');
  accounts.player = null;
  const sdk = await open(game);
  expect(sdk.face.user.getData()).toBe('of Ann');
  accounts.player = 'Bo';
  await save(sdk, 'of whom?');
  expect(accounts.texts.Bo).toBeUndefined();
});

test('what is played while an account gives no answer is there when it does', async () => {
  const game = newGame();
  accounts.player = 'Ann';
  await save(await open(game, 'iwin'), 'of Ann');
  const portal = (globalThis as any).iConsole.game;
  const { getGameData } = portal;
  portal.getGameData = () => {
    throw new Error('down');
  };
  await save(await open(game, 'iwin'), 'of Ann again');
  portal.getGameData = getGameData;
  const { face } = await open(game, 'iwin');
  expect(face.user.getData()).toBe('of Ann again');
});

/** Does something while the disk is full. */
async function withFullDisk(act: () => Promise<unknown>): Promise<void> {
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore) {
    this.transaction.abort();
    return {} as IDBRequest<IDBValidKey>;
  });
  await act();
  put.mockRestore();
}

test('what the database has refused is tried again, and nothing is lost that was to move with it', async () => {
  const game = newGame();
  await save(await open(game), 'of nobody');
  accounts.player = 'Ann';
  await withFullDisk(async () => save(await open(game)));
  accounts.player = 'Bo';
  const sdk = await open(game);
  expect(sdk.face.user.getData()).toBe('of nobody');
  await withFullDisk(() => save(sdk, 'of Bo'));
  window.dispatchEvent(new Event('pagehide'));
  await tellAll(sdk);
  accounts.texts = {};
  expect((await open(game)).face.user.getData()).toBe('of Bo');
});

test('a page that was left open and saves the same text again takes nothing back', async () => {
  const game = newGame();
  accounts.player = 'Ann';
  const left = await open(game);
  left.face.user.getData();
  await save(left, 'level 1');
  const phone = await open(newGame());
  expect(phone.face.user.getData()).toBe('level 1');
  await save(phone, 'level 9');
  await save(left, 'level 1');
  expect([textOf('Ann'), (await open(game)).face.user.getData()]).toEqual(['level 9', 'level 9']);
});

test('a portal that keeps its old text gets each new one twice', async () => {
  accounts.player = 'Ann';
  accounts.texts = { Ann: JSON.stringify({ user: { data: 'old' } }) };
  accounts.takes = false;
  const sdk = await open(newGame());
  sdk.face.user.getData();
  for (const text of ['new', undefined, undefined, undefined]) await save(sdk, text);
  expect(accounts.sent).toBe(2);
  accounts.takes = true;
  await save(sdk, 'newer');
  expect(textOf('Ann')).toBe('newer');
});

test('level and score reach other devices without a text', async () => {
  accounts.player = 'Ann';
  const sdk = await open(newGame());
  await sdk.face.game.endAsync('win', 30, 4);
  await save(sdk);
  const { storage } = await open(newGame());
  expect([storage.getLevel(), storage.getScore()]).toEqual([4, 30]);
});

test('texts that have met while a page loaded are joined at the next start, if that one is closed too soon', async () => {
  const game = newGame();
  accounts.player = 'Ann';
  await save(await open(game), 'here');
  const { user } = JSON.parse(accounts.texts.Ann!) as { user: object };
  accounts.texts.Ann = JSON.stringify({ user: { ...user, data: 'there', savedAt: Date.now() + 1 } });
  await open(game);
  const merge = (one: string, other: string): string => [one, other].sort().join('+');
  expect((await open(game)).face.user.getData(merge)).toBe('here+there');
});
