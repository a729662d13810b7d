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

const isDone = (work: Promise<unknown>): Promise<boolean> => work.then(() => true).catch(() => false);

/** Texts by their keys, in a database. The start reads them all. What other pages store later is noticed when it's written over. */
export class IndexedDbStore {
  /** As far as is known. */
  private readonly stored = new Map<string, string>();
  private loading: Promise<boolean> | null = null;
  private connection: Promise<IDBDatabase> | null = null;

  constructor(
    private readonly name: string,
    private readonly keyError: string,
    /** Hears of a text that another page had stored, and that this one has just written over. */
    private readonly onReplaced: (text: string) => void,
  ) {}

  /** Answers whether the texts are there. Some private windows never do. */
  loadAsync(): Promise<boolean> {
    return (this.loading ??= isDone(this.read()));
  }

  getItem(key: string | null): string | null | undefined {
    return key === null ? null : this.stored.get(String(key));
  }

  /** Answers whether the text is stored. Then other keys are emptied with it. */
  setItem(key: string | null, value: string, emptied: readonly string[] = []): Promise<boolean> {
    if (key === null) throw new Error(this.keyError);
    return isDone(this.write(String(key), String(value), emptied));
  }

  private async read(): Promise<void> {
    const entries = (await this.begin('readonly')).objectStore(STORE);
    for (const { key, value } of (await settled(entries.getAll())) as Entry[]) this.stored.set(key, value);
  }

  private async open(): Promise<IDBDatabase> {
    const request = indexedDB.open(this.name, 1);
    request.onupgradeneeded = () => void request.result.createObjectStore(STORE, { keyPath: 'key' });
    return settled(request);
  }

  private async write(key: string, value: string, emptied: readonly string[]): Promise<void> {
    const transaction = await this.begin('readwrite');
    const entries = transaction.objectStore(STORE);
    const standing = [key, ...emptied].map((name): IDBRequest<Entry | undefined> => entries.get(name));
    entries.put({ key, value });
    for (const name of emptied) entries.delete(name);
    // A page that closes now would lose the change without this.
    transaction.commit?.();
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    const replaced = standing.flatMap(({ result }) => result ?? []);
    const unknown = replaced.filter(({ key: name, value: text }) => text !== this.stored.get(name));
    for (const name of emptied) this.stored.delete(name);
    this.stored.set(key, value);
    for (const each of unknown) this.onReplaced(each.value);
  }

  private async begin(mode: IDBTransactionMode): Promise<IDBTransaction> {
    try {
      return (await (this.connection ??= this.open())).transaction(STORE, mode);
    } catch {
      // Phones may cut the connection while the page is in the background.
      return (await (this.connection = this.open())).transaction(STORE, mode);
    }
  }
}
