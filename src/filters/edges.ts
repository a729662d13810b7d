import type { WTextureBase } from '../gpu/WTextureBase';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { heightOf, widthOf } from './filterBitmaps';
import { send } from './send';

/** `texel` reads the picture as if all around it were transparent, `nearest` as if its edges went on, whatever its texture holds there. */
export const readWithin = `
uniform vec4 fc63;
vec4 nearest(vec2 at) {
  vec2 halfTexel = 0.5 / fc63.zw;
  return read(fs0, clamp(at, halfTexel, 2.0 * fc63.xy - halfTexel));
}
vec4 texel(vec2 at) {
  vec2 inside = clamp((fc63.xy - abs(at - fc63.xy)) * fc63.zw + 0.5, 0.0, 1.0);
  return nearest(at) * (inside.x * inside.y);
}`;

/** Tells the program where the picture ends. */
export function sendEdges(
  ctx: WebGLContext2D,
  source: BitmapData,
  { __width: width, __height: height }: WTextureBase,
): void {
  send(ctx, 63, widthOf(source) / 2 / width, heightOf(source) / 2 / height, width, height);
}
