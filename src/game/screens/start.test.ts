import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { codecReady } from '../../kernel/codec/start';
import type { MovieClip } from '../../swf/instance/MovieClip';
import { pageStorage } from '../../testing/pageStorage';
import { DataManager } from '../framework/DataManager';
import { saveNames } from '../framework/progress';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';
import { CHRSkinStat } from '../tables/CHRSkinStat';
import { CHRWeaponStat } from '../tables/CHRWeaponStat';
import { click, openGame, type TestGame } from '../testing/openGame';
import { showItemTip } from './itemTip';
import { openScreen } from './openScreen';
import { storedGame } from './storedGame';

beforeAll(codecReady);

let game: TestGame;
beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
  pageStorage();
  game = openGame();
});

/** The only screen that is there. */
function screen(): any {
  const screens = game.screens();
  expect(screens).toHaveLength(1);
  return screens[0];
}

test('the loading page shows how much is there, and then sends the movie on', () => {
  const info = { bytesLoaded: 1536, bytesTotal: 3072 };
  vi.spyOn(game.root, 'loaderInfo', 'get').mockReturnValue(info as never);
  openScreen('preloader_mc', game.mGF);
  game.frames();
  const { progress_bar, progress_info, btn_play } = screen();
  expect([progress_bar.scaleX, progress_info.text, btn_play.visible]).toEqual([0.5, '2 kb / 3 kb', false]);
  info.bytesLoaded = 3072;
  game.frames();
  expect([game.mGF.contMENU.numChildren, game.root.currentFrame]).toEqual([0, 2]);
});

test('one screen makes way for the next, and hears nothing more', () => {
  openScreen('cover_mc', game.mGF);
  const cover = screen();
  click(cover.btn_continue);
  const slots = screen();
  click(cover.btn_continue);
  expect(screen()).toBe(slots);
  click(slots.btn_back);
  expect(screen()).not.toBe(cover);
  expect(game.mGF.contMENU2.numChildren).toBe(0);
});

test('the title offers new players a new game first', () => {
  const large = (): string => {
    openScreen('cover_mc', game.mGF);
    const { btn_newgame, btn_continue } = game.screens().pop();
    // What is dark doesn't answer.
    expect(btn_continue.mouseEnabled).toBe(btn_newgame.y > btn_continue.y);
    return btn_newgame.y < btn_continue.y ? 'new game' : 'continue';
  };
  expect(large()).toBe('new game');
  const record = new DataManager();
  record.saveFileName = 'TWCH_SAVE3';
  record.saveData();
  expect(large()).toBe('continue');
});

test('the title, and a new game, are as loud as the quietest save, until one is chosen', () => {
  const volumes = ({ bgm_volume, se_volume }: DataManager): number[] => [bgm_volume, se_volume];
  const { mGF } = game;
  const heard = (): number[] => volumes(mGF.datMgr);
  const play = vi.spyOn(mGF.soundMgr, 'playBgmCover').mockImplementation(() => void played.push(heard()));
  const played: number[][] = [];
  openScreen('cover_mc', mGF);
  for (const change of [
    { bgm_volume: 0, se_volume: 0.6 },
    { saveFileName: 'TWCH_SAVE3', bgm_volume: 0.4, se_volume: 0.2 },
  ]) {
    const record = new DataManager();
    record.resetGameData();
    Object.assign(record, change).saveData();
  }
  mGF.contMENU.removeChildAt(0);
  openScreen('cover_mc', mGF);
  expect(played).toEqual([
    [1, 1],
    [0, 0.2],
  ]);
  click(screen().btn_continue);
  expect(heard()).toEqual([0, 0.2]);
  click(screen().save3);
  expect(heard()).toEqual([0.4, 0.2]);
  click(screen().btn_back);
  expect(play).toHaveBeenCalledTimes(3);
  expect(played[2]).toEqual([0.4, 0.2]);
  click(screen().btn_newgame);
  click(screen().save2);
  click(screen().btn_start);
  click(screen().hero1_select);
  click(screen().btn_start);
  expect(heard()).toEqual([0.4, 0.2]);
  mGF.contMENU.removeChildAt(0);
  openScreen('save_mc', mGF, 0);
  click(screen().save3);
  click(screen().btn_erase);
  click((mGF.contMENU2.getChildAt(0) as any).btn_yes);
  expect([screen().save3.info.text, heard()]).toEqual(['Empty', [0.4, 0.2]]);
});

