import type { Sprite as PublicSprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import { draw } from '../../chance';
import { retire, workEachFrame } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any, Obj } from '../../recordTypes';
import type { BackgroundMgr } from '../BackgroundMgr';

/** A drop, which falls to the ground below it. Weather stays on the screen while the battlefield scrolls. */
export class RainParticle extends Sprite {
  static {
    gameClass(this, 'Game.System.Background::RainParticle');
  }

  private mGF!: Obj<GameFramework>;
  private dispCont!: Obj<PublicSprite>;
  private bgMgr!: Obj<BackgroundMgr>;
  private lifeSpan: int = 120;
  protected rad = 0;
  private vx = 0;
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
    this.scaleX = this.scaleY = Math.round(10 * (0.8 * draw() + 0.3)) / 10;
    this.vx = -5;
    this.vy = 50;
    workEachFrame(this);
  }

  protected frameHandle(event: Event): void {
    const { mGF } = this;
    if (mGF.isPaused) return;
    if (this.y > this.bgMgr.getPointY(this.x - mGF.contSCROLL.x)) {
      this.destroy();
      return;
    }
    this.x += this.vx;
    this.y += draw() * this.vy;
    if (--this.lifeSpan <= 0) this.destroy();
  }
}
