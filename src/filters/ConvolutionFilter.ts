/*
 * Draws a picture in which each pixel is the weighted sum of its neighbours, by a fragment shader
 * written for one kernel size and one pair of flags. The weights are copied when the object is
 * made. `__bounds` gives the sums at the edges room of half a kernel, and `__setup` picks the
 * program and fills the registers fc0 to fc4 that its text names, so both must change together. A
 * kernel that needs more uniforms than the GPU has makes `__setup` answer false before it sets
 * anything.
 */
import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { WContext3DProgramType } from '../gpu/constants';
import { as3 } from '../kernel/class';
import { warn } from '../kernel/log';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { defineFilter, type FieldsOf } from './defineFilter';
import { heightOf, widthOf } from './filterBitmaps';
import { Programs } from './Programs';
import { send, sendColor } from './send';
import { WBitmapFilter } from './WBitmapFilter';

const { FRAGMENT } = WContext3DProgramType;

/** What the program needs besides the kernel, in uniforms. */
const OTHER_UNIFORMS = 16;
/** More would take a GPU longer than browsers wait. */
const MOST_CELLS = 1024;

/** A number of cells that a movie gives. */
const cells = { name: 'Number', convert: (value: unknown): number => Math.max(Math.trunc(Number(value)) || 0, 0) };

const parameters = [
  ['matrixX', cells, 0],
  ['matrixY', cells, 0],
  ['matrix', 'Array', null, 'accessor'],
  ['divisor', 'Number', 1],
  ['bias', 'Number', 0],
  ['preserveAlpha', 'Boolean', true],
  ['clamp', 'Boolean', true],
  ['color', 'uint', 0],
  ['alpha', 'Number', 0],
] as const;

/** Half of a row or column of cells: what lies before the middle one. */
const halfOf = (cells: int): int => Math.max((Math.min(cells, MOST_CELLS) - 1) >> 1, 0);

/** The key has the columns, the rows, and whether the filter preserves alpha and repeats the picture's edges. */
const programs = new Programs((key: string) => {
  // The flags arrive as 0 or 1, which the templates below test. The key '3 3 1 0' gives nine
  // weights, preserved alpha and no clamping.
  const [columns, rows, preserveAlpha, clamp] = key.split(' ').map(Number) as [int, int, int, int];
  // fc0 has the size of a texel, the divisor and the bias, fc1 the picture's area, fc2 the colour
  // beyond it, fc3 the area that may be drawn and fc4 the weights row by row. Where alpha is
  // preserved, colours are divided by alpha before they are summed and multiplied by the pixel's
  // own alpha afterwards. Otherwise premultiplied colours are summed, and none may exceed the
  // summed alpha.
  return `uniform vec4 fc0;
uniform vec4 fc1;
uniform vec4 fc2;
uniform vec4 fc3;
uniform float fc4[${columns * rows}];
vec4 pixel(vec2 at) {
  ${clamp ? 'at = clamp(at, fc1.xy + 0.5 * fc0.xy, fc1.zw - 0.5 * fc0.xy);' : ''}
  vec4 s = read(fs0, at);
  ${preserveAlpha ? 's.rgb /= s.a > 0.0 ? s.a : 1.0;' : ''}
  ${clamp ? '' : `if (any(lessThan(at, fc1.xy)) || any(greaterThan(at, fc1.zw))) s = ${preserveAlpha ? 'fc2' : 'vec4(fc2.rgb * fc2.a, fc2.a)'};`}
  return s;
}
void main() {
  vec4 sum = vec4(0.0);
  for (int row = 0; row < ${rows}; row++)
    for (int column = 0; column < ${columns}; column++)
      sum += pixel(vUV + vec2(column - ${halfOf(columns)}, row - ${halfOf(rows)}) * fc0.xy) * fc4[row * ${columns} + column];
  sum = clamp(sum / fc0.z + fc0.w, 0.0, 1.0);
  ${preserveAlpha ? 'sum.a = pixel(vUV).a;\n  sum.rgb *= sum.a;' : 'sum.rgb = min(sum.rgb, sum.a);'}
  result = any(lessThan(vUV, fc3.xy)) || any(greaterThan(vUV, fc3.zw)) ? vec4(0.0) : sum;
}`;
});

