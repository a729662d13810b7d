import { describe, expect, test, vi } from 'vitest';
import type { DisplayObject } from '../../display/DisplayObject';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { KeyFlag } from '../framework/KeyFlag';
import type { PopInfoTip } from '../framework/PopInfoTip';
import { pointer } from '../pointer';
import { CHRSkinStat } from '../tables/CHRSkinStat';
import { startBattle, type TestBattle } from '../testing/startBattle';
import type { CommandSlot } from './BattleHud';
import { BattleSystem } from './BattleSystem';

/** Hero 1 with rain of arrows, in the second slot nothing, and with the pointer at x 400. */
function command(): TestBattle & { press: (...keys: (keyof KeyFlag)[]) => void; point: (x: number) => void } {
  const battle = startBattle(0, { progress: { hero_type: 1, hero_spell_arrow: 1 } });
  const { mGF, pass } = battle;
  let mouseX = 400;
  Object.defineProperty(mGF.stageRoot, 'mouseX', { get: () => mouseX });
  pass(3);
  return {
    ...battle,
    point: x => void (mouseX = x),
    press(...keys) {
      const pressed = Object.fromEntries(keys.map(key => [key, true])) as unknown as KeyFlag;
      const keyPress = vi.spyOn(mGF.keyMgr, 'getKeyPress').mockReturnValue(pressed);
      pass();
      keyPress.mockRestore();
    },
  };
}

const click = () => new MouseEvent(MouseEvent.CLICK);

test('the bar shows the army and what it costs', () => {
  const { hud, bSys } = startBattle(0, { progress: { char2_skin: 25, hero_type: 2, hero_spell_heal: 1 } });
  const { unit_2 } = hud.unit_cmd;
  const { spell_1, spell_2 } = hud.spell_cmd;
  expect([unit_2.currentFrame, unit_2.manacost.htmlText]).toEqual([26, `${bSys.charMgr.getRequirmentManaUnit(2)}`]);
  expect([spell_1.currentLabel, spell_2.currentFrame]).toEqual(['heal', 1]);
  expect(Number(spell_2.manacost.htmlText)).toBeGreaterThan(0);
});

test('keys and buttons send soldiers, as long as there is mana and room', () => {
  const { press, hud, bSys, units, texts, unit, pass } = command();
  const cost = bSys.charMgr.getRequirmentManaUnit(1);
  press('KEY_Q', 'KEY_W');
  hud.unit_cmd.unit_3.dispatchEvent(click());
  const soldiers = units('ally').slice(1);
  expect(soldiers.map(({ chrSkin, x }) => [chrSkin.id, x < 5])).toEqual([1, 13, 25].map(skin => [skin, true]));
  const costs = [1, 2, 3].map(slot => bSys.charMgr.getRequirmentManaUnit(slot));
  expect(bSys.battleMana).toBe(costs.reduce((left, price) => left - price, 80));
  bSys.setMana(cost - 1);
  press('KEY_Q');
  bSys.setMana(cost);
  press('KEY_Q');
  expect([units('ally').length, bSys.battleMana]).toEqual([5, 0]);
  for (let i = 0; i < 4; i++) unit('ally', 300);
  pass(24);
  press('KEY_Q');
  expect(texts).toEqual(['not enough mana', 'no room for more soldiers']);
});

test('a touched soldier gives way with his weapon and springs back, and can be touched where he was', () => {
  const { hud, pass } = command();
  const { unit_1, weapon_1 } = hud.unit_cmd;
  const [top, weaponTop] = [unit_1.y, weapon_1.y];
  unit_1.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_DOWN));
  const way = Array.from({ length: 8 }, () => {
    pass();
    expect([weapon_1.y - weaponTop, unit_1.hitArea!.hitTestPoint(160, 394)]).toEqual([unit_1.y - top, true]);
    return unit_1.y - top;
  });
  expect(way).toEqual([5, 5, 2, -3, -1, 0, 0, 0]);
});

