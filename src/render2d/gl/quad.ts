import type { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { BitmapData } from '../bitmap/BitmapData';
import { align, snap } from './alignment';

/*
 * Every image is drawn as the unit square. One matrix, the quad, places it on the target, and another, the UV, on its texture.
 * All functions write into what they are given.
 */

/** The part of the image that is drawn, in its pixels. A region is cut to the image; a negative size counts as 0. */
export function takePart(out: Rectangle, bitmap: BitmapData, region: Rectangle | null): void {
  const width = bitmap._systemWidth || bitmap._width;
  const height = bitmap._systemHeight || bitmap._height;
  if (!region) {
    out.__setTo(0, 0, width, height);
    return;
  }
  const left = Math.min(Math.max(region.x, 0), width);
  const top = Math.min(Math.max(region.y, 0), height);
  const right = Math.min(Math.max(region.x + Math.max(region.width, 0), 0), width);
  const bottom = Math.min(Math.max(region.y + Math.max(region.height, 0), 0), height);
  out.__setTo(left, top, right - left, bottom - top);
}

/** The quad in pixels of the target. */
export function placeQuad(
  out: Matrix,
  m: Matrix,
  width: number,
  height: number,
  pixelSnapping: boolean,
  smoothing: boolean,
): void {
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
  out.__setTo(a, b, c, d, tx, ty);
}

/** Takes a quad from pixels of the target to the GPU's space, from -1 to 1 and upward. */
export function toClipSpace(quad: Matrix, targetWidth: number, targetHeight: number): void {
  const { a, b, c, d, tx, ty } = quad;
  const scaleX = 2 / targetWidth;
  const scaleY = -2 / targetHeight;
  quad.__setTo(a * scaleX, b * scaleY, c * scaleX, d * scaleY, tx * scaleX - 1, ty * scaleY + 1);
}

/**
 * The UV of a part of an image that lies at (left, top) of a texture. `u` is what the caller wants done to its coordinates
 * besides.
 */
export function placeUV(
  out: Matrix,
  { x, y, width, height }: Rectangle,
  u: Matrix,
  left: number,
  top: number,
  textureWidth: number,
  textureHeight: number,
): void {
  const texelX = 1 / textureWidth;
  const texelY = 1 / textureHeight;
  out.__setTo(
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
