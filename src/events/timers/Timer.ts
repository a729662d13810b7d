/*
 * Turns scheduler intervals into timer events. `start` registers `__tick`, which counts, sends
 * "timer" and, once the count is reached, stops and sends "timerComplete". The interval id doubles
 * as the running flag: above 0 means running, 0 means stopped. `stop` keeps the count, and only
 * `reset` clears it.
 */
import { as3, closure } from '../../kernel/class';
import { Error, RangeError } from '../../kernel/errors';
import { scheduler } from '../../kernel/scheduler';
import { EventDispatcher } from '../EventDispatcher';
import { TimerEvent } from './TimerEvent';

const valid = (delay: number): number => {
  const value = Number(delay);
  // NaN fails the first comparison, so it is refused along with negative and infinite delays.
  return value >= 0 && value < Infinity ? value : Error.throwError(RangeError, 2066);
};

/** Dispatches "timer" again and again, at most once a frame, and "timerComplete" after the last time. */
export class Timer extends EventDispatcher {
  static {
    as3(this, 'flash.utils::Timer');
  }

  private _delay: number;
  private _repeatCount: int;
  private _iteration: int;
  private _intervalID: int;

  /** @param repeatCount 0 for no end */
  constructor(delay: number, repeatCount: int = 0) {
    super();
    this._delay = valid(delay);
    this._repeatCount = repeatCount | 0;
    this._iteration = 0;
    this._intervalID = 0;
  }

  get delay(): number {
    return this._delay;
  }
  /** A running timer starts its delay anew. */
  set delay(value: number) {
    this._delay = valid(value);
    if (!this.running) return;
    // Stop has to come first, since `start` does nothing while the timer runs.
    this.stop();
    this.start();
  }

  get repeatCount(): int {
    return this._repeatCount;
  }
  set repeatCount(value: int) {
    this._repeatCount = value | 0;
    // This stops without "timerComplete", which only `__tick` sends.
    if (this.running && this.__isDone()) this.stop();
  }

  get currentCount(): int {
    return this._iteration;
  }

  get running(): boolean {
    return this._intervalID > 0;
  }

  start(): void {
    if (!this.running) this._intervalID = scheduler.setInterval(closure(this, '__tick'), this._delay);
  }

  stop(): void {
    scheduler.clearInterval(this._intervalID);
    this._intervalID = 0;
  }

  reset(): void {
    this.stop();
    this._iteration = 0;
  }

  /** @internal */
  __tick(): void {
    this._iteration++;
    this.__send(TimerEvent.TIMER);
    // Tested after the listeners have run, since they may have reset the timer or changed its
    // count.
    if (!this.__isDone()) return;
    // Stopping first lets a "timerComplete" listener see `running` as false and start the timer
    // again.
    this.stop();
    this.__send(TimerEvent.TIMER_COMPLETE);
  }

  private __isDone(): boolean {
    return this._repeatCount !== 0 && this._iteration >= this._repeatCount;
  }

  private __send(type: string): void {
    const event = TimerEvent.__pool.get().__init(type);
    this.dispatchEvent(event);
    TimerEvent.__pool.release(event);
  }
}
