/*
 * Reports progress as two counts, from which the fraction and the percentage are worked out at
 * each reading, so they follow when a count changes.
 */
import { Event } from '../../events/Event';
import { as3 } from '../../kernel/class';

/** How many of a movie's pictures, sounds and imports are ready. */
export class SWFProgressEvent extends Event {
  static {
    as3(this, 'flash.__native.format.swf.events::SWFProgressEvent');
  }

  static readonly PROGRESS: string = 'progress';
  static readonly COMPLETE: string = 'complete';

  processed: uint;
  total: uint;

  constructor(
    type: string,
    processed: uint = 0,
    total: uint = 0,
    bubbles: boolean = false,
    cancelable: boolean = false,
  ) {
    super(type, bubbles, cancelable);
    this.processed = processed;
    this.total = total;
  }

  /** From 0 to 1; NaN when there is nothing to do. */
  get progress(): number {
    return this.processed / this.total;
  }

  /**
   * Rounded to a whole number: 1 of 3 gives 33, and 199 of 200 already gives 100, so 100 doesn't
   * prove that all is done. With a total of 0 it is NaN, and `toString` prints "NaN%".
   */
  get progressPercent(): number {
    return Math.round(this.progress * 100);
  }

  override clone(): SWFProgressEvent {
    return new SWFProgressEvent(this.type, this.processed, this.total, this.bubbles, this.cancelable);
  }

  override toString(): string {
    const { processed, total, progressPercent } = this;
    return `[SWFProgressEvent] processed: ${processed}, total: ${total} (${progressPercent}%)`;
  }
}
