/*
 * Points to a tag whose length did not fit, by its index and, where given, by positions in `data`.
 */
import { Event } from '../../events/Event';
import { as3 } from '../../kernel/class';

/** A tag was longer or shorter than it said. */
export class SWFWarningEvent extends Event {
  static {
    as3(this, 'flash.__native.format.swf.events::SWFWarningEvent');
  }

  static readonly OVERFLOW: string = 'overflow';
  static readonly UNDERFLOW: string = 'underflow';

  /** The tag's place in its timeline. */
  index: uint;
  /**
   * Null when the sender gives no details; `indexRoot` may be absent even when there are some.
   */
  data: { pos: uint; bytes: uint; indexRoot?: uint } | null;

  constructor(
    type: string,
    index: uint = 0,
    data: SWFWarningEvent['data'] = null,
    bubbles: boolean = false,
    cancelable: boolean = false,
  ) {
    super(type, bubbles, cancelable);
    this.index = index;
    this.data = data;
  }

  /**
   * The copy shares the `data` object, so a change to its contents shows in both events.
   */
  override clone(): SWFWarningEvent {
    return new SWFWarningEvent(this.type, this.index, this.data, this.bubbles, this.cancelable);
  }

  override toString(): string {
    return `[SWFWarningEvent] index: ${this.index}`;
  }
}
