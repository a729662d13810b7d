import { DataManager } from '../framework/DataManager';

/** What a save slot holds: a new game where it is empty. The player's own record stays as it is. */
export function storedGame(saveFileName: string): { record: DataManager; isThere: boolean } {
  const record = Object.assign(new DataManager(), { saveFileName });
  return { record, isThere: record.loadData() };
}

/** Sets a record back, and leaves it as loud as it is: a new game isn't louder than the title before it. */
export function resetQuietly(record: DataManager, reset: 'resetGameData' | 'deleteData' = 'resetGameData'): void {
  const { bgm_volume, se_volume } = record;
  record[reset]();
  Object.assign(record, { bgm_volume, se_volume });
}
