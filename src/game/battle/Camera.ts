import type { GameFramework } from '../framework/GameFramework';

/** What the field keeps of its speed in each frame. */
const GLIDE = 0.86;
/** How fast the view runs to a place, at most. */
const FASTEST = 70;
/** So far from the sides of the screen a place is seen well: others stand behind it. */
export const MARGIN = 120;

/** Shows a part of the field, which always fills the screen. */
export class Camera {
  /** The place on the field that it turns to. */
  goal: number | null = null;
  /** In pixels a frame: a field that was dragged glides on. */
  speed = 0;
  /** Where the field was in the last frame. */
  lastX = 0;

  constructor(private readonly mGF: GameFramework) {}

  stop(): void {
    this.goal = null;
    this.speed = 0;
  }

  /** Moves the field to the right. */
  move(way: number): void {
    this.mGF.contSCROLL.x = this.within(this.mGF.contSCROLL.x + way);
  }

  /** One frame. `isHeld`: fingers move the field. One that rests before it lets go throws nothing. */
  update(isHeld: boolean): void {
    const { contSCROLL, screenWidth } = this.mGF;
    if (isHeld) this.speed = contSCROLL.x - this.lastX;
    else if (this.goal !== null) {
      const way = this.within(screenWidth / 2 - this.goal) - contSCROLL.x;
      this.move(Math.abs(way) < 2 ? way : Math.min(Math.max(0.2 * way, -FASTEST), FASTEST));
    } else if (this.speed) {
      this.move(this.speed);
      this.speed = Math.abs(this.speed) < 1 ? 0 : this.speed * GLIDE;
    }
    this.lastX = contSCROLL.x;
  }

  /** Where it must go to show a place with what is around it: -1 is left, 1 right, and 0 stands for neither. */
  sideOf(place: number): int {
    const { contSCROLL, screenWidth } = this.mGF;
    const seen = place + contSCROLL.x;
    if (seen < MARGIN && contSCROLL.x < 0) return -1;
    return seen > screenWidth - MARGIN && contSCROLL.x > this.within(-Infinity) ? 1 : 0;
  }

  private within(x: number): number {
    const { areaWidth, screenWidth } = this.mGF;
    return Math.min(Math.max(x, screenWidth - areaWidth), 0);
  }
}
