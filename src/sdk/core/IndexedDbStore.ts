import { LIMIT_MS, withLimit } from './withLimit';

const STORE = 'users';

interface Entry {
  key: string;
  value: string;
}

const settled = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** Texts by their keys: all in memory, where they are read, and each change in a database, from which the next start takes them. */
export class IndexedDbStore {
  private readonly cache = new Map<string, string>();
  /** Changed before the database was read. */
  private early: Set<string> | null = new Set();
  private connection: Promise<IDBDatabase> | null = null;

  constructor(
    private readonly name: string,
    private readonly keyError: string,
  ) {}

  /** Some private windows never answer. Then the texts last as long as the page, unless the database answers later. */
  loadAsync(): Promise<void> {
    return withLimit(this.read(), LIMIT_MS, () => {});
  }

  getItem(key: string | null): string | null | undefined {
    return key === null ? null : this.cache.get(String(key));
  }

  /** Fulfilled when the database has it, or will be given it once it answers. */
  setItem(key: string | null, value: string): Promise<void> {
    if (key === null) throw new Error(this.keyError);
    const [name, text] = [String(key), String(value)];
    if (this.cache.get(name) === text) return Promise.resolve();
    this.cache.set(name, text);
    if (!this.early) return this.write([name]);
    this.early.add(name);
    return Promise.resolve();
  }

  private async read(): Promise<void> {
    try {
      const database = await this.open();
      const entries = (await settled(database.transaction(STORE).objectStore(STORE).getAll())) as Entry[];
      const early = [...this.early!];
      for (const { key, value } of entries) {
        if (!early.includes(key)) this.cache.set(key, value);
        else if (this.cache.get(key) !== value) {
          // The game didn't wait for this one and has gone on without it.
          this.cache.set(`${key}.unread`, value);
          early.push(`${key}.unread`);
        }
      }
      this.early = null;
      if (early.length) await this.write(early);
    } catch {
      // Without a database everything stays in memory.
    }
  }

  private open(): Promise<IDBDatabase> {
    return (this.connection ??= new Promise((resolve, reject) => {
      const request = indexedDB.open(this.name, 1);
      request.onupgradeneeded = () => void request.result.createObjectStore(STORE, { keyPath: 'key' });
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    }));
  }

  private async write(names: readonly string[]): Promise<void> {
    const transaction = await this.begin();
    const store = transaction.objectStore(STORE);
    for (const key of names) store.put({ key, value: this.cache.get(key)! });
    // A page that closes now would lose the change without this.
    transaction.commit?.();
    await new Promise<void>((resolve, reject) => {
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
