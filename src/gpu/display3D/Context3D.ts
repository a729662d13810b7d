/*
 * Translates the calls of content into calls on a `WContext3D`: texts become values of its
 * enumerations, loose arguments become whole numbers or booleans, and wrapper objects are
 * exchanged for the native ones that `__native()` gives. The state of rendering lives in that
 * native context; this class holds just a reference to it and to its `Stage3D`. Buffers, textures
 * and programs get `this` in their constructors and reach back through `__wctx3D` to create their
 * native half. An unknown text throws in `toNative` before the native call is made, so the
 * rendering state stays as it was.
 */
import type { Matrix3D } from '../../core/geom/Matrix3D';
import type { Rectangle } from '../../core/geom/Rectangle';
import { ByteArray } from '../../core/utils/ByteArray';
import { VectorNumber, type Vector } from '../../core/vector/vectors';
import type { Stage3D } from '../../display/stage/Stage3D';
import { as3 } from '../../kernel/class';
import { strict } from '../../kernel/types';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { WContext3D, type ContextAttributes } from '../WContext3D';
import { WTextureBase } from '../WTextureBase';
import {
  Context3DBlendEquation,
  Context3DBlendFactor,
  Context3DClearMask,
  Context3DCompareMode,
  Context3DMipFilter,
  Context3DProfile,
  Context3DProgramType,
  Context3DStencilAction,
  Context3DTextureFilter,
  Context3DTriangleFace,
  Context3DVertexBufferFormat,
  Context3DWrapMode,
} from './constants';
import { CubeTexture } from './CubeTexture';
import { IndexBuffer3D } from './IndexBuffer3D';
import { Program3D } from './Program3D';
import { RectangleTexture } from './RectangleTexture';
import { Texture } from './Texture';
import type { TextureBase } from './TextureBase';
import { VertexBuffer3D } from './VertexBuffer3D';
import { VideoTexture } from './VideoTexture';

/** The 3D interface that content draws with, on the canvas of a `Stage3D`. It names values by texts. */
export class Context3D {
  static {
    as3(this, 'flash.display3D::Context3D', { final: true });
  }

  /**
   * Static, so content can ask before it has a context. The answer is fixed and does not depend on
   * the device.
   */
  static get supportsVideoTexture(): boolean {
    return true;
  }

  /** @internal */
  readonly __wctx3D: WContext3D;

  /** @internal `Stage3D.requestContext3D` makes them. */
  constructor(
    canvas: HTMLCanvasElement,
    attributes: ContextAttributes,
    private readonly __stage3D: Stage3D,
  ) {
    // The `Stage3D` goes to the native context and is also kept here, because `dispose` asks it
    // for a new context.
    this.__wctx3D = WContext3D.createContext(canvas, attributes, __stage3D);
  }

  get driverInfo(): string {
    return this.__wctx3D.driverInfo;
  }

  /**
   * Fixed at 'baseline' and not read from the native context, so it tells nothing of what the
   * device can do.
   */
  get profile(): string {
    return Context3DProfile.BASELINE;
  }

  get backBufferWidth(): int {
    return this.__wctx3D.backBufferWidth;
  }

  get backBufferHeight(): int {
    return this.__wctx3D.backBufferHeight;
  }

  get maxBackBufferWidth(): int {
    return this.__wctx3D.maxBackBufferWidth;
  }

  get maxBackBufferHeight(): int {
    return this.__wctx3D.maxBackBufferHeight;
  }

  /**
   * The figure is a static field of `WTextureBase`, so it is shared by all contexts and not
   * counted for this one alone.
   */
  get totalGPUMemory(): number {
    return WTextureBase.__vramUsed;
  }

  get enableErrorChecking(): boolean {
    return this.__wctx3D.enableErrorChecking;
  }
  set enableErrorChecking(value: boolean) {
    this.__wctx3D.enableErrorChecking = !!value;
  }

  configureBackBuffer(
    width: int,
    height: int,
    antiAlias: int,
    enableDepthAndStencil: boolean = true,
    wantsBestResolution: boolean = false,
  ): void {
    const context = this.__wctx3D;
    // `| 0` gives a signed 32-bit integer: 800.7 becomes 800, and NaN or undefined becomes 0. `!!`
    // does the same job for booleans. The other methods use both idioms because content may pass
    // values that do not fit the declared types.
    context.configureBackBuffer(width | 0, height | 0, antiAlias | 0, !!enableDepthAndStencil, !!wantsBestResolution);
    // Makes the back buffer the target again, so after a change of size nothing is drawn to a
    // texture that was set with `setRenderToTexture` until that is called anew.
    context.setRenderToBackBuffer();
  }

