import { as3, closure, type Fn } from '../../kernel/class';
import { Timer } from './Timer';
import { TimerEvent } from './TimerEvent';

/** A timer that calls a function. Scripts may name it; `setInterval` and `setTimeout` do without. */
export class SetIntervalTimer extends Timer {
  static {
    as3(this, 'flash.utils::SetIntervalTimer');
  }

  /** The timer with id N at N − 1, undefined once it is done. */
  static readonly intervals: (SetIntervalTimer | undefined)[] = [];

  id: uint;
  closure: Fn;
  rest: any[];

  constructor(callback: Fn, delay: number, repeats: boolean, rest: any[] = []) {
    super(delay, repeats ? 0 : 1);
    this.closure = callback;
    this.rest = rest;
    this.addEventListener(TimerEvent.TIMER, closure(this, 'onTimer'));
    this.start();
    this.id = SetIntervalTimer.intervals.push(this);
  }

  onTimer(event: TimerEvent): void {
    const call = this.closure;
    call(...this.rest);
    if (this.repeatCount === 1) this.__forget();
  }

  private __forget(): void {
    if (SetIntervalTimer.intervals[this.id - 1] === this) SetIntervalTimer.intervals[this.id - 1] = undefined;
  }

  static clearInterval(id: uint): void {
    const timer = SetIntervalTimer.intervals[id - 1];
    timer?.stop();
    timer?.__forget();
  }
}
