import { Matrix } from '../core/geom/Matrix';
import type { Matrix3D } from '../core/geom/Matrix3D';
import { Rectangle } from '../core/geom/Rectangle';
import { DynamicAtlas } from '../core/utils/DynamicAtlas';
import {
  WContext3DMipFilter,
  WContext3DProgramType,
  WContext3DTextureFilter,
  WContext3DTriangleFace,
  WContext3DWrapMode,
} from '../gpu/constants';
import type { WContext3D } from '../gpu/WContext3D';
import type { WIndexBuffer3D } from '../gpu/WIndexBuffer3D';
import type { WProgram3D } from '../gpu/WProgram3D';
import type { WTextureBase } from '../gpu/WTextureBase';
import type { WVertexBuffer3D } from '../gpu/WVertexBuffer3D';
import type { KeyboardEvent } from '../events/KeyboardEvent';
import { as3, definitionOf, type Class } from '../kernel/class';
import { current } from '../kernel/current';
import { logError, trace } from '../kernel/log';
import { BlendMode } from '../swf/data/BlendMode';
import { align, snap } from './alignment';
import type { BitmapData } from './BitmapData';
import { blendFactorsOf } from './blendFactors';
import { debugFlags } from './debugFlags';
import { DynamicAtlasFloatScheme } from './DynamicAtlasFloatScheme';
import { frame } from './frame';
import { hidesImage, steerDebugView } from './renderDebugView';
import type { WebGLContext2D } from './WebGLContext2D';
import type { WGLBatchingShaders } from './WGLBatchingShaders';
import type { WGLBlendModeShaders } from './WGLBlendModeShaders';
import type { WGLSingleShaders } from './WGLSingleShaders';

const { VERTEX, FRAGMENT } = WContext3DProgramType;
const { NEAREST, LINEAR } = WContext3DTextureFilter;

/** Pixels around each image in the atlas, which repeat its edges: smoothing reads them. */
export const BORDER = 3;

/** Multipliers from here on mean 0. */
export const MAX_MULTIPLIER = 64;

/** A 4 × 4 matrix of which only what an affine map of the plane needs is ever written. */
const matrix3D = (): Float32Array => new Float32Array([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]);
const setMatrix = (m: Float32Array, a: number, b: number, c: number, d: number, tx: number, ty: number): void => {
  m[0] = a;
  m[1] = b;
  m[4] = c;
  m[5] = d;
  m[12] = tx;
  m[13] = ty;
};

const imageMatrix = new Matrix();
const areaMatrix = new Matrix();
const scissor = new Rectangle();
const copyArea = new Rectangle();

/** What differs between the WebGL versions. */
export interface RenderVersion {
  /** 32-bit values a vertex. */
  readonly vertexSize: 12 | 13;
  /** Whether one batch can hold smoothed and unsmoothed images. */
  readonly mixesSmoothing: boolean;
  readonly filterManager: string;
  readonly batchingShaders: WGLBatchingShaders;
  readonly singleShaders: WGLSingleShaders;
  readonly blendModeShaders: WGLBlendModeShaders;
}

/**
 * Draws for a drawing context, whose state it reads. This base owns the atlas, into which small bitmaps are copied so that
 * many draw from one texture; draws single images; and remembers the GPU state that it set last, to set only what changes.
 * `BatchingRender2D` gathers images into batches.
 */
export abstract class WGLRender2D {
  static {
    as3(this, 'flash.__native.renderer.webgl::WGLRender2D');
  }

  __batchEnabled: boolean = false;
  /** 0 to 3: how much of the largest texture the atlas takes; 0 turns it and the batches off. */
  __batchLevel: int = 3;
  /** At most one. */
  readonly __atlases: DynamicAtlasFloatScheme[] = [];
  __atlasWH: int = -1;

  /** Of this frame: images drawn, those drawn by themselves, and batches. */
  __drawImageCount: int = 0;
  __drawSingleCount: int = 0;
  __drawBatchCount: int = 0;
  __frameNumber: int = 0;
  __frameRate: number = 60;
  /** Whether the debugging views are on in this frame. */
  __renderDebug: boolean = false;