test('buttons are dark while there is no mana or no room for what they send', () => {
  const { hud, bSys, unit, pass } = command();
  const isLit = ({ transform }: CommandSlot): boolean => transform.colorTransform.redMultiplier === 1;
  const { unit_1 } = hud.unit_cmd;
  const { spell_1, spell_2 } = hud.spell_cmd;
  const lit = (mana: int): boolean[] => {
    bSys.setMana(mana);
    return [unit_1, spell_1, spell_2].map(isLit);
  };
  const soldier = bSys.charMgr.getRequirmentManaUnit(1);
  const spell = bSys.spellMgr.getRequirmentManaSpell(1);
  // What isn't learned has a lock.
  expect([soldier - 1, soldier, spell].map(lit)).toEqual([
    [false, false, true],
    [true, false, true],
    [true, true, true],
  ]);
  for (let i = 0; i < 8; i++) unit('ally', 300);
  pass(24);
  expect(lit(200)).toEqual([false, true, true]);
});

test('a spell lands where the player points, but not in the fog', () => {
  const { press, point, hud, bSys, mGF, pass } = command();
  const summon = vi.spyOn(bSys.spellMgr, 'summonSpell');
  const cost = bSys.spellMgr.getRequirmentManaSpell(1);
  bSys.setMana(200);
  press('KEY_1');
  expect(mGF.contFILTER.numChildren).toBe(1);
  mGF.contSCROLL.x = -600;
  pass();
  hud.areaclick.dispatchEvent(click());
  expect(summon).not.toHaveBeenCalled();
  // A finger that taps has not been seen on its way there.
  point(250);
  hud.areaclick.dispatchEvent(click());
  expect(summon.mock.lastCall).toEqual(['arrow', 'ally', 1, 850]);
  expect([bSys.battleMana, mGF.contFILTER.numChildren]).toEqual([200 - cost, 0]);
});

test('a spell can be called off, and one that nobody has learned is not aimed', () => {
  const { press, bSys, mGF, hud } = command();
  bSys.setMana(200);
  const aims = (...keys: (keyof KeyFlag)[]): int => {
    press(...keys);
    return mGF.contFILTER.numChildren;
  };
  expect([aims('KEY_1'), aims('KEY_1'), aims('KEY_1'), aims('KEY_ESC'), aims('KEY_2')]).toEqual([1, 0, 1, 0, 0]);
  hud.spell_cmd.spell_2.dispatchEvent(click());
  expect(aims()).toBe(0);
});

test('soldiers and spells share a place, and go with the battle', () => {
  const { press, hud, bSys } = command();
  const shown = (): boolean[] => [hud.unit_cmd.visible, hud.spell_cmd.visible];
  expect(shown()).toEqual([true, false]);
  press('KEY_A');
  expect(shown()).toEqual([false, true]);
  hud.switch_cmd.dispatchEvent(click());
  expect(shown()).toEqual([true, false]);
  bSys.battleEnemyHeroKill = 1;
  press();
  press();
  press('KEY_Q', 'KEY_A');
  expect([...shown(), hud.switch_cmd.visible, bSys.battleMana]).toEqual([false, false, false, 80]);
});

describe('a finger that rests on a button reads about it,', () => {
  // The name of a button is touched for long, in brackets for a moment, and after a dash until the finger slips from it.
  test.for([
    ['and does not press it', 'unit', ''],
    ['and presses it when it comes back', 'unit unit unit', 'unit unit'],
    ['a spell, too', 'spell spell', 'spell'],
    ['also if it slipped at first', '-unit unit', 'unit'],
    ['one after the other', 'unit spell unit', ''],
    ['and again after a tap', 'unit (unit) unit', 'unit'],
    ['and again after a look at the other buttons', 'unit change change unit', ''],
  ])('%s', ([, touches, expected]) => {
    const phone = vi.spyOn(pointer, 'isFinger', 'get').mockReturnValue(true);
    const press = vi.spyOn(pointer, 'isTap', 'get');
    const { hud, bSys, mGF, pass } = command();
    const buttons: Record<string, DisplayObject> = {
      unit: hud.unit_cmd.unit_1,
      spell: hud.spell_cmd.spell_1,
      change: hud.switch_cmd,
    };
    const titles: Record<string, string> = { unit: new CHRSkinStat(1).name, spell: 'Rain of Arrows' };
    const sent: string[] = [];
    for (const touch of touches.split(' ')) {
      const name = /\w+/.exec(touch)![0];
      const isTap = touch.startsWith('(');
      const event = (type: string) => buttons[name]!.dispatchEvent(new MouseEvent(type, true));
      hud.spell_cmd.visible = hud.unit_cmd.visible = true;
      bSys.setMana(200);
      event(MouseEvent.MOUSE_OVER);
      event(MouseEvent.MOUSE_DOWN);
      // Half a second is a slow tap.
      pass(isTap ? 11 : 20);
      const { numChildren } = mGF.contMENU2;
      const tip = numChildren ? (mGF.contMENU2.getChildAt(numChildren - 1) as PopInfoTip) : undefined;
      expect(tip?.visible).toBe(name === 'change' ? undefined : !isTap);
      if (!isTap) expect(tip?.title.text).toBe(titles[name]);
      press.mockReturnValue(isTap);
      const before = [bSys.battleMana, mGF.contFILTER.numChildren].join();
      if (!touch.startsWith('-')) event(MouseEvent.CLICK);
      if ([bSys.battleMana, mGF.contFILTER.numChildren].join() !== before) sent.push(name);
      event(MouseEvent.MOUSE_OUT);
    }
    expect(sent.join(' ')).toBe(expected);
    phone.mockRestore();
    press.mockRestore();
  });
});

