/*
 * Fills a bitmap with noise that depends on nothing but the settings and each pixel's position, so
 * the same seed gives the same picture again. `__setup` packs the settings into the registers fc32
 * and fc33, and the shader hashes position, seed and channel number into one value for each
 * channel. No state is kept between draws.
 */
import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { BitmapDataChannel } from '../render2d/bitmap/BitmapDataChannel';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { defineFilter, type FieldsOf } from './defineFilter';
import { Programs } from './Programs';
import { send } from './send';
import { WBitmapFilter } from './WBitmapFilter';

const { RED, GREEN, BLUE, ALPHA } = BitmapDataChannel;

const parameters = [
  ['randomSeed', 'int', 0],
  ['low', 'uint', 0],
  ['high', 'uint', 255],
  ['channelOptions', 'uint', 7],
  ['grayScale', 'Boolean', false],
  ['transparent', 'Boolean', true],
] as const;

// A hash by products and fractions alone: phones compute sines too roughly for one.
const programs = new Programs(
  () => `uniform vec4 fc32;
uniform vec4 fc33;
float random(vec2 pixel, float channel) {
  vec3 p = fract(vec3(pixel.xyx) * 0.1031 + (fc32.x + 17.0 * channel) * 0.0719);
  p += dot(p, p.yzx + 33.33);
  return fract((p.x + p.y) * p.z);
}
void main() {
  vec2 pixel = floor(gl_FragCoord.xy);
  vec4 value = vec4(random(pixel, 0.0), random(pixel, 1.0), random(pixel, 2.0), random(pixel, 3.0));
  if (fc32.w > 0.0) value.rgb = value.rrr;
  value = floor(fc32.y + (fc32.z + 1.0 - fc32.y) * value) / 255.0;
  float alpha = fc33.a > 0.0 ? value.a : 1.0;
  vec3 shown = fc32.w > 0.0 ? vec3(1.0) : fc33.rgb;
  result = vec4(value.rgb * shown * alpha, alpha);
}`,
);

/** Fills every pixel with random colours. */
export class WNoiseFilter extends WBitmapFilter<FieldsOf<typeof parameters>> {
  static {
    as3(this, 'flash.__native.filters::WNoiseFilter');
  }

  /**
   * The shader never reads the source picture.
   */
  override __replaceContent = true;

  override __setup(
    ctx: WebGLContext2D,
    source: BitmapData,
    pass: int,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): boolean {
    // The shader spreads fractions below 1 over `low` to `high` inclusive, which is why it adds 1
    // to the range: from 0 to 255, a fraction of 0.5 gives floor(256 × 0.5) = 128, and 255 can be
    // reached.
    const { randomSeed, low, high, channelOptions, grayScale, transparent } = this.settings;
    // One program serves all settings, so there is a single key.
    ctx.setProgram(programs.get(ctx.context, null));
    // Large seeds would leave no digits for the pixels.
    send(ctx, 32, randomSeed % 9973, low, high, +grayScale);
    // The shader only asks whether this is above 0, so the bit can be sent as it is. At 0 each
    // pixel is opaque.
    const alpha = transparent ? channelOptions & ALPHA : 0;
    // The three colours are multiplied by these numbers, so a set bit has to become 1. In grey
    // scale the shader ignores them and shows the first channel's noise in all three.
    send(ctx, 33, channelOptions & RED && 1, channelOptions & GREEN && 1, channelOptions & BLUE && 1, alpha);
    return true;
  }
}

export const NoiseFilter = defineFilter('flash.filters::NoiseFilter', BitmapFilter, parameters, {
  implementation: WNoiseFilter,
  isLive: true,
  record: { methods: { clone: ['flash.filters::NoiseFilter'] } },
  // Whether the bitmap is transparent doesn't count.
  hash: ({ randomSeed, low, high, channelOptions, grayScale }) => [randomSeed, low, high, channelOptions, grayScale],
});
export type NoiseFilter = InstanceType<typeof NoiseFilter>;