  // What the GPU was last set to; undefined when that is unknown.
  protected __curDestTexture: WTextureBase | null | undefined = undefined;
  protected __curProgram: WProgram3D | null = null;
  protected __curBlendMode: int = -1;
  protected __curClipRect: Rectangle | null = null;
  protected __curVertexBuffer: WVertexBuffer3D | null = null;
  private readonly __clip = new Rectangle();

  /** Both begin with the unit square, which single images are drawn with. */
  abstract readonly __vertexBuffer3D: WVertexBuffer3D;
  abstract readonly __indexBuffer3D: WIndexBuffer3D;

  // Constants of a single draw.
  private readonly __position = matrix3D();
  private readonly __sourceUV = matrix3D();
  private readonly __copyUV = matrix3D();
  private readonly __patternUV = matrix3D();
  private readonly __halfTexel = new Float32Array(2);
  private readonly __colorMultiplier = new Float32Array(4);
  private readonly __colorOffset = new Float32Array(4);

  private __filters: object | null = null;

  constructor(
    readonly __ctx: WebGLContext2D,
    readonly __wctx3D: WContext3D,
    readonly __version: RenderVersion,
  ) {
    __wctx3D.setCulling(WContext3DTriangleFace.NONE);
  }

  /** What makes the filters' programs. Filters are built on this renderer, so it looks their class up by name. */
  get __filterManager(): object {
    return (this.__filters ??= new (definitionOf(this.__version.filterManager) as Class<object> &
      (new () => object))());
  }

  // Frame

  frameNumber(n: int): void {
    this.__wctx3D.setFrameNumber(n);
    this.__frameNumber = frame.number = DynamicAtlas._frameNumber = n;
  }

  frameRate(fps: number): void {
    this.__wctx3D.setFrameRate(fps);
    this.__frameRate = frame.rate = fps;
  }

  batchStart(): void {
    this.__batchEnabled = this.__batchLevel !== 0;
    this.__drawImageCount = this.__drawSingleCount = this.__drawBatchCount = 0;
    this.__renderDebug = debugFlags.renderDebug;
  }

  batchStop(): void {
    this.drawBatch();
    this.__batchEnabled = false;
    current.stage?.__stats?.draw(this.__drawImageCount, this.__drawBatchCount, this.__drawSingleCount);
  }

  /** For the batches, at the next `batchStart`; for the atlas, only before it is made. */
  batchLevel(level: int): void {
    this.__batchLevel = level;
  }

  configureBackBuffer(width: int, height: int): void {
    this.__wctx3D.configureBackBuffer(width, height, 0, false);
  }

  present(): void {
    this.drawBatch();
    this.__wctx3D.present();
  }

  // Reading and clearing the target

  /** Makes the target's pixels the content of the bitmap. */
  copyBackBufferToBitmapData(bitmap: BitmapData): void {
    if (this.__bindTarget()) this.__wctx3D.drawToBitmapData(bitmap);
  }

  /** Reads the target's pixels into the bitmap's pixel array. */
  updatePixelsAtBitmapData(bitmap: BitmapData): void {
    if (this.__bindTarget()) this.__wctx3D.drawToBitmapDataPostProcessing(bitmap);
  }

  clear(
    red: number = 0,
    green: number = 0,
    blue: number = 0,
    alpha: number = 1,
    depth: number = 1,
    stencil: int = 0,
    mask: uint = 0xffffffff,
  ): void {
    if (!this.__bindTarget()) return;
    const { __clipFitted, __fittedClip, __clipRect } = this.__ctx;
    this.__setClipRect(__clipFitted ? __fittedClip : __clipRect);
    this.__wctx3D.clear(red, green, blue, alpha, depth, stencil, mask);
  }

  private __bindTarget(): boolean {
    this.drawBatch();
    return this.__setDestBitmapData(this.__ctx.__renderToBitmapData);
  }

  // Custom programs

  setProgramConstantsFromVector(
    type: WContext3DProgramType,
    firstRegister: int,
    data: ArrayLike<number>,
    count: int = -1,
  ): void {
    this.__bindCustomProgram();
    this.__wctx3D.setProgramConstantsFromVector(type, firstRegister, data, count);
  }