test('what is bought, worn, learned and set is there when the phone has ended the game', () => {
  const { mGF, frames } = game;
  const open = (symbol: SymbolName): any => openScreen(symbol, mGF);
  const stored = (): DataManager => {
    const record = new DataManager();
    record.loadData();
    return record;
  };
  mGF.datMgr.resetGameData();
  Object.assign(mGF.datMgr, { stat_money: 50_000, stock_skin02: 1, help_formation: 1 });
  open('worldmap_mc');
  expect(stored()).toMatchObject({ stat_money: 50_000, help_world: 1 });

  const shop = open('shop_mc');
  click(shop.item_01);
  click(shop.btn_buy);
  click((mGF.contMENU2.getChildAt(mGF.contMENU2.numChildren - 1) as any).btn_yes);
  frames();
  const { stat_money } = mGF.datMgr;
  expect(stored().stat_money).toBe(stat_money);
  expect(stat_money).toBeLessThan(50_000);

  click(open('formation_mc').boost_1);
  expect(stored()).toMatchObject({ hero_boost_attack: 1, stat_money: stat_money - 2000 });

  const army = open('formation2_mc');
  click(army.skin_tab);
  click(army.slot_id_02);
  frames();
  expect(stored()).toMatchObject({ char1_skin: 2, stock_skin02: 0 });

  const options = open('option_mc');
  click(options.show_healthbar);
  expect(stored().opt_show_health_bar).toBe(0);
});

describe('save slots', () => {
  function open(mode: int, saves: Partial<DataManager>[]): any {
    const { datMgr } = game.mGF;
    for (const save of saves) {
      datMgr.resetGameData();
      Object.assign(datMgr, save).saveData();
    }
    openScreen('save_mc', game.mGF, mode);
    return screen();
  }
  const second = { saveFileName: 'TWCH_SAVE2', hero_type: 3, stat_total_battle: 7 };
  const third = { saveFileName: 'TWCH_SAVE3' };
  const buttons = ({ btn_start, btn_erase }: any): boolean[] => [btn_start.visible, btn_erase.visible];
  const answer = (button: 'btn_yes' | 'btn_no'): void => {
    click((game.mGF.contMENU2.getChildAt(0) as any)[button]);
    game.frames();
  };

  test('show what they hold', () => {
    const slots = open(1, [second]);
    const shown = [slots.save1, slots.save2].map(({ info, pic }) => [info.text, pic.currentFrame]);
    expect(shown).toEqual([
      ['Empty', 1],
      ['Total Battles 7', 4],
    ]);
  });

  test.each([
    [0, [true, false], [true, true]],
    [1, [false, false], [true, false]],
  ])('in mode %i offer what can be done with an empty and a used one', (mode, empty, used) => {
    const slots = open(mode, [second]);
    expect(buttons(slots)).toEqual([false, false]);
    click(slots.save1);
    expect([buttons(slots), slots.save1.cursor.visible]).toEqual([empty, true]);
    click(slots.save2);
    expect([buttons(slots), slots.save1.cursor.visible]).toEqual([used, false]);
    expect(game.mGF.datMgr).toMatchObject(second);
  });

  test('erase one after a question, and leave the others', () => {
    const slots = open(0, [second, third]);
    click(slots.save2);
    click(slots.btn_erase);
    answer('btn_no');
    expect(slots.save2.info.text).toBe('Total Battles 7');
    // The question goes with the slot that it is about.
    click(slots.btn_erase);
    click(slots.save3);
    expect(game.mGF.contMENU2.numChildren).toBe(0);
    click(slots.save2);
    click(slots.btn_erase);
    // The other thumb is as quick.
    click((game.mGF.contMENU2.getChildAt(0) as any).btn_yes);
    click(slots.save3);
    game.frames();
    click(slots.save2);
    expect([slots.save2.info.text, slots.save3.info.text]).toEqual(['Empty', 'Total Battles 0']);
    expect(game.mGF.datMgr.saveFileName).toBe('TWCH_SAVE2');
    click(slots.btn_erase);
    expect(game.mGF.contMENU2.numChildren).toBe(0);
  });

  test('mean what they show, whatever has arrived there since', () => {
    const battles = (): (number | null)[] =>
      saveNames.map(storedGame).map(({ record, isThere }) => (isThere ? record.stat_total_battle : null));
    /** From another page or device. */
    const arrive = (saveFileName: string): void => {
      const { record } = storedGame(saveFileName);
      if (battles()[saveNames.indexOf(saveFileName as 'TWCH_SAVE')] !== null) record.deleteData();
      record.resetGameData();
      Object.assign(record, { stat_total_battle: 12 }).saveData();
    };
    const erasing = open(0, [second]);
    arrive('TWCH_SAVE2');
    click(erasing.save2);
    click(erasing.btn_erase);
    answer('btn_yes');
    expect(erasing.save2.info.text).toBe('Total Battles 12');
    arrive('TWCH_SAVE');
    click(erasing.save1);
    click(erasing.btn_start);
    click(screen().hero1_select);
    click(screen().btn_start);
    game.mGF.datMgr.saveData();
    expect(battles()).toEqual([12, 12, 0]);
  });
});

