/** Battles in tests: without a screen, from a fixed seed, and as fast as they can be worked out. */
import { wakeWhatMoved } from '../../display/internal/moving';
import { broadcast } from '../../display/stage/broadcast';
import { enterTimelines, exitTimelines } from '../../display/stage/timelines';
import { Event } from '../../events/Event';
import { codecReady } from '../../kernel/codec/start';
import { build } from '../../kernel/log';
import { frame } from '../../render2d/frame';
import type { MovieClip } from '../../swf/instance/MovieClip';
import { seeded } from '../../testing/seeded';
import { BattleSystem } from '../battle/BattleSystem';
import type { BattleHud } from '../battle/BattleHud';
import type { Character } from '../battle/Character';
import { chance } from '../chance';
import type { DataManager } from '../framework/DataManager';
import type { GameFramework } from '../framework/GameFramework';
import type { PopMessage } from '../framework/PopMessage';
import { create } from '../symbols/create';
import { openGame } from './openGame';

export interface TestBattle {
  mGF: GameFramework;
  bSys: BattleSystem;
  hud: BattleHud;
  /** What has been shown and heard since the start. */
  texts: string[];
  sounds: string[];
  /** Lets frames pass, until `isOver` says so. How many there were. */
  pass: (frames?: int, isOver?: () => boolean) => int;
  /** Prepares and draws what has changed, on a context that draws nothing. */
  draw: () => boolean;
  /** Adds a unit and gives it back. */
  unit: (side: string, x: int, classId?: int, skinId?: int, weaponId?: int) => Character;
  /** Those on the field, in the order of their coming. */
  units: (side?: string) => Character[];
}

await codecReady();

/**
 * Starts a mission (1 to 12) or a quest (21 to 50); with 0 the field is flat and empty but for the hero. `isSeen`: the caller draws each
 * frame.
 */
export function startBattle(
  id: int = 0,
  { seed = 1, progress = {}, isSeen = false }: { seed?: int; progress?: Partial<DataManager>; isSeen?: boolean } = {},
): TestBattle {
  chance.source = seeded(seed);
  // Units tell about their births and states.
  build.release = true;
  const game = openGame();
  const { mGF } = game;
  mGF.datMgr.resetGameData();
  Object.assign(mGF.datMgr, { hero_type: 1 }, progress);
  const texts: string[] = [];
  const sounds: string[] = [];
  const show = (x: number, y: number, text: string): void => void texts.push(text);
  Object.assign(mGF.effectMgr, {
    setHitText: show,
    setHitCritText: show,
    setHitHealText: show,
    setHitEffectText: show,
  });
  mGF.utilMgr.messagePop = text => {
    texts.push(text!);
    return {} as PopMessage;
  };
  for (const name of ['playBgmBattleNormal', 'playBgmBattleDefend', 'playBgmBattleBoss'] as const)
    mGF.soundMgr[name] = () => void sounds.push(name);
  mGF.soundMgr.playSoundEffect = name => void sounds.push(name!);
  const hud = create<MovieClip & BattleHud>('battle_mc');
  hud.endBattle = () => {};
  mGF.contMENU.addChild(hud);
  const bSys = new BattleSystem(mGF, hud);
  // Nobody is there to turn their pages.
  bSys['createCutSceneStart'] = bSys['createCutSceneAfter'] = () => false;
  bSys.init();
  bSys.startMission(id);
  // The frame in which all of this happened ends.
  exitTimelines(1);
  const units = (side?: string): Character[] =>
    Array.from({ length: mGF.contUNIT.numChildren }, (_, i) => mGF.contUNIT.getChildAt(i) as Character).filter(
      ({ type }) => !side || type === side,
    );
  return {
    mGF,
    bSys,
    hud,
    texts,
    sounds,
    draw: () => game.frame(),
    pass(frames = 1, isOver = () => false) {
      let passed = 0;
      while (passed < frames && !isOver()) {
        enterTimelines(1);
        frame.number++;
        // The screen listens to the root, which was there before all units.
        bSys.update();
        broadcast(Event.ENTER_FRAME);
        exitTimelines(1);
        // What has moved is remembered until it is drawn.
        if (!isSeen) wakeWhatMoved();
        passed++;
      }
      return passed;
    },
    unit: (side, x, classId, skinId, weaponId) => bSys.charMgr.createUnit(side, x, classId, skinId, weaponId)!,
    units,
  };
}
