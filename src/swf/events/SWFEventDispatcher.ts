import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';

/** What a movie tells about its loading, it tells as an event dispatcher. */
export class SWFEventDispatcher extends EventDispatcher {
  static {
    as3(this, 'flash.__native.format.swf.events::SWFEventDispatcher');
  }
}
