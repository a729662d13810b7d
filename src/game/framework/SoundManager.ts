/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import type { BGM } from './BGM';
import type { DataManager } from './DataManager';

/** Plays the music, one piece at a time, and sound effects by their names; keeps the player's two volumes. */
export class SoundManager {
  static {
    gameClass(this, 'Game.Manager::SoundManager');
  }

  private datMgr: DataManager;
  private sndBgm: BGM | null = null;

  constructor(datMgr: Any<DataManager>) {
    this.datMgr = datMgr;
  }

  setBgmVolume(step: int): void {}
  setSeVolume(step: int): void {}
  getBgmVolume(): int {
    return 0;
  }
  getSeVolume(): int {
    return 0;
  }
  playBgmCover(): void {}
  playBgmWorld(): void {}
  playBgmWin(): void {}
  playBgmLose(): void {}
  playBgmBattleNormal(): void {}
  playBgmBattleDefend(): void {}
  playBgmBattleBoss(): void {}
  /** `factor` is a share of the player's volume. A name that is not known plays nothing. */
  playSoundEffect(name: string = '', factor: number = 1): void {}
}
