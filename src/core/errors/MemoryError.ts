/*
 * Registers a dynamic error class under its ActionScript name, taking a message but no id.
 */
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

/** Raised when memory runs out. */
export class MemoryError extends Error {
  static {
    as3(this, 'flash.errors::MemoryError', { dynamic: true });
  }
  constructor(message = '') {
    super(message);
  }
}
