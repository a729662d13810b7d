import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { ByteArray } from '../../core/utils/ByteArray';
import { SQLUpdateEvent } from '../../events/device/desktopEvents';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, type Class, type Fn } from '../../kernel/class';
import { ArgumentError, Error } from '../../kernel/errors';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import { Responder } from '../../net/Responder';
import {
  SQLIndexSchema,
  SQLMode,
  SQLTableSchema,
  SQLTransactionLockType,
  SQLTriggerSchema,
  SQLViewSchema,
} from './schemas';

/** How long a key must be, in bytes. */
const KEY_LENGTH = 16;

const updates: readonly unknown[] = [SQLUpdateEvent.UPDATE, SQLUpdateEvent.INSERT, SQLUpdateEvent.DELETE];
const lockTypes: readonly unknown[] = Object.values(SQLTransactionLockType);
const schemaKinds = new Map<Class | null, string | null>([
  [null, null],
  [SQLIndexSchema, 'index'],
  [SQLTableSchema, 'table'],
  [SQLTriggerSchema, 'trigger'],
  [SQLViewSchema, 'view'],
]);

/** To a database on the device. Arguments are checked; then there is none to open. */
export class SQLConnection extends surface(EventDispatcher, {
  accessors: { connected: 'readonly Boolean', inTransaction: 'readonly Boolean' },
  methods: { registerUpdateNotification: ['void'], unregisterUpdateNotification: ['void'] },
  hooks: {
    internalOpen: ['void', 'Object', 'String', 'Boolean', 'int', 'flash.utils::ByteArray'],
    internalOpenAsync: ['void', 'Object', 'String', 'flash.net::Responder', 'Boolean', 'int', 'flash.utils::ByteArray'],
    internalAttach: ['void', 'String', 'Object', 'flash.net::Responder', 'flash.utils::ByteArray'],
    internalBegin: ['void', 'String', 'flash.net::Responder'],
    internalLoadSchema: ['void', 'String', 'String', 'String', 'Boolean', 'flash.net::Responder'],
  },
  hidden: ['registerUpdateNotification', 'unregisterUpdateNotification'],
}) {
  static {
    as3(this, 'flash.data::SQLConnection');
  }

  private static readonly SAVEPOINT_PREFIX = 'savepoint';

  /** @internal */
  _allowCommitRollback = false;
  private _savepoints: string[] | null = null;

  constructor() {
    super();
  }

  open(
    reference: any = null,
    openMode: string = SQLMode.CREATE,
    autoCompact: boolean = false,
    pageSize: int = 1024,
    encryptionKey: ByteArray | null = null,
  ): void {
    const key = strict(encryptionKey, ByteArray);
    this.checkNotConnected();
    this.checkKey(key, reference);
    this.internalOpen(reference, as(openMode, String), !!autoCompact, pageSize | 0, key);
  }

  openAsync(
    reference: any = null,
    openMode: string = SQLMode.CREATE,
    responder: Responder | null = null,
    autoCompact: boolean = false,
    pageSize: int = 1024,
    encryptionKey: ByteArray | null = null,
  ): void {
    const answer = strict(responder, Responder);
    const key = strict(encryptionKey, ByteArray);
    this.checkNotConnected();
    this.checkKey(key, reference);
    this.internalOpenAsync(reference, as(openMode, String), answer, !!autoCompact, pageSize | 0, key);
  }

  attach(
    name: string,
    reference: any = null,
    responder: Responder | null = null,
    encryptionKey: ByteArray | null = null,
  ): void {
    const text = as(name, String);
    const answer = strict(responder, Responder);
    const key = strict(encryptionKey, ByteArray);
    if (!text) Error.throwError(ArgumentError, 3102);
    this.checkConnected();
    this.checkNotInTransaction();
    this.checkKey(key, reference);
    this.internalAttach(text, reference, answer, key);
  }

  begin(option: string | null = null, responder: Responder | null = null): void {
    const lock = as(option, String);
    const answer = strict(responder, Responder);
    this.checkConnected();
    if (!this.inTransaction) {
      if (lock !== null && !lockTypes.includes(lock)) Error.throwError(ArgumentError, 3112);
      this.internalBegin(`begin ${lock ?? ''};`, answer);
    }
    this._allowCommitRollback = true;
  }

  loadSchema(
    type: Class | null = null,
    name: string | null = null,
    database: string = 'main',
    includeColumnSchema: boolean = true,
    responder: Responder | null = null,
  ): void {
    const answer = strict(responder, Responder);
    this.checkConnected();
    const kind = schemaKinds.get(type ?? null);
    if (kind === undefined) Error.throwError(ArgumentError, 3111);
    this.internalLoadSchema(kind, as(name, String), as(database, String), !!includeColumnSchema, answer);
  }

  /** @internal A savepoint's name as SQL takes it. Without one a new one is made, or the last one made is taken back. */
  getSavepointName(name: string | null, push: boolean = true): string {
    let text = as(name, String);
    if (text === '') Error.throwError(ArgumentError, 3141);
    if (text === null) {
      const made = (this._savepoints ??= []);
      if (push) made.push((text = SQLConnection.SAVEPOINT_PREFIX + made.length));
      else text = made.pop() ?? '';
    }
    return `"${text.replace(/"/g, '""')}"`;
  }

  override addEventListener(
    type: string,
    listener: Fn,
    useCapture = false,
    priority: int = 0,
    useWeakReference = false,
  ): void {
    super.addEventListener(type, listener, useCapture, priority, useWeakReference);
    if (this.tellsUpdates(type)) this.registerUpdateNotification();
  }

  override removeEventListener(type: string, listener: Fn, useCapture = false): void {
    if (this.tellsUpdates(type)) this.unregisterUpdateNotification();
    super.removeEventListener(type, listener, useCapture);
  }

  private tellsUpdates(type: string): boolean {
    return updates.includes(type) && this.hasEventListener(type);
  }

  private checkNotConnected(): void {
    if (this.connected) Error.throwError(IllegalOperationError, 3101);
  }

  private checkConnected(): void {
    if (!this.connected) Error.throwError(IllegalOperationError, 3104);
  }

  private checkNotInTransaction(): void {
    if (this.inTransaction) Error.throwError(IllegalOperationError, 3103);
  }

  /** Databases in memory have no file to protect. */
  private checkKey(key: ByteArray | null, reference: unknown): void {
    if (key && (!reference || key.length !== KEY_LENGTH)) Error.throwError(ArgumentError, 2004);
  }
}
