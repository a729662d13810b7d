import { gameClass } from '../../kernel/class';
import { ProgressFields } from './progress';

/** The player's progress in the save slot that is chosen: `progress.ts` lists its fields. */
export class DataManager extends ProgressFields {
  static {
    gameClass(this, 'Game.Manager::DataManager');
  }

  resetGameData(): void {}
  resetGameHeroData(): void {}
  cheatMode(): void {}
  deleteData(): void {}
  getTotalPlaythrough(): int {
    return 0;
  }
  getTotalClass(): int {
    return 0;
  }
  getTotalSkin(): int {
    return 0;
  }
  getTotalWeapon(): int {
    return 0;
  }
  achievementUpdate(): int {
    return 0;
  }
  getItemClipID(id: int = 0): int {
    return 0;
  }
  addItemClipID(id: int): void {}
  saveData(): void {}
  loadData(): boolean {
    return false;
  }
}
