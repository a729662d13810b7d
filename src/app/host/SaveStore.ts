import type { TextStore } from '../../kernel/project';
import { IDBStorage } from './IDBStorage';
import { platformStore } from './platformStore';

/** Some private windows never answer a request for a database. The game doesn't wait longer than this. */
const WAIT_MS = 1000;

/**
 * Keeps texts in the platform's storage. What that doesn't take, because other games of the same site have filled it or because
 * the browser refuses it, goes to a database, and comes back when it is read while there is room again. So a text that the database
 * has is always newer than the platform's.
 */
export class SaveStore implements TextStore {
  constructor(private readonly database: TextStore) {}

  getItem(key: string): string | null {
    const text = this.database.getItem(key) ?? null;
    if (text === null) return platformStore.getItem(key);
    this.setItem(key, text);
    return text;
  }

  setItem(key: string, text: string): void {
    if (!platformStore.setItem(key, text)) this.database.setItem(key, text);
    else if (this.database.getItem(key) !== undefined) this.database.removeItem(key);
  }

  removeItem(key: string): void {
    platformStore.removeItem(key);
    this.database.removeItem(key);
  }
}

/** The store for the start to wait for: with all texts of earlier starts, unless the database takes too long. */
export const openStore = (): Promise<TextStore> =>
  new Promise(resolve => {
    const store = new SaveStore(new IDBStorage(() => resolve(store)));
    setTimeout(resolve, WAIT_MS, store);
  });
