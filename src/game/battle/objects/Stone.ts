import type { MovieClip as PublicMovieClip } from '../../../display/MovieClip';
import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import type { GameFramework } from '../../framework/GameFramework';
import type { Any } from '../../recordTypes';
import type { ATKDamageStat } from '../../tables/ATKDamageStat';
import type { BattleSystem } from '../BattleSystem';

/** Is thrown, bounces, and can strike twice. */
export class Stone extends MovieClip {
  static {
    gameClass(this, 'Game.System.Object_::Stone');
  }

  declare hitBox: PublicMovieClip;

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
