import type { MovieClip } from '../../../display/MovieClip';
import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any } from '../../recordTypes';
import type { ATKDamageStat } from '../../tables/ATKDamageStat';
import type { BattleSystem } from '../BattleSystem';

/** Flies in a bow, and strikes once. */
export class Arrow extends Sprite {
  static {
    gameClass(this, 'Game.System.Object_::Arrow');
  }

  declare hitBox: MovieClip;

  destroy() {}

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
  ) {}
}