  setProgramConstantsFromMatrix(
    type: WContext3DProgramType,
    firstRegister: int,
    matrix: Matrix3D,
    transposed: boolean = false,
  ): void {
    this.__bindCustomProgram();
    this.__wctx3D.setProgramConstantsFromMatrix(type, firstRegister, matrix, transposed);
  }

  private __bindCustomProgram(): void {
    this.drawBatch();
    this.__setProgram(this.__ctx.__program!);
  }

  // GPU state, set only where it changes

  /** Null is the screen. False for a disposed bitmap. */
  protected __setDestBitmapData(bitmap: BitmapData | null): boolean {
    const texture = bitmap && bitmap.__getTexture();
    if (bitmap && !texture) return false;
    if (texture === this.__curDestTexture) return true;
    this.__curDestTexture = texture;
    if (texture) this.__wctx3D.setRenderToTexture(texture);
    else this.__wctx3D.setRenderToBackBuffer();
    // A change of target ends the scissor.
    this.__curClipRect = null;
    return true;
  }

  /** The rectangle is in pixels of the target bound; an empty one ends clipping. */
  protected __setClipRect(rect: Rectangle): void {
    if (this.__curClipRect?.__equals(rect)) return;
    this.__curClipRect = this.__clip.__copyFrom(rect);
    if (rect.isEmpty()) {
      this.__wctx3D.setScissorRectangle(null);
      return;
    }
    scissor.__copyFrom(rect);
    // Textures hold their top row first, and the GPU layer turns every scissor upside down.
    if (this.__curDestTexture) scissor.y = this.__curDestTexture.__height - rect.y - rect.height;
    this.__wctx3D.setScissorRectangle(scissor);
  }

  protected __setBlendMode(mode: int): void {
    if (mode === this.__curBlendMode) return;
    this.__curBlendMode = mode;
    this.__wctx3D.setBlendFactorsSeparate(...blendFactorsOf(mode));
  }

  protected __setProgram(program: WProgram3D): void {
    if (program === this.__curProgram) return;
    this.__curProgram = program;
    this.__wctx3D.setProgram(program);
  }

  protected __setTexture(unit: int, texture: WTextureBase, smoothing: boolean): void {
    const filter = smoothing ? LINEAR : NEAREST;
    this.__wctx3D.setSamplerStateAt(unit, WContext3DWrapMode.CLAMP, filter, WContext3DMipFilter.MIPNONE);
    this.__wctx3D.setTextureAt(unit, texture);
  }

  protected abstract __setVertexBuffer(buffer: WVertexBuffer3D): void;

  // Atlas

  /** Chooses the atlas's side, 0 for none. */
  private __initAtlasScheme(): void {
    const largest = this.__wctx3D.maxTextureWidth || 4096;
    const sides = [0, largest / 4, largest / 2, largest > 4096 ? largest / 2 : largest];
    const side = (this.__atlasWH = sides[this.__batchLevel] ?? largest);
    trace(
      `[Render] maxWH: ${largest}, atlasWH: ${side}, fragmetMaxWH: ${(side / 4096) * 768}, level: ${this.__batchLevel}`,
    );
  }

  private __createNewAtlas(): DynamicAtlasFloatScheme | null {
    if (this.__atlasWH < 0) this.__initAtlasScheme();
    if (this.__atlasWH === 0) return null;
    const atlas = new DynamicAtlasFloatScheme(0, this.__atlasWH, (this.__atlasWH / 4096) * 768);
    this.__atlases.push(atlas);
    return atlas;
  }

