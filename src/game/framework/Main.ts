/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import type { MovieClip } from '../../display/MovieClip';
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** Makes the game and opens its first two screens. */
export class Main {
  static {
    gameClass(this, 'Game::Main');
  }

  private mGF: Any<GameFramework | null> = null;

  init(root: Any<MovieClip>): void {}
  startPreloader(): void {}
  startGame(): void {}
}
