import type { DisplayObject } from '../DisplayObject';
import { DisplayObjectContainer } from '../DisplayObjectContainer';
import { DIRTY_CONTENT, DIRTY_REDRAW, DIRTY_TRANSFORM } from '../internal/bits';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { SimpleButton } from '../SimpleButton';

/**
 * Forgets what has been drawn of the objects and all below them, so that the next frame draws them afresh. The pictures of drawings
 * may stay: each serves for a range of sizes, in which no two look quite the same.
 */
export function forget(objects: DisplayObject[], keepsDrawings: boolean): void {
  // Symbols stay what their movie says.
  const scope = DisplayObjectInternal.__setPublicScope(0);
  for (const object of objects) forgetTree(object, keepsDrawings);
  DisplayObjectInternal.__setPublicScope(scope);
}

function forgetTree(object: DisplayObject, keepsDrawings: boolean): void {
  const { __internal } = object;
  __internal.__disposeCache(0);
  __internal.__disposeContentCache(0);
  if (!keepsDrawings) __internal._graphics?.__disposeCache(0);
  __internal.__setDirty(DIRTY_REDRAW | DIRTY_TRANSFORM | DIRTY_CONTENT);
  if (object instanceof SimpleButton && object.__internal.__currentState)
    forgetTree(object.__internal.__currentState, keepsDrawings);
  if (object instanceof DisplayObjectContainer)
    for (let i = 0; i < object.numChildren; i++) forgetTree(object.getChildAt(i)!, keepsDrawings);
}
