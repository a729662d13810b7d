import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { DisplayObject } from '../../display/DisplayObject';
import { wakeWhatMoved } from '../../display/internal/moving';
import { codecReady } from '../../kernel/codec/start';
import { build } from '../../kernel/log';
import { scheduler } from '../../kernel/scheduler';
import { collectUntil } from '../../testing/garbage';
import { seeded } from '../../testing/seeded';
import { chance } from '../chance';
import { lessons } from '../symbols/contract';
import { click, openGame } from '../testing/openGame';
import { openScreen } from './openScreen';

beforeAll(codecReady);
afterAll(() => void (chance.source = Math.random));

interface Ref {
  deref(): object | undefined;
}
const { WeakRef } = globalThis as unknown as { WeakRef: new (object: object) => Ref };

/** Clicks on one thing after another, as a player does. A dot is a click on whatever is in front. */
const start = `btn_newgame save1 btn_start hero2_select btn_start . . . . ${'btn_next '.repeat(lessons.length - 1)}btn_quit btn_close`;
const boards = [
  'btn_credit btn_close btn_help btn_next btn_close btn_achievement btn_close',
  'btn_option btn_se_min btn_se_add btn_close btn_shop item_01 btn_buy btn_yes btn_close',
  'btn_formation btn_close boost_1 btn_edit_troops skin_tab slot_id_01 btn_close btn_close',
].join(' ');
const battle = 'btn_mission quest1 btn_go btn_pause btn_help btn_close btn_resume';
const end = 'btn_close btn_quit btn_yes';

test('50 rounds through all screens leave no more behind than the first ones', async () => {
  build.release = true;
  chance.source = seeded(1);
  vi.stubGlobal('localStorage', { getItem: () => null, setItem() {} });
  const game = openGame();
  const { mGF, stage, root } = game;
  const frames = (count: int): void => {
    for (let i = 0; i < count; i++) {
      scheduler.frame();
      scheduler.resolve();
      game.frames();
      // Each frame on a screen begins with it.
      wakeWhatMoved();
    }
  };

  const names = new Set<string>();
  const screens: Ref[] = [];
  const press = (name: string): void => {
    // Curtains and transitions take a second.
    for (let patience = 60; patience; patience--) {
      frames(1);
      for (const layer of [mGF.contMENU2, mGF.contMENU])
        for (let i = layer.numChildren; i--;) {
          const screen = layer.getChildAt(i) as any;
          const target = name === '.' ? screen : screen[name];
          if (!target?.visible) continue;
          names.add(screen.constructor.__className);
          screens.push(new WeakRef(screen));
          click(target);
          return;
        }
    }
    throw new Error(`Nobody sees ${name} after ${[...names].join()}`);
  };
  const go = (way: string): void => way.split(' ').forEach(press);
  const round = (): void => {
    go(start);
    mGF.datMgr.stat_money = 100_000;
    go(boards);
    go(battle);
    Object.assign((mGF.contMENU.getChildAt(0) as any).bSys, { battleResult: 'win', battleEvent: 'result' });
    go(end);
    frames(30);
  };

  const listeners = (object: object): number =>
    [...(object as { _eventListeners: Map<string, unknown[]> })._eventListeners.values()].flat().length;
  const left = async (): Promise<object> => {
    let living = 0;
    await collectUntil(() => (living = screens.filter(ref => ref.deref()).length));
    return {
      open: mGF.contMENU.numChildren + mGF.contMENU2.numChildren,
      listeners: listeners(stage) + listeners(root),
      eachFrame: DisplayObject.sBroadcastEvents.get('enterFrame')!.length,
      timers: (scheduler as unknown as { _schedules: Map<number, unknown> })._schedules.size,
      living,
    };
  };

  openScreen('cover_mc', mGF);
  for (let i = 0; i < 5; i++) round();
  const first = await left();
  expect(names.size).toBeGreaterThan(20);
  for (let i = 0; i < 45; i++) round();
  expect(await left()).toEqual(first);
});