  /**
   * Copies a bitmap into the atlas, with a border that repeats its edge pixels. False when there is no room: the bitmap is
   * then drawn by itself. Entries that are `undeletable` stay for good.
   */
  addImageToAtlas(bitmap: BitmapData, undeletable: boolean): boolean {
    const width = bitmap._systemWidth || bitmap._width;
    const height = bitmap._systemHeight || bitmap._height;
    const atlas = this.__atlases[0] ?? this.__createNewAtlas();
    const entry = atlas?.selectPos(width + 2 * BORDER, height + 2 * BORDER, bitmap._uid, bitmap._atlasEntry);
    if (!entry) return false;
    // Bringing the texture up to date counts as a new version.
    bitmap.__getTexture();
    bitmap._atlasEntry = entry;
    bitmap._versionInAtlas = bitmap._version;
    bitmap._listenerDispose = this.__onBitmapDispose;
    entry._undel = undeletable;
    const enabled = this.__pauseBatches();
    const { __ctx: ctx } = this;
    ctx.saveAndReset().setRenderToBitmapData(atlas!._sysBitmapData).blendMode(BlendMode.DISABLED);
    ctx.translate(entry._posX, entry._posY);
    imageMatrix.__setTo(width, 0, 0, height, BORDER, BORDER);
    areaMatrix.__setTo(width + 2 * BORDER, 0, 0, height + 2 * BORDER, 0, 0);
    ctx.drawClamp(bitmap, false, false, imageMatrix, areaMatrix);
    ctx.restore();
    this.__batchEnabled = enabled;
    entry._dirty = true;
    return true;
  }

  private readonly __onBitmapDispose = (bitmap: BitmapData): void => {
    const entry = bitmap._atlasEntry;
    const atlas = entry && this.__atlases[entry._aIndex];
    if (atlas?._id === entry?._aID) atlas?.freePos(bitmap._uid, entry);
  };

  /** For draws in the middle of a draw. Answers what `__batchEnabled` is to be afterwards. */
  private __pauseBatches(): boolean {
    this.drawBatch();
    const enabled = this.__batchEnabled;
    this.__batchEnabled = false;
    return enabled;
  }

  // Images

  abstract drawImage(
    bitmap: BitmapData,
    pixelSnapping: boolean,
    smoothing: boolean,
    useContextProgram: boolean,
    region: Rectangle | null,
  ): void;

  /** Draws what waits in the batch. */
  abstract drawBatch(): void;

  /** Whether a program must blend the image, with a copy of what lies below it. */
  protected __needsDestination(useContextProgram: boolean): boolean {
    const { __blendMode: mode, __renderToBitmapData: target } = this.__ctx;
    return (
      mode > BlendMode.LAYER &&
      !useContextProgram &&
      target !== null &&
      this.__version.blendModeShaders.hasBlendProgram(mode) !== 0
    );
  }

  /** The mode for the GPU's blending. An opaque target keeps its alpha. */
  protected __gpuBlendMode(): int {
    const { __blendMode: mode, __renderToBitmapData: target } = this.__ctx;
    if (mode > BlendMode.LAYER && target && !target._transparent) {
      if (mode === BlendMode.ALPHA) return BlendMode.ALPHA_RGB;
      if (mode === BlendMode.ERASE) return BlendMode.ERASE_RGB;
    }
    return mode || BlendMode.NORMAL_1;
  }

  /**
   * Leaves the clip out for an image of this size that fills it exactly, so that the clip neither costs a scissor nor ends a
   * batch. An image that it would cut brings it back.
   */
  protected __settleClip(width: number, height: number): void {
    const ctx = this.__ctx;
    const { __clipRect: clip, __fittedClip: fitted, __renderToBitmapData: target } = ctx;
    const { a, b, c, d, tx, ty } = ctx.__matrix;
    if (ctx.__clipFitted) {
      const left = tx + Math.min(a * width, 0) + Math.min(c * height, 0);
      const top = ty + Math.min(b * width, 0) + Math.min(d * height, 0);
      const right = tx + Math.max(a * width, 0) + Math.max(c * height, 0);
      const bottom = ty + Math.max(b * width, 0) + Math.max(d * height, 0);
      const { x, y } = fitted;
      if (left >= x && top >= y && right <= x + fitted.width && bottom <= y + fitted.height) return;
      ctx.clipRect(fitted);
    }
    if (a !== 1 || b !== 0 || c !== 0 || d !== 1 || !ctx.__uv0Matrix.__isIdentical()) return;
    let left = Math.max(tx, 0);
    let top = Math.max(ty, 0);
    let right = tx + width;
    let bottom = ty + height;
    if (target) {
      left = Math.min(left, target._width);
      top = Math.min(top, target._height);
      right = Math.min(right, target._width);
      bottom = Math.min(bottom, target._height);
    }
    if (clip.x !== left || clip.y !== top || clip.width !== right - left || clip.height !== bottom - top) return;
    fitted.__copyFrom(clip);
    clip.__identity();
    ctx.__clipFitted = true;
  }

