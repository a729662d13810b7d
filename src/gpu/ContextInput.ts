import { IllegalOperationError } from '../core/errors/IllegalOperationError';
import type { ByteArray } from '../core/utils/ByteArray';
import { Error } from '../kernel/errors';
import {
  MAX_PROGRAM_REGISTERS,
  MAX_SAMPLERS,
  WContext3DProgramType,
  WContext3DVertexBufferFormat,
  type WContext3DMipFilter,
  type WContext3DTextureFilter,
  type WContext3DWrapMode,
} from './constants';
import { ContextState } from './ContextState';
import { readCapabilities, type GLCapabilities } from './glCapabilities';
import { FlatRegisters, StoredRegisters, type ConstantRegisters } from './registers';
import { viewOf } from './sources';
import type { WIndexBuffer3D } from './WIndexBuffer3D';
import type { WProgram3D } from './WProgram3D';
import type { WSamplerState } from './WSamplerState';
import type { WTextureBase } from './WTextureBase';
import type { WVertexBuffer3D } from './WVertexBuffer3D';

const sixteen = new Float32Array(16);

/** The part of the context that holds what a draw reads: program, constants, vertices and textures. */
export abstract class ContextInput extends ContextState {
  readonly __capabilities: GLCapabilities;
  readonly __vertexConstants: ConstantRegisters;
  readonly __fragmentConstants: ConstantRegisters;
  protected __program: WProgram3D | null = null;
  /** Multiplies every position. */
  protected readonly __positionScale = new Float32Array([1, 1, 1, 1]);
  protected readonly __samplerStates: readonly WSamplerState[];
  private readonly __samplerTextures: (WTextureBase | null)[] = Array.from({ length: MAX_SAMPLERS }, () => null);
  /** Bit n: unit n must be bound before the next draw. */
  private __samplerDirty: int = 0;

  constructor(
    gl: WebGL2RenderingContext,
    readonly __optimizeUniforms: boolean,
  ) {
    super(gl);
    this.__capabilities = readCapabilities(gl);
    const pool: Float32Array[][] = [];
    const registers = (): ConstantRegisters =>
      __optimizeUniforms ? new StoredRegisters(pool) : new FlatRegisters(MAX_PROGRAM_REGISTERS);
    this.__vertexConstants = registers();
    this.__fragmentConstants = registers();
    this.__samplerStates = Array.from({ length: MAX_SAMPLERS }, () => this.__createSamplerState());
  }

  protected abstract __createSamplerState(): WSamplerState;
  /** Sets how the unit reads the texture, which is bound there. */
  protected abstract __applySamplerState(unit: int, texture: WTextureBase): void;

  setProgram(program: WProgram3D): void {
    if (!program) throw new IllegalOperationError();
    if (this.__stateCache.updateProgram3D(program)) {
      program.apply();
      program.setPositionScale(this.__positionScale);
      this.__program = program;
    }
    // Also for the program in force: `setSamplerStateAt` may have spoken since.
    this.__samplerDirty |= program.__samplerUsageMask;
    for (let unit = 0; unit < MAX_SAMPLERS; unit++) this.__samplerStates[unit]!.copyFrom(program.__samplerStates[unit]);
  }

  /** Writes registers of four numbers each; -1 stands for as many as there are numbers for. */
  setProgramConstantsFromVector(
    type: WContext3DProgramType,
    firstRegister: int,
    values: ArrayLike<number>,
    registers: int = -1,
  ): void {
    if (registers === 0) return;
    const count = registers === -1 ? Math.ceil(values.length / 4) : registers;
    const isVertex = type === WContext3DProgramType.VERTEX;
    (isVertex ? this.__vertexConstants : this.__fragmentConstants).write(firstRegister, values, count);
    this.__program?.markDirty(isVertex, firstRegister, count);
  }

  setProgramConstantsFromFloat32Array(
    type: WContext3DProgramType,
    firstRegister: int,
    values: Float32Array,
    registers: int = -1,
  ): void {
    this.setProgramConstantsFromVector(type, firstRegister, values, registers);
  }

  setProgramConstantsFromMatrix(
    type: WContext3DProgramType,
    firstRegister: int,
    matrix: { readonly rawData: ArrayLike<number> },
    transposed: boolean = false,
  ): void {
    const { rawData } = matrix;
    for (let i = 0; i < 16; i++) sixteen[i] = rawData[transposed ? ((i & 3) << 2) | (i >> 2) : i]!;
    this.setProgramConstantsFromVector(type, firstRegister, sixteen, 4);
  }

