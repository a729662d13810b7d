import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { align, snap } from './alignment';
import type { BitmapData } from '../bitmap/BitmapData';

/**
 * Every image is drawn as the unit square, placed by `quad` on the target and by `uv` on its texture. These are scratch
 * objects: drawing another image in between overwrites them.
 */
export const quad = new Matrix();
export const uv = new Matrix();

/** The part of the image that is drawn, in its pixels. */
export const part = new Rectangle();

/** A region is cut to the image; a negative size counts as 0. */
export function takePart(bitmap: BitmapData, region: Rectangle | null): void {
  const width = bitmap._systemWidth || bitmap._width;
  const height = bitmap._systemHeight || bitmap._height;
  if (!region) {
    part.__setTo(0, 0, width, height);
    return;
  }
  const left = Math.min(Math.max(region.x, 0), width);
  const top = Math.min(Math.max(region.y, 0), height);
  const right = Math.min(Math.max(region.x + Math.max(region.width, 0), 0), width);
  const bottom = Math.min(Math.max(region.y + Math.max(region.height, 0), 0), height);
  part.__setTo(left, top, right - left, bottom - top);
}

/** In pixels of the target. */
export function placeQuad(m: Matrix, width: number, height: number, pixelSnapping: boolean, smoothing: boolean): void {
  const a = m.a * width;
  const b = m.b * width;
  const c = m.c * height;
  const d = m.d * height;
  let { tx, ty } = m;
  if (pixelSnapping) {
    tx = snap(tx);
    ty = snap(ty);
  } else if (!smoothing) {
    tx = align(tx, a, c);
    ty = align(ty, b, d);
  }
  quad.__setTo(a, b, c, d, tx, ty);
}

/** From pixels of the target to the GPU's space, from -1 to 1 and upward. */
export function toClipSpace(targetWidth: number, targetHeight: number): void {
  const { a, b, c, d, tx, ty } = quad;
  const scaleX = 2 / targetWidth;
  const scaleY = -2 / targetHeight;
  quad.__setTo(a * scaleX, b * scaleY, c * scaleX, d * scaleY, tx * scaleX - 1, ty * scaleY + 1);
}

/** The image lies at (left, top) of a texture; `u` is what the caller wants done to its coordinates besides. */
export function placeUV(u: Matrix, left: number, top: number, textureWidth: number, textureHeight: number): void {
  const { x, y, width, height } = part;
  const texelX = 1 / textureWidth;
  const texelY = 1 / textureHeight;
  uv.__setTo(
    u.a * width * texelX,
    -u.b * width * texelX,
    -u.c * height * texelY,
    u.d * height * texelY,
    (left + x - u.tx) * texelX,
    (top + y - u.ty) * texelY,
  );
}

/** Multipliers from here on mean 0. */
export const MAX_MULTIPLIER = 64;
export const limited = (multiplier: number): number => (multiplier < MAX_MULTIPLIER ? multiplier : 0);
