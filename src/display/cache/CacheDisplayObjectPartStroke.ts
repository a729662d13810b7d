/*
 * Holds one line's thickness, colour, end points and round ends until draw passes them to the
 * WebGL context under the object's world transform. The two points are borrowed from the shared
 * pool when the part is created and go back in dispose, so the part must not be drawn or changed
 * after that.
 */
import type { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { DisplayObject } from '../DisplayObject';
import { CacheDisplayObjectPart } from './CacheDisplayObjectPart';

/** A straight line in the object's own space. It is never hit. */
export class CacheDisplayObjectPartStroke extends CacheDisplayObjectPart {
  static {
    as3(this, 'flash.__native.display::CacheDisplayObjectPartStroke');
  }

  thickness: number = 0;
  color: uint = 0;
  readonly point1: Point = Point.__pool.get().__identity();
  readonly point2: Point = Point.__pool.get().__identity();
  /** Round ends. */
  circle1: boolean = false;
  circle2: boolean = false;

  setThickness(thickness: number): void {
    this.thickness = thickness;
  }

  setColor(color: uint): void {
    this.color = color;
  }

  /**
   * Copies the coordinates into the part's own pooled point, so the caller's point is not held.
   */
  setPoint1(point: Point): void {
    this.point1.__copyFrom(point);
  }

  setPoint2(point: Point): void {
    this.point2.__copyFrom(point);
  }

  setCircle1(isRound: boolean): void {
    this.circle1 = isRound;
  }

  setCircle2(isRound: boolean): void {
    this.circle2 = isRound;
  }

  override draw(
    object: DisplayObject,
    ctx: WebGLContext2D,
    worldTransform: Matrix,
    animated: boolean,
    isChanged: boolean,
  ): void {
    const { point1, point2 } = this;
    // The end points go to drawLine in the object's own space, so the context needs the world
    // transform first.
    ctx.getTransform().__copyFrom(worldTransform);
    ctx.drawLine(point1.x, point1.y, point2.x, point2.y, this.thickness, this.color, this.circle1, this.circle2);
  }

  override dispose(collected: BitmapData[] | null): void {
    super.dispose(collected);
    // From here on the pool may hand these points to somebody else.
    Point.__pool.release(this.point1);
    Point.__pool.release(this.point2);
  }
}
