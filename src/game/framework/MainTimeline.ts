/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { Any } from '../recordTypes';
import type { Main } from './Main';

/** The root timeline of the game's movie. */
export class MainTimeline extends MovieClip {
  static {
    gameClass(this, 'Thornwatch_fla::MainTimeline');
  }

  declare gme: Any<Main>;

  private frame1(): void {}
  private frame5(): void {}
}
