import { parseDocument } from './DocumentStore';
import type { Saves } from './progress';

/**
 * How far the player has got in any page of this device. A page that closes can look here at once, which the database doesn't allow. What
 * can't be written here for want of room only makes the pages less careful.
 */
export function readNewest(store: string): Saves {
  try {
    return (parseDocument(localStorage.getItem(store)) as Saves | null) ?? {};
  } catch {
    return {};
  }
}

export function writeNewest(store: string, saves: Saves): void {
  try {
    localStorage.setItem(store, JSON.stringify(saves));
  } catch {
    // Others have filled the storage, or the player allows none.
  }
}
