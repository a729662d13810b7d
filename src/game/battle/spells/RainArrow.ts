import type { MovieClip } from '../../../display/MovieClip';
import type { Sprite as PublicSprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import { draw } from '../../chance';
import { retire, workEachFrame } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any, Obj } from '../../recordTypes';
import { ATKDamageStat } from '../../tables/ATKDamageStat';
import { SPELLStat } from '../../tables/SPELLStat';
import type { BattleSystem } from '../BattleSystem';
import { foesIn } from '../hits';
import { load } from './spell';

/** One arrow of a rain of them. It strikes the first foe that it meets, or sticks in the ground for a while. */
export class RainArrow extends Sprite {
  static {
    gameClass(this, 'Game.System.Spell::Arrow');
  }

  declare hitBox: MovieClip;
  private mGF!: Obj<GameFramework>;
  private dispCont!: Obj<PublicSprite>;
  private bSys!: Obj<BattleSystem>;
  private statSpell: Obj<SPELLStat> = new SPELLStat();
  private atkDamage: Obj<ATKDamageStat> = new ATKDamageStat();
  private type = 'ally';
  private friction = 1.02;
  // Declared and never used.
  protected gravity = 0.3;
  private vx = 0;
  private vy = 0;
  protected vr = 0;
  /** How long it still lies on the ground. */
  private lifeSpan: int = 120;

  destroy() {
    retire(this);
    this.dispCont = this.mGF = null!;
  }

  init(mGF: Any<GameFramework>, bSys: Any<BattleSystem>, side: Any<string>, level: int = 1, x: int = 0) {
    this.mGF = mGF;
    this.bSys = bSys;
    this.type = side;
    this.dispCont = mGF.contEFFECT;
    this.dispCont.addChild(this);
    // It comes from so far left that it is where it should be when it has fallen to the ground.
    this.x = x - 100 - bSys.bgMgr.getPointY(this.x);
    this.y = -50 - 100 * draw();
    load(this.statSpell, 'arrow', level, this.atkDamage);
    this.vx = 10 + 10 * draw();
    this.vy = 10 + 10 * draw();
    workEachFrame(this);
  }

  private ground() {
    this.vy = 0;
    this.lifeSpan = (50 + 50 * draw()) | 0;
    this.y = this.bSys.bgMgr.getPointY(this.x);
  }

  private groundHandle(event: Event): void {
    this.lifeSpan = Math.max(this.lifeSpan - 1, 0);
    if (!this.lifeSpan) this.destroy();
  }

  protected frameHandle(event: Event): void {
    if (!this.vy) return this.groundHandle(event);
    if (this.y > this.bSys.bgMgr.getPointY(this.x) - 20) {
      this.ground();
      return;
    }
    this.vx *= this.friction;
    this.vy *= this.friction;
    this.x += this.vx;
    this.y += this.vy;
    this.rotation = (Math.atan2(this.vy, this.vx) * 180) / Math.PI;
    const unit = foesIn(this.mGF.contUNIT, this.type, this.hitBox).find(foe => !foe.chrClass.isHero);
    if (!unit) return;
    unit.hitCalculate(this.atkDamage);
    this.destroy();
  }
}
