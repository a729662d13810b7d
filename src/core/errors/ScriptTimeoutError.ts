import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised by a script that runs for too long. */
export class ScriptTimeoutError extends Error {
  static {
    as3(this, 'flash.errors::ScriptTimeoutError', { dynamic: true });
  }
  constructor(message = '') {
    super(message);
  }
}
