/** Operations that look at the pixels of bitmaps. */
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { VectorNumber, VectorVectorNumber, type Vector } from '../../core/vector/vectors';
import type { Bitmap } from '../../display/Bitmap';
import { ArgumentError, TypeError } from '../../kernel/errors';
import { BitmapData } from './BitmapData';
import { pixelsIn } from './pixelAreas';
import { readPixel, writePixel } from './pixels';

/** The box around all pixels that have the colour under the mask, or around all others. */
export function colorBounds(bitmap: BitmapData, mask: uint, color: uint, findColor: boolean): Rectangle {
  const pixels = bitmap.__getPixels();
  const { _width: width, _height: height } = bitmap;
  let left = width;
  let top = height;
  let right = -1;
  let bottom = -1;
  for (let y = 0, i = 0; y < height; y++)
    for (let x = 0; x < width; x++, i += 4) {
      // Within the box a pixel can't change it.
      if (x >= left && x <= right && y <= bottom) continue;
      if (((readPixel(pixels, i) & mask) >>> 0 === color) !== findColor) continue;
      left = Math.min(left, x);
      top = Math.min(top, y);
      right = Math.max(right, x);
      bottom = y;
    }
  return right < 0 ? new Rectangle() : new Rectangle(left, top, right - left + 1, bottom - top + 1);
}

const OTHER_WIDTH = -3;
const OTHER_HEIGHT = -4;

/** 0 for equal bitmaps, a negative number for sizes that differ, otherwise a bitmap of the differences. */
export function compare(bitmap: BitmapData, other: BitmapData): int | BitmapData {
  if (other === bitmap) return 0;
  if (other._width !== bitmap._width) return OTHER_WIDTH;
  if (other._height !== bitmap._height) return OTHER_HEIGHT;
  const result = new BitmapData(bitmap._width, bitmap._height, bitmap._transparent || other._transparent, 0);
  const pixels = result.__beginModifyPixels()!;
  const first = bitmap.__getPixels();
  const second = other.__getPixels();
  let isDifferent = false;
  for (let i = 0; i < pixels.length; i += 4) {
    const a = readPixel(first, i);
    const b = readPixel(second, i);
    if (a === b) continue;
    isDifferent = true;
    const byte = (shift: int): uint => (((a >>> shift) - (b >>> shift)) & 255) << shift;
    // A difference in alpha alone is white.
    const isColor = ((a ^ b) & 0xffffff) !== 0;
    writePixel(pixels, i, (isColor ? 0xff000000 | byte(16) | byte(8) | byte(0) : byte(24) | 0xffffff) >>> 0);
  }
  if (isDifferent) result.__endModifyPixels();
  else result.dispose();
  return isDifferent ? result : 0;
}

/** How often each value occurs: four lists of 256 counts, for red, green, blue and alpha. */
export function histogram(bitmap: BitmapData, rect: Rectangle): Vector<Vector<number> | null> {
  const counts = new VectorVectorNumber();
  for (let i = 0; i < 4; i++) counts.push(new VectorNumber(256));
  const [red, green, blue, alpha] = counts as unknown as [number[], number[], number[], number[]];
  const area = pixelsIn(bitmap, rect);
  if (!area) return counts;
  const pixels = bitmap.__getPixels();
  for (let y = area.top; y < area.bottom; y++)
    for (let x = area.left; x < area.right; x++) {
      const argb = readPixel(pixels, 4 * (y * bitmap._width + x));
      red[(argb >>> 16) & 255]!++;
      green[(argb >>> 8) & 255]!++;
      blue[argb & 255]!++;
      alpha[argb >>> 24]!++;
    }
  return counts;
}

/**
 * Whether something in the bitmap, placed at the first point, meets a point, a rectangle or another bitmap at the second point.
 * Pixels count from an alpha on.
 */
export function hitTest(
  bitmap: BitmapData,
  firstPoint: Point,
  firstAlpha: uint,
  second: object,
  secondPoint: Point | null,
  secondAlpha: uint,
): boolean {
  if (!firstPoint) throw new TypeError('Parameter firstPoint must be non-null', 2007);
  // A display object that shows a bitmap stands for it.
  const other: unknown = (second as Partial<Bitmap> | null)?._bitmapData ?? second;
  const { x, y } = firstPoint;
  if (other instanceof Point) return meets(bitmap, firstAlpha, other.x - x, other.y - y, 1, 1);
  if (other instanceof Rectangle) return meets(bitmap, firstAlpha, other.x - x, other.y - y, other.width, other.height);
  if (!(other instanceof BitmapData))
    throw new ArgumentError(
      'Parameter 0 is of the incorrect type. Should be type one of the types: Point, Rectangle, Bitmap, BitmapData',
      2005,
    );
  const dx = (secondPoint?.x ?? 0) - x;
  const dy = (secondPoint?.y ?? 0) - y;
  return meets(bitmap, firstAlpha, dx, dy, other._width, other._height, other, secondAlpha);
}

const tested = new Rectangle();

/** Whether a pixel of the rectangle is opaque enough; with another bitmap there, also that one's. */
function meets(
  bitmap: BitmapData,
  alpha: uint,
  x: number,
  y: number,
  width: number,
  height: number,
  other: BitmapData | null = null,
  otherAlpha: uint = 0,
): boolean {
  const left = Math.trunc(x);
  const top = Math.trunc(y);
  const area = pixelsIn(bitmap, tested.__setTo(left, top, width, height));
  if (!area) return false;
  const fill = bitmap.__getFillColor();
  if (fill !== undefined && fill >>> 24 < alpha) return false;
  if (fill !== undefined && !other) return true;
  const own = fill === undefined ? bitmap.__getPixels() : null;
  const others = other?.__getPixels();
  for (let row = area.top; row < area.bottom; row++)
    for (let column = area.left; column < area.right; column++) {
      if (own && own[4 * (row * bitmap._width + column) + 3]! < alpha) continue;
      if (!others || others[4 * ((row - top) * other!._width + column - left) + 3]! >= otherAlpha) return true;
    }
  return false;
}
