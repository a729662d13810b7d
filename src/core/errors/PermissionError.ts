import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised by a device or service that the user has not allowed. */
export class PermissionError extends Error {
  static {
    as3(this, 'flash.errors::PermissionError', { meta: [{ n: 'API', c: '"719"', v: [{ k: '', v: '719' }] }] });
  }
  constructor(message: string, id: int) {
    super(message, id);
  }
  override toString(): string {
    return `PermissionError: '${this.message}'`;
  }
}