  /** Floats in the platform's byte order; -1 registers: as many as the byte array holds. */
  setProgramConstantsFromByteArray(
    type: WContext3DProgramType,
    firstRegister: int,
    registers: int,
    bytes: ByteArray,
    byteOffset: int,
  ): void {
    const start = 4 * Math.trunc(byteOffset / 4);
    const count = registers === -1 ? Math.max(0, Math.floor((bytes.length - start) / 16)) : registers;
    if (count === 0) return;
    this.setProgramConstantsFromVector(type, firstRegister, viewOf(Float32Array, bytes, start, 4 * count), count);
  }

  /** `offset` counts 32-bit values. */
  setVertexBufferAt(
    slot: int,
    buffer: WVertexBuffer3D | null,
    offset: int = 0,
    format: WContext3DVertexBufferFormat = WContext3DVertexBufferFormat.FLOAT_4,
  ): void {
    const gl = this.__gl;
    if (!(format >= WContext3DVertexBufferFormat.FLOAT_1 && format <= WContext3DVertexBufferFormat.BYTES_4))
      throw new IllegalOperationError();
    if (!this.__stateCache.updateVertexBuffer(slot, buffer, offset, format)) return;
    if (!buffer) {
      gl.disableVertexAttribArray(slot);
      gl.bindBuffer(gl.ARRAY_BUFFER, null);
      return;
    }
    gl.enableVertexAttribArray(slot);
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer.__id);
    if (format === WContext3DVertexBufferFormat.BYTES_4)
      gl.vertexAttribPointer(slot, 4, gl.UNSIGNED_BYTE, true, buffer.__stride, 4 * offset);
    else gl.vertexAttribPointer(slot, format, gl.FLOAT, false, buffer.__stride, 4 * offset);
  }

  /** Counts from the next `setTextureAt` or `setProgram` for the unit on: set it before the texture. */
  setSamplerStateAt(
    unit: int,
    wrap: WContext3DWrapMode,
    filter: WContext3DTextureFilter,
    mipFilter: WContext3DMipFilter,
  ): void {
    const state = this.__samplerStates[unit];
    if (!state) throw new Error('sampler out of range');
    state.set(wrap, filter, mipFilter, this.__capabilities.anisotropy);
  }

  setTextureAt(unit: int, texture: WTextureBase | null): void {
    if (texture === this.__samplerTextures[unit]) {
      if (!texture || texture.__sampledAs(this.__samplerStates[unit])) return;
    } else this.__samplerTextures[unit] = texture;
    this.__samplerDirty |= 1 << unit;
  }

  /** A texture has a new texture object: the units that read it must bind that. */
  __textureReplaced(texture: WTextureBase): void {
    for (let unit = 0; unit < MAX_SAMPLERS; unit++)
      if (this.__samplerTextures[unit] === texture) this.__samplerDirty |= 1 << unit;
  }

  /** Brings WebGL up to date for a draw. */
  protected __flushInput(program: WProgram3D): void {
    if (this.__samplerDirty) this.__bindTextures();
    program.flush();
  }

  private __bindTextures(): void {
    const gl = this.__gl;
    for (let unit = 0; this.__samplerDirty !== 0; unit++) {
      if (!(this.__samplerDirty & (1 << unit))) continue;
      this.__samplerDirty &= ~(1 << unit);
      const texture = this.__samplerTextures[unit];
      const object = texture ? texture.getGLTexture() : null;
      if (this.__stateCache.updateTexture(unit, object)) {
        this.__activate(unit);
        gl.bindTexture(texture ? texture.__textureTarget : gl.TEXTURE_2D, object);
      }
      if (texture) this.__applySamplerState(unit, texture);
    }
  }

  /** Before calls that mean the texture of a unit. */
  protected __activate(unit: int): void {
    if (this.__stateCache.updateActiveTextureSample(unit)) this.__gl.activeTexture(this.__gl.TEXTURE0 + unit);
  }

  /** Uploads go through here too: what is bound must be what the record says. */
  __bindIndexBuffer(indices: WIndexBuffer3D): void {
    const gl = this.__gl;
    if (this.__stateCache.updateIndexBuffer(indices)) gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, indices.__id);
  }
}
