import { as3 } from '../../kernel/class';
import { textOf } from './HostSDK';
import { LibInit } from './LibInit';
import { Promise } from './Promise';

/** Tells the host when a round begins, rests and ends: it shows its ads in between. */
export class Game {
  static {
    as3(this, 'com.quillfenlab.__.game::Game');
  }

  start(): void {
    LibInit.lib?.game.start();
  }

  endAsync(result: string, score: number = 0, level: int = -1): Promise {
    return LibInit.lib?.game.endAsync(textOf(result), +score, level | 0) ?? new Promise();
  }

  abandon(score: number = 0, level: int = -1): void {
    LibInit.lib?.game.abandon(+score, level | 0);
  }

  /** The host will stop the game for something of its own. */
  get pauseIsExpected(): boolean {
    return !!LibInit.lib?.game.pauseIsExpected;
  }

  pause(): void {
    LibInit.lib?.game.pause();
  }

  resume(): void {
    LibInit.lib?.game.resume();
  }

  getState(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.game.getState()) : 'idle';
  }
}
