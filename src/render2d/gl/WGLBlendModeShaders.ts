import { bestPrecision } from '../../gpu/precision';
import type { WContext3D } from '../../gpu/WContext3D';
import type { WProgram3D } from '../../gpu/WProgram3D';
import { as3 } from '../../kernel/class';
import { BlendMode, formulaOf, modesWithFormula } from '../blendModes';
import { declareColors, declareImage, placeSquare, sampleImage, transformColor } from './glsl';
import { ShaderCache } from './ShaderCache';

/**
 * The programs for blend modes that the GPU's own blending cannot compute. They read a copy of what lies below the image and
 * give the finished colour.
 */
export class WGLBlendModeShaders extends ShaderCache {
  static {
    as3(this, 'flash.__native.renderer.webgl.shaders::WGLBlendModeShaders');
  }

  /** Objects with these modes need the frame in a bitmap. */
  static readonly sBlendModeWithShader: readonly int[] = modesWithFormula;

  /** The mode itself when there is a program for it, else 0. */
  hasBlendProgram(blendMode: int): int {
    return WGLBlendModeShaders.sBlendModeWithShader.includes(blendMode | 0) ? blendMode | 0 : 0;
  }

  getProgram(
    context3D: WContext3D,
    blendMode: int,
    alphaOnly: boolean,
    multiplier: boolean,
    offset: boolean,
    repeat: boolean,
    clamp: boolean,
  ): WProgram3D {
    const key =
      this.hasBlendProgram(blendMode) * 65536 + +clamp * 16 + +repeat * 8 + +alphaOnly * 4 + +multiplier * 2 + +offset;
    const program = this.shadersMap.get(key);
    if (program) return program;
    const { version, input, texture, declareResult, result } = this.dialect;
    const colors = { alphaOnly, multiplier, offset };
    const fill = { repeat, clamp };
    const vertex = placeSquare(this.dialect, true);
    const fragment = `${version}${bestPrecision}${declareImage(fill)}
uniform sampler2D fs1;
${declareColors(colors)}
${input} vec2 vUV;
${input} vec2 vBelow;
${declareResult}
vec3 above(vec3 c) {
  return vec3(c.r > 0.5, c.g > 0.5, c.b > 0.5);
}
void main() {
  vec4 s = ${sampleImage(this.dialect, fill, 'vUV')};
  vec4 d = ${texture}(fs1, vBelow);
  if (s.a > 0.0) {
    s.rgb /= s.a;
    ${transformColor(colors, 'fc0', 'fc1')}
  }
  ${blendMode === BlendMode.INVERT ? 's.rgb = vec3(1.0);' : ''}
  if (d.a > 0.0) d.rgb /= d.a;
  vec3 b = ${formulaOf(blendMode)!};
  vec4 r = vec4(s.a * s.rgb + d.a * (d.rgb - s.a * (d.rgb + s.rgb - b)), d.a + s.a * (1.0 - d.a));
  ${result} = r;
}`;
    return this.__make(context3D, key, vertex, fragment);
  }
}
