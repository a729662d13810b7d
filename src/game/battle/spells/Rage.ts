import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import type { Any } from '../../recordTypes';

export class Rage extends MovieClip {
  static {
    gameClass(this, 'Game.System.Spell::Rage');
  }

  destroy() {}

  init(framework: Any<any>, battle: Any<any>, side: Any<string>, level: int = 1, x: int = 0) {}
}