/** A copy of the cells' weights. Without cells each pixel stays what it is. */
function kernelOf({ matrixX, matrixY, matrix }: FieldsOf<typeof parameters>): Float32Array {
  // Limits the allocation: 100 × 100 cells make 1024 weights here, and `fits` refuses such a
  // kernel before they are sent.
  const count = Math.min(matrixX * matrixY, MOST_CELLS);
  // A matrix that is absent or too short is filled up with zeros. The single 1 goes with the size
  // '1 1' that `__setup` asks for when there are no cells.
  return count === 0 ? Float32Array.of(1) : Float32Array.from({ length: count }, (_, i) => +(matrix?.[i] ?? 0));
}

export class WConvolutionFilter extends WBitmapFilter<FieldsOf<typeof parameters>> {
  static {
    as3(this, 'flash.__native.filters::WConvolutionFilter');
  }

  /**
   * Limits the warning in `fits` to one for each object, as `__setup` may run for many draws.
   */
  private isRefused = false;
  private readonly kernel = kernelOf(this.settings);

  /**
   * Three columns need 1 pixel on either side, five need 2, and four need 1 because the half is
   * rounded down. The shader places its middle cell by the same `halfOf`.
   */
  override __bounds(rect: Rectangle): Rectangle {
    const x = halfOf(this.settings.matrixX);
    const y = halfOf(this.settings.matrixY);
    return rect.__pad(y, x, y, x);
  }

  override __setup(
    ctx: WebGLContext2D,
    source: BitmapData,
    pass: int,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): boolean {
    const texture = source.__getTexture();
    const { matrixX, matrixY, divisor, bias, preserveAlpha, clamp, color, alpha } = this.settings;
    if (!texture || !this.fits(ctx)) return false;
    const { __width: width, __height: height } = texture;
    // Without a rectangle the whole bitmap counts. The edges are in pixels and are divided by the
    // texture's size rather than the bitmap's, because the shader compares them with vUV.
    const { x, y } = rect ?? { x: 0, y: 0 };
    const right = x + (rect ? rect.width : widthOf(source));
    const bottom = y + (rect ? rect.height : heightOf(source));
    const sendArea = (register: int, marginX: int, marginY: int): void =>
      send(
        ctx,
        register,
        (x - marginX) / width,
        (y - marginY) / height,
        (right + marginX) / width,
        (bottom + marginY) / height,
      );
    const size = matrixX * matrixY === 0 ? '1 1' : `${matrixX} ${matrixY}`;
    ctx.setProgram(programs.get(ctx.context, `${size} ${+preserveAlpha} ${+clamp}`));
    // A divisor of 0 counts as 1, so the shader doesn't divide by zero. The bias is given in steps
    // of a colour byte: 51 becomes 0.2.
    send(ctx, 0, 1 / width, 1 / height, divisor || 1, bias / 255);
    sendArea(1, 0, 0);
    sendColor(ctx, 2, color, alpha);
    // Beyond this area the shader answers transparent. It has the same margins as `__bounds`.
    sendArea(3, halfOf(matrixX), halfOf(matrixY));
    ctx.setProgramConstantsFromVector(FRAGMENT, 4, this.kernel);
    return true;
  }

  /** A kernel of a movie may be larger than the GPU can take. */
  private fits({ context }: WebGLContext2D): boolean {
    const { matrixX, matrixY } = this.settings;
    const gl = context.__gl;
    // Each float of a uniform array may take up a whole vector, so cells are counted as vectors. A
    // GPU with 224 of them leaves 208, enough for 14 × 14 cells but not for 15 × 15.
    const most = Math.min(gl.getParameter(gl.MAX_FRAGMENT_UNIFORM_VECTORS) as int, MOST_CELLS) - OTHER_UNIFORMS;
    if (matrixX * matrixY <= most) return true;
    if (!this.isRefused) warn(`A convolution of ${matrixX} × ${matrixY} cells was left out: there can be ${most}`);
    this.isRefused = true;
    return false;
  }
}
export const ConvolutionFilter = defineFilter('flash.filters::ConvolutionFilter', BitmapFilter, parameters, {
  implementation: WConvolutionFilter,
});
export type ConvolutionFilter = InstanceType<typeof ConvolutionFilter>;
