import type { Sprite } from '../../display/Sprite';
import type { Event } from '../../events/Event';
import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import { retire, workEachFrame } from '../eachFrame';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import type { BattleSystem } from './BattleSystem';
import type { Character } from './Character';
import { chestOf } from './hits';

/** The stone where a unit has fallen. For a while it can be raised again. */
export class Rip extends MovieClip {
  static {
    gameClass(this, 'Game.System.Object_::Rip');
  }

  private mGF!: Obj<GameFramework>;
  private dispCont!: Obj<Sprite>;
  private bSys!: Obj<BattleSystem>;
  private idClass: Obj<int> = 0;
  private idSkin: Obj<int> = 0;
  private idWeapon: Obj<int> = 0;
  /** How many frames it rests until it crumbles. */
  private _time_counter: int = 480;

  destroy() {
    retire(this);
  }

  init(
    mGF: Any<GameFramework>,
    bSys: Any<BattleSystem>,
    classId: int = 1,
    skinId: int = 1,
    weaponId: int = 1,
    x: int = 0,
  ) {
    this.mGF = mGF;
    this.bSys = bSys;
    this.idClass = classId;
    this.idSkin = skinId;
    this.idWeapon = weaponId;
    this.dispCont = mGF.contUNITDEAD;
    this.dispCont.addChild(this);
    this.x = x;
    this.y = bSys.bgMgr.getPointY(x);
    this.gotoAndPlay(1);
    workEachFrame(this);
  }

  /** Raises the unit again, for that side and with half of its health. Only a grave that rests can do so: whether this one did. */
  resurrect(side = 'ally') {
    if (this.currentLabel !== 'dead') return false;
    const { mGF, bSys, idClass, idSkin, idWeapon } = this;
    const unit = bSys.charMgr.createUnit(side, this.x | 0, idClass, idSkin, idWeapon);
    if (unit) {
      unit.health = (0.5 * unit.healthMax) | 0;
      mGF.effectMgr.setHitEffectText(unit.x, chestOf(unit), 'resurrected');
      unit.setPosition(unit.x, unit.y - 150);
    }
    this.gotoAndPlay('resurrect');
    return true;
  }

  protected frameHandle(event: Event): void {
    const { currentLabel } = this;
    if (currentLabel === 'dead') {
      this._time_counter = Math.max(this._time_counter - 1, 0);
      if (this._time_counter === 0) this.gotoAndPlay('destroy');
    } else if (currentLabel === 'destroy2' || currentLabel === 'resurrect2') this.destroy();
  }
}

const PUFFS_HEIGHT = 30;

/** The puffs out of which a grave rises come where the fallen lies, and as high as he sits or lies there. */
export function hide({ skin }: Character, grave: Rip): void {
  if (!skin) return;
  const cloud = (grave.getChildByName('puffs') as Sprite).getChildAt(0)!;
  const { top, left, right } = skin.getBounds(grave);
  cloud.x = (left + right) / 2;
  cloud.scaleY = Math.max(1, -top / PUFFS_HEIGHT);
}
