import { beforeEach, expect, test, vi } from 'vitest';
import type { Sdk } from '../Sdk';
import { seeded } from '../../testing/seeded';
import { fakeServer } from '../testing/fakeServer';
import { makeSdk, newGame, settleDevice } from '../testing/makeSdk';
import { iWin } from '../testing/strangers/iWin';
import { shockwave } from '../testing/strangers/shockwave';

type Portal = 'shockwave' | 'iwin';

/** What lies there. Each test has its own: pages of others may still send something. */
let accounts: Record<string, Record<string, string>>;
let smallAccounts: Record<string, string>;
/** Pages of Shockwave learn who is signed in when they come, those of iWin at any time. */
let browser: ReturnType<typeof shockwave>;
let player: string;
let sent: number;

/** On all pages of the browser. Without a name he is a guest. */
function signIn(name: string): void {
  player = name;
  browser.signIn(name || undefined);
}

beforeEach(() => {
  [accounts, smallAccounts, sent] = [{}, {}, 0];
  fakeServer({ 'SWConfig.json': '{}' });
  browser = shockwave({ accounts, hear: name => (sent += Number(name === 'postDatastore')) });
  vi.stubGlobal('SWAGAPI', browser);
  signIn('');
});

/** Lets the portal and the database hear of everything. */
async function tellAll(sdk: Sdk): Promise<void> {
  const { portal } = sdk.storage as any;
  await vi.waitUntil(() => !portal.isAsking, { interval: 5 });
  await settleDevice(sdk);
}

