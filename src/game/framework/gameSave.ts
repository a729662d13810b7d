/**
 * What a save is: the record's fields, and what copies of it are joined by. Copies stand on the device, with the host, on other devices and
 * on each page that is open, and all of them may go on. So a save doesn't only tell what the player has, but also which page has added how
 * much, and since when the rest is as it is.
 */
import { items, wornItems } from '../tables/items';
import { allowed, fields, type FieldName } from './progress';

export type Values = Readonly<Record<FieldName, number>>;
export type Numbers = Readonly<Record<string, number>>;
/** Numbers by page. `at` is that of the page's last save, the others are sums to which it has added. */
export type Rows = Readonly<Record<string, Numbers>>;

export interface Parts {
  /** The save's own. Where that is higher, a release that knows nothing of parts has written since. */
  readonly number: number;
  /** The name of the game; an erased slot has none. */
  readonly game: string;
  readonly pages: Rows;
  /** What pages had added when a new run took it away. */
  readonly cleared: Rows;
  /** The number of the save since which a group of fields stands. */
  readonly since: Numbers;
  /** Games that are no more: of each page, the last save that was known then. Whoever has gone on after it keeps the game alive. */
  readonly erased: Rows;
  /** What was joined here, where no copy knew all that was in the others. Whoever goes on knows it all. */
  readonly copies: readonly unknown[];
}

/** Older releases take the highest number, of one owner only. */
export type Save = Values & { readonly save_number: number; readonly save_owner: string; readonly save_parts: Parts };

/** Stands for all that releases without parts have written. */
const OLDER = 'older';
/** Tells the names of games from those of players, which older releases have written in their place. After it comes when a game was begun. */
const GAME = 'game-';
/** Damaged copies may hold anything. Nobody plays so long. */
const LARGEST = 2 ** 30;
const MOST_COPIES = 32;
/** Two pages may spend the same gold. This much is paid back, and the rest forgiven. */
const MOST_DEBT = 1000;

export const newId = (): string => Math.random().toString(36).slice(2, 10);

const sums = fields.filter(({ joins }) => joins === 'sum');
const spentInRun = ['at', ...sums.filter(({ hero }) => hero !== undefined).map(({ name }) => name)];

export const membersOf = (value: unknown): [string, unknown][] =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? Object.entries(value) : [];

/** In the order of their names, so that equal saves make equal texts. */
export const recordOf = <T>(entries: Iterable<[string, T]>): Readonly<Record<string, T>> =>
  Object.fromEntries([...entries].sort(([one], [other]) => (one < other ? -1 : 1)));

const mapRows = <T>(rows: Rows, make: (row: Numbers) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(rows).map(([page, row]) => [page, make(row)]));

/** The sums of a record, with what its soldiers wear: whoever dresses them owns as much as before. */
function belongingsOf(values: Values): Map<string, number> {
  const belongings = new Map<string, number>(sums.map(({ name }) => [name, values[name]]));
  for (const soldier of [1, 2, 3, 4] as const) {
    const outfit = [values[`char${soldier}_class`], values[`char${soldier}_skin`], values[`char${soldier}_weapon`]];
    for (const item of wornItems(outfit as [int, int, int])) {
      const { field } = items.get(item)!;
      belongings.set(field, belongings.get(field)! + 1);
    }
  }
  return belongings;
}

function totalsOf({ pages, cleared }: Parts): Map<string, number> {
  const totals = new Map<string, number>();
  const add = (rows: Rows, sign: number): void => {
    for (const row of Object.values(rows))
      for (const [name, value] of Object.entries(row)) totals.set(name, (totals.get(name) ?? 0) + sign * value);
  };
  add(pages, 1);
  add(cleared, -1);
  return totals;
}

/** A save whose sums follow from its parts. */
export function makeSave(values: Values, save_owner: string, save_parts: Parts): Save {
  const totals = totalsOf(save_parts);
  const belongings = belongingsOf(values);
  const save = { ...values, save_number: save_parts.number, save_owner, save_parts };
  for (const { name } of sums) {
    const worn = belongings.get(name)! - values[name];
    save[name] = allowed(name, (totals.get(name) ?? 0) - worn)!;
  }
  return save;
}

/** Adds to a page's row what it has made of the sums that stood there. */
function account(page: string, before: Values | null, values: Values, parts: Parts): Parts {
  const totals = totalsOf(parts);
  const had = before && belongingsOf(before);
  const row = new Map(Object.entries(parts.pages[page] ?? {})).set('at', parts.number);
  for (const [name, amount] of belongingsOf(values)) {
    const more = amount - (had?.get(name) ?? 0);
    if (!more) continue;
    const forgiven = Math.max(0, -MOST_DEBT - more - (totals.get(name) ?? 0));
    row.set(name, (row.get(name) ?? 0) + more + forgiven);
  }
  const pages = recordOf(Object.entries({ ...parts.pages, [page]: recordOf(row) }));
  return { ...parts, pages, copies: [] };
}

/** What a release without parts has written is all later than what it went on from. */
export function writeOver(save: Save | null, values: Values, save_owner: string, parts: Parts): Save {
  const since = recordOf(fields.map(({ group }) => [group, parts.number]));
  return makeSave(values, save_owner, account(OLDER, save, values, { ...parts, since }));
}

