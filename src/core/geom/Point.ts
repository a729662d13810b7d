/*
 * Holds a changeable pair of coordinates and the plane geometry around it. Public methods convert
 * numbers with unary plus or pass objects through `strict`, and several then hand over to a `__`
 * method that takes its arguments as they are. Those that change the point return it, so internal
 * calls can be chained. `add`, `subtract`, `interpolate` and `polar` build new points instead.
 */
import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { ObjectPool } from '../utils/pools/ObjectPool';
import { cutToTwentieths } from './validate';
import { Vector3D } from './Vector3D';

export class Point {
  static {
    as3(this, 'flash.geom::Point', { meta: [native('PointObject', 'PointClass', { gc: 'exact' })] });
  }
  /** @internal */
  static readonly __pool = new ObjectPool<Point>(() => new Point());

  x: number;
  y: number;

  constructor(x: number = 0, y: number = 0) {
    this.x = +x;
    this.y = +y;
  }

  /** Distance from (0, 0). */
  get length(): number {
    return Math.sqrt(this.x * this.x + this.y * this.y);
  }

  clone(): Point {
    return new Point(this.x, this.y);
  }

  offset(dx: number, dy: number): void {
    this.__offset(+dx, +dy);
  }

  /**
   * Null gets through `strict` and simply compares as unequal.
   */
  equals(point: Point | null): boolean {
    return this.__equals(strict(point, Point));
  }

  subtract(point: Point): Point {
    const p = strict(point, Point)!;
    return new Point(this.x - p.x, this.y - p.y);
  }

  add(point: Point): Point {
    const p = strict(point, Point)!;
    return new Point(this.x + p.x, this.y + p.y);
  }

  /** Gives the point a new distance from (0, 0), in the same direction. */
  normalize(thickness: number): void {
    // At the origin the length is 0, and scaling by a division through it would turn both
    // coordinates into NaN. Elsewhere (3, 4) with thickness 10 has length 5, so factor 2 gives (6,
    // 8).
    if (this.x === 0 && this.y === 0) return;
    const factor = thickness / this.length;
    this.x *= factor;
    this.y *= factor;
  }

  toString(): string {
    return `(x=${this.x}, y=${this.y})`;
  }

  copyFrom(point: Point): void {
    this.__copyFrom(strict(point, Point)!);
  }

  setTo(x: number, y: number): void {
    this.__setTo(+x, +y);
  }

  /** The point between the two: `f` = 1 gives the first, 0 the second. */
  static interpolate(point1: Point, point2: Point, f: number): Point {
    const p = strict(point1, Point)!;
    const q = strict(point2, Point)!;
    // From (0, 0) to (4, 8) with `f` = 0.25 the second point weighs 0.75, which gives (3, 6). `f`
    // isn't clamped, so values outside 0 to 1 lie beyond the ends.
    return new Point(p.x * f + q.x * (1 - f), p.y * f + q.y * (1 - f));
  }

  static distance(point1: Point, point2: Point): number {
    const p = strict(point1, Point)!;
    const q = strict(point2, Point)!;
    const dx = q.x - p.x;
    const dy = q.y - p.y;
    // Points on a common vertical or horizontal line need no squares, so the difference comes out
    // without their rounding or overflow.
    if (dx === 0) return Math.abs(dy);
    if (dy === 0) return Math.abs(dx);
    return Math.sqrt(dx * dx + dy * dy);
  }

  static polar(length: number, angle: number): Point {
    // The angle is in radians. A quarter turn leaves a tiny x instead of 0, as `Math.cos(Math.PI /
    // 2)` isn't exactly 0.
    return new Point(length * Math.cos(angle), length * Math.sin(angle));
  }

  /** @internal */
  __setTo(x: number, y: number): this {
    this.x = x;
    this.y = y;
    return this;
  }

  /** @internal */
  __equals(p: Point | null): boolean {
    // A NaN coordinate makes a point unequal even to itself.
    return p !== null && this.x === p.x && this.y === p.y;
  }

  /** @internal */
  __copyFrom(p: Point): this {
    return this.__setTo(p.x, p.y);
  }

  /** @internal */
  __offset(dx: number, dy: number): this {
    this.x += dx;
    this.y += dy;
    return this;
  }

  /** @internal */
  __toVector3D(): Vector3D {
    return new Vector3D(this.x, this.y);
  }

  /** @internal Cuts both to the unit of movies; what is no finite number becomes 0. */
  __validate(): this {
    return this.__setTo(cutToTwentieths(this.x), cutToTwentieths(this.y));
  }

  /** @internal */
  __identity(): this {
    return this.__setTo(0, 0);
  }
}
