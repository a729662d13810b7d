import { Error, stackTraceOf } from '../../kernel/errors';
import { logError, warn } from '../../kernel/log';
import type { TextStore } from '../../kernel/project';
import { platformStore } from './platformStore';

const DATABASE = '__localStoragePolyfill';
const STORE = 'pairs';

interface Pair {
  n: string;
  v: string;
  /** What the platform's storage had under the name at that time. */
  over?: string | null;
}

/** The platform's storage has taken a text since, which is newer. That others of the same site empty it means nothing. */
function isOutdated({ n, over = null }: Pair): boolean {
  const text = platformStore.getItem(n);
  return text !== null && text !== over;
}

const isMissing = (value: unknown): boolean => value === null || value === undefined;

function checkKey(key: unknown): string {
  if (isMissing(key)) throw new Error('indexedDB Storage Error: at least one argument required');
  return String(key);
}

/** The standard database, or what older browsers call theirs. */
function findDatabases(): IDBFactory | undefined {
  const page = globalThis as Record<string, any>;
  const names = ['indexedDB', 'mozIndexedDB', 'webkitIndexedDB', 'msIndexedDB'];
  try {
    return names.map(name => page[name]).find(Boolean);
  } catch {
    // Where cookies are off, or in a frame of another site, some browsers refuse the question.
    return undefined;
  }
}

function connect(databases: IDBFactory): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = databases.open(DATABASE, 1);
    request.onupgradeneeded = () => void request.result.createObjectStore(STORE, { keyPath: 'n' });
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

/** Where the page has no database either: texts last as long as the page. */
function memoryStore(): TextStore {
  const pairs = new Map<string, string>();
  return {
    getItem: key => pairs.get(key),
    setItem: (key, value) => void pairs.set(key, value),
    removeItem: key => void pairs.delete(key),
  };
}

/**
 * Stands in for the platform's string storage where that can't be used. All texts are in memory, where they are read; each change
 * is also written to a database, from which the next start takes them.
 */
export class IDBStorage implements TextStore {
  private readonly cache = new Map<string, string>();
  /** What has changed before the database was read: there the database is behind. */
  private changedEarly: Set<string> | null = new Set();
  private readonly databases!: IDBFactory;
  private connection: Promise<IDBDatabase> | null = null;
  /** The older Edge mixes up records that are written over others, so there each write replaces them all. */
  private readonly writesAll = navigator.userAgent.includes('Edge');

  /** True where the platform has no string storage, or one that takes nothing or loses what it is given. */
  static needToImplement(): boolean {
    const key = '__storage_test__';
    const isKept = platformStore.setItem(key, '1');
    platformStore.removeItem(key);
    return !isKept;
  }

  /** Calls back when the texts of earlier starts are there, or can't be had. */
  constructor(onReady: () => void) {
    const databases = findDatabases();
    if (!databases) {
      setTimeout(onReady, 0);
      return memoryStore() as IDBStorage;
    }
    this.databases = databases;
    void this.start(onReady);
  }

  getItem(key: string): string | null | undefined {
    return isMissing(key) ? null : this.cache.get(String(key));
  }

  setItem(key: string, value: string): void {
    const name = checkKey(key);
    const text = String(value);
    if (this.cache.get(name) === text) return;
    this.cache.set(name, text);
    this.changed(name);
  }

  removeItem(key: string): void {
    const name = checkKey(key);
    this.cache.delete(name);
    this.changed(name);
  }

  private open(): Promise<IDBDatabase> {
    return (this.connection ??= connect(this.databases));
  }

  private async start(onReady: () => void): Promise<void> {
    try {
      await this.load();
    } catch (error) {
      warn(`What was saved earlier can't be read: ${String(error)}`);
    }
    this.changedEarly = null;
    onReady();
  }

  private async load(): Promise<void> {
    const outdated: string[] = [];
    const request = (await this.open()).transaction(STORE).objectStore(STORE).openCursor();
    await new Promise<void>((resolve, reject) => {
      request.onerror = () => reject(request.error);
      request.onsuccess = () => {
        const cursor = request.result;
        if (!cursor) return resolve();
        const pair = cursor.value as Pair;
        if (isOutdated(pair)) outdated.push(pair.n);
        else if (!this.changedEarly!.has(pair.n)) this.cache.set(pair.n, pair.v);
        cursor.continue();
      };
    });
    for (const name of outdated) if (!this.changedEarly!.has(name)) this.removeItem(name);
  }

  private changed(name: string): void {
    this.changedEarly?.add(name);
    this.write(name).catch((error: unknown) => logError(`"${name}" isn't saved: ${stackTraceOf(error)}`));
  }

  /** Brings the database up to what the memory holds under a name. */
  private async write(name: string): Promise<void> {
    const transaction = await this.begin();
    const pairs = transaction.objectStore(STORE);
    const put = (v: string, n: string): void => void pairs.put({ n, v, over: platformStore.getItem(n) });
    const value = this.cache.get(name);
    if (value === undefined) pairs.delete(name);
    else if (!this.writesAll) put(value, name);
    else {
      pairs.clear();
      this.cache.forEach(put);
    }
    // Without this, a page that closes now would lose the change.
    transaction.commit?.();
    return new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
  }

  private async begin(): Promise<IDBTransaction> {
    try {
      return (await this.open()).transaction(STORE, 'readwrite');
    } catch {
      // Phones may cut the connection while the page is in the background.
      this.connection = null;
      return (await this.open()).transaction(STORE, 'readwrite');
    }
  }
}
