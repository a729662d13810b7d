import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised by data that cannot be read or written. */
export class IOError extends Error {
  static {
    as3(this, 'flash.errors::IOError', { dynamic: true });
  }
}
