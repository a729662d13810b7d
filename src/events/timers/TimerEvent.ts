/*
 * Defines the event that `Timer` sends. `Timer` takes an object from the pool, sets its type,
 * dispatches it and puts it back, so its contents hold only during the dispatch.
 */
import { as3 } from '../../kernel/class';
import { current } from '../../kernel/current';
import { native } from '../../kernel/metaTags';
import { Event, eventPool } from '../Event';

/** One object serves all ticks of all timers: a listener that keeps it sees it change. */
export class TimerEvent extends Event {
  static {
    as3(this, 'flash.events::TimerEvent', { meta: [native('TimerEventObject', 'TimerEventClass', { gc: 'exact' })] });
  }

  static readonly TIMER: string = 'timer';
  static readonly TIMER_COMPLETE: string = 'timerComplete';

  /** @internal */
  static override readonly __pool = eventPool<TimerEvent>(TimerEvent);

  constructor(type: string, bubbles: boolean = false, cancelable: boolean = false) {
    super(type, bubbles, cancelable);
  }

  /**
   * The copy is built outside the pool, so later ticks leave it unchanged.
   */
  override clone(): Event {
    return new TimerEvent(this._type, this._bubbles, this._cancelable);
  }

  override toString(): string {
    return this.__show('TimerEvent', 'eventPhase');
  }

  updateAfterEvent(): void {
    // Without a current stage the call does nothing.
    current.stage?.__updateAfterEvent();
  }
}
