import { expect, test } from 'vitest';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { KeyFlag } from '../framework/KeyFlag';
import { getQualifiedClassName } from '../symbols/reflection';
import { lands } from '../tables/lands';
import { startBattle, type TestBattle } from '../testing/startBattle';

/** A field of that length, on which the keys are held. */
function field(length: int, held: Partial<KeyFlag> = {}): TestBattle {
  const battle = startBattle();
  battle.bSys.bgMgr.setLengthArea(length);
  battle.mGF.keyMgr.getKeyHold = () => held as KeyFlag;
  return battle;
}

test('beyond its ends the ground is as high as there', () => {
  const { bSys } = field(700);
  const { bgMgr } = bSys;
  bgMgr['floor'][0] = 100;
  bgMgr['floor'][699] = 200;
  expect([-5, 0, 0.9, 1, 699, 1000].map(x => bgMgr.getPointY(x))).toEqual([100, 100, 100, 380, 200, 200]);
});

test.for([
  [700, 10, 0],
  [1400, 42, -676],
  [1400, 43, -700],
  [3000, 65, -2283],
  [3000, 66, -2300],
  [3000, 99, -2300],
])('on a field of %i, the key to the right scrolls in %i frames to %i', ([length, frames, x]) => {
  const { mGF, pass } = field(length!, { KEY_RIGHT: true } as Partial<KeyFlag>);
  pass(frames);
  expect(Math.ceil(mGF.contSCROLL.x)).toBe(x);
});

test('the pointer at a side of the screen scrolls until it leaves', () => {
  const { mGF, hud, pass, bSys } = field(3000, { KEY_RIGHT: true } as Partial<KeyFlag>);
  const { left_scroll } = hud.scrollmap;
  pass(20);
  left_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OVER));
  pass(8);
  const { x } = mGF.contSCROLL;
  pass();
  // To the left wins, and the speed stays.
  expect(mGF.contSCROLL.x).toBeGreaterThan(x + 10);
  left_scroll.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_OUT));
  const { x: end } = mGF.contSCROLL;
  pass();
  expect(mGF.contSCROLL.x).toBeLessThan(end);
  bSys.destroy();
  expect(left_scroll.hasEventListener(MouseEvent.MOUSE_OVER)).toBe(false);
});

test('the fog goes back before the furthest ally', () => {
  const { bSys, mGF, pass } = field(3000);
  const fog = mGF.contFOG.getChildAt(0)!;
  const sees = (x: int): boolean => !bSys.bgMgr.isInsideFog(x);
  expect([sees(900), sees(901)]).toEqual([true, false]);
  bSys.walkOpenAreaX = 705;
  pass(9);
  expect([fog.x, sees(1605), sees(1606)]).toEqual([10, true, false]);
  bSys.walkOpenAreaX = 800;
  pass(5);
  expect([fog.x, sees(1700)]).toEqual([60, true]);
});

test.for([
  ['snow', 1, [0, 1, 2, 3, 4, 5, 6]],
  ['rain', 2, [0, 200, 200, 200, 200, 200, 200]],
  ['none', 0, [0, 0, 0, 0, 0, 0, 0]],
] as const)('weather of %s begins with frame 100', ([, weather, counts]) => {
  const { bSys, pass } = field(3000);
  bSys.bgMgr.createBackground(1, 1, 1, weather);
  let spawned = 0;
  bSys.bgMgr['spawnSnowBall'] = bSys.bgMgr['spawnRainDrop'] = () => (spawned++, undefined);
  pass(99);
  expect(counts.map((_, i) => (i && pass(), spawned))).toEqual(counts);
});

test('a land that is not there leaves the ground flat', () => {
  const { bSys, mGF } = field(3000);
  for (const [theme, variant] of [
    [0, 1],
    [1, 9],
    [3, 7],
    [5, 1],
  ])
    bSys.bgMgr.createBackground(theme, variant);
  expect([mGF.contBG.numChildren, mGF.contBSCREEN.numChildren, bSys.bgMgr.getPointY(5)]).toEqual([0, 0, 380]);
  bSys.bgMgr.createBackground(4, 7, 9);
  expect([mGF.contBG.numChildren, mGF.contBSCREEN.numChildren]).toEqual([2, 1]);
});

test('a further backdrop shows where a battle asks for it, and nowhere else', () => {
  const skyOf = (theme: int, backdrop: int): string | null => {
    const { bSys, mGF } = field(700);
    bSys.bgMgr.createBackground(theme, 1, backdrop);
    return getQualifiedClassName(mGF.contBSCREEN.getChildAt(0));
  };
  const skies = () => [skyOf(1, 1), skyOf(1, 2), skyOf(1, 9), skyOf(4, 2)];
  const before = skies();
  expect(before).toEqual(['backdrop_snow_mc', 'backdrop_snow2_mc', 'backdrop_snow2_mc', 'backdrop_color3_mc']);
  const backdrops = lands.snow.backdrops as unknown as string[];
  backdrops.push('jungle');
  expect([...skies(), skyOf(1, 3)]).toEqual([...before, 'backdrop_jungle_mc']);
  backdrops.pop();
});
