import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import type { Any } from '../../recordTypes';

export class SnowParticle extends Sprite {
  static {
    gameClass(this, 'Game.System.Background::SnowParticle');
  }

  destroy() {}

  initialise(framework: Any<any>, ground: Any<any>, x: int = 0, y: int = 0) {}
}
