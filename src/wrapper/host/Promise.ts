import { as3, type Fn } from '../../kernel/class';
import { scheduler } from '../../kernel/scheduler';

/** What stands in for the host's promises: nothing is waited for, but the answer still comes later. */
export class Promise {
  static {
    as3(this, 'com.quillfenlab::Promise');
  }

  // The game can't tell it from the host's.
  // oxlint-disable-next-line unicorn/no-thenable
  then(callback: Fn): void {
    scheduler.setTimeout(callback, 0);
  }
}
