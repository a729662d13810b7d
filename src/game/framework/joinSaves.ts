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
import { fields, saveNames, type Field, type FieldName } from './progress';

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
function isEarlier(one: Save, other: Save): boolean {
  let order = one.save_number - other.save_number || one.stat_total_battle - other.stat_total_battle;
  for (const { name } of fields) order ||= one[name] - other[name];
  return order < 0;
}

/** Two copies of one game. */
function joinGame(one: Save, other: Save): Save {
  const [older, newer] = isEarlier(one, other) ? [one, other] : [other, one];
  if (isOlder(newer) && !isOlder(older)) {
    const { number } = newer.save_parts;
    return writeOver(older, newer, newer.save_owner, { ...older.save_parts, number });
  }
  if (isOlder(older) || isOver(older, endOf(newer))) return newer;
  const [a, b] = [one.save_parts, other.save_parts];
  const values = { ...one } as Record<FieldName, number>;
  for (const [group, members] of groups) {
    let order = (a.since[group] ?? 0) - (b.since[group] ?? 0);
    for (const { name, joins } of members) if (joins === 'latest') order ||= one[name] - other[name];
    for (const { name } of members)
      values[name] = order > 0 ? one[name] : order < 0 ? other[name] : Math.max(one[name], other[name]);
  }
  return makeSave(values as Save, one.save_owner, {
    ...newer.save_parts,
    pages: joinRows(a.pages, b.pages),
    cleared: joinRows(a.cleared, b.cleared),
    since: highest(a.since, b.since),
  });
}

/** A game, and the slot in which its latest copy lies. */
interface Placed {
  save: Save;
  slot: string;
  isOwn: boolean;
}

function joinPlaced(one: Placed | undefined, other: Placed): Placed {
  if (!one) return other;
  const order = one.save.save_number - other.save.save_number || (one.slot < other.slot ? 1 : -1);
  const { slot } = order > 0 ? one : other;
  return { save: joinGame(one.save, other.save), slot, isOwn: one.isOwn || other.isOwn };
}

const isSlot = (name: string): boolean => (saveNames as readonly string[]).includes(name);

/**
 * What several places hold, as one: stores by their names. Of two games in the same slot the shorter one moves to an empty one, and gives way
 * where there is none. On the device somebody else may have played: what only that has gives way first.
 */
export function joinStores(places: readonly unknown[], device: readonly unknown[] = []): Record<string, unknown> {
  const stores = new Map<string, unknown>();
  const games = new Map<string, Placed>();
  const numbers = new Map<string, number>();
  let erased: Rows = {};
  const add = (slot: string, store: unknown, isOwn: boolean): void => {
    const save = isSlot(slot) ? readSave(store, slot) : null;
    if (!save) {
      if (!stores.has(slot)) stores.set(slot, isSlot(slot) ? {} : store);
      return;
    }
    const { game, erased: more } = save.save_parts;
    numbers.set(slot, Math.max(save.save_number, numbers.get(slot) ?? 0));
    erased = joinTables(erased, more, highest);
    if (game) games.set(game, joinPlaced(games.get(game), { save, slot, isOwn }));
  };
  for (const [slot, store] of places.flatMap(membersOf)) add(slot, store, true);
  for (const [slot, store] of device.flatMap(membersOf)) add(slot, store, false);
  // The oldest releases name no owner.
  for (const slot of saveNames) {
    const unnamed = games.get(`${slot}/`);
    const game = [...games.keys()].find(name => name.startsWith(`${slot}/`) && name !== `${slot}/`);
    if (!unnamed || !game) continue;
    games.delete(`${slot}/`);
    const placed = joinPlaced(games.get(game), unnamed);
    games.set(game, { ...placed, save: { ...placed.save, save_parts: { ...placed.save.save_parts, game } } });
  }
  // An older release has erased it.
  for (const { save } of games.values())
    if (save.game_save_counter === -1) erased = joinTables(erased, endOf(save), highest);

  const moving: Save[] = [];
  const put = (slot: string, save: Save, number: number): void => {
    stores.set(slot, { ...save, save_number: number, save_parts: { ...save.save_parts, number, erased } });
  };
  const taken = new Set<string>();
  const living = [...games]
    .filter(([, { save }]) => !isOver(save, erased))
    .sort(
      ([a, one], [b, other]) =>
        Number(other.isOwn) - Number(one.isOwn) ||
        other.save.stat_total_battle - one.save.stat_total_battle ||
        (a < b ? -1 : 1),
    );
  for (const [, { save, slot }] of living) {
    if (taken.has(slot)) moving.push(save);
    else put(slot, save, numbers.get(slot)!);
    taken.add(slot);
  }
  for (const slot of saveNames) {
    if (taken.has(slot)) continue;
    const number = numbers.get(slot);
    const save = moving.shift();
    if (save) put(slot, save, Math.max(number ?? 0, save.save_number) + 1);
    else if (number) stores.set(slot, emptySlot(number, erased));
  }
  return recordOf(stores);
}
