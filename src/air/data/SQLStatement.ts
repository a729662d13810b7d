import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { api, native, sends } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import { Responder } from '../../net/Responder';
import { requireApplication } from '../../system/requireApplication';

/** SQL to be carried out, which nobody here can. */
export class SQLStatement extends surface(EventDispatcher, {
  empty: { sqlConnection: 'flash.data::SQLConnection', itemClass: 'Class', prepared: 'readonly Boolean' },
  missing: {
    getResult: ['flash.data::SQLResult'],
  },
  hooks: {
    internalCancel: ['void'],
    internalExecute: ['void', 'String', 'Object', 'Boolean', 'int', 'flash.net::Responder'],
    internalNext: ['void', 'int', 'flash.net::Responder'],
    isSQLComplete: ['Boolean', 'String'],
    isExecuting: ['Boolean'],
  },
  hidden: ['prepared'],
}) {
  static {
    as3(this, 'flash.data::SQLStatement', {
      meta: [
        api('661'),
        native('SQLStatementObject', 'SQLStatementClass'),
        sends('error', 'SQLErrorEvent'),
        sends('result', 'SQLEvent'),
      ],
    });
  }

  private _sql: string | null = '';
  private _params: Record<string, any> = {};
  /** The text has changed since it was prepared. */
  private _finalize = false;

  constructor() {
    super();
    requireApplication();
  }

  get executing(): boolean {
    return this.isExecuting();
  }

  get parameters(): Record<string, any> {
    return this._params;
  }

  get text(): string | null {
    return this._sql;
  }
  set text(value: string | null) {
    const text = as(value, String);
    if (text === this._sql) return;
    if (this.executing) Error.throwError(IllegalOperationError, 3106);
    this._finalize = !!this.prepared;
    this._sql = text && text.replace(/\r/g, '\n');
  }

  cancel(): void {
    if (this.executing) this.internalCancel();
  }

  clearParameters(): void {
    this._params = {};
  }

  execute(prefetch: int = -1, responder: Responder | null = null): void {
    const answer = strict(responder, Responder);
    this.checkReady();
    if (this._finalize) this.checkComplete();
    this.internalExecute(this._sql, this._params, this._finalize, prefetch | 0, answer);
    this._finalize = false;
  }

  next(prefetch: int = -1, responder: Responder | null = null): void {
    const answer = strict(responder, Responder);
    if (!this.executing) Error.throwError(IllegalOperationError, 3107, 'SQLStatement.next');
    this.internalNext(prefetch | 0, answer);
  }

  private checkReady(): void {
    if (this.executing) Error.throwError(IllegalOperationError, 3110);
    this.checkAllowed();
  }

  private checkAllowed(): void {
    if (!this._sql) Error.throwError(IllegalOperationError, 3108);
    if (!this.sqlConnection) Error.throwError(IllegalOperationError, 3109);
    if (!this.sqlConnection.connected) Error.throwError(IllegalOperationError, 3104);
  }

  private checkComplete(): void {
    if (!this.isSQLComplete(this._sql)) this._sql += ';';
  }
}
