import { gameClass } from '../../kernel/class';
import { draw } from '../chance';
import type { Any } from '../recordTypes';
import type { ATKDamageStat } from './ATKDamageStat';
import type { ATKDefenseStat } from './ATKDefenseStat';
import { isResisted } from './elements';

/** What comes of an attack that meets a defence: the damage, and the chances of what else a hit can do. */
export class ATKEffectStat {
  static {
    gameClass(this, 'Game.System.StatDef::ATKEffectStat');
  }

  damage: int = 0;
  hitStun = 0.5;
  hitCritical = 0.2;
  hitFly = 0;
  hitFreeze = 0;
  hitPoison = 0;

  constructor(attack: Any<ATKDamageStat>, defense: Any<ATKDefenseStat>) {
    const { element } = attack;
    let { power } = attack;
    // Power is a whole number after each step.
    if (isResisted(element)) power -= Math.trunc(defense[element] * power);
    this.hitStun = attack.addStun;
    this.hitCritical = attack.addCritical;
    this.hitFreeze = attack.addFreeze;
    this.hitFly = attack.addFly;
    this.hitPoison = attack.addPoison;

    if (attack.isRage) {
      power = Math.trunc(power + 0.5 * power);
      this.hitStun = 1;
      this.hitCritical = 0.5;
    }
    if (attack.isGiant) {
      power += power;
      this.hitStun = 0.7;
      this.hitCritical = 0.3;
    }
    if (attack.isSuper) {
      power = Math.trunc(power + 1.5 * power);
      this.hitStun = 1;
      this.hitCritical = 0.3;
    }
    if (attack.isMini) power = Math.trunc(power - 0.5 * power);

    if (defense.isShield) {
      power = Math.trunc(power - 0.5 * power);
      this.hitStun = this.hitFreeze = this.hitFly = this.hitPoison = 0;
    }
    if (defense.isGiant) {
      power = Math.trunc(power - 0.5 * power);
      this.hitStun = this.hitFly = 0;
      this.hitCritical = 0.5 * attack.addCritical;
    }
    if (defense.isSuper) {
      power = Math.trunc(power - 0.6 * power);
      this.hitStun = this.hitFly = 0;
      this.hitCritical = 0.2 * attack.addCritical;
    }
    if (defense.isMini) this.hitCritical = 1;
    if (defense.isFreeze) power = Math.trunc(power + 0.2 * power);
    if (defense.isPoison) power = Math.trunc(power + 0.2 * power);
    if (defense.isIgnorehit) this.hitStun = this.hitCritical = this.hitFreeze = this.hitFly = this.hitPoison = 0;

    this.damage = Math.trunc(power + 0.1 * power * draw());
  }
}
