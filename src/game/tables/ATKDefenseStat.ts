import { gameClass } from '../../kernel/class';

/** How a unit takes hits. */
export class ATKDefenseStat {
  static {
    gameClass(this, 'Game.System.StatDef::ATKDefenseStat');
  }

  /** The part of a blow's power that each element loses; below 0 it gains. */
  melee = 0;
  slash = 0;
  pierce = 0;
  fire = 0;
  ice = 0;
  thunder = 0;
  isFreeze = false;
  isShield = false;
  isPoison = false;
  isMini = false;
  isGiant = false;
  isSuper = false;
  /** Hits do damage and nothing else. */
  isIgnorehit = false;

  DefenseStat() {
    this.reset();
  }

  updateFreeze(timer: int = 0) {
    this.isFreeze = timer > 0;
  }

  updateShield(timer: int = 0) {
    this.isShield = timer > 0;
  }

  updatePoison(timer: int = 0) {
    this.isPoison = timer > 0;
  }

  updateMini(timer: int = 0) {
    this.isMini = timer > 0;
  }

  updateGiant(timer: int = 0) {
    this.isGiant = timer > 0;
  }

  updateSuper(timer: int = 0) {
    this.isSuper = timer > 0;
  }

  reset() {
    this.isFreeze = this.isShield = this.isPoison = this.isMini = this.isGiant = this.isSuper = false;
  }
}
