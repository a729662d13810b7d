/** Wherever copies of the saves meet, they are joined: in any order, and as often as one likes. None of them is chosen. */
import {
  ageOf,
  emptySlot,
  isKnown,
  isOver,
  lastSaves,
  makeSave,
  membersOf,
  readStore,
  recordOf,
  type Row,
  type Rows,
  type Save,
} from './gameSave';
import { allSaveNames, fields, groupOf, isSeen, type Field, type FieldName } from './progress';

type Table<T> = Readonly<Record<string, T>>;

function joinTables<T>(tables: readonly Table<T>[], join: (one: T, other: T) => T): Table<T> {
  const joined = new Map<string, T>();
  for (const table of tables)
    for (const [name, value] of Object.entries(table))
      joined.set(name, joined.has(name) ? join(joined.get(name)!, value) : value);
  return recordOf(joined);
}

const highest = (...rows: Row[]): Row => joinTables(rows, (one, other) => Math.max(one, other));
const latest = (one: Row, other: Row): Row => (other['at']! > one['at']! ? other : one);

type Member = Pick<Field, 'name' | 'joins'>;
const known = new Set<string>(['save_parts', ...fields.map(({ name }) => name)]);

/** What copies say, by groups. Of fields that only a later release knows the highest stays, unless the group tells which copy is right. */
function groupsIn(copies: readonly Save[]): Map<string, Member[]> {
  const later = new Set(copies.flatMap(copy => Object.keys(copy).filter(name => !known.has(name))));
  const members: Member[] = fields.filter(({ joins }) => joins !== 'sum');
  for (const name of later) members.push({ name: name as FieldName, joins: 'highest' });
  const groups = new Map<string, Member[]>();
  for (const member of members) {
    const group = groupOf(member.name);
    groups.set(group, [...(groups.get(group) ?? []), member]);
  }
  return groups;
}

/** Copies of one game, each made without knowing of the others. */
function joinCopies(copies: readonly Save[]): Save {
  const values = { ...copies[0]! } as Record<FieldName, number>;
  for (const [group, members] of groupsIn(copies)) {
    const compare = (one: Save, other: Save): number => {
      let order = (one.save_parts.since[group] ?? 0) - (other.save_parts.since[group] ?? 0);
      for (const { name, joins } of members) if (joins === 'latest') order ||= one[name] - other[name];
      return order;
    };
    const last = copies.reduce((one, other) => (compare(one, other) < 0 ? other : one));
    const equal = copies.filter(copy => !compare(copy, last));
    for (const { name } of members) {
      const said = equal.flatMap(copy => copy[name] ?? []);
      if (said.length) values[name] = Math.max(...said);
      else delete (values as Partial<typeof values>)[name];
    }
  }
  const parts = copies.map(({ save_parts }) => save_parts);
  return makeSave(values as Save, {
    ...parts[0]!,
    pages: joinTables(
      parts.map(({ pages }) => pages),
      latest,
    ),
    cleared: joinTables(
      parts.map(({ cleared }) => cleared),
      latest,
    ),
    since: highest(...parts.map(({ since }) => since)),
    copies,
  });
}

/** The latest comes last. Of two that are as old as each other, all devices have to put the same one last. */
const inOrder = (one: Save, other: Save): number =>
  ageOf(one.save_parts) - ageOf(other.save_parts) ||
  fields.reduce((order, { name }) => order || one[name] - other[name], 0) ||
  (JSON.stringify(one.save_parts) < JSON.stringify(other.save_parts) ? -1 : 1);

/** All copies of a game. Those of which none knows another stay with what comes of them: each may still turn out to be erased. */
function joinGame(copies: readonly Save[]): Save {
  const sorted = [...copies].sort(inOrder);
  const known = sorted.map(({ save_parts: { pages } }) => lastSaves(pages));
  const knows = (one: int, other: int): boolean => isKnown(sorted[other]!.save_parts.pages, known[one]!);
  const last = sorted.filter((_, i) => !sorted.some((__, j) => knows(j, i) && (j > i || !knows(i, j))));
  return last.length > 1 ? joinCopies(last) : last[0]!;
}

/** A game before it is known what is left of it. */
interface Game {
  readonly copies: readonly Save[];
  readonly slot: string;
  readonly moves: int;
}

/** What lies in several places: games by their names, those that are no more, and stores that aren't saves. */
function collect(places: readonly unknown[]): { games: Map<string, Game>; erased: Rows; stores: Map<string, unknown> } {
  const games = new Map<string, Game>();
  const stores = new Map<string, unknown>();
  let erased: Rows = {};
  for (const [slot, store] of places.flatMap(membersOf)) {
    const isSlot = allSaveNames.includes(slot);
    // Others can't be joined: the first place counts.
    if (!stores.has(slot)) stores.set(slot, isSlot ? {} : store);
    if (!isSlot) continue;
    const found = readStore(store, slot);
    erased = joinTables([erased, found.erased], highest);
    if (!found.save) continue;
    const { game, moves, copies } = found.save.save_parts;
    const known = games.get(game) ?? { copies: [], slot, moves };
    const joined = copies.flatMap(copy => readStore(copy, slot).save ?? []);
    const more = (joined.length ? joined : [found.save]).map(save => ({
      ...save,
      save_parts: { ...save.save_parts, game, moves: 0, erased: {}, copies: [] },
    }));
    const hasMoved = moves > known.moves || (moves === known.moves && slot < known.slot);
    games.set(game, { ...(hasMoved ? { slot, moves } : known), copies: [...known.copies, ...more] });
  }
  return { games, erased, stores };
}

/** From so many battles on a game is a long one. */
const LONG = 10;

/** Who is the first to get a slot: games that nobody has erased, long ones, and those that were begun earlier. */
const rankOf = (isErased: boolean, { stat_total_battle, save_parts }: Save): string =>
  [isErased, stat_total_battle < LONG].map(Number).join('') + save_parts.game;

/**
 * What several places hold, as one: stores by their names. Of two games in the same slot one moves to an empty one, and waits where there
 * is none.
 */
export function joinStores(places: readonly unknown[]): Record<string, unknown> {
  const { games, erased, stores } = collect(places);
  const living = [...games].flatMap(([name, { copies, slot, moves }]) => {
    const left = copies.filter(copy => !isOver(copy, erased));
    if (!left.length) return [];
    const save = joinGame(left);
    return { save, slot, moves, rank: rankOf(name in erased, save) };
  });
  living.sort((one, other) => (one.rank < other.rank ? -1 : 1));

  const staying = new Map<string, (typeof living)[0]>();
  for (const game of living) if (isSeen(game.slot) && !staying.has(game.slot)) staying.set(game.slot, game);
  const moving = living.filter(game => staying.get(game.slot) !== game);
  for (const slot of allSaveNames) {
    const game = staying.get(slot) ?? moving.shift();
    if (game) {
      const moves = game.moves + (game.slot === slot ? 0 : 1);
      stores.set(slot, { ...game.save, save_parts: { ...game.save.save_parts, moves, erased } });
    } else if (stores.has(slot)) stores.set(slot, Object.keys(erased).length ? emptySlot(erased) : {});
  }
  return recordOf(stores);
}
