import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised by a call that the object cannot carry out, or not now. */
export class IllegalOperationError extends Error {
  static {
    as3(this, 'flash.errors::IllegalOperationError', { dynamic: true });
  }
}
