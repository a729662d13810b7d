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
  private loading: Promise<void> | null = null;
  private connection: Promise<IDBDatabase> | null = null;
  /** As far as is known, the browser keeps nothing there: texts last as long as the page. */
  isRefused = false;

  constructor(
    private readonly name: string,
    private readonly keyError: string,
  ) {}

  /** Fulfilled when the texts are there, or can't be had. Some private windows never answer. */
  loadAsync(): Promise<void> {
    return (this.loading ??= this.read().catch(() => void (this.isRefused = true)));
  }

  getItem(key: string | null): string | null | undefined {
    return key === null ? null : this.cache.get(String(key));
  }

  setItem(key: string | null, value: string): void {
    if (key === null) throw new Error(this.keyError);
    const [name, text] = [String(key), String(value)];
    if (this.cache.get(name) === text) return;
    this.cache.set(name, text);
    // What can't be stored is still right in memory, and the next change has another chance.
    this.write(name, text).then(
      () => (this.isRefused = false),
      () => (this.isRefused = true),
    );
  }

  private async read(): Promise<void> {
    const database = await this.open();
    const entries = (await settled(database.transaction(STORE).objectStore(STORE).getAll())) as Entry[];
    for (const { key, value } of entries) if (!this.cache.has(key)) this.cache.set(key, value);
  }

  private open(): Promise<IDBDatabase> {
    return (this.connection ??= new Promise((resolve, reject) => {
      const request = indexedDB.open(this.name, 1);
      request.onupgradeneeded = () => void request.result.createObjectStore(STORE, { keyPath: 'key' });
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    }));
  }

  private async write(key: string, value: string): Promise<void> {
    const transaction = await this.begin();
    transaction.objectStore(STORE).put({ key, value });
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
