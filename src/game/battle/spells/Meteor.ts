import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import type { Any } from '../../recordTypes';

export class Meteor extends MovieClip {
  static {
    gameClass(this, 'Game.System.Spell::Meteor');
  }

  destroy() {}

  init(framework: Any<any>, battle: Any<any>, side: Any<string>, level: int = 1, x: int = 0) {}
}
