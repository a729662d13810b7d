/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import type { MovieClip } from '../../display/MovieClip';
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import { KeyFlag } from './KeyFlag';

/** Knows which keys go down and which are held; the game asks once a frame. */
export class KeyInputManager {
  static {
    gameClass(this, 'Game.Manager::KeyInputManager');
  }

  private stageRoot: Any<MovieClip>;
  private key_press: Any<KeyFlag> = new KeyFlag();
  private key_press2: Any<KeyFlag> = new KeyFlag();
  private key_hold: Any<KeyFlag> = new KeyFlag();

  constructor(stageRoot: Any<MovieClip>) {
    this.stageRoot = stageRoot;
  }

  refreshKey(): void {}

  /** Keys that have just gone down. Read it while the root timeline enters its frame, from a listener that was there before. */
  getKeyPress(): KeyFlag {
    return this.key_press;
  }

  /** The same, repeats of held keys included. */
  getKeyPress2(): KeyFlag {
    return this.key_press2;
  }

  /** Keys that are down. */
  getKeyHold(): KeyFlag {
    return this.key_hold;
  }
}
