import { startBattle, type TestBattle } from './startBattle';

/** Soldiers of all classes on both sides, and a hero, who fight and never fall. `isSeen`: the caller draws each frame. */
export function melee({ weather = 0, isSeen = false } = {}): TestBattle {
  const battle = startBattle(0, { isSeen });
  const { bgMgr } = battle.bSys;
  bgMgr.createBackground(2, 1, 1, weather);
  bgMgr.setLengthArea(700);
  for (let i = 0; i < 24; i++) battle.unit(i % 2 ? 'ally' : 'enemy', 80 + 24 * i, 1 + ((i >> 1) % 8));
  for (const unit of battle.units()) unit.setHealthAdjust(1e9);
  return battle;
}