test('a transition goes when it is over', () => {
  const transition = openScreen('transisi_start_mc', game.mGF) as unknown as MovieClip;
  game.frames(23);
  expect([transition.currentFrame, game.mGF.contMENU2.numChildren]).toEqual([24, 1]);
  game.frames();
  expect([transition.currentFrame, game.mGF.contMENU2.numChildren]).toEqual([25, 0]);
});

test('the tip of an item lists its numbers; defences end at 99', () => {
  const anchor = create<MovieClip>('btnClose');
  const skin = Object.assign(new CHRSkinStat(), { name: 'Rook', health: 5, power: 2, speed: 0.8, costMana: 3 });
  Object.assign(skin, { melee: 0.07, slash: -0.2, pierce: 0, fire: 1.5, ice: -2, thunder: 0.3 });
  const tip = showItemTip(game.mGF, anchor, skin) as any;
  expect([tip.title.text, tip.textInfo]).toEqual([
    'Rook',
    'Health\t\t5\nPower\t\t2\nSpeed\t\t0.8\nD.Melee\t\t7.000000000000001\t\tD.Slash\t   -20\n' +
      'D.Pierce\t\t0\t\tD.Fire\t\t   99\nD.Ice\t\t\t-99\t\tD.Thunder\t   30\nMana Cost\t\t3',
  ]);
  const colorOf = (word: string): uint => {
    const start = tip.info.text.indexOf(word);
    return tip.info.getTextFormat(start, start + word.length).color;
  };
  // Only what is 0 steps back.
  expect(['Health', 'D.Pierce', 'D.Fire', 'D.Ice'].map(word => colorOf(word) === colorOf('Power'))).toEqual([
    true,
    false,
    true,
    true,
  ]);
  const sword = Object.assign(new CHRWeaponStat(), { power: 9, desc: 'Effect: Crit Up' });
  expect((showItemTip(game.mGF, anchor, sword) as any).textInfo).toContain('\nPower\t\t9\tEffect: Crit Up\nSpeed');
});