/** Nobody but older releases has gone on with it. */
export const isOlder = ({ save_parts }: Save): boolean => Object.keys(save_parts.pages).join() === OLDER;

const noParts: Parts = { number: 0, game: '', pages: {}, cleared: {}, since: {}, erased: {}, copies: [] };

const wholeNumber = (value: unknown): number =>
  typeof value === 'number' && Number.isInteger(value) && Math.abs(value) < LARGEST ? value : 0;

/** Nothing is from a later save than the last one, whatever a damaged copy says. */
function readParts(store: unknown, game: string): Parts {
  const data = new Map(membersOf(store));
  const number = Math.max(wholeNumber(data.get('number')), 0);
  const copies = data.get('copies');
  const numbers = (value: unknown, most = LARGEST): Record<string, number> =>
    Object.fromEntries(membersOf(value).map(([name, each]) => [name, Math.min(wholeNumber(each), most)]));
  const rows = (name: string): Record<string, Record<string, number>> =>
    Object.fromEntries(membersOf(data.get(name)).map(([page, row]) => [page, numbers(row)]));
  const timed = (name: string): Rows => {
    const found = rows(name);
    for (const row of Object.values(found)) row['at'] = Math.min(row['at'] ?? 0, number);
    return found;
  };
  return {
    number,
    game: String(data.get('game') ?? game),
    pages: timed('pages'),
    cleared: timed('cleared'),
    since: numbers(data.get('since'), number),
    erased: rows('erased'),
    copies: Array.isArray(copies) ? copies.slice(0, MOST_COPIES) : [],
  };
}

/** What a store holds, or nothing where it has no field that is known. */
export function readSave(store: unknown, slot: string): Save | null {
  const data = new Map(membersOf(store));
  const read = (name: FieldName): number | undefined => allowed(name, data.get(name));
  if (fields.every(({ name }) => read(name) === undefined)) return null;
  // A field that an older record lacks begins as in a new game.
  const values = Object.fromEntries(
    fields.map(({ name, initial, game = initial, hero = game }) => [name, read(name) ?? hero]),
  ) as Values;
  // Before saves were numbered, the battles that were won in them had to do.
  const number = Math.max(wholeNumber(data.get('save_number')) || values.stat_total_battle, 0);
  const owner = String(data.get('save_owner') ?? '');
  const parts = readParts(data.get('save_parts'), owner.startsWith(GAME) ? owner : `${slot}/${owner}`);
  const save = Object.keys(parts.pages).length ? makeSave(values, owner, parts) : null;
  return save && number <= parts.number ? save : writeOver(save, values, owner, { ...parts, number });
}

/** That the game of a save is no more, for whoever has a copy of it. */
export const endOf = (save: Save | null): Rows =>
  save ? { [save.save_parts.game]: mapRows(save.save_parts.pages, row => row['at']!) } : {};

export function isOver({ save_parts: { game, pages } }: Save, erased: Rows): boolean {
  const known = new Map(Object.entries(new Map(Object.entries(erased)).get(game) ?? {}));
  return Object.entries(pages).every(([page, row]) => row['at']! <= (known.get(page) ?? -1));
}

/** A new game, in place of what its slot holds. */
export function beginGame(values: Values, standing: Save | null, page: string): Save {
  const game = GAME + Date.now().toString(36) + newId();
  const parts = { ...noParts, number: (standing?.save_number ?? 0) + 1, game, erased: endOf(standing) };
  return makeSave(values, game, account(page, null, values, parts));
}

/** The save as a new run finds it, with nothing to spend. What is won elsewhere without knowing of the run still counts for it. */
export function clearRun(save: Save, page: string): Save {
  const { save_owner, save_parts: parts } = save;
  const number = parts.number + 1;
  const cleared = mapRows(parts.pages, row => Object.fromEntries(spentInRun.map(name => [name, row[name] ?? 0])));
  const since = recordOf(Object.entries({ ...parts.since, run: number }));
  return makeSave(save, save_owner, account(page, save, save, { ...parts, number, cleared, since }));
}

/** The save with what the player has done since. */
export function goOn(save: Save, values: Values, page: string): Save {
  const changed = fields.filter(({ name }) => values[name] !== save[name]);
  if (!changed.length) return save;
  const { save_owner, save_parts: parts } = save;
  const number = parts.number + 1;
  const since = new Map(Object.entries(parts.since));
  for (const { name, joins, group } of changed)
    if (joins === 'latest' || (joins === 'highest' && values[name] < save[name])) since.set(group, number);
  return makeSave(values, save_owner, account(page, save, values, { ...parts, number, since: recordOf(since) }));
}

/** The game in a slot, if there is one. */
export function findGame(store: unknown, slot: string): Save | null {
  const save = readSave(store, slot);
  return save && save.game_save_counter !== -1 ? save : null;
}

/** What an erased slot holds: for older releases a new game that counts as none. */
export function emptySlot(number: number, erased: Rows): Save {
  const values = Object.fromEntries(fields.map(({ name, initial, game = initial }) => [name, game])) as Values;
  return {
    ...values,
    game_save_counter: -1,
    save_number: number,
    save_owner: '',
    save_parts: { ...noParts, number, erased },
  };
}
