/*
 * Does arithmetic on x, y and z, while `w` stays out of lengths, products, sums and scaling.
 * Methods without a result vector change the receiver, whereas `add`, `subtract`, `crossProduct`
 * and `clone` return a new one. For a projection, a matrix first fills `w`, then `project` divides
 * by it. Arguments of this class pass through `strict` before their fields are read.
 */
import { as3 } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { Point } from './Point';

/** A point or direction in space. `w` is carried along: an angle, or the divisor of a projected point. */
export class Vector3D {
  static {
    as3(this, 'flash.geom::Vector3D', { meta: [native('Vector3DObject', 'Vector3DClass'), version('10')] });
  }
  /**
   * The three axes are shared instances with writable fields. Clone one before calling something
   * like `scaleBy` or `normalize` on it.
   */
  static readonly X_AXIS = new Vector3D(1, 0, 0);
  static readonly Y_AXIS = new Vector3D(0, 1, 0);
  static readonly Z_AXIS = new Vector3D(0, 0, 1);

  x: number;
  y: number;
  z: number;
  w: number;

  constructor(x: number = 0, y: number = 0, z: number = 0, w: number = 0) {
    this.x = +x;
    this.y = +y;
    this.z = +z;
    this.w = +w;
  }

  get length(): number {
    return Math.sqrt(this.lengthSquared);
  }

  get lengthSquared(): number {
    return this.x * this.x + this.y * this.y + this.z * this.z;
  }

  clone(): Vector3D {
    return new Vector3D(this.x, this.y, this.z, this.w);
  }

  dotProduct(a: Vector3D): number {
    const v = strict(a, Vector3D)!;
    return this.x * v.x + this.y * v.y + this.z * v.z;
  }

  crossProduct(a: Vector3D): Vector3D {
    const v = strict(a, Vector3D)!;
    // The order counts: x axis times y axis gives (0, 0, 1), the reverse gives (0, 0, -1). The
    // result carries `w` = 1, unlike sums and differences, which get 0.
    return new Vector3D(this.y * v.z - this.z * v.y, this.z * v.x - this.x * v.z, this.x * v.y - this.y * v.x, 1);
  }

  /** Makes the length 1 and returns what it was. A vector without length stays. */
  normalize(): number {
    // The getter computes anew on each read, so the length must be taken before the first division
    // changes x. (3, 0, 4) returns 5 and becomes (0.6, 0, 0.8).
    const { length } = this;
    if (length !== 0) {
      this.x /= length;
      this.y /= length;
      this.z /= length;
    }
    return length;
  }

  scaleBy(s: number): void {
    this.x *= s;
    this.y *= s;
    this.z *= s;
  }

  incrementBy(a: Vector3D): void {
    const v = strict(a, Vector3D)!;
    this.x += v.x;
    this.y += v.y;
    this.z += v.z;
  }

  decrementBy(a: Vector3D): void {
    const v = strict(a, Vector3D)!;
    this.x -= v.x;
    this.y -= v.y;
    this.z -= v.z;
  }

  add(a: Vector3D): Vector3D {
    const v = strict(a, Vector3D)!;
    // Neither `w` is added; the new vector has the default 0.
    return new Vector3D(this.x + v.x, this.y + v.y, this.z + v.z);
  }

  subtract(a: Vector3D): Vector3D {
    const v = strict(a, Vector3D)!;
    return new Vector3D(this.x - v.x, this.y - v.y, this.z - v.z);
  }

  negate(): void {
    this.scaleBy(-1);
  }

  equals(toCompare: Vector3D, allFour: boolean = false): boolean {
    const v = strict(toCompare, Vector3D)!;
    return this.x === v.x && this.y === v.y && this.z === v.z && (!allFour || this.w === v.w);
  }

  nearEquals(toCompare: Vector3D, tolerance: number, allFour: boolean = false): boolean {
    const v = strict(toCompare, Vector3D)!;
    // The comparison is strict, so a difference equal to the tolerance is too much, and tolerance
    // 0 matches nothing.
    return (
      Math.abs(this.x - v.x) < tolerance &&
      Math.abs(this.y - v.y) < tolerance &&
      Math.abs(this.z - v.z) < tolerance &&
      (!allFour || Math.abs(this.w - v.w) < tolerance)
    );
  }

  /** Divides by `w`, the last step of a projection. */
  project(): void {
    // `w` keeps its value, so a second call would divide again. With `w` = 0 the results are
    // infinite or NaN.
    this.x /= this.w;
    this.y /= this.w;
    this.z /= this.w;
  }

  toString(): string {
    return `Vector3D(${this.x}, ${this.y}, ${this.z})`;
  }

  copyFrom(sourceVector3D: Vector3D): void {
    const { x, y, z } = strict(sourceVector3D, Vector3D)!;
    // The receiver keeps its own `w`, since `setTo` leaves that field alone.
    this.setTo(x, y, z);
  }

  setTo(x: number, y: number, z: number): void {
    this.x = +x;
    this.y = +y;
    this.z = +z;
  }

  /** @internal */
  __toPoint(): Point {
    // This module and the one of `Point` import each other. That works because each uses the
    // other's class only inside methods, not while loading.
    return new Point(this.x, this.y);
  }

  /** In radians. */
  static angleBetween(a: Vector3D, b: Vector3D): number {
    const v = strict(a, Vector3D)!;
    const w = strict(b, Vector3D)!;
    // A vector without length divides by 1 instead of 0. The dot product is then 0, and the angle
    // comes out as a quarter turn.
    return Math.acos(v.dotProduct(w) / (v.length || 1) / (w.length || 1));
  }

  static distance(pt1: Vector3D, pt2: Vector3D): number {
    // The second point is checked inside `subtract`.
    return strict(pt1, Vector3D)!.subtract(pt2).length;
  }
}
