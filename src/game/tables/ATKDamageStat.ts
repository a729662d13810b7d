import { gameClass } from '../../kernel/class';
import type { Text } from '../recordTypes';
import type { SoundName } from './soundNames';

/** The attack that a unit, a missile or a spell carries into a hit. */
export class ATKDamageStat {
  static {
    gameClass(this, 'Game.System.StatDef::ATKDamageStat');
  }

  power: int = 5;
  element = '';
  addStun = 0.5;
  addCritical = 0.2;
  addFreeze = 0;
  addFly = 0;
  addPoison = 0;
  addDrain = 0;
  addMini = 0;
  addSlow = 0;
  addStop = 0;
  isRage = false;
  isMini = false;
  isGiant = false;
  isSuper = false;
  /** For how many frames the effect of a spell lasts. */
  timerActive: int = 0;
  soundSwing: Text<SoundName | ''> = '';
  soundHit: Text<SoundName | ''> = '';

  updateRage(timer: int = 0) {
    this.isRage = timer > 0;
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
    this.isRage = this.isMini = this.isGiant = this.isSuper = false;
  }
}
