import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised by calls that nest too deep. */
export class StackOverflowError extends Error {
  static {
    as3(this, 'flash.errors::StackOverflowError', { dynamic: true });
  }
  constructor(message = '') {
    super(message);
  }
}
