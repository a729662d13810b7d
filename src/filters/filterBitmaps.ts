import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';

export const widthOf = (bitmap: BitmapData): int => bitmap._systemWidth || bitmap._width;
export const heightOf = (bitmap: BitmapData): int => bitmap._systemHeight || bitmap._height;

/** An empty bitmap of the source's size, or larger by a margin on all sides. One that isn't pooled may be kept for long. */
export function popLike(source: BitmapData, pooled: boolean, marginX: int = 0, marginY: int = 0): SystemBitmapData {
  const width = widthOf(source) + 2 * marginX;
  const height = heightOf(source) + 2 * marginY;
  const isTransparent = source._transparent;
  if (pooled) return SystemBitmapData.__popBuffer(width, height, isTransparent);
  return new SystemBitmapData(SystemBitmapData.FILTERS, width, height, isTransparent, 0);
}
