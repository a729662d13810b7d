import { as3 } from '../../kernel/class';
import { ArgumentError, RangeError, TypeError } from '../../kernel/errors';

/** Throws errors with a message and id of the caller's choice. */
export class ErrorManager {
  static {
    as3(this, 'flash.__native.errors::ErrorManager');
  }

  static typeError(message: string, id: int): never {
    throw new TypeError(message, id);
  }
  static argumentError(message: string, id: int): never {
    throw new ArgumentError(message, id);
  }
  static rangeError(message: string, id: int): never {
    throw new RangeError(message, id);
  }
}
