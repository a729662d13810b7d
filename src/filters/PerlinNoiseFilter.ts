/*
 * Fills a bitmap with clouds: the sum of several octaves of smoothed random grids, each with cells
 * half as large and 0.6 times as strong as the one before. `mixer` decides how many separate
 * noises are needed and which colour shows which. `__setup` builds the program's key from that and
 * sends the sizes, the seed, the matrix and the offsets. The octaves are part of the key because
 * loops and array sizes in the shader need constants.
 */
import type { Matrix } from '../core/geom/Matrix';
import type { Point } from '../core/geom/Point';
import type { Rectangle } from '../core/geom/Rectangle';
import { WContext3DProgramType } from '../gpu/constants';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { BitmapDataChannel } from '../render2d/bitmap/BitmapDataChannel';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { defineFilter, type FieldsOf } from './defineFilter';
import { Programs } from './Programs';
import { send } from './send';
import { WBitmapFilter } from './WBitmapFilter';

const { FRAGMENT } = WContext3DProgramType;
const { RED, GREEN, BLUE } = BitmapDataChannel;
const COLORS = [RED, GREEN, BLUE];

/**
 * Each octave costs a uniform vector and another turn of the loop for each noise at every pixel,
 * so a movie's number is limited.
 */
const MAX_OCTAVES = 50;

const parameters = [
  ['baseX', 'Number', NaN],
  ['baseY', 'Number', NaN],
  ['numOctaves', 'uint', 0],
  ['randomSeed', 'Number', NaN],
  ['stitch', 'Boolean', false],
  ['fractalNoise', 'Boolean', false],
  ['channelOptions', 'uint', 7],
  ['grayScale', 'Boolean', false],
  ['offsets', 'Array', null],
] as const;

/** The key has the number of octaves and that of the noises that are mixed into the colours. */
const programs = new Programs((key: string) => {
  // The key '3 2' sums three octaves for each of two noises, whose seeds differ by 1. The third
  // value stays 0.
  const [octaves, noises] = key.split(' ').map(Number) as [int, int];
  // The sum is divided by the weights so that it stays between 0 and 1: two octaves a and b give
  // (a + 0.6 b) / 1.6. Each octave is moved by its own entry of fc5, and cells blend smoothly
  // between the random values at their corners.
  return `uniform vec4 fc0;
uniform mat4 fc1;
uniform vec4 fc5[${octaves}];
float random(vec2 cell, float seed) {
  float t = cell.x * sin(seed) * 12.9898 + cell.y * sin(seed) * 78.233;
  return fract(sin(t) * 43758.5453123);
}
float cloud(vec2 at, vec2 unit, float seed) {
  vec2 cell = floor(at / unit);
  vec2 f = mod(at, unit) / unit;
  f = f * f * (3.0 - 2.0 * f);
  return mix(
    mix(random(cell, seed), random(cell + vec2(1.0, 0.0), seed), f.x),
    mix(random(cell + vec2(0.0, 1.0), seed), random(cell + vec2(1.0, 1.0), seed), f.x),
    f.y);
}
float clouds(float seed) {
  vec2 unit = fc0.xy;
  float amplitude = 1.0;
  float sum = 0.0;
  float weight = 0.0;
  for (int i = 0; i < ${octaves}; i++) {
    sum += amplitude * cloud(gl_FragCoord.xy + fc5[i].xy, unit, seed);
    unit *= 0.5;
    weight += amplitude;
    amplitude *= 0.6;
  }
  return sum / weight;
}
void main() {
  vec4 values = vec4(0.0, 0.0, 0.0, 1.0);
  ${[0, 1, 2]
    .slice(0, noises)
    .map(i => `values[${i}] = clouds(fc0.w + ${i}.0);`)
    .join('\n  ')}
  result = values * fc1;
}`;
});

/** Which of the noises each colour shows. */
function mixer(channelOptions: uint, grayScale: boolean): { noises: int; matrix: number[] } {
  // Four entries in a row say how much of each noise one colour takes. Red and blue alone set the
  // entries 0 and 9: red shows noise 0, blue noise 1, and green stays 0.
  const matrix = Array<number>(16).fill(0);
  // Alpha takes the constant 1 of the shader's values, so the result is opaque.
  matrix[15] = 1;
  let noises = 0;
  COLORS.forEach((bit, color) => {
    // In grey scale all three colours show noise 0, whatever the channel options say.
    if (grayScale) matrix[4 * color] = noises = 1;
    else if (channelOptions & bit) matrix[4 * color + noises++] = 1;
  });
  return { noises, matrix };
}

/** Fills every pixel with clouds. */
export class WPerlinNoiseFilter extends WBitmapFilter<FieldsOf<typeof parameters>> {
  static {
    as3(this, 'flash.__native.filters::WPerlinNoiseFilter');
  }

  override __setup(
    ctx: WebGLContext2D,
    source: BitmapData,
    pass: int,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): boolean {
    const { baseX, baseY, numOctaves, randomSeed, channelOptions, grayScale, offsets } = this.settings;
    const mixed = mixer(channelOptions, grayScale);
    const octaves = Math.min(numOctaves, MAX_OCTAVES);
    // Without octaves there are no clouds, only black.
    const noises = octaves && mixed.noises;
    // An array in the shader can't have a length of 0, so one octave is declared even where none
    // is summed.
    ctx.setProgram(programs.get(ctx.context, `${octaves || 1} ${noises}`));
    // The shader adds up to 2 to the seed and takes its sine, and large numbers would leave a
    // float too few digits for that. 1000007 becomes 7.
    send(ctx, 0, baseX, baseY, octaves, randomSeed % 1e6);
    ctx.setProgramConstantsFromVector(FRAGMENT, 1, mixed.matrix);
    // A missing offset counts as 0. Each is padded to the four numbers of a vector, and there are
    // as many as the program declares.
    const places = Array.from({ length: octaves || 1 }, (_, i) => {
      const offset = offsets?.[i] as Point | undefined;
      return [offset?.x ?? 0, offset?.y ?? 0, 0, 0];
    });
    ctx.setProgramConstantsFromVector(FRAGMENT, 5, places.flat());
    return true;
  }
}

export const PerlinNoiseFilter = defineFilter(
  'flash.__native.filters.extensions::PerlinNoiseFilter',
  BitmapFilter,
  parameters,
  { implementation: WPerlinNoiseFilter },
);
