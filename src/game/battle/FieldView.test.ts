import { expect, test, vi } from 'vitest';
import type { DisplayObject } from '../../display/DisplayObject';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { pointer } from '../pointer';
import { battles } from '../tables/battles';
import { startBattle, type TestBattle } from '../testing/startBattle';

/** A field of 3000 with a finger on it. */
function touched(): TestBattle & {
  put: (target: 'areaclick' | 'left_scroll' | 'right_scroll', x: number) => void;
  slide: (x: number) => void;
  /** Puts it there, and moves the field by that way. */
  drag: (from: number, to: number) => void;
  lift: () => void;
  view: () => int;
  lamps: () => int[];
} {
  const battle = startBattle(0, { progress: { hero_type: 1, hero_spell_arrow: 1 } });
  const { mGF, hud } = battle;
  const { left_scroll, right_scroll } = hud.scrollmap;
  const targets = { areaclick: hud.areaclick, left_scroll, right_scroll };
  let target = hud.areaclick;
  let mouseX = 0;
  Object.defineProperties(mGF.stageRoot, { mouseX: { get: () => mouseX }, mouseY: { value: 200 } });
  // The picture has a border of 100 on either side.
  Object.defineProperties(mGF.stageRoot.stage!, { mouseX: { get: () => mouseX + 100 }, stageWidth: { value: 900 } });
  const tell = (type: string): void => void target.dispatchEvent(new MouseEvent(type, true));
  const put = (name: keyof typeof targets, x: number): void => {
    target = targets[name];
    mouseX = x;
    tell(MouseEvent.MOUSE_DOWN);
  };
  const slide = (x: number): void => {
    mouseX = x;
    tell(MouseEvent.MOUSE_MOVE);
  };
  return {
    ...battle,
    put,
    slide,
    drag(from, to) {
      // The first pixels only tell that it moves.
      const slip = 26 * Math.sign(to - from);
      put('areaclick', from);
      slide(from + slip);
      slide(to + slip);
    },
    lift() {
      tell(MouseEvent.MOUSE_UP);
      tell(MouseEvent.CLICK);
    },
    view: () => Math.round(0 - mGF.contSCROLL.x),
    lamps: () => [left_scroll, right_scroll].map(({ currentFrame }) => currentFrame),
  };
}

test('a finger drags the field and throws it, but not beyond its ends', () => {
  const { put, slide, drag, lift, view, pass } = touched();
  put('areaclick', 600);
  for (const x of [595, 574]) {
    slide(x);
    expect(view()).toBe(0);
  }
  slide(474);
  pass();
  expect(view()).toBe(100);
  lift();
  pass();
  // As fast as the finger was.
  expect(view()).toBe(226);
  pass(60);
  const rest = view();
  expect(rest).toBeGreaterThan(500);
  drag(100, 400);
  pass(5);
  lift();
  pass(5);
  expect(view()).toBe(rest - 300);
  put('areaclick', 0);
  slide(690);
  slide(2000);
  expect(view()).toBe(0);
});

test('the view goes along with the fight until the player moves it, and again when he taps the lamp that points there', () => {
  const { put, drag, lift, view, lamps, pass, unit, hud } = touched();
  const soldier = unit('ally', 1500);
  soldier.setEnableMove(false);
  pass(60);
  expect([view(), lamps()]).toEqual([1500 - 350, [1, 1]]);
  // Squeezed against the side, it can hardly be made out.
  drag(400, 100);
  pass(3);
  lift();
  pass();
  expect([view(), lamps()]).toEqual([1500 - 50, [2, 1]]);
  drag(100, 400);
  pass(3);
  lift();
  pass();
  drag(100, 600);
  pass(3);
  lift();
  pass(60);
  expect([view(), lamps()]).toEqual([1500 - 350 - 500, [1, 2]]);
  put('right_scroll', 680);
  lift();
  // The lamp goes out under a mouse that rests there.
  hud.scrollmap.right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
  soldier.x = 2000;
  pass(60);
  expect([view(), lamps()]).toEqual([2000 - 350, [1, 1]]);
});

