import { expect, test } from 'vitest';
import { makeStage, picture } from '../../display/testing/tree';
import { compare } from '../../testing/bench';
import { startBattle, type TestBattle } from '../testing/startBattle';

/** Soldiers of all classes on both sides, who fight and never fall. */
function melee(weather: int): TestBattle {
  const battle = startBattle();
  const { bgMgr } = battle.bSys;
  bgMgr.createBackground(2, 1, 1, weather);
  bgMgr.setLengthArea(1400);
  for (let i = 0; i < 24; i++)
    battle.unit(i % 2 ? 'ally' : 'enemy', 200 + 40 * i, 1 + ((i >> 1) % 8)).setHealthAdjust(1e9);
  battle.pass(300);
  return battle;
}

/** As many images as the battle has units, drops and missiles; each moves in every frame. */
function images({ mGF }: TestBattle): () => void {
  const page = makeStage();
  const count = mGF.contUNIT.numChildren + mGF.contFILTER.numChildren + mGF.contEFFECT.numChildren;
  const moving = Array.from({ length: count }, (_, i) => page.stage.addChild(picture(8, 8, { x: i + 1, y: 99 })));
  let step = 1;
  return () => {
    step = -step;
    for (const image of moving) image.x += step;
    page.frame();
  };
}

test.for([
  ['25 units and their missiles', 0, 80],
  ['the same in the rain, with 200 drops and more', 2, 15],
] as const)('%s', ([name, weather, most]) => {
  const battle = melee(weather);
  const frame = (): void => {
    battle.pass();
    battle.draw();
  };
  const ratios = compare(`${name}: a frame`, { 'as many plain images that move': images(battle), 'the battle': frame });
  expect(ratios['the battle']).toBeLessThan(most);
});
