import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { MouseEvent } from '../../events/input/MouseEvent';
import { codecReady } from '../../kernel/codec/start';
import { scheduler } from '../../kernel/scheduler';
import { Capabilities } from '../../system/Capabilities';
import { chance } from '../chance';
import type { DataManager } from '../framework/DataManager';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';
import { click, openGame, type TestGame } from '../testing/openGame';
import { openScreen } from './openScreen';

beforeAll(codecReady);

let game: TestGame;
beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
  game = openGame();
  game.mGF.datMgr.resetGameData();
  game.mGF.datMgr.help_world = game.mGF.datMgr.help_upgrade = game.mGF.datMgr.help_formation = 1;
});
afterEach(() => void (chance.source = Math.random));

const screens = (): any[] => game.screens();
const names = (): string[] => screens().map(({ constructor }) => constructor.__className.split('::')[1]);
const top = (): any => screens().pop();

function open(symbol: SymbolName, progress: Partial<DataManager> = {}): any {
  Object.assign(game.mGF.datMgr, progress);
  return openScreen(symbol, game.mGF);
}

describe('the map', () => {
  /** A phone, on which half a second can be let pass. */
  function phone(): () => void {
    vi.spyOn(Capabilities, 'isMobile', 'get').mockReturnValue(true);
    const due: (() => void)[] = [];
    vi.spyOn(scheduler, 'setTimeout').mockImplementation((run, delay) => (delay === 500 ? due.push(run as never) : 0));
    return () => due.splice(0).forEach(run => run());
  }

  test('shows its notice to whoever comes for the first time', () => {
    const map = open('worldmap_mc', { help_world: 0 });
    expect(names()).toEqual(['worldmap_mc', 'tutWorld_mc']);
    click(top().btn_close);
    click(map.btn_mission);
    click(top().btn_close);
    expect(names()).toEqual(['worldmap_mc']);
  });

  test('stays beneath the boards, but for that of the guild', () => {
    const map = open('worldmap_mc');
    click(map.btn_credit);
    expect(names()).toEqual(['worldmap_mc', 'credit_mc']);
    click(top().btn_close);
    expect(screens()).toEqual([map]);
    click(map.btn_mission);
    expect(names()).toEqual(['guild_mc']);
  });

  test('is left for the title after a question, with all that was opened meanwhile', () => {
    const map = open('worldmap_mc');
    const answer = (button: string): void => {
      click(map.btn_quit);
      click(map.btn_credit);
      click((game.mGF.contMENU2.getChildAt(0) as any)[button]);
      game.frames();
    };
    answer('btn_no');
    expect(names()).toEqual(['worldmap_mc', 'credit_mc']);
    answer('btn_yes');
    expect(names()).toEqual(['cover_mc']);
    expect(game.mGF.contMENU2.numChildren).toBe(0);
  });

  test('on phones shows the pressed button, and then the board above a new map', () => {
    const pass = phone();
    const map = open('worldmap_mc');
    click(map.btn_achievement);
    click(map.btn_achievement);
    click(map.btn_mission);
    click(map.btn_credit);
    expect([screens(), map.btn_achievement.upState]).toEqual([[map], map.btn_achievement.overState]);
    pass();
    expect(names()).toEqual(['worldmap_mc', 'achievement_mc']);
    expect(screens()[0]).not.toBe(map);
  });

  test('on phones opens nothing when the player has left', () => {
    const pass = phone();
    const map = open('worldmap_mc');
    click(map.btn_quit);
    click(map.btn_mission);
    click((game.mGF.contMENU2.getChildAt(0) as any).btn_yes);
    game.frames();
    pass();
    expect(names()).toEqual(['cover_mc']);
  });
});

describe('the guild', () => {
  const texts = ({ mission, quest1, quest2, quest3, quest4 }: any): string[] =>
    [mission, quest1, quest2, quest3, quest4].map(({ info }) => info.text);
  const aim = ({ money, info, rank, btn_go }: any): unknown[] => [
    money.text,
    info.text,
    rank.currentFrame,
    btn_go.visible,
  ];

  test.each([
    [1, 0.9, ['First Mission', 'Bulgar Havok', 'Wizard Apprentice', 'Pirate Invitation', 'Eastern Warrior']],
    [12, 0.25, ['Final Mission', "Don't disturb my home!", 'Daviravure WarZone!?', 'Kangroo Rush!', 'Snow Giant']],
    [13, 0.49, ['------', 'Ally of Justice', 'P-Bot Activated!', 'Femme Fatale', 'Myth Warrior']],
  ])('at stage %i offers the mission and four quests', (mission_stage, chosen, offered) => {
    chance.source = () => chosen;
    const guild = open('guild_mc', { mission_stage });
    expect([texts(guild), aim(guild)]).toEqual([offered, ['-', '-', 1, false]]);
    expect(guild.mission.btn.visible).toBe(mission_stage < 13);
  });

  test('tells about the battle that is chosen, and starts it', () => {
    chance.source = () => 0.3;
    const guild = open('guild_mc', { mission_stage: 8 });
    click(guild.quest4);
    expect(aim(guild)).toEqual(['5500 gold', 'Survive!', 5, true]);
    click(guild.mission.btn);
    expect(aim(guild)).toEqual(['16000 gold', 'Story Chapter 08', 4, true]);
    click(guild.quest3);
    expect([guild.mission, guild.quest4, guild.quest3].map(({ select }) => select.visible)).toEqual([
      false,
      false,
      true,
    ]);
    const { prototype } = create('battle_mc').constructor;
    const battle = Object.assign(prototype, { init: vi.fn(), startMissionInit: vi.fn() });
    click(guild.btn_go);
    expect(battle.startMissionInit).toHaveBeenCalledExactlyOnceWith(34, 'Daviravure WarZone!?', 4500);
    expect(screens()).toEqual([]);
    delete prototype.init;
    delete prototype.startMissionInit;
  });
});

test('achievements count as seen when their board is closed', () => {
  const board = open('achievement_mc', { achive_03: 2, achive_05: 1, stat_total_battle: 7 });
  const frames = (): int[] => [top().achiev_02, top().achiev_03, top().achiev_05].map(badge => badge.currentFrame);
  expect(frames()).toEqual([1, 3, 2]);
  board.achiev_05.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
  const tip = game.mGF.contMENU2.getChildAt(0) as any;
  expect([tip.textTitle, tip.textInfo]).toEqual([
    'Seasoned Marble Keep',
    'win 25 battles or more \nreward : Mythical Sword \ntotal battle won 7',
  ]);
  click(board.btn_close);
  open('achievement_mc');
  expect([frames(), game.mGF.datMgr.achive_03]).toEqual([[1, 2, 2], 1]);
});

test('help turns its pages, and stays on the last', () => {
  const help = open('help_mc');
  const pages = [help.btn_prev, ...Array.from({ length: 6 }, () => help.btn_next)].map(button => {
    click(button);
    return help.page.text;
  });
  expect(pages).toEqual(['1 / 6', '2 / 6', '3 / 6', '4 / 6', '5 / 6', '6 / 6', '6 / 6']);
  click(help.btn_close);
  expect(game.mGF.contMENU2.numChildren).toBe(0);
});
