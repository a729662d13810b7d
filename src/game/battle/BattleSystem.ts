import { gameClass } from '../../kernel/class';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import type { BackgroundMgr } from './BackgroundMgr';
import type { BattleCommand } from './BattleCommand';
import type { BattleHud } from './BattleHud';
import type { BattleMission } from './BattleMission';
import type { CharacterMgr } from './CharacterMgr';
import type { SpellMgr } from './SpellMgr';

/** One battle: its rules, its phases, and the managers that share its work. */
export class BattleSystem {
  static {
    gameClass(this, 'Game.System.Battle::BattleSystem');
  }

  ui: Obj<BattleHud>;
  cmd!: Obj<BattleCommand>;
  mission!: Obj<BattleMission>;
  bgMgr!: Obj<BackgroundMgr>;
  charMgr!: Obj<CharacterMgr>;
  spellMgr!: Obj<SpellMgr>;
  /** How far any soldier of the player has come. */
  walkOpenAreaX: int = 0;
  frameNumberPerSec: int = 0;
  frameNumberPerHalfSec: int = 0;
  frameNumberGenerate: int = 0;
  battleMana = 0;
  battleManaMax: int = 200;
  battleManaRegen = 5;
  battleTimerCtrDelay: int = 0;
  battleTimeSec: int = 0;
  battleTimeLimitSec: int = 300;
  battleType = 'mission';
  battleQuestReward: int = 0;
  battleQuestLootUnlock: int = 0;
  battleQuestLootRare: int = 0;
  battleQuestLootCommon: int = 0;
  battleObjective = 'normal';
  battleQuestName = 'blah bla';
  battleEvent = 'init';
  battleResult = 'quit';
  battleCutSceneStartID: int = 0;
  battleCutSceneEndID: int = 0;
  battleAllySoldierKill: int = 0;
  battleAllyHeroKill: int = 0;
  battleEnemySoldierKill: int = 0;
  battleEnemyBossKill: int = 0;
  battleEnemyHeroKill: int = 0;
  battleAllySoldierOnScreen: int = 0;
  battleEnemySoldierOnScreen: int = 0;
  battleEnemyUndeadOnScreen: int = 0;
  battleEnemyRevengeWaveCount: int = 0;
  battleEnemyRevengeWaveLv: int = 0;
  battleEnemySpawnWaveDelay: int = 20;
  battleEnemySpawnWaveDelayTimerSec: int = 0;
  battleEnemySpawnWaveLv: int = 0;
  battleEnemySpawnWaveClass = '';
  battleEnemySpawnWaveSkin = '';
  readonly PLAYER_UNIT_CAP: Obj<int> = 8;
  readonly ENEMY_UNIT_CAP: Obj<int> = 16;

  constructor(mGF: Any<GameFramework>, ui: Any<BattleHud>) {
    this.ui = ui;
  }

  destroy() {}

  init() {}

  startTutorial() {}

  startMission(id: int = 1, questName = '', questReward: int = 0) {}

  /** The next phase for a new unit: 1 to 11, then 0. */
  getFrameNumberGenerator(): int {
    return 0;
  }

  setMana(value: int = 0) {}

  update() {}

  updateTutorial() {}
}
