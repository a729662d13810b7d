/*
 * Tells listeners that a movie can't be used, with a `reason` that may be null.
 */
import { Event } from '../../events/Event';
import { as3 } from '../../kernel/class';

/** A movie can't be used. */
export class SWFErrorEvent extends Event {
  static {
    as3(this, 'flash.__native.format.swf.events::SWFErrorEvent');
  }

  static readonly ERROR: string = 'error';
  static readonly REASON_EOF: string = 'eof';

  reason: string | null;

  constructor(type: string, reason: string | null = null, bubbles: boolean = false, cancelable: boolean = false) {
    super(type, bubbles, cancelable);
    this.reason = reason;
  }

  /**
   * The copy is built through the constructor, so the reason has to be passed along with the
   * inherited values.
   */
  override clone(): SWFErrorEvent {
    return new SWFErrorEvent(this.type, this.reason, this.bubbles, this.cancelable);
  }

  override toString(): string {
    return `[SWFErrorEvent] reason: ${this.reason}`;
  }
}
