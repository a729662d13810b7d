/** Wherever copies of the saves meet, they are joined: in any order, and as often as one likes. None of them is chosen. */
import {
  emptySlot,
  endOf,
  isOlder,
  isOver,
  makeSave,
  membersOf,
  readSave,
  recordOf,
  writeOver,
  type Rows,
  type Save,
} from './gameSave';
import { allSaveNames, fields, isSeen, saveNames, type Field, type FieldName } from './progress';

const groups = new Map<string, Field[]>();
for (const field of fields)
  if (field.joins !== 'sum') groups.set(field.group, [...(groups.get(field.group) ?? []), field]);

type Table<T> = Readonly<Record<string, T>>;

function joinTables<T>(one: Table<T>, other: Table<T>, join: (a: T, b: T) => T): Table<T> {
  const joined = new Map(Object.entries(one));
  for (const [name, value] of Object.entries(other))
    joined.set(name, joined.has(name) ? join(joined.get(name)!, value) : value);
  return recordOf(joined);
}

const joinRows = (one: Rows, other: Rows): Rows => joinTables(one, other, (a, b) => (b['at']! > a['at']! ? b : a));
const highest = (one: Table<number>, other: Table<number>): Table<number> =>
  joinTables(one, other, (a, b) => Math.max(a, b));

/** Older releases may have written two saves with the same number. Whoever compares them has to find the same one later. */
function inOrder(one: Save, other: Save): number {
  let order = one.save_number - other.save_number || one.stat_total_battle - other.stat_total_battle;
  for (const { name } of fields) order ||= one[name] - other[name];
  return order || (JSON.stringify(one.save_parts) < JSON.stringify(other.save_parts) ? -1 : 1);
}

/** Two copies of one game, the later one last. */
function joinTwo(one: Save, other: Save): Save {
  const [a, b] = [one.save_parts, other.save_parts];
  if (isOlder(one)) return other;
  if (isOlder(other)) return writeOver(one, other, other.save_owner, { ...a, number: b.number });
  const values = { ...one } as Record<FieldName, number>;
  for (const [group, members] of groups) {
    let order = (a.since[group] ?? 0) - (b.since[group] ?? 0);
    for (const { name, joins } of members) if (joins === 'latest') order ||= one[name] - other[name];
    for (const { name } of members)
      values[name] = order > 0 ? one[name] : order < 0 ? other[name] : Math.max(one[name], other[name]);
  }
  return makeSave(values as Save, other.save_owner, {
    ...b,
    pages: joinRows(a.pages, b.pages),
    cleared: joinRows(a.cleared, b.cleared),
    since: highest(a.since, b.since),
  });
}

const knows = (one: Save, other: Save): boolean => isOver(other, endOf(one));

/** All copies of a game. Those of which none knows another stay with what comes of them: each may still turn out to be erased. */
function joinGame(copies: readonly Save[]): Save {
  const sorted = [...copies].sort(inOrder);
  const latest = sorted.filter(
    (one, i) => !sorted.some((other, j) => knows(other, one) && (j > i || !knows(one, other))),
  );
  const save = latest.reduce(joinTwo);
  return { ...save, save_parts: { ...save.save_parts, copies: latest.length > 1 ? latest : [] } };
}

/** From so many battles on a game is a long one. */
const LONG = 10;

interface Game {
  readonly copies: readonly Save[];
  /** Where the latest of them lies, and its number. */
  readonly slot: string;
  readonly number: int;
  /** Somebody else may have played on the device, and only there. */
  readonly isOwn: boolean;
}

/** Who is the first to get a slot: the player's own games, those that nobody has erased, long ones, and those that were begun earlier. */
const rankOf = (name: string, isOwn: boolean, isErased: boolean, { stat_total_battle }: Save): string =>
  [!isOwn, isErased, stat_total_battle < LONG].map(Number).join('') + name;

