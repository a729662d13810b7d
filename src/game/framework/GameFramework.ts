import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { MovieClip } from '../../display/MovieClip';
import type { Sprite } from '../../display/Sprite';
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import type { DataManager } from './DataManager';
import type { EffectManager } from './EffectManager';
import type { HostManager } from './HostManager';
import type { KeyInputManager } from './KeyInputManager';
import type { SoundManager } from './SoundManager';
import type { UtilityManager } from './UtilityManager';

/** What all screens and battles share: the layers that they draw on, the managers, and whether the game is paused. */
export class GameFramework {
  static {
    gameClass(this, 'Game::GameFramework');
  }

  isPaused: boolean = false;
  screenWidth: int = 700;
  screenHeight: int = 470;
  /** The battlefield's size. */
  areaWidth: int = 3000;
  areaHeight: int = 470;
  stageWidth: int = 700;
  stageHeight: int = 525;
  frameSkip: int = 1;
  /** The root timeline; `stageRoot.stage` is the stage. */
  declare stageRoot: Any<MovieClip>;
  declare keyMgr: Any<KeyInputManager>;
  declare datMgr: Any<DataManager>;
  declare hostMgr: Any<HostManager>;
  declare soundMgr: Any<SoundManager>;
  declare effectMgr: Any<EffectManager>;
  declare utilMgr: Any<UtilityManager>;

  // The layers; initialise tells how they lie in each other.
  declare contBSCREEN: Sprite;
  declare contSCROLLS: Sprite;
  declare contSCROLLZ: Sprite;
  declare contSCROLL: Sprite;
  declare contBG: Sprite;
  declare contOBJECT: Sprite;
  declare contBLOODSPLAT: Sprite;
  declare contTURRET: Sprite;
  declare contBUILDING: Sprite;
  declare contPATH: Sprite;
  declare contUNIT: Sprite;
  declare contUNITDEAD: Sprite;
  declare contEFFECT: Sprite;
  declare contFOG: Sprite;
  declare contFILTER: Sprite;
  declare contMENU: Sprite;
  declare contMENU2: Sprite;

  initialise(root: Any<MovieClip>): void {}
  /** Calls `destroy` on every child. */
  destroyObjectInContainer(container: DisplayObjectContainer): void {}
  getFrameKeep(): int {
    return 0;
  }
  /** Grants an achievement that has been earned, and announces it. */
  achievementCheck(): void {}
  requestSave(): void {}
  submitKongAPI(): void {}
}
