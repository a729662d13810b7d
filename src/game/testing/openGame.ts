import gameMovie from '../../../art/built/Thornwatch.swf?bytes';
import { broadcast } from '../../display/stage/broadcast';
import { enterTimelines, exitTimelines } from '../../display/stage/timelines';
import { Event } from '../../events/Event';
import { frame } from '../../render2d/frame';
import '../../swf/instance/DynamicText';
import { play, type Player } from '../../swf/testing/play';
import { GameFramework } from '../framework/GameFramework';
import '../symbols/classes';

export interface TestGame extends Player {
  mGF: GameFramework;
  /** Lets frames of the stage pass, with all that happens in them. */
  frames: (count?: int) => void;
}

/** The game's movie and framework on a stage without a page. Wait for `codecReady` first. */
export function openGame(): TestGame {
  const player = play(gameMovie());
  const mGF = new GameFramework();
  mGF.initialise(player.root);
  return {
    ...player,
    mGF,
    frames(count = 1) {
      for (let i = 0; i < count; i++) {
        enterTimelines(1);
        frame.number++;
        broadcast(Event.ENTER_FRAME);
        exitTimelines(1);
      }
    },
  };
}