test.each([false, true])('what is refused can be read for two seconds, in a fast battle: %s', isFast => {
  const { hud, bSys, mGF, pass } = command();
  const pop = vi.spyOn(mGF.utilMgr, 'messagePop');
  pass(16);
  if (isFast) hud.speedboost.dispatchEvent(click());
  bSys.setMana(0);
  for (const button of [hud.unit_cmd.unit_1, hud.spell_cmd.spell_1]) button.dispatchEvent(click());
  const seconds = pop.mock.calls.map(([, frames]) => Math.round(frames! / mGF.stageRoot.stage!.frameRate));
  expect(seconds).toEqual([2, 2]);
});

test('the second tap of a double tap changes nothing, but sends another soldier', () => {
  const taps = ['isFinger', 'isSecondTap'].map(name => vi.spyOn(pointer, name as 'isFinger', 'get'));
  const { hud, bSys, mGF } = command();
  bSys.setMana(200);
  const tapTwice = (button: DisplayObject): void => {
    for (const isSecond of [false, true]) {
      taps[1]!.mockReturnValue(isSecond);
      button.dispatchEvent(click());
    }
  };
  taps[0]!.mockReturnValue(true);
  tapTwice(hud.unit_cmd.unit_1);
  expect(bSys.battleMana).toBe(200 - 2 * bSys.charMgr.getRequirmentManaUnit(1));
  tapTwice(hud.switch_cmd);
  expect(hud.spell_cmd.visible).toBe(true);
  tapTwice(hud.spell_cmd.spell_1);
  expect(mGF.contFILTER.numChildren).toBe(1);
  for (const tap of taps) tap.mockRestore();
});

test('the light of the lit button for fast battles is no part of it', () => {
  const { hud, mGF, pass } = startBattle(0, { progress: { hero_type: 1, hero_spell_meteor: 1 } });
  pass(20);
  const { __internal: stage } = mGF.stageRoot.stage!;
  const { spell_cmd, speedboost } = hud;
  spell_cmd.visible = true;
  const touched = (): unknown[] =>
    [605, 622, 660].map(x => {
      const hits: DisplayObject[] = [];
      stage.__hitTest(x, 440, true, hits, true, stage);
      return [spell_cmd.spell_7, speedboost].find(button => hits.includes(button))?.name;
    });
  const expected = ['spell_7', undefined, 'speedboost'];
  expect(touched()).toEqual(expected);
  speedboost.dispatchEvent(click());
  expect([speedboost.currentFrame, touched()]).toEqual([2, expected]);
});

test('a battle in a hurry leaves the stage as fast as it was, and the next one is in a hurry, too', () => {
  const { hud, bSys, mGF, pass } = command();
  const { stage } = mGF.stageRoot;
  // Meant for what was there before the battle.
  hud.speedboost.dispatchEvent(click());
  expect(stage!.frameRate).toBe(21);
  pass(16);
  hud.speedboost.dispatchEvent(click());
  expect([stage!.frameRate, hud.speedboost.currentFrame]).toEqual([42, 2]);
  bSys.destroy();
  expect([stage!.frameRate, hud.speedboost.currentFrame]).toEqual([21, 1]);
  const next = new BattleSystem(mGF, hud);
  next.init();
  expect(stage!.frameRate).toBe(21);
  next.cmd.showCommand();
  expect([stage!.frameRate, hud.speedboost.currentFrame]).toEqual([42, 2]);
});
