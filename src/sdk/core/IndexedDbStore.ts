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
  /** What the database has, as far as is known. */
  private readonly stored = new Map<string, string>();
  private loading: Promise<void> | null = null;
  private connection: Promise<IDBDatabase> | null = null;
  /** Until the database has answered, texts last as long as the page. */
  isRefused = true;

  constructor(
    private readonly name: string,
    private readonly keyError: string,
    /** Hears of a text that another page had stored, and that this one has just written over. */
    private readonly onReplaced: (key: string, text: string) => void,
  ) {}

  /** Fulfilled when the texts are there, or can't be had. Some private windows never answer. */
  loadAsync(): Promise<void> {
    return (this.loading ??= this.hear(this.read()));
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
    void this.hear(this.write(name, text));
  }

  private async hear(answer: Promise<void>): Promise<void> {
    this.isRefused = await answer.then(
      () => false,
      () => true,
    );
  }

  private async read(): Promise<void> {
    const database = await this.open();
    const entries = (await settled(database.transaction(STORE).objectStore(STORE).getAll())) as Entry[];
    for (const { key, value } of entries) {
      this.stored.set(key, value);
      if (!this.cache.has(key)) this.cache.set(key, value);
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

  private async write(key: string, value: string): Promise<void> {
    const transaction = await this.begin();
    const entries = transaction.objectStore(STORE);
    const standing: IDBRequest<Entry | undefined> = entries.get(key);
    entries.put({ key, value });
    // A page that closes now would lose the change without this.
    transaction.commit?.();
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    const found = standing.result?.value;
    const isKnown = found === undefined || found === this.stored.get(key);
    this.stored.set(key, value);
    if (!isKnown) this.onReplaced(key, found);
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
