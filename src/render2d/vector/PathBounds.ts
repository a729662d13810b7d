import { Bounds } from '../../core/utils/Bounds';

/** Where a quadratic curve turns on one axis; its start where it doesn't. */
function turningPoint(p0: number, p1: number, p2: number): number {
  const t = (p0 - p1) / (p0 - 2 * p1 + p2);
  if (!(t >= 0 && t <= 1)) return p0;
  return (1 - t) * (1 - t) * p0 + 2 * (1 - t) * t * p1 + t * t * p2;
}

const cubic = (p0: number, p1: number, p2: number, p3: number, t: number): number => {
  const s = 1 - t;
  return s * s * s * p0 + 3 * s * s * t * p1 + 3 * s * t * t * p2 + t * t * t * p3;
};

/** The box around a path, kept up to date while the path is drawn. A move alone adds nothing. */
export class PathBounds extends Bounds {
  /** The pen. */
  x: number = 0;
  y: number = 0;
  private isPenInside: boolean = false;
  /** How far lines reach beyond the path. */
  private reach: number = 0;

  /** For what is added from here on. */
  setReach(reach: number): void {
    this.reach = reach;
    this.isPenInside = false;
  }

  clear(): void {
    this.setToSentinels();
    this.moveTo(0, 0);
    this.reach = 0;
  }

  copyPath(other: PathBounds): void {
    this.__copyFrom(other);
    this.x = other.x;
    this.y = other.y;
    this.isPenInside = other.isPenInside;
    this.reach = other.reach;
  }

  moveTo(x: number, y: number): void {
    this.x = x;
    this.y = y;
    this.isPenInside = false;
  }

  lineTo(x: number, y: number): void {
    if (!this.isPenInside) this.add(this.x, this.y);
    this.add(x, y);
    this.x = x;
    this.y = y;
    this.isPenInside = true;
  }

  curveTo(controlX: number, controlY: number, x: number, y: number): void {
    // A curve whose control point lies between its ends doesn't leave the box around them.
    if (controlX < this.x || controlX > x) this.addX(turningPoint(this.x, controlX, x));
    if (controlY < this.y || controlY > y) this.addY(turningPoint(this.y, controlY, y));
    this.lineTo(x, y);
  }

  cubicCurveTo(x1: number, y1: number, x2: number, y2: number, x: number, y: number): void {
    if (Math.min(x1, x2) < this.x || Math.max(x1, x2) > x) this.addTurningPoints(this.x, x1, x2, x, true);
    if (Math.min(y1, y2) < this.y || Math.max(y1, y2) > y) this.addTurningPoints(this.y, y1, y2, y, false);
    this.lineTo(x, y);
  }

  /** Adds a closed outline by its box. The pen is at its end. */
  outline(x: number, y: number, width: number, height: number, endX: number, endY: number): void {
    this.add(x, y);
    this.add(x + width, y + height);
    this.moveTo(endX, endY);
  }

  private add(x: number, y: number): void {
    this.addX(x);
    this.addY(y);
  }

  // What is no number adds nothing.

  private addX(x: number): void {
    if (Number.isNaN(x)) return;
    this.extendByX(x - this.reach);
    this.extendByX(x + this.reach);
  }

  private addY(y: number): void {
    if (Number.isNaN(y)) return;
    this.extendByY(y - this.reach);
    this.extendByY(y + this.reach);
  }

  /** The turning points of a cubic curve on one axis, rounded to whole pixels. */
  private addTurningPoints(p0: number, p1: number, p2: number, p3: number, isX: boolean): void {
    const start = p1 - p0;
    const middle = 2 * (p2 - p1);
    let end = p3 - p2;
    // Keeps the equation quadratic.
    if (start + end === middle) end *= 1.0001;
    const a = start - middle + end;
    const b = middle - 2 * start;
    const root = Math.sqrt(b * b - 4 * start * a);
    for (const t of [(-b + root) / (2 * a), (-b - root) / (2 * a)]) {
      if (!(t >= 0 && t <= 1)) continue;
      const value = Math.round(cubic(p0, p1, p2, p3, t));
      if (isX) this.addX(value);
      else this.addY(value);
    }
  }
}