/** All that several places hold, before it is known what is left of it. */
class Found {
  /** What isn't a save, by its name. */
  readonly stores = new Map<string, unknown>();
  /** By their names. */
  readonly games = new Map<string, Game>();
  /** The highest one of each slot. */
  readonly numbers = new Map<string, int>();
  erased: Rows = {};

  add(slot: string, store: unknown, isOwn: boolean): void {
    const isSlot = allSaveNames.includes(slot);
    const save = isSlot ? readSave(store, slot) : null;
    if (!save) {
      if (!this.stores.has(slot)) this.stores.set(slot, isSlot ? {} : store);
      return;
    }
    const { save_number: number, save_parts: parts } = save;
    this.numbers.set(slot, Math.max(number, this.numbers.get(slot) ?? 0));
    this.erased = joinTables(this.erased, parts.erased, highest);
    if (!parts.game) return;
    const copies = parts.copies.map(copy => readSave(copy, slot)).filter(copy => copy !== null);
    this.addGame(parts.game, { copies: copies.length ? copies : [save], slot, number, isOwn });
  }

  addGame(game: string, found: Game): void {
    const standing = this.games.get(game) ?? { ...found, copies: [] };
    const order = standing.number - found.number || (standing.slot < found.slot ? 1 : -1);
    const copies = found.copies.map(save => {
      const save_parts = { ...save.save_parts, game, erased: {}, copies: [] };
      // With this, older releases mark a game that is erased.
      if (save.game_save_counter === -1) this.erased = joinTables(this.erased, endOf({ ...save, save_parts }), highest);
      return { ...save, save_parts };
    });
    this.games.set(game, {
      ...(order > 0 ? standing : found),
      copies: [...standing.copies, ...copies],
      isOwn: standing.isOwn || found.isOwn,
    });
  }
}

/**
 * What several places hold, as one: stores by their names. Of two games in the same slot one moves to an empty one, and waits where there
 * is none.
 */
export function joinStores(places: readonly unknown[], device: readonly unknown[] = []): Record<string, unknown> {
  const found = new Found();
  const { stores, games, numbers } = found;
  for (const [slot, store] of places.flatMap(membersOf)) found.add(slot, store, true);
  for (const [slot, store] of device.flatMap(membersOf)) found.add(slot, store, false);
  // The oldest releases name no owner.
  for (const slot of saveNames) {
    const unnamed = games.get(`${slot}/`);
    const game = [...games.keys()].find(name => name.startsWith(`${slot}/`) && name !== `${slot}/`);
    if (!unnamed || !game) continue;
    games.delete(`${slot}/`);
    found.addGame(game, unnamed);
  }

  const { erased } = found;
  const living: (Game & { save: Save; rank: string })[] = [];
  for (const [name, game] of games) {
    const left = game.copies.filter(save => !isOver(save, erased));
    if (!left.length) continue;
    const save = joinGame(left);
    living.push({ ...game, save, rank: rankOf(name, game.isOwn, name in erased, save) });
  }
  living.sort((one, other) => (one.rank < other.rank ? -1 : 1));

  const put = (slot: string, save: Save, number: int): void => {
    stores.set(slot, { ...save, save_number: number, save_parts: { ...save.save_parts, number, erased } });
  };
  const taken = new Set<string>();
  const moving = living.filter(({ save, slot }) => {
    if (taken.has(slot) || !isSeen(slot)) return true;
    put(slot, save, numbers.get(slot)!);
    taken.add(slot);
    return false;
  });
  for (const slot of allSaveNames) {
    if (taken.has(slot)) continue;
    const number = numbers.get(slot) ?? 0;
    const game = isSeen(slot) || moving[0]?.isOwn ? moving.shift() : undefined;
    if (game) put(slot, game.save, game.slot === slot ? number : Math.max(number, game.number) + 1);
    else if (number) stores.set(slot, emptySlot(number, erased));
  }
  return recordOf(stores);
}
