/** Operations on areas of bitmaps that the GPU does. */
import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { stackTraceOf } from '../../kernel/errors';
import { logError } from '../../kernel/log';
import { BlendMode } from '../blendModes';
import { MAX_MULTIPLIER } from '../gl/quad';
import type { WebGLContext2D } from '../WebGLContext2D';
import type { BitmapData } from './BitmapData';
import { transformColors } from './combinePixels';
import { pixelsIn, pixelsInBoth } from './pixelAreas';

/** What a bitmap needs of a filter. */
export interface BitmapFilter {
  /** The filter exists by name only. */
  readonly __notImplemented: boolean;
  /** Its result doesn't depend on the source. */
  readonly __replaceContent: boolean;
  __init(context: WebGLContext2D): void;
  /** Grows the rectangle by as far as the filter reaches. */
  __bounds(rect: Rectangle): Rectangle;
  __boundsDraw(rect: Rectangle): Rectangle;
  /** `rect` is the part of the source without its margin. */
  __apply(context: WebGLContext2D, source: BitmapData, pooled: boolean, matrix: null, rect: Rectangle): BitmapData;
}

const matrix = new Matrix();
const clip = new Rectangle();
const margin = new Point();

/** Puts the source into the target at (x, y), in the clip. Without `blend` it replaces what is there. */
function place(target: BitmapData, source: BitmapData, x: number, y: number, blend: boolean): void {
  const mode = blend ? BlendMode.NORMAL_1 : BlendMode.DISABLED;
  target.__drawWithQuality(source, matrix.__setTo(1, 0, 0, 1, x, y), null, mode, clip, false, null, false);
}

/** With an alpha bitmap the copy is as transparent as that is from the alpha point on. */
export function copyPixels(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  alphaBitmap: BitmapData | null,
  alphaPoint: Point | null,
  mergeAlpha: boolean,
): void {
  const area = pixelsInBoth(target, source, rect, point);
  const context = target._ctx;
  if (!area || !context) return;
  if (alphaBitmap && alphaPoint && (alphaPoint.x >= alphaBitmap._width || alphaPoint.y >= alphaBitmap._height)) return;
  let { left, top, right, bottom } = area;
  const { dx, dy } = area;
  const alpha = alphaBitmap?._transparent ? alphaBitmap : null;
  const blend = mergeAlpha || (source._transparent && !target._transparent) || (alpha !== null && !source._transparent);
  if (!alpha) {
    clip.__setTo(left + dx, top + dy, right - left, bottom - top);
    return place(target, source, dx, dy, blend);
  }
  // Where the alpha bitmap lies over the source.
  const alphaX = Math.trunc(rect.x) - Math.trunc(alphaPoint?.x ?? 0);
  const alphaY = Math.trunc(rect.y) - Math.trunc(alphaPoint?.y ?? 0);
  left = Math.max(left, alphaX);
  top = Math.max(top, alphaY);
  right = Math.min(right, alphaX + alpha._width);
  bottom = Math.min(bottom, alphaY + alpha._height);
  if (left >= right || top >= bottom) return;
  const width = right - left;
  const height = bottom - top;
  const buffer = context.popBuffer(width, height, true, true);
  try {
    clip.__setTo(0, 0, width, height);
    place(buffer, source, -left, -top, false);
    matrix.__setTo(1, 0, 0, 1, alphaX - left, alphaY - top);
    buffer.__drawWithQuality(alpha, matrix, null, BlendMode.ALPHA, clip, false, null, false);
    clip.__setTo(left + dx, top + dy, width, height);
    place(target, buffer, left + dx, top + dy, blend);
  } finally {
    buffer.dispose();
  }
}

/** Moves the picture. The strip that it leaves keeps what it showed. */
export function scroll(bitmap: BitmapData, x: int, y: int): void {
  if (x === 0 && y === 0) return;
  clip.__setTo(Math.max(x, 0), Math.max(y, 0), bitmap._width - Math.abs(x), bitmap._height - Math.abs(y));
  if (!clip.isEmpty()) place(bitmap, bitmap, x, y, false);
}

const tint = new ColorTransform();

export function colorTransform(bitmap: BitmapData, rect: Rectangle, colors: ColorTransform): void {
  tint.__copyFrom(colors);
  if (!bitmap._transparent) {
    // There is no alpha to change.
    tint.alphaMultiplier = 1;
    tint.alphaOffset = 0;
  }
  // Drawing can't make visible what is fully transparent, and takes the strongest multipliers for 0.
  const { redMultiplier, greenMultiplier, blueMultiplier, alphaMultiplier } = tint;
  const strongest = Math.max(redMultiplier, greenMultiplier, blueMultiplier, alphaMultiplier);
  if (tint.alphaOffset > 0 || strongest >= MAX_MULTIPLIER) return transformColors(bitmap, rect, tint);
  const area = pixelsIn(bitmap, rect);
  if (!area) return;
  const { left, top, right, bottom } = area;
  clip.__setTo(left, top, right - left, bottom - top);
  bitmap.__drawWithQuality(bitmap, null, tint, BlendMode.DISABLED, clip, false, null, false);
}

export function applyFilter(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  filter: BitmapFilter | null,
): void {
  const area = pixelsIn(source, rect);
  const context = target._ctx;
  if (!area || !filter || !context) return;
  const { left, top, right, bottom } = area;
  const bounds = Rectangle.__pool.get().__setTo(0, 0, right - left, bottom - top);
  const region = Rectangle.__pool.get().__setTo(left, top, right - left, bottom - top);
  let copy: BitmapData | null = null;
  let result: BitmapData | null = null;
  try {
    filter.__init(context);
    if (filter.__notImplemented) return;
    filter.__boundsDraw(bounds);
    bounds.__inflateCeil(0, 0);
    const isRead = !filter.__replaceContent;
    // The same on both sides, and shadows mostly reach further to the right and down.
    const marginX = Math.max(-bounds.x, bounds.right - region.width);
    const marginY = Math.max(-bounds.y, bounds.bottom - region.height);
    copy = source.__slice(region, margin.__setTo(marginX, marginY), true, isRead, isRead);
    region.__offset(marginX - left, marginY - top);
    result = filter.__apply(context, copy, true, null, region);
    // The point is that of the whole rectangle, and what lies outside the source is left out.
    const x = left + Math.trunc(point.x - Math.trunc(rect.x));
    const y = top + Math.trunc(point.y - Math.trunc(rect.y));
    clip.__copyFrom(bounds).__offset(x, y);
    place(target, result, x - marginX, y - marginY, false);
  } catch (error) {
    logError(stackTraceOf(error));
  } finally {
    Rectangle.__pool.release(bounds);
    Rectangle.__pool.release(region);
    copy?.dispose();
    if (result !== copy) result?.dispose();
  }
}
