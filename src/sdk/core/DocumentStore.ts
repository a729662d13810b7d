import type { Sdk } from '../Sdk';
import { uuid } from './ByteUtils';
import { IndexedDbStore } from './IndexedDbStore';
import { withLimit } from './withLimit';

export type Json = Record<string, unknown>;

const SAVE_INTERVAL_MS = 3000;
/** The start doesn't wait longer for a database. */
export const DATABASE_LIMIT_MS = 1500;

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

/** Named values that are to be there at the next start: one document, in memory and in a database. */
export class DocumentStore {
  protected document: Json = {};
  protected slot = '';
  protected database: IndexedDbStore | null = null;
  /** Until the stored document is there: what is changed then is changed again in that one. */
  private early: (() => void)[] | null = [];
  private hasStarted = false;
  /** Until the database has told what it holds, nothing may take the place of that. */
  private isRead = false;
  /** There is something that isn't saved. */
  private isChanged = false;
  private timer = 0;
  private isSavePending = false;

  constructor(protected readonly sdk: Sdk) {}

  getValue<T>(key: string, otherwise: T): T {
    return (valueAt(this.document, key) as T) || otherwise;
  }

  getInt(key: string, otherwise = 0): number {
    const value = parseInt(String(valueAt(this.document, key)), 10);
    return isNaN(value) ? otherwise : value;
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
    if (!this.canSave()) return;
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

  /** A page that has nothing new writes nothing: another one may have gone on from there. */
  protected saveOnDevice(): void {
    if (!this.isRead || !this.isChanged || !this.canSave()) return;
    this.isChanged = false;
    this.database!.setItem(this.slot, this.getDocumentText());
  }

  protected canSave(): boolean {
    return this.hasStarted && !!this.slot;
  }

  protected change(make: () => void): void {
    make();
    this.early?.push(make);
    this.isChanged = true;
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
  protected openDatabase(suffix: string, keyError: string): void {
    const name = `QuillfenSDK/${this.sdk.adapter.name}/${suffix}`;
    this.database = new IndexedDbStore(name, keyError, (slot, text) => {
      const other = slot === this.slot && parseDocument(text);
      if (other) this.meet(other);
    });
    void this.database.loadAsync();
    window.addEventListener('blur', () => this.requestSave());
    window.addEventListener('pagehide', () => this.saveNow(true));
    document.addEventListener('visibilitychange', () => document.hidden && this.saveNow(true));
  }

  /** Goes on from a document, or from what the device has. Where the database answers late, that follows then. */
  protected async start(document: Json | null = null): Promise<void> {
    if (document) this.goOnFrom(document);
    const read = this.database!.loadAsync().then(() => {
      const stored = this.readDevice();
      this.isRead = true;
      if (!document) this.goOnFrom(stored ?? {});
      else if (stored) this.meet(stored);
    });
    await withLimit(read, DATABASE_LIMIT_MS, () => {});
    this.hasStarted = true;
  }

  /** Somewhere there is another document than the one with which this page goes on. */
  protected meet(document: Json): void {}

  private goOnFrom(document: Json): void {
    this.document = document;
    for (const make of this.early ?? []) make();
    this.early = null;
    this.hasStarted = true;
    this.requestSave();
  }

  protected countLaunch(): void {
    this.change(() => this.write('stats.numLaunches', Math.max(this.getInt('stats.numLaunches'), 0) + 1));
  }

  /** The stored document. One that can't be read is kept under a name of its own. */
  protected readDevice(): Json | null {
    const text = this.database!.getItem(this.slot);
    const found = parseDocument(text);
    if (text && !found) this.keepDamaged(text);
    return found;
  }

  /** For whoever may be able to mend it. */
  keepDamaged(text: string): void {
    this.database!.setItem(`${this.slot}.damaged`, text);
  }
}
