import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import { anyForce, foesIn, strike } from '../hits';
import { isGone, isGrounded, pointAlong } from './launch';
import { missile } from './missile';

/** Flies straight on, and bursts on whom it strikes. */
export class Magic extends missile(
  MovieClip,
  () => 8,
  bolt => {
    // It is seen before its first step.
    pointAlong(bolt, bolt.vx, bolt.vy);
    bolt.gotoAndPlay('shoot');
  },
  false,
) {
  static {
    gameClass(this, 'Game.System.Object_::Magic');
  }

  /** For how many frames it may fly. */
  private timeOut: int = 240;

  protected frameHandle(event: Event): void {
    const { mGF, bSys, atkDamage } = this;
    this.timeOut = Math.max(this.timeOut - 1, 0);
    if (this.currentLabel === 'shoot') {
      if (this.timeOut === 0 || isGone(this, mGF) || isGrounded(this, bSys)) return this.gotoAndPlay('explode');
      pointAlong(this, this.vx, this.vy);
      this.x += this.vx;
      this.y += this.vy;
      const target = foesIn(mGF.contUNIT, this.type, this.hitBox)[0];
      if (!target) return;
      strike(target, atkDamage);
      mGF.soundMgr.playSoundEffect(atkDamage.soundHit, anyForce());
      this.gotoAndPlay('explode');
    } else if (this.currentFrame === this.totalFrames) this.destroy();
  }
}