  /**
   * Draws one image by itself. `repeat` and `clamp` fill the unit square of the context's matrix with copies of the bitmap, or
   * with one whose edges go on outward, as `__uv1Matrix` places them.
   */
  drawSingleImage(
    bitmap: BitmapData,
    pixelSnapping: boolean,
    smoothing: boolean,
    useContextProgram: boolean,
    region: Rectangle | null,
    repeat: boolean,
    clamp: boolean,
  ): void {
    this.drawBatch();
    const ctx = this.__ctx;
    const gpu = this.__wctx3D;
    const source = bitmap.__getTexture();
    const target = ctx.__renderToBitmapData;
    if (!source || (this.__renderDebug && this.renderDebug()) || !this.__setDestBitmapData(target)) return;
    this.__drawImageCount++;
    this.__drawSingleCount++;

    // The image, or the part of it that is drawn.
    let width = bitmap._systemWidth || bitmap._width;
    let height = bitmap._systemHeight || bitmap._height;
    let x0 = 0;
    let y0 = 0;
    if (region) {
      x0 = Math.min(Math.max(region.x, 0), width);
      y0 = Math.min(Math.max(region.y, 0), height);
      width = Math.min(Math.max(region.x + Math.max(region.width, 0), 0), width) - x0;
      height = Math.min(Math.max(region.y + Math.max(region.height, 0), 0), height) - y0;
    }

    // The quad that the unit square becomes, in pixels of the target.
    const isPattern = repeat || clamp;
    if (ctx.__clipFitted || ctx.__clipRect.width > 0) this.__settleClip(isPattern ? 1 : width, isPattern ? 1 : height);
    const m = ctx.__matrix;
    const a = isPattern ? m.a : m.a * width;
    const b = isPattern ? m.b : m.b * width;
    const c = isPattern ? m.c : m.c * height;
    const d = isPattern ? m.d : m.d * height;
    let { tx, ty } = m;
    if (pixelSnapping) {
      tx = snap(tx);
      ty = snap(ty);
    } else if (!smoothing) {
      tx = align(tx, a, c);
      ty = align(ty, b, d);
    }

    const needsDestination = this.__needsDestination(useContextProgram);
    const below = needsDestination ? this.__copyBelow(target!, a, b, c, d, tx, ty) : null;
    if (needsDestination && !below) return;
    // Taking the copy has drawn with this very renderer.
    if (below) this.__setDestBitmapData(target);

    const destination = this.__curDestTexture;
    const scaleX = 2 / (destination ? destination.__width : gpu.backBufferWidth);
    const scaleY = -2 / (destination ? destination.__height : gpu.backBufferHeight);
    setMatrix(this.__position, a * scaleX, b * scaleY, c * scaleX, d * scaleY, tx * scaleX - 1, ty * scaleY + 1);
    const u = ctx.__uv0Matrix;
    const texelX = 1 / source.__width;
    const texelY = 1 / source.__height;
    setMatrix(
      this.__sourceUV,
      u.a * width * texelX,
      -u.b * width * texelX,
      -u.c * height * texelY,
      u.d * height * texelY,
      (x0 - u.tx) * texelX,
      (y0 - u.ty) * texelY,
    );

    const color = ctx.__colorTransform;
    const offset = color.__getIsOffset();
    const alphaOnly = !offset && color.__getIsAlphaOnlyMultiplier();
    const multiplier = !alphaOnly && color.__getIsMultiplier();

    const { blendModeShaders, singleShaders } = this.__version;
    if (useContextProgram) this.__setProgram(ctx.__program!);
    else if (below)
      this.__setProgram(
        blendModeShaders.getProgram(gpu, ctx.__blendMode, alphaOnly, multiplier, offset, repeat, clamp),
      );
    else this.__setProgram(singleShaders.getProgram(gpu, alphaOnly, multiplier, offset, repeat, clamp));
    this.__setBlendMode(below ? BlendMode.DISABLED : this.__gpuBlendMode());
    this.__setClipRect(ctx.__clipRect);

    if (source === destination) logError('srcBitmapData0 == destBitmapData');
    this.__setTexture(0, source, smoothing);
    const sample1 = below ?? ctx.__samp1BD;
    if (sample1) this.__setTexture(1, sample1.__getTexture()!, smoothing);
    if (ctx.__samp2BD) this.__setTexture(2, ctx.__samp2BD.__getTexture()!, smoothing);
    this.__setVertexBuffer(this.__vertexBuffer3D);

    gpu.setProgramConstantsFromFloat32Array(VERTEX, 0, this.__position);
    if (isPattern) {
      const p = ctx.__uv1Matrix;
      setMatrix(this.__patternUV, p.a, p.b, p.c, p.d, p.tx, p.ty);
      gpu.setProgramConstantsFromFloat32Array(VERTEX, 4, this.__patternUV);
      gpu.setProgramConstantsFromFloat32Array(FRAGMENT, 2, this.__sourceUV);
      if (clamp) {
        this.__halfTexel[0] = 0.5 / width;
        this.__halfTexel[1] = 0.5 / height;
        gpu.setProgramConstantsFromFloat32Array(FRAGMENT, 6, this.__halfTexel, 1);
      }
    } else gpu.setProgramConstantsFromFloat32Array(VERTEX, 4, this.__sourceUV);
    if (below) gpu.setProgramConstantsFromFloat32Array(VERTEX, 8, this.__copyUV);
    if (alphaOnly || multiplier) {
      const factors = this.__colorMultiplier;
      factors[0] = color.redMultiplier < MAX_MULTIPLIER ? color.redMultiplier : 0;
      factors[1] = color.greenMultiplier < MAX_MULTIPLIER ? color.greenMultiplier : 0;
      factors[2] = color.blueMultiplier < MAX_MULTIPLIER ? color.blueMultiplier : 0;
      factors[3] = color.alphaMultiplier < MAX_MULTIPLIER ? color.alphaMultiplier : 0;
      gpu.setProgramConstantsFromFloat32Array(FRAGMENT, 0, factors);
    }
    if (offset) {
      const offsets = this.__colorOffset;
      offsets[0] = color.redOffset / 255;
      offsets[1] = color.greenOffset / 255;
      offsets[2] = color.blueOffset / 255;
      offsets[3] = color.alphaOffset / 255;
      gpu.setProgramConstantsFromFloat32Array(FRAGMENT, 1, offsets);
    }
    gpu.drawTriangles(this.__indexBuffer3D, 0, 2);
    below?.dispose();
  }

