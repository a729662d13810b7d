import type { Sprite as PublicSprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import { draw } from '../../chance';
import { retire, workEachFrame } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any, Obj } from '../../recordTypes';
import type { BackgroundMgr } from '../BackgroundMgr';

/** A flake, which sways down to the ground below it. */
export class SnowParticle extends Sprite {
  static {
    gameClass(this, 'Game.System.Background::SnowParticle');
  }

  private mGF!: Obj<GameFramework>;
  private dispCont!: Obj<PublicSprite>;
  private bgMgr!: Obj<BackgroundMgr>;
  private lifeSpan: int = 120;
  private rad = 0;
  /** How far it turns each frame, in degrees. */
  private k = 0;
  private vy = 0;

  destroy() {
    retire(this);
    this.dispCont = this.bgMgr = this.mGF = null!;
  }

  initialise(mGF: Any<GameFramework>, bgMgr: Any<BackgroundMgr>, x: int = 0, y: int = 0) {
    this.mGF = mGF;
    this.bgMgr = bgMgr;
    this.dispCont = mGF.contFILTER;
    this.dispCont.addChild(this);
    this.x = x;
    this.y = y;
    this.scaleX = this.scaleY = 0.5 + draw();
    this.vy = 1 + 2 * draw();
    this.k = -Math.PI + Math.PI * draw();
    workEachFrame(this);
  }

  protected frameHandle(event: Event): void {
    const { mGF } = this;
    if (mGF.isPaused) return;
    if (this.y > this.bgMgr.getPointY(this.x - mGF.contSCROLL.x)) {
      this.destroy();
      return;
    }
    this.rad += (this.k * Math.PI) / 180;
    this.x -= Math.cos(this.rad);
    this.y += this.vy;
    if (--this.lifeSpan <= 0) this.destroy();
  }
}