test.for(['areaclick', 'left_scroll'] as const)('while one thumb rests on the %s, the other one has the view', name => {
  const finger = vi.spyOn(pointer, 'id', 'get').mockReturnValue('resting');
  const { put, slide, drag, lift, view, lamps, pass, unit, hud } = touched();
  const { left_scroll, right_scroll } = hud.scrollmap;
  /** The other one lies on the right side for so many frames. */
  const lean = (frames: int): void => {
    right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
    put('right_scroll', 680);
    pass(frames);
    lift();
    right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OUT));
  };
  unit('ally', 1500).setEnableMove(false);
  pass(60);
  if (name === 'left_scroll') left_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
  put(name, 30);
  pass(20);
  expect(view() < 1150).toBe(name === 'left_scroll');
  const start = view();
  finger.mockReturnValue('other');
  drag(400, 300);
  pass(20);
  expect(view()).toBe(start + 100);
  lift();
  pass(20);
  expect(view()).toBe(start + 100);
  lean(0);
  pass(30);
  expect(view()).toBe(start + 100 + 330);
  lean(60);
  expect([view(), lamps()]).toEqual([2300, [2, 1]]);
  put('left_scroll', 30);
  lift();
  pass(60);
  expect([view(), lamps()]).toEqual([1150, [1, 1]]);
  finger.mockReturnValue('resting');
  for (const x of [60, 160]) slide(x);
  expect(view()).toBe(1050);
  finger.mockRestore();
});

test('who taps a dark side sees half a screen more of the field', () => {
  const { put, lift, view, pass } = touched();
  put('right_scroll', 680);
  lift();
  pass(60);
  expect(view()).toBeGreaterThan(300);
  expect(view()).toBeLessThan(400);
});

test('who taps the lamp twice is taken along all the same', () => {
  const { put, drag, lift, view, pass, unit, hud } = touched();
  unit('ally', 1500).setEnableMove(false);
  pass(60);
  drag(100, 690);
  lift();
  pass(30);
  const isSecondTap = vi.spyOn(pointer, 'isSecondTap', 'get');
  for (const isSecond of [false, true]) {
    isSecondTap.mockReturnValue(isSecond);
    hud.scrollmap.right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
    put('right_scroll', 680);
    pass(2);
    lift();
    hud.scrollmap.right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OUT));
    pass(6);
  }
  isSecondTap.mockRestore();
  pass(60);
  expect(view()).toBe(1500 - 350);
});

test('a finger that comes down on the field stops it, be it thrown or on its way after a tap on a side', () => {
  const { put, drag, lift, view, pass } = touched();
  for (const start of [() => drag(600, 300), () => put('right_scroll', 680)]) {
    start();
    pass();
    lift();
    pass(2);
    put('areaclick', 400);
    const place = view();
    pass(20);
    lift();
    pass(20);
    expect(view()).toBe(place);
  }
});

test('a thumb that leaves one side lets the other one go on scrolling', () => {
  const finger = vi.spyOn(pointer, 'id', 'get');
  const { put, lift, view, pass, hud } = touched();
  const { left_scroll, right_scroll } = hud.scrollmap;
  for (const [name, x] of [
    ['left_scroll', 30],
    ['right_scroll', 680],
  ] as const) {
    finger.mockReturnValue(name);
    hud.scrollmap[name].dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
    put(name, x);
    pass(5);
  }
  const place = view();
  expect(place).toBeGreaterThan(0);
  left_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OUT));
  pass(5);
  expect(view()).toBeGreaterThan(place);
  right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OUT));
  lift();
  finger.mockRestore();
});

test('a mouse that stays at a side or at the window’s edge scrolls, and one beside the picture leaves the view with the fight', () => {
  const { mGF, hud, slide, view, pass, unit } = touched();
  const soldier = unit('ally', 1500);
  soldier.setEnableMove(false);
  pass(60);
  // The lesson about the sides comes before this button.
  hud.switch_cmd.visible = false;
  const { right_scroll } = hud.scrollmap;
  const tell = (type: string): boolean => right_scroll.dispatchEvent(new MouseEvent(type));
  tell(MouseEvent.MOUSE_OVER);
  pass(4);
  tell(MouseEvent.MOUSE_OUT);
  soldier.x = 1700;
  pass(60);
  expect(view()).toBe(1700 - 350);
  tell(MouseEvent.MOUSE_OVER);
  pass(4);
  tell(MouseEvent.MOUSE_OUT);
  const ways = [
    () => slide(760),
    () => slide(799),
    () => slide(400),
    () => slide(799),
    () => mGF.stageRoot.stage!.dispatchEvent(new Event(Event.MOUSE_LEAVE)),
  ].map(happens => {
    happens();
    const before = view();
    pass(20);
    return view() > before;
  });
  expect(ways).toEqual([false, true, false, true, false]);
});

