import type { MovieClip } from '../../../display/MovieClip';
import type { Sprite as PublicSprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import { draw } from '../../chance';
import { retire } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any, Obj } from '../../recordTypes';
import type { ATKDamageStat } from '../../tables/ATKDamageStat';
import type { BattleSystem } from '../BattleSystem';
import { anyForce, foesIn, strike } from '../hits';
import { BOTTOM, flight, isGone, isGrounded, launch, pointAlong } from './launch';

/** Flies in a bow, and strikes once. From the ground it bounces off, harmless. */
export class Arrow extends Sprite {
  static {
    gameClass(this, 'Game.System.Object_::Arrow');
  }

  declare hitBox: MovieClip;

  private mGF!: Obj<GameFramework>;
  private dispCont!: Obj<PublicSprite>;
  private bSys!: Obj<BattleSystem>;
  private atkDamage!: Obj<ATKDamageStat>;
  private type = 'ally';
  private vx = 0;
  private vy = 0;
  private vr = 0;
  private speed = 10;
  private friction = 0.98;
  private gravity = 0.3;
  /** Has hit the ground, and tumbles out of sight. */
  private isDeflect = false;

  destroy() {
    retire(this);
  }

  init(
    mGF: Any<GameFramework>,
    bSys: Any<BattleSystem>,
    side: Any<string>,
    attack: Any<ATKDamageStat>,
    x: int = 0,
    y: int = 0,
    targetX: int = 0,
    targetY: int = 0,
    scale = 0.25,
  ) {
    this.mGF = mGF;
    this.bSys = bSys;
    this.type = side;
    this.atkDamage = attack;
    this.dispCont = mGF.contEFFECT;
    launch(this, this.dispCont, x, y, scale);
    // The farther the target, the faster.
    this.speed = 8 + Math.abs(targetX - x) / 20;
    ({ vx: this.vx, vy: this.vy } = flight(x, y, targetX, targetY, this.speed));
    // It is seen before its first step.
    pointAlong(this, this.vx, this.vy);
  }

  protected frameHandle(event: Event): void {
    const { mGF, bSys, atkDamage } = this;
    if (mGF.isPaused) return;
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
