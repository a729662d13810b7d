import { expect, test } from 'vitest';
import { seeded } from '../../testing/seeded';
import { beginGame, clearRun, emptySlot, endOf, goOn, newId, readStore, type Values } from './gameSave';
import { joinStores } from './joinSaves';
import { fields } from './progress';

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
