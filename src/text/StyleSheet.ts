import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';

/** Formats for the tags of HTML texts. */
export class StyleSheet extends EventDispatcher {
  static {
    as3(this, 'flash.text::StyleSheet', { dynamic: true });
  }
}
