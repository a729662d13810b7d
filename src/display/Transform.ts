import { ColorTransform } from '../core/geom/ColorTransform';
import { Matrix } from '../core/geom/Matrix';
import { Matrix3D } from '../core/geom/Matrix3D';
import { PerspectiveProjection } from '../core/geom/PerspectiveProjection';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { Error, TypeError } from '../kernel/errors';
import { native } from '../kernel/metaTags';
import { strict } from '../kernel/types';
import type { DisplayObject } from './DisplayObject';
import {
  DIRTY_CONTENT,
  DIRTY_MATRIX_ANIM,
  DIRTY_REDRAW,
  DIRTY_TRANSFORM,
  EDITED_COLOR,
  EDITED_MATRIX,
} from './internal/bits';
import type { Place } from './internal/Place';

/** An object whose alpha is not above this is not drawn. */
export const VISIBLE_ALPHA = 0.01;

/** What code sets, made fit for drawing. */
const given = new Matrix();

/**
 * Where a display object stands and how it is coloured. The properties hand out copies and tell the display tree of each
 * change; the runtime works on the fields and does its own telling.
 */
export class Transform {
  static {
    as3(this, 'flash.geom::Transform', { meta: [native('TransformObject', 'TransformClass', { gc: 'exact' })] });
  }

  /** @internal Where the object is, which keeps `_matrix` up to date. */
  _place: Place | null;
  private readonly own: Matrix;
  /** @internal The object's own matrix while it is drawn into a bitmap, when `_matrix` is borrowed for the drawing. */
  _matrixOrig: Matrix | null;
  /** @internal Never replaced. */
  readonly _colorTransform: ColorTransform;
  /** @internal */
  _concatenatedColorTransform: ColorTransform | null;
  /** @internal */
  readonly _displayObject: DisplayObject;
  /** @internal 1 after `matrix` was set to null: it then reads null, and the object stays where it is. */
  _nullMatrix: int;
  /** @internal */
  _perspective: PerspectiveProjection | null;
  /** @internal Kept when the object goes back to 2D. */
  _matrix3D: Matrix3D | null;
  /** @internal 1 while a 3D matrix is set. Drawing stays 2D. */
  _hasMatrix3D: int;
  /** @internal The display object's 3D properties, null unless set. */
  _z: number | null;
  /** @internal */
  _scaleZ: number | null;
  /** @internal */
  _rotationX: number | null;
  /** @internal */
  _rotationY: number | null;
  /** @internal */
  _rotationZ: number | null;

  constructor(displayObject: DisplayObject) {
    if (!displayObject) Error.throwError(TypeError, 2007, 'displayObject');
    this._place = null;
    this.own = new Matrix();
    this._matrixOrig = null;
    this._colorTransform = new ColorTransform();
    this._concatenatedColorTransform = null;
    this._displayObject = displayObject;
    this._nullMatrix = 0;
    this._perspective = null;
    this._matrix3D = null;
    this._hasMatrix3D = 0;
    this._z = null;
    this._scaleZ = null;
    this._rotationX = null;
    this._rotationY = null;
    this._rotationZ = null;
  }

  /** @internal Always the same one: changes are copied into it. */
  get _matrix(): Matrix {
    return this._place === null ? this.own : this._place.local;
  }

  get matrix(): Matrix | null {
    return this._nullMatrix ? null : this._matrix.clone();
  }
  set matrix(value: Matrix | null) {
    const m = strict(value, Matrix);
    if (m === null) {
      this._nullMatrix = 1;
      return;
    }
    const dirty = this.__setMatrix(given.__copyFrom(m).__validate(), 0);
    this._displayObject.__internal.__edited |= EDITED_MATRIX;
    this._displayObject.__place.replaced(dirty);
    this._nullMatrix = 0;
  }

  get colorTransform(): ColorTransform {
    return new ColorTransform().__copyFrom(this._colorTransform);
  }
  set colorTransform(value: ColorTransform) {
    const ct = strict(value, ColorTransform) ?? Error.throwError(TypeError, 2007, 'colorTransform');
    const dirty = this.__setColors(ct);
    if (!dirty) return;
    this._displayObject.__internal.__edited |= EDITED_COLOR;
    this._displayObject.__setDirty(dirty);
  }

  /** @internal Moves the object and answers the DIRTY_ bits that follow. `flags` are those of `__applyTransform`. */
  __setMatrix(matrix: Matrix, flags: int): int {
    const onlyMoved = this._matrix.__equals(matrix, false);
    this._matrix.__copyFrom(matrix);
    this._displayObject.__internal.__applyTransform(flags);
    return DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM | (onlyMoved ? 0 : DIRTY_CONTENT);
  }

  /** @internal Tints the object and answers the DIRTY_ bits that follow. */
  __setColors(colors: ColorTransform): int {
    const own = this._colorTransform;
    if (own.__equals(colors)) return 0;
    const wasVisible = own.alphaMultiplier > VISIBLE_ALPHA;
    own.__copyFrom(colors);
    if (wasVisible !== own.alphaMultiplier > VISIBLE_ALPHA) this._displayObject.__internal.__setDisableDraw();
    return DIRTY_REDRAW;
  }

  /** The way from the object to the stage. */
  get concatenatedMatrix(): Matrix | null {
    return this._nullMatrix ? null : this._displayObject.__internal.__getWorldTransform().clone();
  }

  /** The colours as they reach the stage. Each read refills the same object. */
  get concatenatedColorTransform(): ColorTransform {
    const result = (this._concatenatedColorTransform ??= new ColorTransform()).__copyFrom(this._colorTransform);
    const internal = this._displayObject.__internal;
    const parent = (internal.__renderParent ?? internal.__parent)?.__internal;
    if (parent) result.__concat(parent.transform.concatenatedColorTransform);
    return result;
  }

  /** Bounds on the stage; off stage, in the object's own space. */
  get pixelBounds(): Rectangle {
    return this._displayObject.getBounds(this._displayObject.stage);
  }

  get matrix3D(): Matrix3D | null {
    return this._hasMatrix3D ? this._matrix3D!.clone() : null;
  }
  set matrix3D(value: Matrix3D | null) {
    const m = strict(value, Matrix3D);
    if (m) this.__makeIt3D(m);
    // A `z` or `rotationX` that was set alone stays.
    else if (this._hasMatrix3D) this.__makeIt2D();
  }

  getRelativeMatrix3D(relativeTo: DisplayObject): Matrix3D | null {
    return this._hasMatrix3D ? new Matrix3D() : null;
  }

  /** The live object, not a copy. Null resets it. */
  get perspectiveProjection(): PerspectiveProjection {
    return (this._perspective ??= new PerspectiveProjection());
  }
  set perspectiveProjection(value: PerspectiveProjection | null) {
    const projection = strict(value, PerspectiveProjection);
    if (projection) this.perspectiveProjection.__copyFrom(projection);
    else this.perspectiveProjection.__identity();
  }

  /** @internal */
  __makeIt3D(m: Matrix3D | null): void {
    this._matrix3D ??= new Matrix3D();
    if (m) this._matrix3D.copyFrom(m);
    this._hasMatrix3D = 1;
  }

  /** @internal */
  __makeIt2D(): void {
    this._hasMatrix3D = 0;
    this._z = null;
    this._scaleZ = null;
    this._rotationX = null;
    this._rotationY = null;
    this._rotationZ = null;
  }
}
