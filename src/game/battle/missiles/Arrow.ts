import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import { draw } from '../../chance';
import { anyForce, foesIn, strike } from '../hits';
import { BOTTOM, isGone, isGrounded, pointAlong } from './launch';
import { missile } from './missile';

/** Flies in a bow, and strikes once. From the ground it bounces off, harmless. */
export class Arrow extends missile(
  Sprite,
  // The farther the target, the faster.
  distance => 8 + distance / 20,
  // It is seen before its first step.
  arrow => pointAlong(arrow, arrow.vx, arrow.vy),
) {
  static {
    gameClass(this, 'Game.System.Object_::Arrow');
  }

  /** Has hit the ground, and tumbles out of sight. */
  private isDeflect = false;

  protected frameHandle(event: Event): void {
    const { mGF, bSys, atkDamage } = this;
    if (this.isDeflect) {
      if (this.y >= BOTTOM) return this.destroy();
      this.vx *= this.friction;
      this.vy += this.gravity;
      this.x += this.vx;
      this.y += this.vy;
      this.rotation += this.vr;
      return;
    }
    if (isGrounded(this, bSys)) {
      this.isDeflect = true;
      this.vr = (10 + 10 * draw()) * (draw() < 0.5 ? -1 : 1);
      this.vy = -(4 + 4 * draw());
      this.vx = 4 * draw() - 2;
      return;
    }
    if (isGone(this, mGF)) return this.destroy();
    pointAlong(this, this.vx, this.vy);
    this.x += this.vx;
    this.y += this.vy;
    this.vx *= this.friction;
    this.vy += this.gravity;
    const target = foesIn(mGF.contUNIT, this.type, this.hitBox)[0];
    if (!target) return;
    strike(target, atkDamage);
    mGF.soundMgr.playSoundEffect(atkDamage.soundHit, anyForce());
    this.destroy();
  }
}
