import type { Stage } from '../../display/Stage';
import { gameClass } from '../../kernel/class';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import type { BattleSystem } from './BattleSystem';

/** The battlefield: its land and how high it is, the fog, the weather, and the part that is in view. */
export class BackgroundMgr {
  static {
    gameClass(this, 'Game.System.Background::BackgroundMgr');
  }

  /** Set by the main timeline before any battle. */
  static ttr: Obj<Stage>;

  constructor(mGF: Any<GameFramework>, bSys: Any<BattleSystem>) {}

  getScale(): number {
    return 1;
  }

  corX(x: number): number {
    return x;
  }

  corY(y: number): number {
    return y;
  }

  corX_(x: number): number {
    return x;
  }

  corY_(y: number): number {
    return y;
  }

  destroy() {}

  init() {}

  setLengthArea(length: int = 3000) {}

  createBackground(theme: int = 1, variant: int = 1, backdrop: int = 1, weather: int = 0) {}

  createRandomBackground(theme: int = 1, weather: int = 0) {}

  /** The height of the ground. */
  getPointY(x: int = 0): int {
    return 380;
  }

  isInsideFog(x: int = 0): boolean {
    return false;
  }

  update() {}
}
