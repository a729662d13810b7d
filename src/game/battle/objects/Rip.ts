import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any } from '../../recordTypes';
import type { BattleSystem } from '../BattleSystem';

/** The stone where a unit has fallen. For a while it can be raised again. */
export class Rip extends MovieClip {
  static {
    gameClass(this, 'Game.System.Object_::Rip');
  }

  destroy() {}

  init(
    mGF: Any<GameFramework>,
    bSys: Any<BattleSystem>,
    classId: int = 1,
    skinId: int = 1,
    weaponId: int = 1,
    x: int = 0,
  ) {}

  /** Raises the unit again, for that side. */
  resurrect(side = 'ally') {}
}
