import { Graphics } from '../../render2d/vector/Graphics';
import { DIRTY_CONTENT } from './bits';
import type { DisplayObjectInternal } from './DisplayObjectInternal';

/**
 * An object's drawing, for code to draw into: the object is no longer what its movie says. Code may keep the drawing and go on
 * at any time, so the object never rests again.
 */
export function handOutGraphics(object: DisplayObjectInternal): Graphics {
  object.__graphicsInHand = true;
  object.__setDirty(DIRTY_CONTENT);
  return (object._graphics ??= new Graphics());
}
