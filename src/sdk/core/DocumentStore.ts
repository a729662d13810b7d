import type { Sdk } from '../Sdk';
import { uuid } from './ByteUtils';
import { IndexedDbStore } from './IndexedDbStore';
import { withLimit } from './withLimit';

export type Json = Record<string, unknown>;

const SAVE_INTERVAL_MS = 3000;
/** The start doesn't wait longer for a database. */
const DATABASE_LIMIT_MS = 1500;

export const isObject = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A document's text, or nothing where it isn't one. */
export function parseDocument(text: unknown): Json | null {
  try {
    const value = JSON.parse(text as string) as unknown;
    return isObject(value) ? value : null;
  } catch {
    return null;
  }
}

/** What a document has at a path of names like "stats.install.level". */
export function valueAt(document: Json, key: string): unknown {
  let value: unknown = document;
  for (const name of key.split('.')) {
    if (!isObject(value) || !Object.prototype.hasOwnProperty.call(value, name)) return undefined;
    value = value[name];
  }
  return value;
}

/** Documents also come from elsewhere, where somebody may have written anything into them. */
export function textAt(document: Json, key: string): string {
  const value = valueAt(document, key);
  return typeof value === 'string' ? value : '';
}

export function intAt(document: Json, key: string, otherwise = 0): number {
  const value = valueAt(document, key);
  const number = typeof value === 'object' ? NaN : parseInt(String(value), 10);
  return isNaN(number) ? otherwise : number;
}

/** The database's key for a player's document. Nobody's place has no name. */
export const slotAt = (place: string): string => place || 'default';

/** Named values that are to be there at the next start: one document, in memory and in a database. */
export class DocumentStore {
  document: Json = {};
  /** Where the document is in the database. What lies in further slots is taken along: the first save empties them. */
  protected slots = [slotAt('')];
  protected database: IndexedDbStore | null = null;
  /** Whether the database has taken what it got last. Without it the document lasts as long as the page. */
  protected isKept = false;
  /** Until the database has told what it holds, nothing takes the place of that. What is changed then is changed again in what it holds. */
  private early: (() => void)[] | null = [];
  protected hasStarted = false;
  /** What the database got last. A page that has nothing new writes nothing: another one may have gone on from there. */
  protected saved = '';
  private timer = 0;
  private isSavePending = false;

  constructor(readonly sdk: Sdk) {}

  getValue<T>(key: string, otherwise: T): T {
    const value = valueAt(this.document, key);
    return value && typeof value === typeof otherwise ? (value as T) : otherwise;
  }

  getInt(key: string, otherwise = 0): number {
    return intAt(this.document, key, otherwise);
  }

  getBool(key: string, otherwise = false): boolean {
    return !!valueAt(this.document, key) || otherwise;
  }

  hasPath(key: string): boolean {
    return (valueAt(this.document, key) ?? null) !== null;
  }

  setValue(key: string, value: unknown, isSaved = true): void {
    this.change(() => this.write(key, value));
    if (isSaved) this.requestSave();
  }

  getUserId(): string {
    const known = this.getValue('user.uid', '');
    if (known) return known;
    const id = uuid() + Date.now();
    this.change(() => this.hasPath('user.uid') || this.write('user.uid', id));
    this.requestSave();
    return id;
  }

  getDocumentText(): string {
    try {
      return JSON.stringify(this.document);
    } catch {
      return '{}';
    }
  }

  /** Saves now, or when the last save is long enough ago. */
  requestSave(): void {
    if (!this.hasStarted) return;
    this.isSavePending = !!this.timer;
    if (this.timer) return;
    this.timer = window.setTimeout(() => {
      this.timer = 0;
      if (this.isSavePending) this.requestSave();
    }, SAVE_INTERVAL_MS);
    this.saveNow();
  }

  /** The last save has no time to ask anybody. */
  saveNow(isLast = false): void {
    this.saveOnDevice();
  }

  protected saveOnDevice(): void {
    const text = this.getDocumentText();
    if (this.early || text === this.saved) return;
    this.saved = text;
    // Somebody may sign in meanwhile, and have other ones.
    const { slots } = this;
    void this.database!.setItem(slots[0]!, text, slots.slice(1)).then(isKept => {
      this.isKept = isKept;
      // The next save tries again.
      if (!isKept) return void (this.saved = '');
      slots.length = 1;
      this.onKept();
    });
  }

  /** The device has the document. */
  protected onKept(): void {}

  protected change(make: () => void): void {
    make();
    this.early?.push(make);
  }

  protected write(key: string, value: unknown): void {
    const names = key.split('.');
    const last = names.pop()!;
    let object = this.document;
    for (const name of names) {
      const next = valueAt(object, name);
      object = isObject(next) ? next : (object[name] = {});
    }
    object[last] = value;
  }

  /** Phones close pages without a word, so whenever one is left behind, everything is saved. */
  protected async openDatabase(suffix: string, keyError: string): Promise<void> {
    const name = `QuillfenSDK/${this.sdk.adapter.name}/${suffix}`;
    this.database = new IndexedDbStore(name, keyError, text => {
      const other = parseDocument(text);
      if (other) this.meet(other);
    });
    // Some browsers also send it after all others, when the page has closed.
    window.addEventListener('blur', () => document.hidden || this.requestSave());
    window.addEventListener('pagehide', () => this.saveNow(true));
    document.addEventListener('visibilitychange', () => document.hidden && this.saveNow(true));
    this.isKept = await withLimit(this.database.loadAsync(), DATABASE_LIMIT_MS, () => false);
  }

  /** Goes on from a document, or from what the device has in the slots. Where the database answers late, that follows then. */
  protected async start(document: Json | null = null): Promise<void> {
    const goOnFrom = (found: Json): void => {
      this.document = found;
      this.early!.forEach(make => make());
    };
    if (document) goOnFrom(document);
    const read = this.database!.loadAsync().then(isKept => {
      const found = this.slots.map(slot => this.readDevice(slot)).filter(isObject);
      if (!document) goOnFrom(found.shift() ?? {});
      this.early = null;
      this.isKept = isKept;
      found.forEach(each => this.meet(each));
      this.requestSave();
    });
    // It has had its time.
    await withLimit(read, 0, () => {});
    this.hasStarted = true;
    this.requestSave();
  }

  /** Somewhere there is another document than the one with which this page goes on. */
  protected meet(document: Json): void {}

  protected countLaunch(): void {
    this.change(() => this.write('stats.numLaunches', Math.max(this.getInt('stats.numLaunches'), 0) + 1));
  }

  protected readDevice(slot: string): Json | null {
    return this.readText(this.database!.getItem(slot));
  }

  /** One that can't be read stays in the database, for whoever may be able to mend it. */
  readText(text: unknown): Json | null {
    const found = parseDocument(text);
    if (text && !found) void this.database!.setItem(`${this.slots[0]}.damaged`, text as string);
    return found;
  }
}
