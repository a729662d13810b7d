import { expect, test, vi } from 'vitest';
import { seeded } from '../../testing/seeded';
import { beginGame, clearRun, emptySlot, endOf, goOn, newId, readStore, valuesOf, type Values } from './gameSave';
import { joinStores } from './joinSaves';
import { fields, type FieldName } from './progress';

const fresh = Object.fromEntries(fields.map(({ name, initial, game = initial }) => [name, game])) as Values;
/** Pages that hold the same in another order would write over each other for ever. */
const textOf = (stores: object): string => JSON.stringify(stores);
const gameIn = (stores: object) => readStore(Object.values(stores)[0], 'TWCH_SAVE').save!;

/** Three devices play the same game and meet now and then. Answers what each has, how many battles were won, and awards of a kind granted. */
function play(seed: number): { copies: object[]; wins: number; awards: number } {
  const draw = seeded(seed);
  const begun = { TWCH_SAVE: beginGame(fresh, newId()) };
  const copies: object[] = [begun, begun, begun];
  const pages = copies.map(newId);
  let wins = 0;
  let awards = 0;
  for (let step = 0; step < 30; step++) {
    const [here, there] = [Math.floor(draw() * 3), Math.floor(draw() * 3)];
    const game = gameIn(copies[here]!);
    const page = pages[here]!;
    const { stat_total_battle, stat_money, mission_stage } = game;
    const deed = draw();
    if (deed < 0.4) copies[here] = joinStores([copies[here], copies[there]]);
    else if (deed < 0.45)
      copies[here] = { TWCH_SAVE: goOn(clearRun(game, page), { ...game, stat_money: 0, mission_stage: 1 }, page) };
    else if (deed < 0.6)
      copies[here] = { TWCH_SAVE: goOn(game, { ...game, hero_type: 1 + there, char1_class: 1 + there }, page) };
    else if (deed < 0.65 && !game.achive_03) {
      const granted = { achive_03: 2, stock_weapon_greatsword06: game.stock_weapon_greatsword06 + 1 };
      copies[here] = { TWCH_SAVE: goOn(game, { ...game, ...granted }, page) };
      awards = 1;
    } else {
      const won = {
        stat_total_battle: stat_total_battle + 1,
        stat_money: stat_money + 10,
        mission_stage: Math.min(13, mission_stage + 1),
      };
      copies[here] = { TWCH_SAVE: goOn(game, { ...game, ...won }, page) };
      wins++;
    }
  }
  return { copies, wins, awards };
}

test('copies make the same game in whatever order they meet, and none of its battles is lost or counts twice', () => {
  for (let seed = 1; seed <= 200; seed++) {
    const { copies, wins, awards } = play(seed);
    const [a, b, c] = copies;
    const joined = joinStores(copies);
    const { stat_total_battle, achive_03, stock_weapon_greatsword06 } = gameIn(joined);
    const found = [stat_total_battle, achive_03 / 2, stock_weapon_greatsword06];
    expect(found, `seed ${seed}`).toEqual([wins, awards, awards]);
    for (const order of [
      [c, b, a],
      [joinStores([b, a]), joinStores([c, a])],
      [joined, a, joined],
    ])
      expect(textOf(joinStores(order)), `seed ${seed}`).toBe(textOf(joined));
  }
});

type Release = Pick<
  typeof import('./gameSave') & typeof import('./joinSaves'),
  'clearRun' | 'goOn' | 'joinStores' | 'valuesOf'
>;

/** The release after this one: a sum, a spell and an option that are new, and one more mission. */
async function loadNextRelease(): Promise<Release> {
  const most: Record<string, int> = { stat_newer: 999, hero_spell_newer: 99, opt_newer: 9, mission_stage: 14 };
  vi.resetModules();
  vi.doMock('./progress', async load => {
    const { allowed, fields: known, ...others } = await load<typeof import('./progress')>();
    const add = (name: string, joins: string, initial: int, group = name) => ({
      name,
      joins,
      group,
      initial,
      hero: initial,
    });
    const more = [
      add('stat_newer', 'sum', 0),
      add('hero_spell_newer', 'highest', 0, 'run'),
      add('opt_newer', 'latest', 5),
    ];
    const allow = (name: never, value?: int) =>
      name in most ? value && Math.min(value, most[name]!) : allowed(name, value);
    return { ...others, fields: [...known, ...more], allowed: allow };
  });
  const next = { ...(await import('./gameSave')), ...(await import('./joinSaves')) };
  vi.doUnmock('./progress');
  return next;
}

