/*
 * Keeps a field of view and a projection centre, and derives a focal length and a projection
 * matrix from them. The focal length isn't stored: its accessors convert to and from the angle
 * through the horizontal centre, so moving that centre changes the length while the angle stays.
 * Construction takes its starting values from `__identity`.
 */
import { as3 } from '../../kernel/class';
import { current } from '../../kernel/current';
import { Error, TypeError } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { Matrix3D } from './Matrix3D';
import { Point } from './Point';

/** The size that a stage has unless something else is asked for. */
const DEFAULT_STAGE = { stageWidth: 500, stageHeight: 375 };

export class PerspectiveProjection {
  static {
    as3(this, 'flash.geom::PerspectiveProjection', {
      meta: [native('PerspectiveProjectionObject', 'PerspectiveProjectionClass'), version('10')],
    });
  }
  /** @internal */
  static readonly DEFAULT_FOV: number = 55;

  /** @internal In degrees. */
  __fieldOfView!: number;
  /** @internal */
  __centerX!: number;
  /** @internal */
  __centerY!: number;

  /** Looks at the middle of the stage. */
  constructor() {
    this.__identity();
  }

  get fieldOfView(): number {
    return this.__fieldOfView;
  }
  set fieldOfView(value: number) {
    this.__fieldOfView = +value;
  }

  /** Distance of the eye, in pixels. Field of view and centre decide it. */
  get focalLength(): number {
    // Half the angle in radians is degrees · π / 360; with centre x 250 and 55 degrees this gives
    // about 480.2.
    return this.__centerX / Math.tan((this.__fieldOfView * Math.PI) / 360);
  }
  set focalLength(value: number) {
    // Solves the getter's formula for the angle: a length equal to centre x gives atan(1), so 90
    // degrees.
    this.__fieldOfView = (Math.atan(this.__centerX / value) * 360) / Math.PI;
  }

  get projectionCenter(): Point {
    return new Point(this.__centerX, this.__centerY);
  }
  set projectionCenter(value: Point) {
    // Null throws before either coordinate is written.
    const point = strict(value, Point) ?? Error.throwError(TypeError, 2007, 'point');
    this.__centerX = point.x;
    this.__centerY = point.y;
  }

  toMatrix3D(): Matrix3D {
    const matrix = new Matrix3D();
    const { focalLength } = this;
    matrix.rawData[0] = focalLength;
    matrix.rawData[5] = focalLength;
    // With 1 here and 0 at 15, a transformed point gets its own z as w, so dividing by w shrinks
    // distant points.
    matrix.rawData[11] = 1;
    matrix.rawData[15] = 0;
    return matrix;
  }

  toString(): string {
    return '[object PerspectiveProjection]';
  }

  /** @internal */
  __identity(): this {
    const { stageWidth, stageHeight } = current.stage ?? DEFAULT_STAGE;
    this.__fieldOfView = PerspectiveProjection.DEFAULT_FOV;
    this.__centerX = stageWidth / 2;
    this.__centerY = stageHeight / 2;
    return this;
  }

  /** @internal */
  __copyFrom(p: PerspectiveProjection): this {
    this.__fieldOfView = p.__fieldOfView;
    this.__centerX = p.__centerX;
    this.__centerY = p.__centerY;
    return this;
  }
}
