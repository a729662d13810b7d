/*
 * Builds and caches the shader programs for single images. The five flags form a key. On a miss,
 * the shared GLSL pieces are joined in the dialect's words, with uniforms and steps for just the
 * parts asked for.
 */
import { bestPrecision } from '../../gpu/precision';
import type { WContext3D } from '../../gpu/WContext3D';
import type { WProgram3D } from '../../gpu/WProgram3D';
import { as3 } from '../../kernel/class';
import { declareColors, declareImage, placeSquare, sampleImage, transformPremultiplied } from './glsl';
import { ShaderCache } from './ShaderCache';

/** The programs that draw one image: the unit square, placed by matrices. */
export class WGLSingleShaders extends ShaderCache {
  static {
    as3(this, 'flash.__native.renderer.webgl.shaders::WGLSingleShaders');
  }

  getProgram(
    context3D: WContext3D,
    alphaOnly: boolean,
    multiplier: boolean,
    offset: boolean,
    repeat: boolean,
    clamp: boolean,
  ): WProgram3D {
    // Each flag has its own bit, so no two combinations share a program: `repeat` with `offset`
    // gives 8 + 1 = 9. A new flag needs a new bit.
    const key = +clamp * 16 + +repeat * 8 + +alphaOnly * 4 + +multiplier * 2 + +offset;
    const program = this.shadersMap.get(key);
    if (program) return program;
    const { version, input, declareResult, result } = this.dialect;
    const colors = { alphaOnly, multiplier, offset };
    const fill = { repeat, clamp };
    const vertex = placeSquare(this.dialect);
    const fragment = `${version}${bestPrecision}${declareImage(fill)}
${declareColors(colors)}
${input} vec2 vUV;
${declareResult}
void main() {
  vec4 s = ${sampleImage(this.dialect, fill, 'vUV')};
  ${transformPremultiplied(colors, 'fc0', 'fc1')}
  ${result} = s;
}`;
    return this.__make(context3D, key, vertex, fragment);
  }
}
