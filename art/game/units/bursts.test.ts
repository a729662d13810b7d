import { expect, test } from 'vitest';
import { Character } from '../../../src/game/battle/Character';
import { units } from '../../../src/game/symbols/contract';
import { create } from '../../../src/game/symbols/create';
import { openGame } from '../../../src/game/testing/openGame';
import { codecReady } from '../../../src/kernel/codec/start';
import { hitFrameOf, type UnitName } from './build';

/** Of all that can be seen on a frame, and the unit's height. */
function look(unit: Character, frame: int): { seen: int; height: number } {
  unit.gotoAndStop(frame);
  const parts = Array.from({ length: unit.numChildren }, (_, i) => unit.getChildAt(i)!);
  return { seen: parts.filter(({ visible }) => visible).length, height: unit.height };
}

test('what flies up from a blow comes with it, and leaves the unit as tall as before, since the game aims by that', async () => {
  await codecReady();
  openGame();
  const names: UnitName[] = ['WARRIOR', 'FIGHTER_2', 'CAVALRY', 'CREATURE_GHOST', 'BOSS_DEMON'];
  for (const name of names) {
    const unit = create<Character>(name);
    const starts = Object.values(units[name].labels!);
    const first = units[name].labels!.attack!;
    const last = Math.min(...starts.filter(start => start > first)) - 1;
    const [before, struck, after] = [first, hitFrameOf(name), last].map(frame => look(unit, frame));
    expect([name, struck!.seen > after!.seen, Math.round((10 * after!.height) / before!.height)]).toEqual([
      name,
      true,
      10,
    ]);
  }
});
