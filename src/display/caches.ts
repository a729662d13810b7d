import type { buildBitmapCache, measureBitmapCache } from './cache/bitmapCache';
import type { disposeContentCache, updateContentCache } from './cache/contentCache';

/**
 * The way from the display tree to its caches. They are made of bitmaps, which are themselves built on the display tree, so
 * the tree can't import them; the frame loop brings them along, and without it nothing is drawn.
 */
export const caches = {} as {
  measureBitmapCache: typeof measureBitmapCache;
  buildBitmapCache: typeof buildBitmapCache;
  updateContentCache: typeof updateContentCache;
  disposeContentCache: typeof disposeContentCache;
};
