import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { ObjectPool } from '../utils/pools/ObjectPool';
import type { Matrix } from './Matrix';
import { Point } from './Point';

/**
 * The left and top edges belong to a rectangle, the right and bottom ones don't. Without width or height it is empty.
 *
 * Where bounds are collected, the rectangle with four zeros stands for "nothing yet".
 */
export class Rectangle {
  static {
    as3(this, 'flash.geom::Rectangle', { meta: [native('RectangleObject', 'RectangleClass', { gc: 'exact' })] });
  }
  /** @internal */
  static readonly __pool = new ObjectPool<Rectangle>(() => new Rectangle());

  x: number;
  y: number;
  width: number;
  height: number;

  constructor(x: number = 0, y: number = 0, width: number = 0, height: number = 0) {
    this.x = +x;
    this.y = +y;
    this.width = +width;
    this.height = +height;
  }

  /** Each edge moves alone: the opposite one stays. */
  get left(): number {
    return this.x;
  }
  set left(value: number) {
    this.width += this.x - value;
    this.x = +value;
  }

  get top(): number {
    return this.y;
  }
  set top(value: number) {
    this.height += this.y - value;
    this.y = +value;
  }

  get right(): number {
    return this.x + this.width;
  }
  set right(value: number) {
    this.width = value - this.x;
  }

  get bottom(): number {
    return this.y + this.height;
  }
  set bottom(value: number) {
    this.height = value - this.y;
  }

  get topLeft(): Point {
    return new Point(this.x, this.y);
  }
  set topLeft(value: Point) {
    const { x, y } = strict(value, Point)!;
    this.left = x;
    this.top = y;
  }

  get bottomRight(): Point {
    return new Point(this.right, this.bottom);
  }
  set bottomRight(value: Point) {
    const { x, y } = strict(value, Point)!;
    this.right = x;
    this.bottom = y;
  }

  get size(): Point {
    return new Point(this.width, this.height);
  }
  set size(value: Point) {
    const { x, y } = strict(value, Point)!;
    this.width = x;
    this.height = y;
  }

  clone(): Rectangle {
    return new Rectangle(this.x, this.y, this.width, this.height);
  }

  isEmpty(): boolean {
    return this.width <= 0 || this.height <= 0;
  }

  setEmpty(): void {
    this.__identity();
  }

  inflate(dx: number, dy: number): void {
    this.__inflate(+dx, +dy);
  }

  inflatePoint(point: Point): void {
    const { x, y } = strict(point, Point)!;
    this.__inflate(x, y);
  }

  /** Grows each side by its own margin. */
  pad(top: number, right: number, bottom: number, left: number): void {
    this.__pad(+top, +right, +bottom, +left);
  }

  offset(dx: number, dy: number): void {
    this.__offset(+dx, +dy);
  }

  offsetPoint(point: Point): void {
    this.__offsetPoint(strict(point, Point)!);
  }

  contains(x: number, y: number): boolean {
    return this.__contains(+x, +y);
  }

  containsPoint(point: Point): boolean {
    return this.__containsPoint(strict(point, Point)!);
  }

  containsRect(rect: Rectangle): boolean {
    return this.__containsRect(strict(rect, Rectangle)!);
  }

  intersection(toIntersect: Rectangle): Rectangle {
    return this.clone().__intersectInPlace(strict(toIntersect, Rectangle)!);
  }

  intersects(toIntersect: Rectangle): boolean {
    return this.__intersects(strict(toIntersect, Rectangle)!);
  }

  union(toUnion: Rectangle): Rectangle {
    return this.clone().__unionInPlacePublic(strict(toUnion, Rectangle)!);
  }

  equals(toCompare: Rectangle): boolean {
    return this.__equals(strict(toCompare, Rectangle)!);
  }

  toString(): string {
    return `(x=${this.x}, y=${this.y}, w=${this.width}, h=${this.height})`;
  }

  copyFrom(source: Rectangle): void {
    this.__copyFrom(strict(source, Rectangle)!);
  }

  setTo(x: number, y: number, width: number, height: number): void {
    this.__setTo(+x, +y, +width, +height);
  }

  /** @internal */
  __setTo(x: number, y: number, width: number, height: number): this {
    this.x = x;
    this.y = y;
    this.width = width;
    this.height = height;
    return this;
  }

  /** @internal */
  __copyFrom(r: Rectangle): this {
    return this.__setTo(r.x, r.y, r.width, r.height);
  }

  /** @internal */
  __offset(dx: number, dy: number): this {
    this.x += dx;
    this.y += dy;
    return this;
  }

  /** @internal */
  __offsetPoint(p: Point): this {
    return this.__offset(p.x, p.y);
  }

  /** @internal Without a common part the result is the all-zero rectangle. */
  __intersectInPlace(r: Rectangle): this {
    if (!this.__intersects(r)) return this.__identity();
    const left = Math.max(this.x, r.x);
    const top = Math.max(this.y, r.y);
    const right = Math.min(this.x + this.width, r.x + r.width);
    const bottom = Math.min(this.y + this.height, r.y + r.height);
    return this.__setTo(left, top, right - left, bottom - top);
  }

  /** @internal Empty rectangles add nothing. */
  __unionInPlace(r: Rectangle): this {
    return r.isEmpty() ? this : this.__unionInPlacePublic(r);
  }