  /** Gives the memory of the picture back. `recreate`: the slot offers the context anew. */
  dispose(recreate: boolean = true): void {
    // Comes before the change of size, so that the back buffer and not some texture is the target
    // when it shrinks.
    this.__wctx3D.setRenderToBackBuffer();
    // A size of 0 × 0 is what gives the memory back. The native context is not let go of:
    // `__wctx3D` is readonly and still refers to it.
    this.__wctx3D.configureBackBuffer(0, 0, 0);
    // This is the default. Whoever wants a lasting end has to pass false, or the slot is asked for
    // a context at once.
    if (recreate) this.__stage3D.requestContext3D();
  }

  /**
   * The usage text is translated in the constructor of `VertexBuffer3D`, so an unknown one throws
   * from here and no native buffer is made.
   */
  createVertexBuffer(numVertices: int, data32PerVertex: int, bufferUsage: string = 'staticDraw'): VertexBuffer3D {
    return new VertexBuffer3D(this, numVertices, data32PerVertex, bufferUsage);
  }

  createIndexBuffer(numIndices: int, bufferUsage: string = 'staticDraw'): IndexBuffer3D {
    return new IndexBuffer3D(this, numIndices, bufferUsage);
  }

  createTexture(
    width: int,
    height: int,
    format: string,
    optimizeForRenderToTexture: boolean,
    streamingLevels: int = 0,
  ): Texture {
    return new Texture(this, width, height, format, optimizeForRenderToTexture, streamingLevels);
  }

  createCubeTexture(
    size: int,
    format: string,
    optimizeForRenderToTexture: boolean,
    streamingLevels: int = 0,
  ): CubeTexture {
    return new CubeTexture(this, size, format, optimizeForRenderToTexture, streamingLevels);
  }

  createRectangleTexture(
    width: int,
    height: int,
    format: string,
    optimizeForRenderToTexture: boolean,
  ): RectangleTexture {
    return new RectangleTexture(this, width, height, format, optimizeForRenderToTexture);
  }

  createVideoTexture(): VideoTexture {
    return new VideoTexture(this);
  }

  createProgram(): Program3D {
    return new Program3D(this);
  }

  clear(
    red: number = 0,
    green: number = 0,
    blue: number = 0,
    alpha: number = 1,
    depth: number = 1,
    stencil: uint = 0,
    mask: uint = 0xffffffff,
  ): void {
    // The unary `+` makes numbers but keeps fractions, which `| 0` would cut off: a red of 0.5 has
    // to stay 0.5. The default mask has all 32 bits set, of which `toNative` looks at three; a
    // mask of 3 means colour and depth and leaves the stencil alone.
    this.__wctx3D.clear(+red, +green, +blue, +alpha, +depth, stencil | 0, Context3DClearMask.toNative(mask));
  }

  /**
   * An index takes two bytes, so the third triangle, at `firstIndex` 6, begins at byte 12.
   * `numTriangles` is not scaled, and its default of −1 reaches the native context as it is.
   */
  drawTriangles(indexBuffer: IndexBuffer3D, firstIndex: int = 0, numTriangles: int = -1): void {
    // The GPU context counts bytes.
    this.__wctx3D.drawTriangles(strict(indexBuffer, IndexBuffer3D)!.__native(), 2 * (firstIndex | 0), numTriangles | 0);
  }

  drawToBitmapData(destination: BitmapData): void {
    this.__wctx3D.drawToBitmapData(destination);
  }

  present(): void {
    this.__wctx3D.present();
  }

  /**
   * One pair of factors, with no say over the equation. `setBlendFactorsSeparate` takes a pair and
   * an equation for colour and another for alpha.
   */
  setBlendFactors(sourceFactor: string, destinationFactor: string): void {
    const source = Context3DBlendFactor.toNative(sourceFactor);
    this.__wctx3D.setBlendFactors(source, Context3DBlendFactor.toNative(destinationFactor));
  }

  setBlendFactorsSeparate(
    sourceFactor: string,
    destinationFactor: string,
    equation: string,
    sourceAlphaFactor: string,
    destinationAlphaFactor: string,
    alphaEquation: string,
  ): void {
    this.__wctx3D.setBlendFactorsSeparate(
      Context3DBlendFactor.toNative(sourceFactor),
      Context3DBlendFactor.toNative(destinationFactor),
      Context3DBlendEquation.toNative(equation),
      Context3DBlendFactor.toNative(sourceAlphaFactor),
      Context3DBlendFactor.toNative(destinationAlphaFactor),
      Context3DBlendEquation.toNative(alphaEquation),
    );
  }

  setColorMask(red: boolean, green: boolean, blue: boolean, alpha: boolean): void {
    this.__wctx3D.setColorMask(!!red, !!green, !!blue, !!alpha);
  }

  setCulling(triangleFaceToCull: string): void {
    this.__wctx3D.setCulling(Context3DTriangleFace.toNative(triangleFaceToCull));
  }

  setDepthTest(depthMask: boolean, passCompareMode: string): void {
    this.__wctx3D.setDepthTest(!!depthMask, Context3DCompareMode.toNative(passCompareMode));
  }

