import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { flash } from '../flash';
import { foesIn } from '../hits';
import { isGone, isGrounded } from './launch';
import { thrown } from './missile';

/** The frame of the blast, and how many it strikes at most. */
const BLAST = 13;
const STRUCK = 3;

/** Is thrown, and bursts where it strikes or lands. */
export class Bomb extends thrown('shoot') {
  static {
    gameClass(this, 'Game.System.Object_::Bomb');
  }

  private isHitTest(): boolean {
    return foesIn(this.mGF.contUNIT, this.type, this.hitBox).length > 0;
  }

  protected frameHandle(event: Event): void {
    const { mGF, bSys, atkDamage } = this;
    if (this.currentLabel === 'shoot') {
      if (this.isHitTest()) this.gotoAndPlay('explode');
      else if (isGrounded(this, bSys)) {
        this.gotoAndPlay('explode');
        this.rotation = 0;
        this.y = bSys.bgMgr.getPointY(this.x);
      } else if (isGone(this, mGF)) return this.destroy();
      else {
        this.rotation += this.vr;
        this.x += this.vx;
        this.y += this.vy;
        this.vx *= this.friction;
        this.vy += this.gravity;
      }
    }
    if (this.currentLabel === 'explode' && this.currentFrame === BLAST) {
      // Gas doesn't shine.
      if (!atkDamage.addPoison) flash(this);
      const struck = foesIn(mGF.contUNIT, this.type, this.hitBox);
      for (let i = 0; i < struck.length && i < STRUCK; i++) struck[i]!.hitCalculate(atkDamage);
      if (struck.length) mGF.soundMgr.playSoundEffect(atkDamage.soundHit);
    }
    if (this.currentFrame === this.totalFrames) this.destroy();
  }
}
