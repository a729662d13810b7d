import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised by reading beyond the end of a stream. */
export class EOFError extends Error {
  static {
    as3(this, 'flash.errors::EOFError', { dynamic: true });
  }
  constructor(message = '') {
    super(message);
  }
}
