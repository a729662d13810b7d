import { bestPrecision } from '../../gpu/precision';
import type { WContext3D } from '../../gpu/WContext3D';
import type { WProgram3D } from '../../gpu/WProgram3D';
import { as3 } from '../../kernel/class';
import { colorKey, transformPremultiplied, type ColorFlags } from './glsl';
import { ShaderCache } from './ShaderCache';

/** The programs that draw batches: positions come in clip space, colour transforms with each vertex. */
export class WGLBatchingShaders extends ShaderCache {
  static {
    as3(this, 'flash.__native.renderer.webgl.shaders::WGLBatchingShaders');
  }

  /** `smoothingMix`, on WebGL 2: the vertices say whether they want the smooth sampler `fs1`. */
  getProgram(
    context3D: WContext3D,
    alphaOnly: boolean,
    multiplier: boolean,
    offset: boolean,
    smoothingMix: boolean,
  ): WProgram3D {
    const key = +smoothingMix * 8 + +alphaOnly * 4 + +multiplier * 2 + +offset;
    const program = this.shadersMap.get(key);
    if (program) return program;
    const flags = { alphaOnly, multiplier, offset };
    return this.__make(context3D, key, this.__vertex(smoothingMix), this.__fragment(flags, smoothingMix));
  }

  private __vertex(smoothingMix: boolean): string {
    const { version, attribute, output } = this.dialect;
    return `${version}
${attribute(0, 'vec2')}
${attribute(1, 'vec2')}
${attribute(2, 'vec4')}
${attribute(3, 'vec4')}
${smoothingMix ? attribute(4, 'float') : ''}
uniform vec4 vcPositionScale;
${output} vec2 vUV;
${output} vec4 vColMult;
${output} vec4 vColOffset;
${smoothingMix ? `${output} float vSamplIndex;` : ''}
void main() {
  vUV = va1;
  vColMult = va2;
  vColOffset = va3;
  ${smoothingMix ? 'vSamplIndex = va4;' : ''}
  gl_Position = vec4(va0, 0.0, 1.0) * vcPositionScale;
}`;
  }

  private __fragment(flags: ColorFlags, smoothingMix: boolean): string {
    const { version, input, texture, declareResult, result } = this.dialect;
    return `${version}${bestPrecision}uniform sampler2D fs0;
${smoothingMix ? `uniform sampler2D fs1;\n${input} float vSamplIndex;` : ''}
${input} vec2 vUV;
${colorKey(flags) ? `${input} vec4 vColMult;\n${input} vec4 vColOffset;` : ''}
${declareResult}
void main() {
  vec4 s = ${smoothingMix ? `vSamplIndex > 0.5 ? ${texture}(fs1, vUV) : ` : ''}${texture}(fs0, vUV);
  ${transformPremultiplied(flags, 'vColMult', 'vColOffset')}
  ${result} = s;
}`;
  }
}
