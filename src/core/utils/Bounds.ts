import { as3 } from '../../kernel/class';
import type { Rectangle } from '../geom/Rectangle';

/** In all four fields: the box has received no point yet. */
const NOTHING = 0x8000000;

/** A box that grows with the points it is given. Its lower edges belong to it, its upper ones don't. */
export class Bounds {
  static {
    as3(this, 'flash.__native.utils::Bounds');
  }

  xMin: number;
  yMin: number;
  xMax: number;
  yMax: number;

  constructor(xMin: number = NOTHING, yMin: number = NOTHING, xMax: number = NOTHING, yMax: number = NOTHING) {
    this.xMin = xMin;
    this.yMin = yMin;
    this.xMax = xMax;
    this.yMax = yMax;
  }

  get width(): number {
    return this.xMax - this.xMin;
  }
  set width(value: number) {
    this.xMax = this.xMin + value;
  }

  get height(): number {
    return this.yMax - this.yMin;
  }
  set height(value: number) {
    this.yMax = this.yMin + value;
  }

  copyFrom(other: Bounds): void {
    this.__copyFrom(other);
  }

  copyFromRect(rect: Rectangle): void {
    this.__setTo(rect.x, rect.y, rect.x + rect.width, rect.y + rect.height);
  }

  setEmpty(): void {
    this.__setTo(0, 0, 0, 0);
  }

  setToSentinels(): void {
    this.__setTo(NOTHING, NOTHING, NOTHING, NOTHING);
  }

  isEmpty(): boolean {
    return this.xMax <= this.xMin || this.yMax <= this.yMin;
  }

  /** A box with swapped edges holds the same points. */
  contains(x: number, y: number): boolean {
    return x < this.xMin !== x < this.xMax && y < this.yMin !== y < this.yMax;
  }

  /** Looks only at two corners of the other box: boxes that cross without a corner inside are missed. */
  intersects(other: Bounds): boolean {
    return this.contains(other.xMin, other.yMin) || this.contains(other.xMax, other.yMax);
  }

  extendByX(x: number): void {
    const first = this.xMin === NOTHING;
    this.xMin = first ? x : Math.min(this.xMin, x);
    this.xMax = first ? x : Math.max(this.xMax, x);
  }

  extendByY(y: number): void {
    const first = this.yMin === NOTHING;
    this.yMin = first ? y : Math.min(this.yMin, y);
    this.yMax = first ? y : Math.max(this.yMax, y);
  }

  extendByPoint(x: number, y: number): void {
    this.extendByX(x);
    this.extendByY(y);
  }

  unionInPlace(other: Bounds | null): void {
    if (other === null || other.isEmpty()) return;
    this.extendByPoint(other.xMin, other.yMin);
    this.extendByPoint(other.xMax, other.yMax);
  }

  /** Width of the box that holds this one after a rotation, in radians. */
  getBaseWidth(angle: number): number {
    return Math.abs(Math.cos(angle)) * this.width + Math.abs(Math.sin(angle)) * this.height;
  }

  getBaseHeight(angle: number): number {
    return Math.abs(Math.sin(angle)) * this.width + Math.abs(Math.cos(angle)) * this.height;
  }

  clone(): Bounds {
    return new Bounds(this.xMin, this.yMin, this.xMax, this.yMax);
  }

  toString(): string {
    return `{ xMin: ${this.xMin}, yMin: ${this.yMin}, xMax: ${this.xMax}, yMax: ${this.yMax} }`;
  }

  /** @internal */
  __isSentinels(): boolean {
    return this.xMin === NOTHING && this.yMin === NOTHING && this.xMax === NOTHING && this.yMax === NOTHING;
  }

  /** @internal */
  __setTo(xMin: number, yMin: number, xMax: number, yMax: number): this {
    this.xMin = xMin;
    this.yMin = yMin;
    this.xMax = xMax;
    this.yMax = yMax;
    return this;
  }

  /** @internal */
  __copyFrom(other: Bounds): this {
    return this.__setTo(other.xMin, other.yMin, other.xMax, other.yMax);
  }
}
