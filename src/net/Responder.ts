import { as3, type Fn } from '../kernel/class';
import { strict } from '../kernel/types';

/** Names the functions that a remote call would answer to. No call is ever sent. */
export class Responder {
  static {
    as3(this, 'flash.net::Responder');
  }

  constructor(result: Fn, status: Fn | null = null) {
    strict(result, Function);
    strict(status, Function);
  }
}