test('whatever is won on pages of two releases is there for the next one, whichever page is played last', async () => {
  const next = await loadNextRelease();
  const older: Release = { clearRun, goOn, joinStores, valuesOf };
  const releases = [older, next, next];
  for (let seed = 1; seed <= 30; seed++) {
    const draw = seeded(seed);
    const begun = { TWCH_SAVE: beginGame(fresh, newId()) };
    const copies: object[] = [begun, begun, begun];
    const pages = copies.map(newId);
    const won = { stat_total_battle: 0, stat_newer: 0, hero_spell_newer: 0, opt_newer: 5, mission_stage: 1 };
    for (let step = 0; step < 40; step++) {
      const [here, there] = [Math.floor(draw() * 3), Math.floor(draw() * 3)];
      const release = releases[here]!;
      // A page that has heard of others goes on from what comes of it all.
      copies[here] = release.joinStores([copies[here], draw() < 0.5 && copies[there]]);
      const game = (copies[here] as typeof begun).TWCH_SAVE;
      const values = { ...release.valuesOf(game) } as Record<FieldName | keyof typeof won, int>;
      values.char2_class = 1 + there;
      won.stat_total_battle++;
      values.stat_total_battle++;
      values.mission_stage = Math.min(here ? 14 : 13, values.mission_stage + 1);
      won.mission_stage = Math.max(won.mission_stage, values.mission_stage);
      if (here) {
        won.stat_newer++;
        values.stat_newer++;
        won.hero_spell_newer = Math.max(won.hero_spell_newer, ++values.hero_spell_newer);
      }
      // Of choices the last one counts. Of two at the same time nobody could tell.
      if (here === 1) won.opt_newer = values.opt_newer = there;
      copies[here] = { TWCH_SAVE: release.goOn(game, values, pages[here]!) };
    }
    for (const found of [copies, [joinStores(copies)]]) {
      const { TWCH_SAVE } = next.joinStores(found) as typeof begun;
      expect(next.valuesOf(TWCH_SAVE), `seed ${seed}`).toMatchObject(won);
    }
  }
});

test('what a new run has taken stays taken when an older page begins the next one', async () => {
  const next = await loadNextRelease();
  const begun = beginGame(fresh, 'a');
  const won = next.goOn(begun, { ...next.valuesOf(begun), stat_newer: 5 } as Values, 'a');
  const { TWCH_SAVE } = next.joinStores([{ TWCH_SAVE: clearRun(next.clearRun(won, 'a'), 'b') }]);
  expect([won, TWCH_SAVE]).toMatchObject([{ stat_newer: 5 }, { stat_newer: 0 }]);
});

test('an erased game lives on as it was where somebody goes on with it', () => {
  const begun = beginGame(fresh, newId());
  const bought = goOn(begun, { ...begun, stock_skin20: 1 }, newId());
  const won = goOn(begun, { ...begun, stat_total_battle: 1 }, newId());
  const [a, b, c] = [bought, emptySlot(endOf(bought)), won].map(TWCH_SAVE => ({ TWCH_SAVE }));
  for (const [one, other, last] of [
    [a, b, c],
    [a, c, b],
    [b, c, a],
  ])
    expect(gameIn(joinStores([joinStores([one, other]), last]))).toMatchObject({
      stat_total_battle: 1,
      stock_skin20: 0,
    });
});

test('plain records make the same text in whatever order they meet', () => {
  const plain = { ...fresh, stat_total_battle: 7 };
  const played = gameIn({ TWCH_SAVE: plain });
  const copies = [
    { ...plain, hero_type: 1, stock_skin20: 2 },
    { ...plain, hero_type: 3, stat_money: 10 },
    goOn(played, { ...played, stat_money: 5 }, newId()),
  ].map(TWCH_SAVE => ({ TWCH_SAVE }));
  const empty = [
    { TWCH_SAVE3: null, TWCH_SAVE2: {} },
    { TWCH_SAVE2: {}, TWCH_SAVE3: {} },
  ];
  for (const [one, other] of [copies, copies.slice(1), [copies[0], copies[2]], empty])
    expect(textOf(joinStores([one, other]))).toBe(textOf(joinStores([other, one])));
});
