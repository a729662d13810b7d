import type { Point } from '../../core/geom/Point';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { BitmapData } from './BitmapData';

/**
 * Whole pixels of a bitmap, from `left` up to but not including `right`. Moved by (dx, dy) they are those of another one. Each
 * function answers the same object.
 */
const area = { left: 0, top: 0, right: 0, bottom: 0, dx: 0, dy: 0 };
export type PixelArea = Readonly<typeof area>;

/** The part of the rectangle that lies in the bitmap; null when there is none. */
export function pixelsIn(bitmap: BitmapData, rect: Rectangle): PixelArea | null {
  const x = Math.trunc(rect.x);
  const y = Math.trunc(rect.y);
  return set(x, y, x + Math.trunc(rect.width), y + Math.trunc(rect.height), bitmap);
}

/** The part that also lies in the target once its corner is moved to the point. */
export function pixelsInBoth(target: BitmapData, source: BitmapData, rect: Rectangle, point: Point): PixelArea | null {
  const x = Math.trunc(rect.x);
  const y = Math.trunc(rect.y);
  const dx = Math.trunc(point.x - x);
  const dy = Math.trunc(point.y - y);
  const right = Math.min(Math.ceil(x + rect.width), target._width - dx);
  const bottom = Math.min(Math.ceil(y + rect.height), target._height - dy);
  return set(Math.max(x, -dx), Math.max(y, -dy), right, bottom, source, dx, dy);
}

function set(left: int, top: int, right: int, bottom: int, source: BitmapData, dx = 0, dy = 0): PixelArea | null {
  area.left = Math.max(left, 0);
  area.top = Math.max(top, 0);
  area.right = Math.min(right, source._width);
  area.bottom = Math.min(bottom, source._height);
  area.dx = dx;
  area.dy = dy;
  // Written so that an area with an edge that is no number is empty too.
  return area.left < area.right && area.top < area.bottom ? area : null;
}