test('a mouse that has clicked on a dark side goes on scrolling there, and none that has dragged the field to it', () => {
  const { put, drag, slide, lift, view, pass, hud } = touched();
  const { left_scroll, right_scroll } = hud.scrollmap;
  const over = (side: DisplayObject): boolean => side.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
  pass(3);
  over(right_scroll);
  put('right_scroll', 680);
  lift();
  pass(60);
  expect(view()).toBeGreaterThan(700);
  right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OUT));
  drag(400, 100);
  pass();
  over(left_scroll);
  slide(20);
  pass(5);
  lift();
  const place = view();
  pass(20);
  expect(view()).toBe(place);
});

test('a spell that is aimed outlasts a look around, and can be cast at the sides of the screen', () => {
  const { put, drag, lift, pass, bSys, hud, lamps, view } = touched();
  const summon = vi.spyOn(bSys.spellMgr, 'summonSpell');
  pass(3);
  bSys.setMana(200);
  // One thumb rests on the field while the other takes the spell.
  put('areaclick', 400);
  hud.spell_cmd.spell_1.dispatchEvent(new MouseEvent(MouseEvent.CLICK));
  lift();
  drag(400, 100);
  pass(3);
  lift();
  expect(summon).not.toHaveBeenCalled();
  // There is the way back to the hero.
  expect(lamps()).toEqual([2, 1]);
  put('left_scroll', 30);
  lift();
  pass(60);
  expect([summon.mock.calls.length, view()]).toEqual([0, 0]);
  put('right_scroll', 680);
  lift();
  pass();
  expect(summon).toHaveBeenCalledExactlyOnceWith('arrow', 'ally', 1, 680);
  expect(view()).toBe(0);
});

test('the view holds still while a spell is aimed, and follows the fight again when it is cast', () => {
  const { put, lift, view, pass, unit, bSys, hud } = touched();
  const soldier = unit('ally', 1500);
  soldier.setEnableMove(false);
  pass(60);
  bSys.setMana(200);
  hud.spell_cmd.spell_1.dispatchEvent(new MouseEvent(MouseEvent.CLICK));
  soldier.x = 900;
  pass(60);
  expect(view()).toBe(1500 - 350);
  put('areaclick', 300);
  lift();
  pass(20);
  expect(view()).toBe(1500 - 350);
  pass(60);
  expect(view()).toBe(900 - 350);
});

test('the field holds still under the finger that casts, also where the lamp was just leading on', () => {
  const { put, drag, lift, view, pass, unit, bSys, hud } = touched();
  const summon = vi.spyOn(bSys.spellMgr, 'summonSpell');
  unit('ally', 1500).setEnableMove(false);
  pass(60);
  drag(100, 690);
  pass(3);
  lift();
  bSys.setMana(200);
  hud.spell_cmd.spell_1.dispatchEvent(new MouseEvent(MouseEvent.CLICK));
  put('right_scroll', 680);
  lift();
  pass(3);
  put('areaclick', 300);
  const place = view() + 300;
  pass(4);
  lift();
  expect(summon).toHaveBeenCalledExactlyOnceWith('arrow', 'ally', 1, place);
});

test('a spell that is cast at a dark side leaves the view with the fight', () => {
  const { put, lift, view, pass, unit, bSys, hud } = touched();
  const summon = vi.spyOn(bSys.spellMgr, 'summonSpell');
  const soldier = unit('ally', 1500);
  soldier.setEnableMove(false);
  pass(60);
  bSys.setMana(200);
  hud.spell_cmd.spell_1.dispatchEvent(new MouseEvent(MouseEvent.CLICK));
  hud.scrollmap.right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
  put('right_scroll', 680);
  pass(6);
  lift();
  hud.scrollmap.right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OUT));
  expect(summon).toHaveBeenCalledExactlyOnceWith('arrow', 'ally', 1, 1500 - 350 + 680);
  soldier.x = 900;
  pass(120);
  expect(view()).toBe(900 - 350);
});

