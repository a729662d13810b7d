import { as3 } from '../../kernel/class';
import { sends, version } from '../../kernel/metaTags';
import type { Event } from '../Event';
import { EventDispatcher } from '../EventDispatcher';

/** Where the errors of all listeners arrive that nobody caught. */
export class UncaughtErrorEvents extends EventDispatcher {
  static {
    as3(this, 'flash.events::UncaughtErrorEvents', {
      meta: [version('10.1'), sends('uncaughtError', 'UncaughtErrorEvent')],
    });
  }

  private _reporting = false;

  constructor() {
    super();
  }

  /** Errors of these listeners arrive here too. They have been logged; to report them would go on without end. */
  override dispatchEvent(event: Event): boolean {
    if (this._reporting) return true;
    this._reporting = true;
    try {
      return super.dispatchEvent(event);
    } finally {
      this._reporting = false;
    }
  }
}
