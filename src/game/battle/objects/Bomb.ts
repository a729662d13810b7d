import type { MovieClip as PublicMovieClip } from '../../../display/MovieClip';
import type { Sprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import { draw } from '../../chance';
import { retire } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any, Obj } from '../../recordTypes';
import type { ATKDamageStat } from '../../tables/ATKDamageStat';
import type { BattleSystem } from '../BattleSystem';
import { foesIn } from '../hits';
import { flight, isGone, isGrounded, launch } from './launch';

/** The frame of the blast, and how many it strikes at most. */
const BLAST = 13;
const STRUCK = 3;

/** Is thrown, and bursts where it strikes or lands. */
export class Bomb extends MovieClip {
  static {
    gameClass(this, 'Game.System.Object_::Bomb');
  }

  declare hitBox: PublicMovieClip;

  private mGF!: Obj<GameFramework>;
  private dispCont!: Obj<Sprite>;
  private bSys!: Obj<BattleSystem>;
  private atkDamage!: Obj<ATKDamageStat>;
  private type = 'ally';
  private vx = 0;
  private vy = 0;
  private vr = 0;
  private speed = 10;
  private friction = 0.98;
  private gravity = 0.3;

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
    this.speed = 8 + 6 * draw();
    ({ vx: this.vx, vy: this.vy } = flight(x, y, targetX, targetY, this.speed));
    this.vr = (10 + 10 * draw()) * (this.vx < 0 ? -1 : 1);
    this.gotoAndPlay('shoot');
  }

  private isHitTest(): boolean {
    return foesIn(this.mGF.contUNIT, this.type, this.hitBox).length > 0;
  }

  protected frameHandle(event: Event): void {
    const { mGF, bSys, atkDamage } = this;
    if (mGF.isPaused) return;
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
      const struck = foesIn(mGF.contUNIT, this.type, this.hitBox);
      for (let i = 0; i < struck.length && i < STRUCK; i++) struck[i]!.hitCalculate(atkDamage);
      if (struck.length) mGF.soundMgr.playSoundEffect(atkDamage.soundHit);
    }
    if (this.currentFrame === this.totalFrames) this.destroy();
  }
}