test('a thumb that leaves a side after the other one has come down leaves the view where it is', () => {
  const finger = vi.spyOn(pointer, 'id', 'get').mockReturnValue('first');
  const { put, view, pass, hud } = touched();
  put('right_scroll', 680);
  finger.mockReturnValue('second');
  put('areaclick', 400);
  finger.mockReturnValue('first');
  hud.scrollmap.right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_UP, true));
  pass(30);
  expect(view()).toBe(0);
  finger.mockRestore();
});

test('a finger that slips from a button to a side doesn’t scroll', () => {
  const finger = vi.spyOn(pointer, 'isFinger', 'get').mockReturnValue(true);
  const { view, pass, hud } = touched();
  hud.scrollmap.right_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
  pass(30);
  expect(view()).toBe(0);
  finger.mockRestore();
});

test('a target is shown beside the soldier who is nearest to it, as soon as there is room for both', () => {
  const { mGF, unit, pass, view } = touched();
  const [soldier, lost] = [1600, 2900].map(x => unit('ally', x));
  const target = unit('enemy', 1700);
  for (const still of [soldier!, lost!, target]) still.setEnableMove(false);
  target.__makeTarget();
  const areSeen = [1600, 1250, 1150, 2100].map(x => {
    soldier!.x = x;
    pass(90);
    return [soldier!, target].map(unit => unit.x - view() > 100 && unit.x - view() < mGF.screenWidth - 100);
  });
  expect(areSeen).toEqual([
    [true, true],
    [true, true],
    [true, false],
    [true, true],
  ]);
});

test.each(Object.entries(battles).map(([id, { name }]) => [name, Number(id)] as const))(
  'in "%s" the view never leaves all soldiers for longer than it takes to mourn',
  (_, id) => {
    const { bSys, mGF, units, pass } = startBattle(id);
    // Rain is half of the work.
    bSys.bgMgr._weather_effect = 0;
    let longest = 0;
    let now = 0;
    // A minute in which soldiers are sent in turn, and nothing else is touched.
    for (let turn = 0; turn < 120; turn++) {
      pass(12);
      const cost = bSys.charMgr.createPlayerUnit(1 + (turn % 4), bSys.battleMana);
      if (cost >= 0) bSys.setMana(bSys.battleMana - cost);
      const places = units('ally').flatMap(({ chrClass, health, x }) =>
        chrClass.isSoldier && health > 0 ? x + mGF.contSCROLL.x : [],
      );
      now = places.length && !places.some(x => x >= 0 && x <= mGF.screenWidth) ? now + 0.5 : 0;
      longest = Math.max(longest, now);
    }
    bSys.destroy();
    expect(longest).toBeLessThanOrEqual(3);
  },
);

test('the view stays for two seconds where the foremost soldier fell', () => {
  const { unit, pass, view } = touched();
  const [second, first] = [900, 1500].map(x => unit('ally', x));
  for (const still of [second!, first!]) still.setEnableMove(false);
  pass(60);
  first!.health = 0;
  pass(40);
  expect(view()).toBe(1500 - 350);
  pass(60);
  expect(view()).toBe(900 - 350);
});

test('a hero who is struck out of sight lights the lamp that leads to him', () => {
  const { put, lift, unit, units, pass, view, lamps } = touched();
  unit('ally', 1500).setEnableMove(false);
  pass(60);
  const [hero] = units('ally');
  hero!.health -= 100;
  pass();
  expect(lamps()).toEqual([2, 1]);
  put('left_scroll', 30);
  lift();
  pass(90);
  // There he is, and the way back to the fight.
  expect([view(), lamps()]).toEqual([0, [1, 2]]);
  put('right_scroll', 680);
  lift();
  pass(60);
  expect([view(), lamps()]).toEqual([1500 - 350, [1, 1]]);
});
