import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised by a movie that cannot be read. */
export class InvalidSWFError extends Error {
  static {
    as3(this, 'flash.errors::InvalidSWFError', { dynamic: true });
  }
}
