/** Between the pixels of a rectangle and lists of colours, row by row from the top. What sticks out of the bitmap is left out. */
import type { Rectangle } from '../../core/geom/Rectangle';
import type { BitmapData } from './BitmapData';
import { pixelsIn } from './pixelAreas';
import { readPixel, writePixel } from './pixels';

export function getColors(bitmap: BitmapData, rect: Rectangle, write: (argb: uint) => void): void {
  const area = pixelsIn(bitmap, rect);
  if (!area) return;
  const { left, top, right, bottom } = area;
  const pixels = bitmap.__getPixels();
  for (let y = top; y < bottom; y++)
    for (let x = left; x < right; x++) write(readPixel(pixels, 4 * (y * bitmap._width + x)));
}

/** `read` may throw when it runs out; what was written till then stays. */
export function setColors(bitmap: BitmapData, rect: Rectangle, read: () => uint): void {
  const area = pixelsIn(bitmap, rect);
  const pixels = area && bitmap.__beginModifyPixels();
  if (!pixels) return;
  const { left, top, right, bottom } = area;
  let isChanged = false;
  try {
    for (let y = top; y < bottom; y++)
      for (let x = left; x < right; x++) {
        writePixel(pixels, 4 * (y * bitmap._width + x), bitmap.__opaque(read()));
        isChanged = true;
      }
  } finally {
    if (isChanged) bitmap.__endModifyPixels();
  }
}
