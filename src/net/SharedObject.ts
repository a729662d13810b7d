import { ObjectEncoding } from '../core/utils/amf/ObjectEncoding';
import { ByteArray } from '../core/utils/ByteArray';
import { Base64 } from '../core/utils/text/Base64';
import { EventDispatcher } from '../events/EventDispatcher';
import { NetStatusEvent } from '../events/loading/NetStatusEvent';
import { as3, closure } from '../kernel/class';
import { stackTraceOf } from '../kernel/errors';
import { logError } from '../kernel/log';
import { sends } from '../kernel/metaTags';
import { getLocalStorage, project } from '../kernel/project';
import { scheduler } from '../kernel/scheduler';
import { as } from '../kernel/types';
import { SharedObjectFlushStatus } from './SharedObjectFlushStatus';

/** An object without members takes four bytes, and counts as nothing. */
const EMPTY_SIZE = 4;

/** The entry of an object without members. */
const NOTHING = 'CgsBAQ==';

/**
 * Data that outlast the page: saved games, settings. An entry of the page's string storage holds them as the Base64 text of one
 * AMF value, under the project's name, a hyphen and the object's name. Players' devices have such entries: the form is fixed.
 */
export class SharedObject extends EventDispatcher {
  static {
    as3(this, 'flash.net::SharedObject', {
      lazy: { sHelperByteArray: () => new ByteArray() },
      meta: [sends('netStatus', 'NetStatusEvent'), sends('sync', 'SyncEvent'), sends('asyncError', 'AsyncErrorEvent')],
    });
  }

  static defaultObjectEncoding: uint = ObjectEncoding.DEFAULT;
  static preventBackup: boolean = false;
  /** @internal Takes what is measured. */
  declare static readonly sHelperByteArray: ByteArray;

  /** Kept for scripts; nothing calls it. */
  client: any = null;
  data: any = {};
  /** The version of AMF that `flush` writes. */
  objectEncoding: uint = ObjectEncoding.AMF0;
  /** @internal */
  __keyName: string = '';

  /** What is stored under a name; a new, empty object where nothing is, or nothing that can be read. */
  static getLocal(name: string, localPath: string | null = null, secure: boolean = false): SharedObject {
    const shared = new SharedObject();
    shared.__keyName = keyOf(name, localPath);
    const text = getLocalStorage().getItem(shared.__keyName);
    const entry = text ? decode(text) : readOlder(shared.__keyName);
    if (text && !entry) logError('Error encountered while decoding LocalStorage entry. Resetting data.');
    if (entry && isObject(entry.value)) shared.data = entry.value;
    shared.objectEncoding = entry?.encoding ?? SharedObject.defaultObjectEncoding;
    return shared;
  }

  /** @internal The data of all copies that are stored under a name. */
  static __getCopies(name: string, localPath: string | null): unknown[] {
    const key = keyOf(name, localPath);
    const store = getLocalStorage();
    const texts = store.getCopies?.(key) ?? [store.getItem(key)];
    return texts.map(text => text && decode(text)?.value);
  }

  /** There are no remote ones. */
  static getRemote(
    name: string,
    remotePath: string | null = null,
    persistence: any = false,
    secure: boolean = false,
  ): SharedObject | null {
    return null;
  }

  /** The length of the data in bytes. Each reading writes them all. */
  get size(): uint {
    if (!this.data) return 0;
    const bytes = SharedObject.sHelperByteArray;
    bytes.position = 0;
    bytes.writeObject(this.data);
    return bytes.position > EMPTY_SIZE ? bytes.position : 0;
  }

  set fps(updatesPerSecond: number) {}

  /**
   * Stores everything at once. "pending" tells that it failed and the earlier entry stands. What came of it is also told by a
   * "netStatus" event in a later frame.
   */
  flush(minDiskSpace: int = 0): string {
    try {
      const bytes = new ByteArray();
      bytes.objectEncoding = this.objectEncoding;
      bytes.writeObject(this.data);
      // One write, so that the entry is never half of one save and half of another.
      getLocalStorage().setItem(this.__keyName, Base64.encode(bytes));
    } catch (error) {
      logError(stackTraceOf(error));
      this.__report('SharedObject.Flush.Failed', 'error');
      return SharedObjectFlushStatus.PENDING;
    }
    this.__report('SharedObject.Flush.Success', 'status');
    return SharedObjectFlushStatus.FLUSHED;
  }

  private __report(code: string, level: string): void {
    const event = new NetStatusEvent(NetStatusEvent.NET_STATUS, false, false, { code, level });
    scheduler.setTimeout(closure(this, 'dispatchEvent'), 1, event);
  }

  /** Empties the object and removes its entry. */
  clear(): void {
    this.data = {};
    try {
      // An older entry belongs to other pages as well. It stays, and must not come back here.
      if (readOlder(this.__keyName)) getLocalStorage().setItem(this.__keyName, NOTHING);
      else getLocalStorage().removeItem(this.__keyName);
    } catch {
      // The next flush tells whether there is a storage.
    }
  }

  // Only remote objects would have something to do here.
  close(): void {}
  connect(connection: any, params: string | null = null): void {}
  send(...values: any[]): void {}
  setDirty(propertyName: string): void {}
  setProperty(propertyName: string, value: any = null): void {}
}

/**
 * Pages with programs of their own have no project's name. Their path stands for it, or all pages of a site would share what their
 * programs save, and overwrite what the site itself keeps. A folder's own page has a name as well: programs on other pages may ask for what
 * they keep in the folder.
 */
const pagePath = (): string => (globalThis.location?.pathname ?? '').replace(/\/(index\.\w+)?$/, '/index');

function keyOf(name: string, localPath: string | null): string {
  const prefix = as(localPath, String) || project.name || pagePath();
  return prefix ? `${prefix}-${name}` : String(name);
}

/** Earlier versions kept what such pages save under the bare name. A program that has saved nothing since goes on from there. */
function readOlder(key: string): Entry | null {
  const path = `${pagePath()}-`;
  const text = key.startsWith(path) && getLocalStorage().getItem(key.slice(path.length));
  const entry = text ? decode(text) : null;
  return isSound(entry) ? entry : null;
}

interface Entry {
  value: unknown;
  encoding: uint;
  /** Nothing is left behind the value. */
  isWhole: boolean;
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;
const isSound = (entry: Entry | null): boolean => !!entry?.isWhole && isObject(entry.value);

/** Entries don't tell their version of AMF. Nearly all are AMF3, and what is AMF0 makes no whole object in it. */
function decode(text: string): Entry | null {
  const bytes = Base64.decode(text);
  const entry = read(bytes, ObjectEncoding.AMF3);
  if (isSound(entry)) return entry;
  const older = read(bytes, ObjectEncoding.AMF0);
  return isSound(older) ? older : entry;
}

function read(bytes: ByteArray, encoding: uint): Entry | null {
  bytes.position = 0;
  bytes.objectEncoding = encoding;
  try {
    const value: unknown = bytes.readObject();
    return { value, encoding, isWhole: bytes.bytesAvailable === 0 };
  } catch {
    return null;
  }
}
