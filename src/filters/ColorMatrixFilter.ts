/*
 * Recolours pixels in a shader with a table of four rows, each with four weights and a constant.
 * Scripts' values are first brought to 20 numbers; __setup then splits them into a matrix and a
 * vector for the program. __isIdentical tells callers when the table would change nothing.
 */
import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { WContext3DProgramType } from '../gpu/constants';
import { as3 } from '../kernel/class';
import { strict } from '../kernel/types';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { limited } from '../render2d/gl/quad';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { defineFilter } from './defineFilter';
import { Programs } from './Programs';
import { WBitmapFilter } from './WBitmapFilter';

const { FRAGMENT } = WContext3DProgramType;

/** For red, green, blue and alpha: what each takes of the four channels, and a constant in the range of a byte. */
const IDENTITY = [1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0];

/**
 * Colours are multiplied by alpha in the texture, so they are divided by it first and multiplied
 * by the new alpha at the end. A transparent pixel divides by 1 instead of 0. The vector stands
 * left of the matrix because each row of weights fills a column in GLSL.
 */
const programs = new Programs(
  () => `uniform mat4 fc0;
uniform vec4 fc4;
void main() {
  vec4 s = read(fs0, vUV);
  s.rgb /= s.a > 0.0 ? s.a : 1.0;
  s = clamp(s * fc0 + fc4, 0.0, 1.0);
  result = vec4(s.rgb * s.a, s.a);
}`,
);

export class WColorMatrixFilter extends WBitmapFilter<{ matrix: number[] }> {
  static {
    as3(this, 'flash.__native.filters::WColorMatrixFilter');
  }

  /**
   * Both arrays are filled anew by each __setup, so their contents hold only until the next one.
   */
  private readonly weights = new Float32Array(16);
  private readonly offsets = new Float32Array(4);

  override __isIdentical(): boolean {
    // The comparison is exact: a weight of 0.999 already counts as a change.
    return IDENTITY.every((value, i) => value === this.settings.matrix[i]);
  }

  override __setup(
    ctx: WebGLContext2D,
    source: BitmapData,
    pass: int,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): boolean {
    const { weights, offsets, settings } = this;
    for (let channel = 0; channel < 4; channel++) {
      // Leaves out each row's fifth value: green's weight for blue moves from index 7 to index 6.
      for (let i = 0; i < 4; i++) weights[4 * channel + i] = limited(settings.matrix[5 * channel + i]!);
      // The shader's channels run from 0 to 1, so a constant of 51 becomes 0.2.
      offsets[channel] = settings.matrix[5 * channel + 4]! / 255;
    }
    ctx.setProgram(programs.get(ctx.context, null));
    ctx.setProgramConstantsFromVector(FRAGMENT, 0, weights);
    // The matrix takes the four vectors from 0 on, so the offsets start at 4, as the shader's fc4
    // expects.
    ctx.setProgramConstantsFromVector(FRAGMENT, 4, offsets);
    return true;
  }
}

/** Always 20 numbers, in an array of the filter's own. What a shorter array lacks is 0. */
const matrix = {
  name: 'Array',
  // The identity steps in when there is no array at all. Entries after the twentieth are dropped,
  // and the plus sign turns a text such as "2" into a number.
  convert: (value: unknown): number[] => IDENTITY.map((_, i) => +((strict(value, Array) ?? IDENTITY)[i] ?? 0)),
};

export const ColorMatrixFilter = defineFilter(
  'flash.filters::ColorMatrixFilter',
  BitmapFilter,
  [['matrix', matrix, null]],
  {
    implementation: WColorMatrixFilter,
    isLive: true,
    record: { methods: { clone: ['flash.filters::ColorMatrixFilter'] } },
  },
);
export type ColorMatrixFilter = InstanceType<typeof ColorMatrixFilter>;