async function open(game: string, portal: Portal = 'shockwave'): Promise<Sdk> {
  vi.stubGlobal('iConsole', iWin({ player, accounts: smallAccounts }));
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
const textOf = (name: string): string => (JSON.parse(accounts[name]?.options ?? '{}') as any).user?.data;

test.each<Portal>(['shockwave', 'iwin'])(
  'players who share a browser each have a game of their own: %s',
  async portal => {
    const game = newGame();
    const places = new Set<string>();
    const play = async (name: string, text: string): Promise<string> => {
      signIn(name);
      const sdk = await open(game, portal);
      const found = sdk.face.user.getData();
      places.add(sdk.face.user.getPlaces()[0]!);
      await save(sdk, text);
      return found;
    };
    expect(await play('', 'of nobody')).toBe('');
    expect(await play('Ann', 'of Ann')).toBe('of nobody');
    expect(await play('Bo', 'of Bo')).toBe('');
    expect(await play('', 'of nobody else')).toBe('');
    expect(await play('Ann', 'of Ann again')).toBe('of nobody else');
    expect(await play('Bo', 'of Bo again')).toBe('of Bo');
    expect(places.size).toBe(3);
    expect(places).toContain('');
  },
);

test('a small account has the game as long as that fits', async () => {
  const draw = seeded(1);
  const texts: Record<string, string> = {
    short: '1, '.repeat(1500),
    // Nobody can make less of it.
    long: btoa(Array.from({ length: 6000 }, () => String.fromCharCode(draw() * 256)).join('')),
  };
  const merge = (one: string, other: string): string =>
    [...new Set([...one.split('|'), ...other.split('|')])].sort().join('|');
  const here = newGame();
  /** Answers what the player finds. */
  const play = async (name: string, game: string, text?: string): Promise<string> => {
    signIn(name);
    const sdk = await open(game, 'iwin');
    const found = sdk.face.user.getData(merge);
    // Whoever has sent something looks whether it's there.
    for (const next of [text && (texts[text] ?? text), undefined, undefined]) await save(sdk, next);
    return found
      .split('|')
      .map(each => Object.keys(texts).find(key => texts[key] === each) ?? each)
      .sort()
      .join();
  };
  await play('Ann', here, 'short');
  expect(await play('Ann', newGame())).toBe('short');
  await play('Ann', here, 'long');
  // What he has there is better than nothing.
  expect(await play('Ann', newGame())).toBe('short');
  await play('', here, 'of nobody');
  expect(await play('Ann', here)).toBe('long,of nobody,short');
});

test('who has signed in on another page hears nothing of the one before, whose progress stays on the device', async () => {
  const game = newGame();
  signIn('Ann');
  const left = await open(game);
  await save(left, 'of Ann');
  await save(left);
  signIn('Bo');
  await save(left, 'of Ann again');
  expect(accounts.Bo).toBeUndefined();
  await save(await open(game), 'of Bo');
  await save(left, 'of Ann at last');
  window.dispatchEvent(new Event('pagehide'));
  await tellAll(left);
  expect([textOf('Ann'), textOf('Bo')]).toEqual(['of Ann', 'of Bo']);
  signIn('Ann');
  const { face } = await open(game);
  expect(face.user.getData()).toBe('of Ann at last');
  await vi.waitUntil(() => textOf('Ann') === 'of Ann at last');
});

test('a page that hears of another player sends him nothing when it closes', async () => {
  signIn('Ann');
  const left = await open(newGame(), 'iwin');
  await save(left, 'of Ann');
  const { iConsole } = globalThis as any;
  const kept = smallAccounts.Ann;
  expect(kept).toBeTruthy();
  iConsole.signOut();
  iConsole.signIn('Bo');
  left.face.user.setData('of Ann again');
  window.dispatchEvent(new Event('pagehide'));
  await tellAll(left);
  expect(smallAccounts).toEqual({ Ann: kept });
});

test('a page that closes writes only what was reached in it, and asks first if the portal may have heard of more', async () => {
  signIn('Ann');
  const game = newGame();
  const left = await open(game);
  await save(left, 'level 1');
  left.face.game.start();
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  window.dispatchEvent(new Event('pagehide'));
  // Its last save was long ago.
  clearTimeout(left.storage['timer']);
  Object.assign(left.storage, { timer: 0 });
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  window.dispatchEvent(new Event('blur'));
  hidden.mockRestore();
  await tellAll(left);
  // Pages of other tests may still save something.
  const stores = put.mock.contexts as IDBObjectStore[];
  const own = put.mock.calls.filter((_, i) => stores[i]!.transaction.db.name.endsWith(game));
  expect(own.filter(([{ key }]) => key !== 'heard')).toEqual([]);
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
  signIn('Ann');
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
  vi.stubGlobal('iConsole', iWin({ player: 'Ann', accounts: smallAccounts }));
  const sdk = makeSdk({ portal: 'iwin' });
  await sdk.face.initializeAsync(game);
  for (let i = 0; i < 3; i++) await save(sdk);
  expect(smallAccounts).toEqual({});
  await sdk.face.startGameAsync();
  await save(sdk);
  signIn('Ann');
  expect((await open(newGame(), 'iwin')).face.user.getData()).toBe('of nobody');
});

test('without an answer of the portal, whoever was here last goes on, and nothing is sent', async () => {
  const game = newGame();
  signIn('Ann');
  await save(await open(game), 'of Ann');
  vi.stubGlobal('SWAGAPI', undefined);
  const sdk = await open(game);
  expect(sdk.face.user.getData()).toBe('of Ann');
  signIn('Bo');
  await save(sdk, 'of whom?');
  expect(accounts.Bo).toBeUndefined();
});

test('what is played while an account gives no answer is there when it does', async () => {
  const game = newGame();
  signIn('Ann');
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
  signIn('Ann');
  await withFullDisk(async () => save(await open(game)));
  signIn('Bo');
  const sdk = await open(game);
  expect(sdk.face.user.getData()).toBe('of nobody');
  await withFullDisk(() => save(sdk, 'of Bo'));
  window.dispatchEvent(new Event('pagehide'));
  await tellAll(sdk);
  delete accounts.Bo;
  expect((await open(game)).face.user.getData()).toBe('of Bo');
});

test('a page that was left open and saves the same text again takes nothing back', async () => {
  const game = newGame();
  signIn('Ann');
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
  signIn('Ann');
  let takes = false;
  let kept = { options: JSON.stringify({ user: { data: 'old' } }) };
  const set = (next: typeof kept): void => void (kept = takes ? next : kept);
  Object.defineProperty(accounts, 'Ann', { get: () => kept, set });
  const sdk = await open(newGame());
  sdk.face.user.getData();
  for (const text of ['new', undefined, undefined, undefined]) await save(sdk, text);
  expect(sent).toBe(2);
  takes = true;
  await save(sdk, 'newer');
  expect(textOf('Ann')).toBe('newer');
});

test('level and score reach other devices without a text', async () => {
  signIn('Ann');
  const sdk = await open(newGame());
  await sdk.face.game.endAsync('win', 30, 4);
  await save(sdk);
  const { storage } = await open(newGame());
  expect([storage.getLevel(), storage.getScore()]).toEqual([4, 30]);
});

test('texts that have met while a page loaded are joined at the next start, if that one is closed too soon', async () => {
  const game = newGame();
  signIn('Ann');
  await save(await open(game), 'here');
  const { user } = JSON.parse(accounts.Ann!.options!) as { user: object };
  accounts.Ann = { options: JSON.stringify({ user: { ...user, data: 'there', savedAt: Date.now() + 1 } }) };
  await open(game);
  const merge = (one: string, other: string): string => [one, other].sort().join('+');
  expect((await open(game)).face.user.getData(merge)).toBe('here+there');
});
