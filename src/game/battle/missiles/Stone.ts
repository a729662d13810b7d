import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import type { Obj } from '../../recordTypes';
import { anyForce, foesIn } from '../hits';
import { BOTTOM, isGone, isGrounded } from './launch';
import { thrown } from './missile';

/** Is thrown, bounces, and strikes on its way. */
export class Stone extends thrown(1) {
  static {
    gameClass(this, 'Game.System.Object_::Stone');
  }

  /** How often it has bounced or struck. */
  private hit: int = 0;
  /** Frames until it can again. */
  private hitDelay: int = 0;
  private hitMax: Obj<int> = 2;

  protected frameHandle(event: Event): void {
    const { mGF, bSys, atkDamage } = this;
    if (this.hit < this.hitMax && isGrounded(this, bSys)) {
      if (this.hitDelay === 0) {
        this.hit++;
        this.hitDelay = 5;
        this.vx *= 0.8;
        this.vy = -Math.abs(0.8 * this.vy) * (this.hit === this.hitMax ? 0.5 : 1);
        this.vr *= 0.8;
        this.y = bSys.bgMgr.getPointY(this.x);
        // Back on the ground too soon, it falls through.
      } else this.hit = 3;
    } else {
      if (isGone(this, mGF) || this.y > BOTTOM) return this.destroy();
      // It sinks into the ground, not through what lies in front of it.
      if (this.hit >= this.hitMax && isGrounded(this, bSys)) this.alpha = Math.max(this.alpha - 0.25, 0);
      this.rotation += this.vr;
      this.x += this.vx;
      this.y += this.vy;
      this.vx *= this.friction;
      this.vy += this.gravity;
    }
    this.hitDelay = Math.max(this.hitDelay - 1, 0);
    if (this.hit >= this.hitMax || this.hitDelay > 0) return;
    const target = foesIn(mGF.contUNIT, this.type, this.hitBox)[0];
    if (!target) return;
    target.hitCalculate(atkDamage);
    this.hit++;
    this.hitDelay = 30;
    this.vx *= 0.8;
    this.vy = -Math.abs(0.8 * this.vy);
    this.vr *= 0.8;
    mGF.soundMgr.playSoundEffect(atkDamage.soundHit, anyForce());
  }
}
