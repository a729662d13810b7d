import type { PixelSink } from './bitmaps';
import type {
  WContext3DBlendEquation,
  WContext3DBlendFactor,
  WContext3DBufferUsage,
  WContext3DCompareMode,
  WContext3DMipFilter,
  WContext3DProgramType,
  WContext3DStencilAction,
  WContext3DTextureFilter,
  WContext3DTextureFormat,
  WContext3DTriangleFace,
  WContext3DVertexBufferFormat,
  WContext3DWrapMode,
} from './constants';
import type { WIndexBuffer3D } from './WIndexBuffer3D';
import type { WProgram3D } from './WProgram3D';
import type { WTexture } from './WTexture';
import type { WTextureBase } from './WTextureBase';
import type { WVertexBuffer3D } from './WVertexBuffer3D';

export interface ContextAttributes extends WebGLContextAttributes {
  /** Constants are kept as the arrays of the last writes: write each uniform whole, from its first register. */
  optimizeUniforms?: boolean;
}

/** What a scissor rectangle must have. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The GPU context of one canvas. */
export abstract class WContext3D {
  static readonly MAX_SAMPLERS = 8;
  static readonly MAX_ATTRIBUTES = 16;
  static readonly MAX_PROGRAM_REGISTERS = 128;
  static sMaxTextureWidth: int = 4096;
  static sMaxTextureHeight: int = 4096;

  /** 2 on WebGL 2, 1 on WebGL 1. */
  readonly version!: 1 | 2;
  maxBackBufferWidth: int = 0;
  maxBackBufferHeight: int = 0;
  maxTextureWidth: int = 0;
  maxTextureHeight: int = 0;

  /** A WebGL 2 context, else a WebGL 1 context; throws error 3710 when there is neither. */
  declare static createContext: (
    canvas: HTMLCanvasElement,
    attributes?: ContextAttributes,
    stage3D?: any,
  ) => WContext3D;

  abstract get driverInfo(): string;
  abstract get backBufferWidth(): int;
  abstract get backBufferHeight(): int;
  abstract getRenderToTexture(): WTextureBase | null;
  abstract setFrameNumber(frame: number): void;
  abstract getFrameNumber(): number;
  abstract setFrameRate(rate: number): void;
  abstract getFrameRate(): number;

  abstract setViewport(x: int, y: int, width: int, height: int): void;
  abstract configureBackBuffer(
    width: int,
    height: int,
    antiAlias: int,
    enableDepthAndStencil?: boolean,
    wantsBestResolution?: boolean,
  ): void;

  abstract createVertexBuffer(vertices: int, data32PerVertex: int, usage?: WContext3DBufferUsage): WVertexBuffer3D;
  abstract createIndexBuffer(indices: int, usage?: WContext3DBufferUsage): WIndexBuffer3D;
  abstract createTexture(
    width: int,
    height: int,
    format: WContext3DTextureFormat,
    optimizeForRenderToTexture: boolean,
    streamingLevels?: int,
  ): WTexture;
  abstract popTextureFromCache(
    width: int,
    height: int,
    format: WContext3DTextureFormat,
    optimizeForRenderToTexture: boolean,
    streamingLevels?: int,
  ): WTexture | null;
  /** False when the cache doesn't take the texture; its owner disposes it then. */
  abstract pushTextureToCache(texture: WTexture): boolean;
  abstract createProgram(): WProgram3D;

  abstract setScissorRectangle(rectangle: Box | null): void;
  abstract setColorMask(red: boolean, green: boolean, blue: boolean, alpha: boolean): void;
  abstract clear(
    red?: number,
    green?: number,
    blue?: number,
    alpha?: number,
    depth?: number,
    stencil?: int,
    mask?: uint,
  ): void;
  abstract setTextureAt(unit: int, texture: WTextureBase | null): void;
  abstract setRenderToTexture(
    texture: WTextureBase,
    enableDepthAndStencil?: boolean,
    antiAlias?: int,
    surface?: int,
    colorOutput?: int,
  ): void;
  abstract setRenderToBackBuffer(): void;
  abstract setProgram(program: WProgram3D): void;
  abstract setProgramConstantsFromVector(
    type: WContext3DProgramType,
    firstRegister: int,
    values: ArrayLike<number>,
    registers?: int,
  ): void;
  abstract setProgramConstantsFromMatrix(
    type: WContext3DProgramType,
    firstRegister: int,
    matrix: { readonly rawData: ArrayLike<number> },
    transposed?: boolean,
  ): void;
  abstract setProgramConstantsFromFloat32Array(
    type: WContext3DProgramType,
    firstRegister: int,
    values: Float32Array,
    registers?: int,
  ): void;
  abstract setSamplerStateAt(
    unit: int,
    wrap: WContext3DWrapMode,
    filter: WContext3DTextureFilter,
    mipFilter: WContext3DMipFilter,
  ): void;
  /** `offset` counts 32-bit values. */
  abstract setVertexBufferAt(
    slot: int,
    buffer: WVertexBuffer3D | null,
    offset?: int,
    format?: WContext3DVertexBufferFormat,
  ): void;
  abstract setDepthTest(write: boolean, compare: WContext3DCompareMode): void;
  abstract setCulling(face: WContext3DTriangleFace): void;
  abstract setStencilActions(
    face?: WContext3DTriangleFace,
    compare?: WContext3DCompareMode,
    pass?: WContext3DStencilAction,
    stencilFail?: WContext3DStencilAction,
    depthFail?: WContext3DStencilAction,
  ): void;
  abstract setStencilReferenceValue(reference: int, readMask?: int, writeMask?: int): void;
  abstract setBlendFactors(
    source: WContext3DBlendFactor | null,
    destination: WContext3DBlendFactor | null,
    equation?: WContext3DBlendEquation | null,
  ): void;
  /** Null for source or destination: no blending. Null for the alpha values: as for the colours. */
  abstract setBlendFactorsSeparate(
    source: WContext3DBlendFactor | null,
    destination: WContext3DBlendFactor | null,
    equation: WContext3DBlendEquation | null,
    sourceAlpha: WContext3DBlendFactor | 0 | null,
    destinationAlpha: WContext3DBlendFactor | 0 | null,
    equationAlpha: WContext3DBlendEquation | 0 | null,
  ): void;
  /** `firstIndex` is an offset in bytes, two for each index; -1 triangles are all of the buffer's. */
  abstract drawTriangles(indices: WIndexBuffer3D, firstIndex?: int, triangles?: int): void;
  abstract drawToBitmapData(bitmap: PixelSink | null): void;
  abstract drawToBitmapDataPostProcessing(bitmap: PixelSink | null): void;
  abstract finish(): void;
  abstract present(): void;
}