  /**
   * Copies what lies below a quad into a scratch bitmap, and lets `__copyUV` map the unit square to it. Null when the quad lies
   * outside the target.
   */
  private __copyBelow(
    target: BitmapData,
    a: number,
    b: number,
    c: number,
    d: number,
    tx: number,
    ty: number,
  ): BitmapData | null {
    // A pixel more on each side, for smoothing.
    const x = Math.max(Math.floor(tx + Math.min(a, 0) + Math.min(c, 0)) - 1, 0);
    const y = Math.max(Math.floor(ty + Math.min(b, 0) + Math.min(d, 0)) - 1, 0);
    const right = Math.ceil(tx + Math.max(a, 0) + Math.max(c, 0)) + 1;
    const bottom = Math.ceil(ty + Math.max(b, 0) + Math.max(d, 0)) + 1;
    const width = Math.min(right, target._systemWidth || target._width) - x;
    const height = Math.min(bottom, target._systemHeight || target._height) - y;
    if (!(width > 0 && height > 0)) return null;
    const enabled = this.__pauseBatches();
    const copy = target.__slice(copyArea.__setTo(x, y, width, height), null, true, false);
    this.__batchEnabled = enabled;
    const texture = copy.__getTexture()!;
    const texelX = 1 / texture.__width;
    const texelY = 1 / texture.__height;
    setMatrix(this.__copyUV, a * texelX, b * texelY, c * texelX, d * texelY, (tx - x) * texelX, (ty - y) * texelY);
    return copy;
  }

  // Debugging views

  /** Asked before each image while the views are on: true leaves the image out. */
  renderDebug(): boolean {
    return hidesImage(this.__ctx, this);
  }

  /** True when the views have used the key. */
  static __onDebugKeyEvent(event: KeyboardEvent): boolean {
    return steerDebugView(event);
  }
}
