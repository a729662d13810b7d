import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { Event } from '../../events/Event';
import { gameClass } from '../../kernel/class';
import { Sprite } from '../../swf/instance/Sprite';
import type { TextField } from '../../text/TextField';
import { retire, workEachFrame } from '../eachFrame';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** A text that rises from a unit, fades and is gone. The classes of its four symbols extend this one. */
export class PopDamageText extends Sprite {
  static {
    gameClass(this, 'Game.Manager.Effect.Info::PopDamageText');
  }

  declare val: TextField;
  private mGF!: GameFramework;
  private dispCont!: DisplayObjectContainer;
  /** In frames. */
  private lifeSpan: int = 20;
  private alpha_fade: number = 0.2;
  /** Upwards. */
  private vy: number = 5;

  initialise(mGF: Any<GameFramework>, x: number = 0, y: number = 0, text: string = ''): void {
    this.mGF = mGF;
    this.dispCont = this.mGF.contEFFECT;
    this.dispCont.addChild(this);
    this.cacheAsBitmap = true;
    this.x = x;
    this.y = y;
    this.val.htmlText = text;
    workEachFrame(this);
  }

  destroy(): void {
    retire(this);
    this.dispCont = this.mGF = null!;
  }

  protected frameHandle(event: Event): void {
    if (this.mGF.isPaused) return;
    this.x++;
    this.y -= this.vy;
    this.vy -= 0.5;
    if (this.lifeSpan < 5) this.alpha = Math.max(this.alpha - this.alpha_fade, 0);
    this.lifeSpan--;
    if (this.alpha <= 0 || this.lifeSpan <= 0 || this.y > 550) this.destroy();
  }
}
