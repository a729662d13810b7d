import { DataManager } from '../framework/DataManager';

/** What a save slot holds: a new game where it is empty. The player's own record stays as it is. */
export function storedGame(saveFileName: string): { record: DataManager; isThere: boolean } {
  const record = Object.assign(new DataManager(), { saveFileName });
  return { record, isThere: record.loadData() };
}
