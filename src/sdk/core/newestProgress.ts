import { parseDocument, type Json } from './DocumentStore';

/**
 * The furthest progress of all pages on this device, in the string storage: a page that closes can look there and write there at once, while
 * the database may drop what comes in its last moments. Where there is no room for it, the database has to do.
 */
export function readNewest(place: string): Json | null {
  try {
    return parseDocument(localStorage.getItem(place));
  } catch {
    return null;
  }
}

export function writeNewest(place: string, { user }: Json): void {
  try {
    localStorage.setItem(place, JSON.stringify({ user }));
  } catch {
    // Others have filled the storage, or the player allows none.
  }
}
