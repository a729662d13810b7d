import { movies } from '../../movies/movies';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { Bitmap } from '../Bitmap';
import { DisplayObjectContainer } from '../DisplayObjectContainer';
import type { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import type { Sprite } from '../Sprite';

const MOVIE = 900;
movies.__instancesUids.push(MOVIE);
let symbols = 0;

/** Makes the sprite what a movie has placed: worth one bitmap for all of it, until code comes by. */
export function makeSymbol(sprite: Sprite): Sprite {
  const settle = (object: DisplayObjectInternal): void => {
    const { __external } = object;
    // A movie masks with what stands in the same symbol, and shares no bitmap with code.
    if (object !== sprite.__internal) __external.mask = null;
    if (__external instanceof Bitmap) __external.bitmapData = __external.bitmapData!.clone();
    object.__static = object.__staticContent = 1;
    if (__external instanceof DisplayObjectContainer)
      for (let i = 0; i < __external.numChildren; i++) settle(__external.getChildAt(i)!.__internal);
  };
  while (sprite.numChildren < 12) {
    const square = new Bitmap(new BitmapData(8, 8, false, 0x334455));
    square.x = sprite.numChildren * 8;
    sprite.addChild(square);
  }
  sprite.__internal.__disposeContentCache(0);
  settle(sprite.__internal);
  Object.assign(sprite.__internal, { __swfUID: MOVIE, __swfTagUID: ++symbols });
  return sprite;
}
