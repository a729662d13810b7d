import { Point } from '../../core/geom/Point';
import type { InteractiveObject } from '../InteractiveObject';

/** A press continues a series when it comes sooner than this after the last one … */
const INTERVAL_MS = 500;
/** … and lies nearer than this to the first one, in units of the stage. */
const DISTANCE = 32;

/** Counts the presses of double clicks and longer series. */
export class ClickSeries {
  count: int = 1;
  /** What the last press met. */
  target: InteractiveObject | null = null;
  private time = 0;
  private readonly start = new Point();

  press(target: InteractiveObject, x: number, y: number, time: number): void {
    const { start } = this;
    const isNear = (x - start.x) ** 2 + (y - start.y) ** 2 < DISTANCE ** 2;
    this.count = target === this.target && time - this.time < INTERVAL_MS && isNear ? this.count + 1 : 1;
    this.target = target;
    this.time = time;
    if (this.count === 1) start.__setTo(x, y);
  }
}
