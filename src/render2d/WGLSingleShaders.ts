/*
 * Builds the GLSL program for one combination of colour and fill options, after looking in the map
 * for one made earlier. `drawSingleImage` asks for it and then fills the uniforms.
 */
import type { WContext3D } from '../gpu/WContext3D';
import type { WProgram3D } from '../gpu/WProgram3D';
import { as3 } from '../kernel/class';
import { declareColors, declareImage, sampleImage, transformPremultiplied } from './glsl';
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
    // One bit an option, so that no two combinations share a program: clamp with multiplier gives
    // 16 + 2 = 18.
    const key = +clamp * 16 + +repeat * 8 + +alphaOnly * 4 + +multiplier * 2 + +offset;
    const program = this.shadersMap.get(key);
    if (program) return program;
    const { version, attribute, output, input, declareResult, result } = this.dialect;
    const colors = { alphaOnly, multiplier, offset };
    const fill = { repeat, clamp };
    // The numbers in the names are the registers that `drawSingleImage` fills: position at 0, and
    // at 4 the source UV, or the pattern UV when filling.
    const vertex = `${version}
${attribute(0, 'vec2')}
${attribute(1, 'vec2')}
uniform mat4 vc0;
uniform mat4 vc4;
uniform vec4 vcPositionScale;
${output} vec2 vUV;
void main() {
  vUV = (vc4 * vec4(va1, 0.0, 1.0)).xy;
  gl_Position = (vc0 * vec4(va0, 0.0, 1.0)) * vcPositionScale;
}`;
    const fragment = `${version}precision highp float;
${declareImage(fill)}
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
