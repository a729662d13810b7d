import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import type { Any } from '../recordTypes';

/** A picture above everything, at the place that its symbol has. The game shows none. */
export class SimpleClip extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::SimpleClip');
  }

  init(mGF: Any<GameFramework>): void {
    mGF.contMENU2.addChild(this);
    this.cacheAsBitmap = true;
    trace('init warning  ... ok !');
  }
}
