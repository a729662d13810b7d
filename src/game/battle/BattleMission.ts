import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';

/** Sets up the field of each battle: the land, who waits there, how it is won and what it yields. */
export class BattleMission {
  static {
    gameClass(this, 'Game.System.Battle::BattleMission');
  }

  constructor(framework: Any<any>, battle: Any<any>) {}

  destroy() {}

  init() {}

  initTutorial() {}

  initMission01() {}

  initMission02() {}

  initMission03() {}

  initMission04() {}

  initMission05() {}

  initMission06() {}

  initMission07() {}

  initMission08() {}

  initMission09() {}

  initMission10() {}

  initMission11() {}

  initMission12() {}

  initQuest01() {}

  initQuest02() {}

  initQuest03() {}

  initQuest04() {}

  initQuest05() {}

  initQuest06() {}

  initQuest07() {}

  initQuest08() {}

  initQuest09() {}

  initQuest10() {}

  initQuest11() {}

  initQuest12() {}

  initQuest13() {}

  initQuest14() {}

  initQuest15() {}

  initQuest16() {}

  initQuest17() {}

  initQuest18() {}

  initQuest19() {}

  initQuest20() {}

  initQuest21() {}

  initQuest22() {}

  initQuest23() {}

  initQuest24() {}

  initQuest25() {}

  initQuest26() {}

  initQuest27() {}

  initQuest28() {}

  initQuest29() {}

  initQuest30() {}

  update() {}
}
