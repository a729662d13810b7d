import { Error } from '../../kernel/errors';
import type { TextStore } from '../../kernel/project';
import { whatLasts } from '../../kernel/whatLasts';
import { IDBStorage } from './IDBStorage';
import { platformStore } from './platformStore';

/** Some private windows never answer a request for a database. The game doesn't wait longer than this. */
const WAIT_MS = 1000;

/**
 * Keeps texts in two places. The platform's storage has them at once, also for other pages and when this one closes, but browsers write it
 * to the disk late, and other games of the same site may have filled it. The database survives a browser that is killed.
 */
export class SaveStore implements TextStore {
  constructor(private readonly database: IDBStorage) {}

  getItem(key: string): string | null {
    return this.database.getItem(key) ?? platformStore.getItem(key);
  }

  /** A browser that was killed has lost the last texts in one place, and a database that came late those in the other. */
  getCopies(key: string): string[] {
    const texts = new Set([platformStore.getItem(key), ...this.database.getCopies(key)]);
    return [...texts].filter(text => text !== null);
  }

  setItem(key: string, text: string): void {
    const isStored = platformStore.setItem(key, text) && !this.database.copies;
    this.database.setItem(key, text);
    if (whatLasts() === 'nothing' || (!isStored && this.database.isRefused))
      throw new Error(`"${key}" lasts as long as the page: the browser keeps nothing`);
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
