/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** A line of text that fades by itself. */
export class PopMessage extends MovieClip {
  static {
    gameClass(this, 'Game.Manager.Utility::PopMessage');
  }

  declare msg: any;
  private mGF: GameFramework | null = null;
  private dispCont: DisplayObjectContainer | null = null;
  private alphaFade: number = 1;
  private lifespan: int = 40;

  initialise(mGF: Any<GameFramework>, text: string = '', lifespan: int = 100): void {}
  destroy(): void {}
}
