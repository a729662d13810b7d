/*
 * Holds the two texts that `flush` of a shared object returns; the constructor throws, so `new`
 * gives nothing.
 */
import { as3 } from '../kernel/class';
import { Error } from '../kernel/errors';

export class SharedObjectFlushStatus {
  static {
    as3(this, 'flash.net::SharedObjectFlushStatus', { final: true });
  }

  static readonly FLUSHED = 'flushed';
  static readonly PENDING = 'pending';

  constructor() {
    throw new Error('Abstract class error');
  }
}