  /**
   * With the defaults each comparison passes and each action keeps the stored value, so a call
   * without arguments makes the stencil test have no effect. Mind the order of the actions: both
   * passed, stencil failed, depth failed. `stencilOp` of WebGL begins with the failures.
   */
  setStencilActions(
    triangleFace: string = 'frontAndBack',
    compareMode: string = 'always',
    actionOnBothPass: string = 'keep',
    actionOnStencilFail: string = 'keep',
    actionOnDepthFail: string = 'keep',
  ): void {
    this.__wctx3D.setStencilActions(
      Context3DTriangleFace.toNative(triangleFace),
      Context3DCompareMode.toNative(compareMode),
      Context3DStencilAction.toNative(actionOnBothPass),
      Context3DStencilAction.toNative(actionOnStencilFail),
      Context3DStencilAction.toNative(actionOnDepthFail),
    );
  }

  /**
   * The masks default to 255, all eight bits of a stencil value. The three numbers are passed on
   * without conversion.
   */
  setStencilReferenceValue(referenceValue: uint, readMask: uint = 255, writeMask: uint = 255): void {
    this.__wctx3D.setStencilReferenceValue(referenceValue, readMask, writeMask);
  }

  setScissorRectangle(rectangle: Rectangle | null): void {
    this.__wctx3D.setScissorRectangle(rectangle);
  }

  setRenderToBackBuffer(): void {
    this.__wctx3D.setRenderToBackBuffer();
  }

  /**
   * Needs a texture, since `__native()` is called on it without a check for null. The way back to
   * the canvas is `setRenderToBackBuffer`.
   */
  setRenderToTexture(
    texture: TextureBase,
    enableDepthAndStencil: boolean = false,
    antiAlias: int = 0,
    surfaceSelector: int = 0,
    colorOutputIndex: int = 0,
  ): void {
    this.__wctx3D.setRenderToTexture(
      texture.__native(),
      !!enableDepthAndStencil,
      antiAlias | 0,
      surfaceSelector | 0,
      colorOutputIndex | 0,
    );
  }

  setProgram(program: Program3D): void {
    // If `strict` yields no program, the native context gets null and never undefined.
    this.__wctx3D.setProgram(strict(program, Program3D)?.__native() ?? null);
  }

  /**
   * `strict` wants a vector of numbers, so a vector of another element type does not do. The
   * default `numRegisters` of −1 is left to the native context to interpret.
   */
  setProgramConstantsFromVector(
    programType: string,
    firstRegister: int,
    data: Vector<number>,
    numRegisters: int = -1,
  ): void {
    this.__wctx3D.setProgramConstantsFromVector(
      Context3DProgramType.toNative(programType),
      firstRegister | 0,
      strict(data, VectorNumber)!,
      numRegisters | 0,
    );
  }

  setProgramConstantsFromMatrix(
    programType: string,
    firstRegister: int,
    matrix: Matrix3D,
    transposedMatrix: boolean = false,
  ): void {
    const type = Context3DProgramType.toNative(programType);
    this.__wctx3D.setProgramConstantsFromMatrix(type, firstRegister | 0, matrix, !!transposedMatrix);
  }

  setProgramConstantsFromByteArray(
    programType: string,
    firstRegister: int,
    numRegisters: int,
    data: ByteArray,
    byteArrayOffset: uint,
  ): void {
    // The offset is a `uint`, hence `>>> 0`: it keeps values from 2147483648 up positive, where `|
    // 0` would make them negative.
    this.__wctx3D.setProgramConstantsFromByteArray(
      Context3DProgramType.toNative(programType),
      firstRegister | 0,
      numRegisters | 0,
      strict(data, ByteArray)!,
      byteArrayOffset >>> 0,
    );
  }

  /**
   * The three settings travel together. To change the filter alone, content has to repeat the wrap
   * and mip texts.
   */
  setSamplerStateAt(sampler: int, wrap: string, filter: string, mipfilter: string): void {
    this.__wctx3D.setSamplerStateAt(
      sampler | 0,
      Context3DWrapMode.toNative(wrap),
      Context3DTextureFilter.toNative(filter),
      Context3DMipFilter.toNative(mipfilter),
    );
  }

  /**
   * Any kind of texture fits, because `__native()` comes from `TextureBase`. Null is allowed and
   * passed on as null.
   */
  setTextureAt(sampler: int, texture: TextureBase | null): void {
    this.__wctx3D.setTextureAt(sampler | 0, texture?.__native() ?? null);
  }

  /**
   * `format` is translated even if `buffer` is null, so a call that passes no buffer still needs a
   * valid text or the default.
   */
  setVertexBufferAt(index: int, buffer: VertexBuffer3D | null, bufferOffset: int = 0, format: string = 'float4'): void {
    this.__wctx3D.setVertexBufferAt(
      index | 0,
      strict(buffer, VertexBuffer3D)?.__native() ?? null,
      bufferOffset | 0,
      Context3DVertexBufferFormat.toNative(format),
    );
  }
}
