import type { DisplayObject } from '../display/DisplayObject';
import { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import { Stage } from '../display/Stage';
import { MainTimeline } from '../game/framework/MainTimeline';
import { openScreen } from '../game/screens/openScreen';
import type { Battle } from '../game/screens/Battle';
import { Cover } from '../game/screens/Cover';
import type { SymbolName } from '../game/symbols/contract';
import { battles } from '../game/tables/battles';

/** The word for each screen. What lies on the map has that beneath it. */
const screens = {
  cover: ['cover_mc'],
  saves: ['save_mc'],
  heroes: ['select_mc'],
  lessons: ['battle_tut_mc'],
  map: ['worldmap_mc'],
  guild: ['guild_mc'],
  shop: ['worldmap_mc', 'shop_mc'],
  hero: ['worldmap_mc', 'formation_mc'],
  army: ['worldmap_mc', 'formation2_mc'],
  awards: ['worldmap_mc', 'achievement_mc'],
  options: ['worldmap_mc', 'option_mc'],
} satisfies Record<string, readonly SymbolName[]>;

function findTimeline(object: DisplayObject | null): MainTimeline | null {
  if (object instanceof MainTimeline) return object;
  if (!(object instanceof DisplayObjectContainer)) return null;
  for (let i = 0; i < object.numChildren; i++) {
    const found = findTimeline(object.getChildAt(i));
    if (found) return found;
  }
  return null;
}

/**
 * For the console of a page under development, once the title is there: `battle(9)`, `shop()` and their like open what they name, with the
 * first save's progress. `game()` gives all that screens share: `game().datMgr.cheatMode()` makes the player rich, after
 * `map()`: on the title the save would still be loaded over it.
 */
export function addShortcuts(): void {
  const game = (): any => findTimeline(Stage.current)?.gme['mGF'];
  const clear = (): any => {
    const mGF = game();
    const { datMgr } = mGF;
    if (mGF.contMENU.getChildAt(0) instanceof Cover && !datMgr.loadData()) {
      datMgr.resetGameData();
      datMgr.resetGameHeroData();
    }
    for (const layer of [mGF.contMENU, mGF.contMENU2])
      for (const child of Array.from({ length: layer.numChildren }, (_, i) => layer.getChildAt(i)))
        // What has no such method goes with its screen.
        child.destroy?.();
    return mGF;
  };
  const words = Object.entries(screens).map(([word, symbols]) => [
    word,
    (): void => {
      const mGF = clear();
      for (const symbol of symbols) openScreen(symbol, mGF);
    },
  ]);
  const battle = (id: int): void => {
    const mGF = clear();
    const { name, reward } = battles[id]!;
    if (id <= 12) mGF.datMgr.mission_stage = id;
    openScreen<Battle>('battle_mc', mGF).startMissionInit(id, name, reward);
  };
  Object.assign(globalThis, { game, battle, ...Object.fromEntries(words) });
}
