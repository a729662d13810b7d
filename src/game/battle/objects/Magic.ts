import type { MovieClip as PublicMovieClip } from '../../../display/MovieClip';
import type { Sprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import { retire } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any, Obj } from '../../recordTypes';
import type { ATKDamageStat } from '../../tables/ATKDamageStat';
import type { BattleSystem } from '../BattleSystem';
import { anyForce, foesIn, strike } from '../hits';
import { flight, isGone, isGrounded, launch, pointAlong } from './launch';

/** Flies straight on, and bursts on whom it strikes. */
export class Magic extends MovieClip {
  static {
    gameClass(this, 'Game.System.Object_::Magic');
  }

  declare hitBox: PublicMovieClip;

  private mGF!: Obj<GameFramework>;
  private dispCont!: Obj<Sprite>;
  private bSys!: Obj<BattleSystem>;
  private atkDamage!: Obj<ATKDamageStat>;
  private type = 'ally';
  private vx = 0;
  private vy = 0;
  private speed = 10;
  /** For how many frames it may fly. */
  private timeOut: int = 240;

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
    this.speed = 8;
    ({ vx: this.vx, vy: this.vy } = flight(x, y, targetX, targetY, this.speed));
    // It is seen before its first step.
    pointAlong(this, this.vx, this.vy);
    this.gotoAndPlay('shoot');
  }

  protected frameHandle(event: Event): void {
    const { mGF, bSys, atkDamage } = this;
    if (mGF.isPaused) return;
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
