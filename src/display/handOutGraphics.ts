import { Graphics } from '../render2d/Graphics';
import type { DisplayObjectInternal } from './DisplayObjectInternal';

/** An object's drawing, for code to draw into. Code may keep it and go on at any time, so the object never rests again. */
export function handOutGraphics(object: DisplayObjectInternal): Graphics {
  object.__graphicsInHand = true;
  object.__wake();
  return (object._graphics ??= new Graphics());
}
