import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import type { ATKDamageStat } from './ATKDamageStat';
import type { ATKDefenseStat } from './ATKDefenseStat';

/** What comes of an attack that meets a defence. */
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

  constructor(attack: Any<ATKDamageStat>, defense: Any<ATKDefenseStat>) {}
}
