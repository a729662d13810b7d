/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { gameClass } from '../../kernel/class';
import { Sprite } from '../../swf/instance/Sprite';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** A text that rises from a unit, fades and is gone. */
export class PopDamageText extends Sprite {
  static {
    gameClass(this, 'Game.Manager.Effect.Info::PopDamageText');
  }

  declare val: any;
  private mGF: GameFramework | null = null;
  private dispCont: DisplayObjectContainer | null = null;
  private lifeSpan: int = 20;
  private alpha_fade: number = 0.2;
  private vy: number = 5;

  initialise(mGF: Any<GameFramework>, x: number = 0, y: number = 0, text: string = ''): void {}
  destroy(): void {}
}
