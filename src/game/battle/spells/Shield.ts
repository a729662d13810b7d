import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import type { Any } from '../../recordTypes';

export class Shield extends MovieClip {
  static {
    gameClass(this, 'Game.System.Spell::Shield');
  }

  destroy() {}

  init(framework: Any<any>, battle: Any<any>, side: Any<string>, level: int = 1, x: int = 0) {}
}
