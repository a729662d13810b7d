import type { Rectangle } from '../../core/geom/Rectangle';
import type { DisplayObjectInternal } from '../internal/DisplayObjectInternal';

/** The object whose nine-slice grid applies to a drawing: the one that draws, or the one above it. */
export function gridOwnerOf(object: DisplayObjectInternal): DisplayObjectInternal | null {
  if (object._scale9Grid) return object;
  const above = (object.__parent ?? object.__renderParent)?.__internal;
  return above?._scale9Grid ? above : null;
}

/**
 * The same, but only while slices fit into the owner. They don't when it is turned or skewed, nor when it is flat, which only pictures show
 * that are taken of it in another size.
 */
export function activeGridOwnerOf(object: DisplayObjectInternal): DisplayObjectInternal | null {
  const owner = gridOwnerOf(object);
  if (!owner) return null;
  const { _matrixOrig, _matrix } = owner.transform;
  const matrix = _matrixOrig ?? _matrix;
  return matrix.__hasSkew() || matrix.a === 0 || matrix.d === 0 ? null : owner;
}

/** The grid itself. It's never changed: another grid is another object. */
export const gridOf = (object: DisplayObjectInternal): Rectangle | null => gridOwnerOf(object)?._scale9Grid ?? null;
