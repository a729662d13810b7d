import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { ObjectPool } from '../utils/pools/ObjectPool';
import { Point } from './Point';
import type { Rectangle } from './Rectangle';
import { cutToTwentieths, finite } from './validate';
import { Vector3D } from './Vector3D';

/** Side of the square that gradients are defined on: 32768 twentieths of a pixel. */
const GRADIENT_SIDE = 1638.4;

/**
 * Maps (x, y) to (a·x + c·y + tx, b·x + d·y + ty).
 *
 * The operations with `__` are for the runtime: they take checked arguments, work in place, return the receiver and
 * allocate nothing.
 */
export class Matrix {
  static {
    as3(this, 'flash.geom::Matrix', { meta: [native('MatrixObject', 'MatrixClass', { gc: 'exact' })] });
  }
  /** @internal */
  static readonly __pool = new ObjectPool<Matrix>(() => new Matrix());

  a: number;
  b: number;
  c: number;
  d: number;
  tx: number;
  ty: number;

  constructor(a: number = 1, b: number = 0, c: number = 0, d: number = 1, tx: number = 0, ty: number = 0) {
    this.a = +a;
    this.b = +b;
    this.c = +c;
    this.d = +d;
    this.tx = +tx;
    this.ty = +ty;
  }

  clone(): Matrix {
    return new Matrix(this.a, this.b, this.c, this.d, this.tx, this.ty);
  }

  /** Appends a transform: points pass through this matrix first, then through `m`. */
  concat(m: Matrix): void {
    this.__concat(strict(m, Matrix)!);
  }

  /** A singular matrix becomes the identity; one without skew is inverted axis by axis, whatever its scales. */
  invert(): void {
    const { a, b, c, d, tx, ty } = this;
    // "0 -" in place of a sign keeps negative zeros out.
    if (b === 0 && c === 0) {
      this.a = 1 / a;
      this.d = 1 / d;
      this.tx = 0 - tx * this.a;
      this.ty = 0 - ty * this.d;
      return;
    }
    const det = a * d - b * c;
    if (det === 0) {
      this.__identity();
      return;
    }
    const k = 1 / det;
    this.a = d * k;
    this.b = 0 - b * k;
    this.c = 0 - c * k;
    this.d = a * k;
    this.tx = 0 - (this.a * tx + this.c * ty);
    this.ty = 0 - (this.b * tx + this.d * ty);
  }

  identity(): void {
    this.__identity();
  }

  /** Rotates, then scales, then moves. */
  createBox(scaleX: number, scaleY: number, rotation: number = 0, tx: number = 0, ty: number = 0): void {
    const cos = Math.cos(rotation);
    const sin = Math.sin(rotation);
    this.__setTo(cos * scaleX, sin * scaleY, 0 - sin * scaleX, cos * scaleY, +tx, +ty);
  }

  /** Lays the gradient square over the box of the given size whose corner is (tx, ty). */
  createGradientBox(width: number, height: number, rotation: number = 0, tx: number = 0, ty: number = 0): void {
    this.createBox(width / GRADIENT_SIDE, height / GRADIENT_SIDE, rotation, +tx + width / 2, +ty + height / 2);
  }

  rotate(angle: number): void {
    this.__rotate(+angle);
  }

  translate(dx: number, dy: number): void {
    this.__translate(+dx, +dy);
  }

  scale(sx: number, sy: number): void {
    this.__scale(+sx, +sy);
  }

  /** The image of a distance: the translation is left out. */
  deltaTransformPoint(point: Point): Point {
    const { x, y } = strict(point, Point)!;
    return new Point(this.a * x + this.c * y, this.b * x + this.d * y);
  }

  transformPoint(point: Point): Point {
    const { x, y } = strict(point, Point)!;
    return new Point(this.a * x + this.c * y + this.tx, this.b * x + this.d * y + this.ty);
  }

  toString(): string {
    return `(a=${this.a}, b=${this.b}, c=${this.c}, d=${this.d}, tx=${this.tx}, ty=${this.ty})`;
  }

  copyFrom(m: Matrix): void {
    this.__copyFrom(strict(m, Matrix)!);
  }

  setTo(a: number, b: number, c: number, d: number, tx: number, ty: number): void {
    this.__setTo(+a, +b, +c, +d, +tx, +ty);
  }

  copyRowTo(row: uint, vector: Vector3D): void {
    const v = strict(vector, Vector3D)!;
    const index = row >>> 0;
    if (index === 1) v.setTo(this.b, this.d, this.ty);
    else if (index === 2 || index === 3) v.setTo(0, 0, 1);
    else v.setTo(this.a, this.c, this.tx);
  }

  copyColumnTo(column: uint, vector: Vector3D): void {
    const v = strict(vector, Vector3D)!;
    const index = column >>> 0;
    if (index === 1) v.setTo(this.c, this.d, 0);
    else if (index === 2 || index === 3) v.setTo(this.tx, this.ty, 1);
    else v.setTo(this.a, this.b, 0);
  }

  copyRowFrom(row: uint, vector: Vector3D): void {
    const { x, y, z } = strict(vector, Vector3D)!;
    const index = row >>> 0;
    if (index === 2) return; // always (0, 0, 1)
    if (index === 1) {
      this.b = x;
      this.d = y;
      this.ty = z;
    } else {
      this.a = x;
      this.c = y;
      this.tx = z;
    }
  }

