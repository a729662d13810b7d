import { gameClass } from '../../kernel/class';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import type { BattleSystem } from './BattleSystem';
import { setUp } from './setUp';

/** Sets up the field of each battle, when the player's hero already stands there. */
// prettier-ignore
export class BattleMission {
  static {
    gameClass(this, 'Game.System.Battle::BattleMission');
  }

  private mGF: Obj<GameFramework>;
  private bSys: Obj<BattleSystem>;

  constructor(framework: Any<GameFramework>, battle: Any<BattleSystem>) {
    this.mGF = framework;
    this.bSys = battle;
  }

  destroy() {}
  init() {}
  initTutorial() { setUp(this.mGF, this.bSys, 0); }

  initMission01() { setUp(this.mGF, this.bSys, 1); }
  initMission02() { setUp(this.mGF, this.bSys, 2); }
  initMission03() { setUp(this.mGF, this.bSys, 3); }
  initMission04() { setUp(this.mGF, this.bSys, 4); }
  initMission05() { setUp(this.mGF, this.bSys, 5); }
  initMission06() { setUp(this.mGF, this.bSys, 6); }
  initMission07() { setUp(this.mGF, this.bSys, 7); }
  initMission08() { setUp(this.mGF, this.bSys, 8); }
  initMission09() { setUp(this.mGF, this.bSys, 9); }
  initMission10() { setUp(this.mGF, this.bSys, 10); }
  initMission11() { setUp(this.mGF, this.bSys, 11); }
  initMission12() { setUp(this.mGF, this.bSys, 12); }

  initQuest01() { setUp(this.mGF, this.bSys, 21); }
  initQuest02() { setUp(this.mGF, this.bSys, 22); }
  initQuest03() { setUp(this.mGF, this.bSys, 23); }
  initQuest04() { setUp(this.mGF, this.bSys, 24); }
  initQuest05() { setUp(this.mGF, this.bSys, 25); }
  initQuest06() { setUp(this.mGF, this.bSys, 26); }
  initQuest07() { setUp(this.mGF, this.bSys, 27); }
  initQuest08() { setUp(this.mGF, this.bSys, 28); }
  initQuest09() { setUp(this.mGF, this.bSys, 29); }
  initQuest10() { setUp(this.mGF, this.bSys, 30); }
  initQuest11() { setUp(this.mGF, this.bSys, 31); }
  initQuest12() { setUp(this.mGF, this.bSys, 32); }
  initQuest13() { setUp(this.mGF, this.bSys, 33); }
  initQuest14() { setUp(this.mGF, this.bSys, 34); }
  initQuest15() { setUp(this.mGF, this.bSys, 35); }
  initQuest16() { setUp(this.mGF, this.bSys, 36); }
  initQuest17() { setUp(this.mGF, this.bSys, 37); }
  initQuest18() { setUp(this.mGF, this.bSys, 38); }
  initQuest19() { setUp(this.mGF, this.bSys, 39); }
  initQuest20() { setUp(this.mGF, this.bSys, 40); }
  initQuest21() { setUp(this.mGF, this.bSys, 41); }
  initQuest22() { setUp(this.mGF, this.bSys, 42); }
  initQuest23() { setUp(this.mGF, this.bSys, 43); }
  initQuest24() { setUp(this.mGF, this.bSys, 44); }
  initQuest25() { setUp(this.mGF, this.bSys, 45); }
  initQuest26() { setUp(this.mGF, this.bSys, 46); }
  initQuest27() { setUp(this.mGF, this.bSys, 47); }
  initQuest28() { setUp(this.mGF, this.bSys, 48); }
  initQuest29() { setUp(this.mGF, this.bSys, 49); }
  initQuest30() { setUp(this.mGF, this.bSys, 50); }

  update() {}
}
