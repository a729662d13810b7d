import { requestAnimationFrameRate } from '../../kernel/scheduler';

/** Milliseconds between animation frames, at the rate that everything reckons with. */
const BROWSER_PERIOD = 1000 / requestAnimationFrameRate;
/** From this rate on, the logic of one animation frame may take 50 ms; below, one period. */
const REFERENCE_RATE = 20;

/**
 * Decides how many frames of the movie are due in an animation frame, whatever the rate of the screen. All times are in
 * milliseconds.
 */
export class FramePacer {
  /** The movie's frames per second. */
  rate: int = 0;
  period: number = NaN;
  /** When the logic of one animation frame has taken longer, the rest of its due frames is dropped. */
  timeLimit: int = 0;
  /** Whether lost time is made up for with more than one frame at once. */
  isSkipping = false;

  /** The time between animation frames, smoothed. */
  private interval = BROWSER_PERIOD;
  /** What remains until the next frame is due. */
  private countdown: int = 0;
  /** Lost time that is to be made up for. */
  private lateness: int = 0;
  private last = 0;

  /** False when the rate is what it was. */
  setRate(value: number, now: number): boolean {
    const rate = value < Infinity ? Math.min(Math.max(value, 1), requestAnimationFrameRate) : 24;
    if (rate === this.rate) return false;
    this.rate = rate | 0;
    this.period = 1000 / this.rate;
    this.timeLimit = (this.period * (Math.max(this.rate, REFERENCE_RATE) / REFERENCE_RATE)) | 0;
    this.interval = BROWSER_PERIOD;
    this.last = now;
    return true;
  }

  /** The number of frames that are due in the animation frame that begins now. */
  next(now: number): int {
    const elapsed = now - this.last;
    this.last = now;
    this.interval = Math.min(this.interval + (elapsed - this.interval) / requestAnimationFrameRate, BROWSER_PERIOD);
    this.countdown = (this.countdown - this.interval) | 0;
    if (this.countdown < 1) this.countdown = (this.countdown + this.period) | 0;
    else if (Math.round(elapsed) < Math.round(this.period)) return 0;
    let due = 1;
    for (; this.lateness >= this.period; due++) this.lateness = (this.lateness - this.period) | 0;
    return due;
  }

  /** Tells how long the due frames have taken: the movie's logic, and preparing and drawing the picture. */
  spent(logic: number, drawing: number): void {
    if (!this.isSkipping) return;
    let total = logic + drawing;
    // Skipping makes up for slow drawing. Slow logic would only run more often.
    if (logic > drawing) total *= drawing / logic;
    if (total > this.period) this.lateness = (this.lateness + Math.min(total - this.period, this.timeLimit)) | 0;
  }
}
