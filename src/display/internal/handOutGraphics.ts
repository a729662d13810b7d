import { Graphics } from '../../render2d/vector/Graphics';
import { DIRTY_CONTENT } from './bits';
import type { DisplayObjectInternal } from './DisplayObjectInternal';

/**
 * An object's drawing, for code to draw into: the object is no longer what its movie says. Code may keep the drawing and go on
 * at any time, which the drawing then tells the object.
 */
export function handOutGraphics(object: DisplayObjectInternal): Graphics {
  object.__setDirty(DIRTY_CONTENT);
  const graphics = (object._graphics ??= new Graphics());
  graphics._owner = object;
  return graphics;
}