  /** @internal An empty rectangle gives way to the other one, be that empty too. */
  __unionInPlacePublic(r: Rectangle): this {
    if (this.isEmpty()) return this.__copyFrom(r);
    return r.isEmpty() ? this : this.__hold(r.x, r.y, r.width, r.height);
  }

  /** @internal */
  __inflate(dx: number, dy: number): this {
    return this.__append(-dx, -dy, 2 * dx, 2 * dy);
  }

  /** @internal Grows by the distances, then outward to whole pixels. */
  __inflateCeil(dx: number, dy: number): this {
    const left = Math.floor(this.x - dx);
    const top = Math.floor(this.y - dy);
    const right = Math.ceil(this.x + this.width + dx);
    const bottom = Math.ceil(this.y + this.height + dy);
    return this.__setTo(left, top, right - left, bottom - top);
  }

  /** @internal */
  __pad(top: number, right: number, bottom: number, left: number): this {
    return this.__append(-left, -top, left + right, top + bottom);
  }

  /** @internal */
  __intersects(r: Rectangle): boolean {
    return (
      !this.isEmpty() &&
      !r.isEmpty() &&
      this.x < r.x + r.width &&
      r.x < this.x + this.width &&
      this.y < r.y + r.height &&
      r.y < this.y + this.height
    );
  }

  /** @internal */
  __contains(x: number, y: number): boolean {
    return x >= this.x && y >= this.y && x < this.x + this.width && y < this.y + this.height;
  }

  /** @internal */
  __containsPoint(p: Point): boolean {
    return this.__contains(p.x, p.y);
  }

  /** @internal */
  __containsRect(r: Rectangle): boolean {
    return (
      !r.isEmpty() &&
      r.x >= this.x &&
      r.y >= this.y &&
      r.x + r.width <= this.x + this.width &&
      r.y + r.height <= this.y + this.height
    );
  }

  /** @internal */
  __equals(r: Rectangle): boolean {
    return this.x === r.x && this.y === r.y && this.width === r.width && this.height === r.height;
  }

  /** @internal */
  __equalsWithRange(r: Rectangle, range: number): boolean {
    return (
      Math.abs(this.x - r.x) <= range &&
      Math.abs(this.y - r.y) <= range &&
      Math.abs(this.width - r.width) <= range &&
      Math.abs(this.height - r.height) <= range
    );
  }

  /** @internal The box around this rectangle as placed by the matrix goes to `target`, which may be this rectangle. */
  __transform(target: Rectangle, m: Matrix): void {
    const { a, b, c, d } = m;
    const { x, y } = this;
    const right = x + this.width;
    const bottom = y + this.height;
    const minX = Math.min(a * x, a * right) + Math.min(c * y, c * bottom);
    const maxX = Math.max(a * x, a * right) + Math.max(c * y, c * bottom);
    const minY = Math.min(b * x, b * right) + Math.min(d * y, d * bottom);
    const maxY = Math.max(b * x, b * right) + Math.max(d * y, d * bottom);
    target.__setTo(minX + m.tx, minY + m.ty, maxX - minX, maxY - minY);
  }

  /** @internal Grows to hold the box too. The all-zero rectangle takes it as it is; a box without any extent adds nothing. */
  __expand(x: number, y: number, width: number, height: number): void {
    if (this.__isIdentical()) this.__setTo(x, y, width, height);
    else if (width !== 0 || height !== 0) this.__hold(x, y, width, height);
  }

  private __hold(x: number, y: number, width: number, height: number): this {
    const left = Math.min(this.x, x);
    const top = Math.min(this.y, y);
    const right = Math.max(this.x + this.width, x + width);
    const bottom = Math.max(this.y + this.height, y + height);
    return this.__setTo(left, top, right - left, bottom - top);
  }

  /** @internal What `__appendRect` must add to this rectangle to make it `r`. */
  __diffrence(r: Rectangle): this {
    return this.__setTo(r.x - this.x, r.y - this.y, r.width - this.width, r.height - this.height);
  }

  /** @internal */
  __append(dx: number, dy: number, dw: number, dh: number): this {
    return this.__setTo(this.x + dx, this.y + dy, this.width + dw, this.height + dh);
  }

  /** @internal Adds a rectangle of margins: x and y are the growth to the left and top, as negative numbers. */
  __appendRect(r: Rectangle): this {
    return this.__append(r.x, r.y, r.width, r.height);
  }

  /** @internal */
  __toTopLeft(): this {
    return this.__setTo(0, 0, this.width, this.height);
  }

  /** @internal Rounds to the unit of movies, so that computed bounds show no trace of the computing. */
  __validate(): this {
    return this.__setTo(
      roundToTwentieths(this.x),
      roundToTwentieths(this.y),
      roundToTwentieths(this.width),
      roundToTwentieths(this.height),
    );
  }

  /** @internal */
  __identity(): this {
    return this.__setTo(0, 0, 0, 0);
  }

  /** @internal */
  __isIdentical(): boolean {
    return this.x === 0 && this.y === 0 && this.width === 0 && this.height === 0;
  }
}

const roundToTwentieths = (value: number): number =>
  value > -Infinity && value < Infinity ? Math.round(value * 20) / 20 : 0;
