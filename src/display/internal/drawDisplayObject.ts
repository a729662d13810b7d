import { Matrix } from '../../core/geom/Matrix';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { DisplayObject } from '../DisplayObject';
import { DisplayObjectContainer } from '../DisplayObjectContainer';
import { DIRTY_REDRAW } from './bits';
import { DisplayObjectInternal } from './DisplayObjectInternal';
import { wakeWhatMoved } from './moving';

/** Stands above objects that are drawn without their own parents. */
let root: DisplayObject | undefined;

/**
 * Draws a display object on the context's target, placed by `matrix` in place of its own. `detach` takes it out of its
 * parents and from under its masking layer meanwhile. False when nothing is to be drawn.
 */
export function drawDisplayObject(
  ctx: WebGLContext2D,
  object: DisplayObject,
  matrix: Matrix | null,
  detach: boolean,
): boolean {
  const internal = object.__internal;
  if (detach && internal.__isMaskingLayer() && !(object instanceof DisplayObjectContainer)) return false;
  const { transform, __place, __parent, __parentInternal, __stageParent, __renderParent, __mask } = internal;
  const own = Matrix.__pool.get().__copyFrom(transform._matrix);
  // Set already when the object is drawn into its own cache in the middle of such a drawing.
  const { _matrixOrig } = transform;
  const { original } = __place;
  __place.original = transform._matrixOrig ??= own;
  const scope = DisplayObjectInternal.__setPublicScope(0);
  // What the stage shows says nothing about what is seen here.
  const { contextScopeEnabled } = ctx;
  ctx.contextScopeEnabled = false;
  let isChanged = false;
  try {
    if (detach) {
      internal.__parent = internal.__parentInternal = internal.__stageParent = null;
      if (__mask?.__internal.__isMaskingLayer()) internal.__mask = null;
    }
    if (matrix) transform._matrix.__copyFrom(matrix).__validate();
    else transform._matrix.__identity();
    internal.__renderParent = root ??= new DisplayObject();
    internal.__setWorldTransformInvalid();
    internal.__mask?.__internal.__predraw__mask(ctx, 0);
    // Within a first pass it would undo what that has found out.
    if (scope) wakeWhatMoved();
    internal.__noticeMove();
    isChanged = internal.__predraw(ctx, 0, 0);
    object.__updateContextTransformation(ctx);
    internal.__draw(ctx, false);
    internal.__setDirty0();
  } finally {
    internal.__parent = __parent;
    internal.__parentInternal = __parentInternal;
    internal.__stageParent = __stageParent;
    internal.__renderParent = __renderParent;
    internal.__mask = __mask;
    transform._matrix.__copyFrom(own);
    transform._matrixOrig = _matrixOrig;
    __place.original = original;
    internal.__setWorldTransformInvalid();
    Matrix.__pool.release(own);
    ctx.contextScopeEnabled = contextScopeEnabled;
    DisplayObjectInternal.__setPublicScope(scope);
    // The stage hasn't drawn the change yet that was taken note of here.
    if (detach && isChanged) internal.__setDirty(DIRTY_REDRAW);
  }
  return true;
}
