import { WContext3DProgramType } from '../gpu/constants';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { declareColors, transformPremultiplied } from '../render2d/gl/glsl';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { Programs } from './Programs';

const { FRAGMENT } = WContext3DProgramType;
const colors = { alphaOnly: false, multiplier: true, offset: true };
const ones = [1, 1, 1, 1];
const zeros = [0, 0, 0, 0];

/** Draw a picture whose texels hold luma, both chromas and alpha, as videos are coded; the key tells whether that alpha counts. */
const programs = new Programs(
  // BT.601 with luma from 16 to 235. The colours of transparent videos are multiplied by their alpha already.
  (hasAlpha: boolean) => `${declareColors(colors)}
void main() {
  vec4 t = read(fs0, vUV);
  float luma = 1.164 * (t.r - 0.0625);
  float cb = t.g - 0.5;
  float cr = t.b - 0.5;
  vec4 s = vec4(luma + 1.596 * cr, luma - 0.813 * cr - 0.391 * cb, luma + 2.018 * cb, 1.0);
  s = clamp(s, 0.0, ${hasAlpha ? 't.a' : '1.0'});
  ${transformPremultiplied(colors, 'fc0', 'fc1')}
  result = s;
}`,
);

/** Sets the program for the draw that follows, which also applies the context's colour transform. */
function useVideoProgram(ctx: WebGLContext2D, hasAlpha: boolean): boolean {
  const { context, __render2D: renderer } = ctx;
  ctx.setProgram(programs.get(context, hasAlpha));
  // The draw writes only what differs from these.
  renderer.setProgramConstantsFromVector(FRAGMENT, 0, ones);
  renderer.setProgramConstantsFromVector(FRAGMENT, 1, zeros);
  return true;
}

/** For videos without alpha. */
export class YUVToRGBFilter extends BitmapFilter {
  static {
    as3(this, 'flash.__native.filters.extensions::YUVToRGBFilter');
  }

  __setup(ctx: WebGLContext2D, picture: BitmapData, pass: int, matrix: null, rect: null): boolean {
    return useVideoProgram(ctx, false);
  }
}

/** For videos with alpha. */
export class YUVYToRGBAFilter extends BitmapFilter {
  static {
    as3(this, 'flash.__native.filters.extensions::YUVYToRGBAFilter');
  }

  __setup(ctx: WebGLContext2D, picture: BitmapData, pass: int, matrix: null, rect: null): boolean {
    return useVideoProgram(ctx, true);
  }
}
