import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import type { Any } from '../../recordTypes';

export class Arrow extends Sprite {
  static {
    gameClass(this, 'Game.System.Spell::Arrow');
  }

  destroy() {}

  init(framework: Any<any>, battle: Any<any>, side: Any<string>, level: int = 1, x: int = 0) {}
}
