/*
 * Holds the numbers that an event's phase is compared with; constructing the class throws, so it
 * serves constants only.
 */
import { as3 } from '../kernel/class';
import { Error } from '../kernel/errors';

export class EventPhase {
  static {
    as3(this, 'flash.events::EventPhase');
  }

  static readonly CAPTURING_PHASE: uint = 1;
  static readonly AT_TARGET: uint = 2;
  static readonly BUBBLING_PHASE: uint = 3;

  constructor() {
    throw new Error('Abstract class error');
  }
}
