/*
 * Extends the kernel's error with the failed operation and the database's details, which the
 * constructor normalises and read-only getters expose. `toString` builds its text from the same
 * fields.
 */
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { strict } from '../../kernel/types';

/** Raised by an operation on a database: which one, and the details that the database gives. */
export class SQLError extends Error {
  static {
    const fields = { _details: null, _detailID: 0, _detailArgs: null, _operation: null };
    as3(this, 'flash.errors::SQLError', {
      fields: fields as unknown as Partial<SQLError>,
      meta: [{ n: 'API', c: '"661"', v: [{ k: '', v: '661' }] }],
    });
  }
  /**
   * `declare` emits no field of its own, so the defaults registered through `as3` are not
   * overwritten by class fields.
   */
  declare private _operation: string;
  declare private _details: string;
  declare private _detailID: int;
  declare private _detailArgs: unknown[];

  constructor(
    operation: string,
    details: string | null = '',
    message = '',
    id: int = 0,
    detailID: int = -1,
    detailArgs: unknown[] | null = null,
  ) {
    super(message, id);
    this._operation = operation;
    this._details = details || '';
    this._detailID = detailID | 0;
    // Without arguments each error gets its own empty array, so readers never meet null.
    this._detailArgs = strict(detailArgs, Array) ?? [];
  }

  get details(): string {
    return this._details;
  }
  get detailID(): int {
    return this._detailID;
  }
  get detailArguments(): unknown[] {
    return this._detailArgs;
  }
  get operation(): string {
    return this._operation;
  }

  override toString(): string {
    // -1 means that there is no detail id and leaves the part out; 5 adds `, detailID:'5'`.
    const id = this._detailID === -1 ? '' : `, detailID:'${this._detailID}'`;
    return `SQLError: '${this.message}', details:'${this._details}', operation:'${this._operation}'${id}`;
  }
}
