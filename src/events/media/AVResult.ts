import { as3 } from '../../kernel/class';

/** How an operation on a stream ended. */
export class AVResult {
  static {
    as3(this, 'flash.media::AVResult');
  }

  private readonly _result: int;

  constructor(result: int) {
    this._result = result | 0;
  }

  get result(): int {
    return this._result;
  }
}
