import type { DisplayObject } from '../../../display/DisplayObject';
import type { GameFramework } from '../../framework/GameFramework';
import type { ATKDamageStat } from '../../tables/ATKDamageStat';
import type { SPELLStat } from '../../tables/SPELLStat';
import type { BattleSystem } from '../BattleSystem';

/** What every spell offers to those who cast it. Its objects come from `create<Spell>('FIRE')`. */
export interface Spell extends DisplayObject {
  /** The delay, in frames, counts for thunder alone. */
  init(mGF: GameFramework, bSys: BattleSystem, side: string, level?: int, x?: int, delay?: int): void;
  destroy(): void;
}

/** Makes the hits of a spell those of its row in the table. */
export function load(stat: SPELLStat, name: string, level: int, attack: ATKDamageStat): void {
  stat.setByName(name);
  stat.setLevel(level);
  attack.power = stat.power;
  attack.element = stat.getElementName();
  attack.timerActive = stat.timerActive;
  attack.addStun = stat.addStun;
  attack.addCritical = stat.addCritical;
  attack.addFreeze = stat.addFreeze;
  attack.addFly = stat.addFly;
  attack.addPoison = stat.addPoison;
}
