import { IllegalOperationError } from '../core/errors/IllegalOperationError';
import type { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import { Error } from '../kernel/errors';
import { build, logError } from '../kernel/log';
import { convertAGAL } from './agal/convert';
import { MAX_ATTRIBUTES } from './constants';
import type { ConstantRegisters } from './registers';
import type { WContext3D } from './WContext3D';
import type { WSamplerState } from './WSamplerState';
import { WGLUniform } from './WUniform';
import { WUniformMap } from './WUniformMap';

const SAMPLER_2D = 0x8b5e;
const SAMPLER_CUBE = 0x8b60;

/**
 * A vertex and a fragment shader. Names of its GLSL carry meaning: attributes `va0` … are the context's vertex buffers 0 …,
 * uniforms `vc4` and `fc4` read the vertex and fragment constants from register 4 on, a sampler's last digit is its
 * texture unit, and the vertex shader multiplies its position by `vcPositionScale` (vec4).
 */
export abstract class WProgram3D {
  static {
    as3(this, 'flash.__native.renderer3D.shaders::WProgram3D');
  }

  protected readonly __gl: WebGL2RenderingContext;
  private __programID: WebGLProgram | null = null;
  private __vertexShaderID: WebGLShader | null = null;
  private __fragmentShaderID: WebGLShader | null = null;
  __vertexSource: string = '';
  __fragmentSource: string = '';

  /** What follows is known. */
  private __hasUniforms = true;
  private __vertexUniformMap = new WUniformMap([]);
  private __fragmentUniformMap = new WUniformMap([]);
  private __samplerUniforms: WGLUniform[] = [];
  private __positionScale: WGLUniform | null = null;
  /** Bit n: texture unit n is read. */
  __samplerUsageMask: int = 0;
  /** By texture unit: how the program wants to read it. */
  readonly __samplerStates: (WSamplerState | undefined)[] = [];

  constructor(private readonly __context: WContext3D) {
    this.__gl = __context.__gl;
  }

  /** Converts and uploads programs in the bytecode of the 3D interface. */
  uploadFromAGAL(vertex: ByteArray, fragment: ByteArray): void {
    const states: WSamplerState[] = [];
    const vertexText = this.__convert(vertex);
    this.uploadFromGLSL(vertexText, this.__convert(fragment, states));
    for (let unit = 0; unit < states.length; unit++) this.__samplerStates[unit] = states[unit];
  }

  /** The GLSL of a program; its samplers' states go into the list, under their units. */
  protected abstract __convert(agal: ByteArray, samplerStates?: WSamplerState[]): string;

  uploadFromGLSL(vertex: string, fragment: string): void {
    const gl = this.__gl;
    this.deleteShaders();
    this.__vertexSource = vertex;
    this.__fragmentSource = fragment;
    this.__vertexShaderID = gl.createShader(gl.VERTEX_SHADER)!;
    this.compile(this.__vertexShaderID, vertex, 'vertex');
    this.__fragmentShaderID = gl.createShader(gl.FRAGMENT_SHADER)!;
    this.compile(this.__fragmentShaderID, fragment, 'fragment');

    const program = (this.__programID = gl.createProgram()!);
    gl.attachShader(program, this.__vertexShaderID);
    gl.attachShader(program, this.__fragmentShaderID);
    for (let slot = 0; slot < MAX_ATTRIBUTES; slot++)
      if (vertex.includes(` va${slot}`)) gl.bindAttribLocation(program, slot, `va${slot}`);
    gl.linkProgram(program);
    this.__hasUniforms = false;
    this.__context.__stateCache.updateProgram3D(null);
  }

  private compile(shader: WebGLShader, source: string, stage: 'vertex' | 'fragment'): void {
    const gl = this.__gl;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    // Asking for the status waits for the driver.
    if (!build.debug || gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return;
    const log = gl.getShaderInfoLog(shader);
    if (log) logError(`${stage}: ${log}`);
    throw new Error(`Error compiling ${stage} shader: ${log}`);
  }

  /**
   * Asks what the program's uniforms are, once. The question waits for everything that the GPU has been given, so it comes late enough
   * for the driver to have linked the program meanwhile, and best before anything large.
   */
  prepare(): void {
    if (this.__hasUniforms) return;
    this.__hasUniforms = true;
    // WebGL would go on with the program before it. Without any it draws nothing.
    if (!this.__gl.getProgramParameter(this.__programID!, this.__gl.LINK_STATUS)) return this.deleteShaders();
    this.__buildUniformList(this.__programID!);
  }

  private __buildUniformList(program: WebGLProgram): void {
    const { __gl: gl, __context: context } = this;
    const vertex: WGLUniform[] = [];
    const fragment: WGLUniform[] = [];
    this.__samplerUniforms = [];
    this.__samplerUsageMask = 0;
    this.__positionScale = null;
    const mirror = (uniform: WGLUniform, registers: ConstantRegisters, list: WGLUniform[]): void => {
      const first = parseInt(uniform.name.slice(2), 10);
      if (Number.isNaN(first)) return;
      uniform.mirror(registers, first, !context.__optimizeUniforms);
      list.push(uniform);
    };
    const count = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) as int;
    for (let i = 0; i < count; i++) {
      const info = gl.getActiveUniform(program, i)!;
      const name = info.name.split('[')[0]!;
      const uniform = new WGLUniform(gl, gl.getUniformLocation(program, info.name), name, info.type, info.size);
      if (name === 'vcPositionScale') this.__positionScale = uniform;
      else if (name.startsWith('vc')) mirror(uniform, context.__vertexConstants, vertex);
      else if (name.startsWith('fc')) mirror(uniform, context.__fragmentConstants, fragment);
      else if (info.type === SAMPLER_2D || info.type === SAMPLER_CUBE) {
        // An alpha companion ("fs0_alpha") reads the same unit as its sampler.
        uniform.regIndex = +name.replace(/_alpha$/, '').slice(-1);
        this.__samplerUniforms.push(uniform);
        this.__samplerUsageMask |= ((1 << uniform.regCount) - 1) << uniform.regIndex;
      }
    }
    this.__vertexUniformMap = new WUniformMap(vertex);
    this.__fragmentUniformMap = new WUniformMap(fragment);
  }

  /** Makes the program WebGL's current one. */
  apply(): void {
    const gl = this.__gl;
    this.prepare();
    gl.useProgram(this.__programID);
    this.__vertexUniformMap.markAllDirty();
    this.__fragmentUniformMap.markAllDirty();
    for (const sampler of this.__samplerUniforms) {
      if (sampler.regCount !== 1) throw new IllegalOperationError('!!! TODO: uniform location on webgl');
      gl.uniform1i(sampler.location, sampler.regIndex);
    }
  }

  /** Constants were written. */
  markDirty(vertex: boolean, first: int, count: int): void {
    (vertex ? this.__vertexUniformMap : this.__fragmentUniformMap).markDirty(first, count);
  }

  setPositionScale(scale: Float32Array): void {
    if (this.__positionScale) this.__gl.uniform4fv(this.__positionScale.location, scale);
  }

  /** Sends the constants that were written since the last draw. */
  flush(): void {
    this.__vertexUniformMap.flush();
    this.__fragmentUniformMap.flush();
  }

  dispose(): void {
    this.deleteShaders();
  }

  deleteShaders(): void {
    const gl = this.__gl;
    gl.deleteProgram(this.__programID);
    gl.deleteShader(this.__vertexShaderID);
    gl.deleteShader(this.__fragmentShaderID);
    this.__programID = this.__vertexShaderID = this.__fragmentShaderID = null;
  }
}

export abstract class WGLProgram3D extends WProgram3D {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.shaders::WGLProgram3D');
  }
}

export class WGL20Program3D extends WGLProgram3D {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl20.shaders::WGL20Program3D');
  }

  protected __convert(agal: ByteArray, samplerStates?: WSamplerState[]): string {
    return convertAGAL(this.__gl, 2, agal, samplerStates);
  }
}

export class WGL10Program3D extends WGLProgram3D {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl10.shaders::WGL10Program3D');
  }

  protected __convert(agal: ByteArray, samplerStates?: WSamplerState[]): string {
    return convertAGAL(this.__gl, 1, agal, samplerStates);
  }
}