  copyColumnFrom(column: uint, vector: Vector3D): void {
    const { x, y } = strict(vector, Vector3D)!;
    const index = column >>> 0;
    if (index === 1) {
      this.c = x;
      this.d = y;
    } else if (index === 2 || index === 3) {
      this.tx = x;
      this.ty = y;
    } else {
      this.a = x;
      this.b = y;
    }
  }

  /** @internal */
  __setTo(a: number, b: number, c: number, d: number, tx: number, ty: number): this {
    this.a = a;
    this.b = b;
    this.c = c;
    this.d = d;
    this.tx = tx;
    this.ty = ty;
    return this;
  }

  /** @internal */
  __identity(): this {
    return this.__setTo(1, 0, 0, 1, 0, 0);
  }

  /** @internal */
  __copyFrom(m: Matrix, withTranslation: boolean | number = 1): this {
    this.a = m.a;
    this.b = m.b;
    this.c = m.c;
    this.d = m.d;
    this.tx = withTranslation ? m.tx : 0;
    this.ty = withTranslation ? m.ty : 0;
    return this;
  }

  /** @internal */
  __concat(m: Matrix): this {
    const { a, b, c, d, tx, ty } = this;
    // All of m is read before anything is written: it may be the receiver.
    const { a: ma, b: mb, c: mc, d: md, tx: mtx, ty: mty } = m;
    this.a = a * ma + b * mc;
    this.b = a * mb + b * md;
    this.c = c * ma + d * mc;
    this.d = c * mb + d * md;
    this.tx = tx * ma + ty * mc + mtx;
    this.ty = tx * mb + ty * md + mty;
    return this;
  }

  /** @internal */
  __translate(dx: number, dy: number): this {
    this.tx += dx;
    this.ty += dy;
    return this;
  }

  /** @internal Moves in the space that the matrix maps from, before everything else. */
  __translateTransformed(x: number, y: number): this {
    this.tx += this.a * x + this.c * y;
    this.ty += this.b * x + this.d * y;
    return this;
  }

  /** @internal */
  __scale(sx: number, sy: number): this {
    this.a *= sx;
    this.b *= sy;
    this.c *= sx;
    this.d *= sy;
    this.tx *= sx;
    this.ty *= sy;
    return this;
  }

  /** @internal */
  __rotate(angle: number): this {
    const { a, b, c, d, tx, ty } = this;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    this.a = cos * a - sin * b;
    this.b = sin * a + cos * b;
    this.c = cos * c - sin * d;
    this.d = sin * c + cos * d;
    this.tx = cos * tx - sin * ty;
    this.ty = sin * tx + cos * ty;
    return this;
  }

  /** @internal */
  __transformPointInPlace(p: Point): Point {
    const { x, y } = p;
    p.x = this.a * x + this.c * y + this.tx;
    p.y = this.b * x + this.d * y + this.ty;
    return p;
  }

  /** @internal */
  __deltaTransformPointInPlace(p: Point): Point {
    return p.__setTo(this.a * p.x + this.c * p.y, this.b * p.x + this.d * p.y);
  }

  /** @internal */
  __transformInversePointInPlace(p: Point): Point {
    return p.__setTo(this.__transformInverseX(p.x, p.y), this.__transformInverseY(p.x, p.y));
  }

  /** @internal The x of the point that the matrix maps to (x, y); for hit tests, which then need no point object. */
  __transformInverseX(x: number, y: number): number {
    const det = this.a * this.d - this.b * this.c;
    if (det === 0) return -this.tx;
    return (1 / det) * (this.c * (this.ty - y) + this.d * (x - this.tx));
  }

  /** @internal */
  __transformInverseY(x: number, y: number): number {
    const det = this.a * this.d - this.b * this.c;
    if (det === 0) return -this.ty;
    return (1 / det) * (this.a * (y - this.ty) + this.b * (this.tx - x));
  }

  /** @internal The rectangle becomes the box around its four mapped corners. */
  __transformRectangleInPlace(r: Rectangle): Rectangle {
    r.__transform(r, this);
    return r;
  }

  /** @internal */
  __getAbsoluteScaleX(): number {
    const { a, b } = this;
    return b === 0 ? Math.abs(a) : Math.sqrt(a * a + b * b);
  }

  /** @internal */
  __getAbsoluteScaleY(): number {
    const { c, d } = this;
    return c === 0 ? Math.abs(d) : Math.sqrt(c * c + d * d);
  }

  /** @internal True for anything that turns an axis, so for most rotations too. */
  __hasSkew(): boolean {
    return Math.abs(this.b) >= 0.00025 || Math.abs(this.c) >= 0.00025;
  }

  /** @internal Translations that movies cannot tell apart count as equal. */
  __equals(m: Matrix, withTranslation: boolean = true): boolean {
    if (m === this) return true;
    if (this.a !== m.a || this.b !== m.b || this.c !== m.c || this.d !== m.d) return false;
    return (
      !withTranslation ||
      (cutToTwentieths(this.tx) === cutToTwentieths(m.tx) && cutToTwentieths(this.ty) === cutToTwentieths(m.ty))
    );
  }

  /** @internal */
  __isIdentical(): boolean {
    return this.a === 1 && this.b === 0 && this.c === 0 && this.d === 1 && this.tx === 0 && this.ty === 0;
  }

  /** @internal Makes a matrix from outside fit for drawing. */
  __validate(): this {
    this.a = finite(this.a);
    this.b = finite(this.b);
    this.c = finite(this.c);
    this.d = finite(this.d);
    this.tx = cutToTwentieths(this.tx);
    this.ty = cutToTwentieths(this.ty);
    return this;
  }
}
