import type { Sdk } from '../Sdk';
import { uuid } from './ByteUtils';
import { IndexedDbStore } from './IndexedDbStore';

export type Json = Record<string, unknown>;

/** Why a text stands beside the document. */
type Reason = 'damaged' | 'replaced' | 'aside' | 'unread';

const SAVE_INTERVAL_MS = 3000;

const isObject = (value: unknown): value is Json =>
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

/** One document for everything that is to be there at the next start. It is in memory, and saved as a whole. */
export abstract class DocumentStore {
  protected document: Json = {};
  protected slot = '';
  /** Of the database. */
  protected name = '';
  protected database: IndexedDbStore | null = null;
  /** Before that, a save would put a nearly empty document in the place of the stored one. */
  protected isLoaded = false;
  /** What has been written until then is written again into the stored document. */
  protected early: (() => void)[] = [];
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
    if (!this.isLoaded) this.early.push(() => this.write(key, value));
    this.write(key, value);
    if (isSaved) this.requestSave();
  }

  private write(key: string, value: unknown): void {
    const names = key.split('.');
    const last = names.pop()!;
    let object = this.document;
    for (const name of names) {
      const next = valueAt(object, name);
      object = isObject(next) ? next : (object[name] = {});
    }
    object[last] = value;
  }

  getUserId(): string {
    const known = this.getValue('user.uid', '');
    if (known) return known;
    const id = uuid() + Date.now();
    this.write('user.uid', id);
    if (!this.isLoaded) this.early.push(() => this.hasPath('user.uid') || this.write('user.uid', id));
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
    if (this.canSave()) this.saveOnDevice();
  }

  protected canSave(): boolean {
    return this.isLoaded && !!this.slot;
  }

  protected saveOnDevice(): void {
    // What can't be stored is still right in memory, and the next save has it again.
    this.database?.setItem(this.slot, this.getDocumentText()).catch(() => {});
  }

  /** Phones close pages without a word, so whenever one is left behind, everything is saved. */
  protected async openDatabase(suffix: string, keyError: string): Promise<void> {
    this.name = `QuillfenSDK/${this.sdk.adapter.name}/${suffix}`;
    this.database = new IndexedDbStore(this.name, keyError);
    await this.database.loadAsync();
    window.addEventListener('blur', () => this.requestSave());
    window.addEventListener('pagehide', () => this.saveNow(true));
    document.addEventListener('visibilitychange', () => document.hidden && this.saveNow(true));
  }

  protected start(document: Json): void {
    this.document = document;
    this.isLoaded = true;
    for (const write of this.early) write();
    this.early = [];
    this.countLaunch();
    this.requestSave();
  }

  protected countLaunch(): void {
    this.setValue('stats.numLaunches', Math.max(this.getInt('stats.numLaunches'), 0) + 1, false);
  }

  /** The stored document. One that can't be read is kept under a name of its own. */
  protected readDevice(reason: Reason | '' = ''): Json | null {
    const text = this.database?.getItem(reason ? `${this.slot}.${reason}` : this.slot);
    if (!text) return null;
    const found = parseDocument(text);
    if (!found) this.keep('damaged', text);
    return found;
  }

  /** Puts a text beside the document. */
  protected keep(reason: Reason, text: string): void {
    this.database?.setItem(`${this.slot}.${reason}`, text).catch(() => {});
  }
}
