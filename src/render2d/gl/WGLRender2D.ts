import type { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import type { Matrix3D } from '../../core/geom/Matrix3D';
import { Rectangle } from '../../core/geom/Rectangle';
import type { Place } from '../../display/internal/Place';
import type { KeyboardEvent } from '../../events/input/KeyboardEvent';
import type { WFilterManager } from '../../filters/WFilterManager';
import { WContext3DProgramType, WContext3DTriangleFace } from '../../gpu/constants';
import type { WContext3D } from '../../gpu/WContext3D';
import type { WIndexBuffer3D } from '../../gpu/WIndexBuffer3D';
import type { WTextureBase } from '../../gpu/WTextureBase';
import type { WVertexBuffer3D } from '../../gpu/WVertexBuffer3D';
import { as3, definitionOf } from '../../kernel/class';
import { current } from '../../kernel/current';
import { logError, trace } from '../../kernel/log';
import { DynamicAtlas } from '../atlas/DynamicAtlas';
import { DynamicAtlasFloatScheme } from '../atlas/DynamicAtlasFloatScheme';
import type { BitmapData } from '../bitmap/BitmapData';
import type { BitmapStorage } from '../bitmap/BitmapStorage';
import { BlendMode, isNormal } from '../blendModes';
import { debugFlags } from '../debugFlags';
import { frame } from '../frame';
import { hidesImage, steerDebugView } from '../renderDebugView';
import type { WebGLContext2D } from '../WebGLContext2D';
import { GPUState } from './GPUState';
import type { ImageRun } from './ImageRun';
import type { MovingImages } from './MovingImages';
import { limited, placeQuad, placeUV, takePart, toClipSpace } from './quad';
import type { WGLBatchingShaders } from './WGLBatchingShaders';
import type { WGLBlendModeShaders } from './WGLBlendModeShaders';
import type { WGLSingleShaders } from './WGLSingleShaders';

const { VERTEX, FRAGMENT } = WContext3DProgramType;

/** Pixels around each image in the atlas, which repeat its edges: smoothing reads them. */
export const BORDER = 3;

/**
 * In the atlas there must be room for so many times the screen's pixels: battles use up to two and a half. Up to three million pixels half its
 * width is enough, on most phones for one.
 */
const ATLAS_SCREENS = 2.8;

const IDENTITY = new Matrix();
const imageMatrix = new Matrix();
const areaMatrix = new Matrix();
const wholeTarget = new Rectangle();

// Of the image that is drawn by itself.
const part = new Rectangle();
const quad = new Matrix();
const uv = new Matrix();
/** What lies below it, in pixels of the target. */
const areaBelow = new Rectangle();

// Constants on their way to the program, which copies them. Each is as long as its uniform. Of the 4 × 4 matrix only what an
// affine map of the plane needs is ever written.
const matrix3D = new Float32Array([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]);
const color4 = new Float32Array(4);
const halfTexel = new Float32Array(2);

/** Holds on to no renderer: one whose context is lost would live as long as the bitmaps that it has drawn. */
function leaveAtlas({ _atlasEntry: entry, _ctx: ctx, _uid: uid }: BitmapData): void {
  const atlas = entry && ctx?.__render2D.__atlases[entry._aIndex];
  if (atlas?._id === entry?._aID) atlas?.freePos(uid, entry);
}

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
 * many draw from one texture, and draws single images. `BatchingRender2D` gathers images into batches.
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

  protected readonly __state: GPUState;

  /** Both begin with the unit square, which single images are drawn with. */
  abstract readonly __vertexBuffer3D: WVertexBuffer3D;
  abstract readonly __indexBuffer3D: WIndexBuffer3D;

  /** Numbers the screen's pictures, and the first of them whose images can be used again. */
  protected __picture: int = 0;
  protected __validSince: int = 0;
  /** The first picture since which nothing on show has lost its place in the atlas. */
  protected __placedSince: int = 0;

  private __filters: WFilterManager | null = null;

  constructor(
    readonly __ctx: WebGLContext2D,
    readonly __wctx3D: WContext3D,
    readonly __version: RenderVersion,
  ) {
    this.__state = new GPUState(__wctx3D);
    __wctx3D.setCulling(WContext3DTriangleFace.NONE);
  }

  /** What makes the filters' programs. Filters are built on this renderer, so it looks their class up by name. */
  get __filterManager(): WFilterManager {
    return (this.__filters ??= new (definitionOf<typeof WFilterManager>(this.__version.filterManager)!)());
  }

  /** Takes the place of a renderer whose context is lost. None of the pictures of that one can be drawn again. */
  succeed(lost: WGLRender2D): void {
    const { backBufferWidth, backBufferHeight } = lost.__wctx3D;
    this.__picture = this.__validSince = lost.__picture + 1;
    this.batchLevel(lost.__batchLevel);
    this.frameNumber(lost.__frameNumber);
    this.frameRate(lost.__frameRate);
    this.configureBackBuffer(backBufferWidth, backBufferHeight);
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
  updatePixelsAtBitmapData(bitmap: BitmapStorage): void {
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
    this.__state.setClip(this.__ctx.__wantedClip);
    this.__wctx3D.clear(red, green, blue, alpha, depth, stencil, mask);
  }

  private __bindTarget(): boolean {
    this.drawBatch();
    return this.__state.setTarget(this.__ctx.__renderToBitmapData);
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
    this.__state.setProgram(this.__ctx.__program!);
  }

  /** Binds the vertex layout. */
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
    // Clearing the atlas takes the GPU a while, and programs could answer only after that.
    this.__version.singleShaders.prepare();
    this.__version.batchingShaders.prepare();
    const side = this.__atlasWH;
    const { backBufferWidth, backBufferHeight } = this.__wctx3D;
    const isHalf = ATLAS_SCREENS * backBufferWidth * backBufferHeight <= (side * side) / 2;
    const atlas = new DynamicAtlasFloatScheme(0, side, (side / 4096) * 768, isHalf ? side / 2 : side);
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
    const cleanupFrame = atlas?._cleanupFrame;
    const entry = atlas?.selectPos(width + 2 * BORDER, height + 2 * BORDER, bitmap._uid, bitmap._atlasEntry);
    if (atlas?._cleanupFrame !== cleanupFrame) this.__placedSince = this.__picture + 1;
    if (!entry) return false;
    // Bringing the texture up to date counts as a new version.
    bitmap.__getTexture();
    bitmap._atlasEntry = entry;
    bitmap._versionInAtlas = bitmap._version;
    bitmap._listenerDispose = leaveAtlas;
    entry._undel = undeletable;
    const enabled = this.__pauseBatches();
    // The place may have been that of an image which is on show.
    this.__validSince = ++this.__picture;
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

  /** The images that follow make up the screen's next picture. */
  abstract beginScreen(): void;
  abstract keepImages(run: ImageRun, animated: boolean): boolean;
  abstract beginImages(run: ImageRun, animated: boolean): void;
  abstract endImages(run: ImageRun): void;
  abstract follow(place: Place, way: int, range?: number): void;
  abstract leaveOut(): void;
  abstract canRepeatScreen(): boolean;
  abstract moveImages(place: Place): boolean;
  abstract findOnlyImage(place: Place): int;
  abstract moveKnownImages(moving: MovingImages): int;
  abstract repeatScreen(): void;

  /** Whether a program must blend the image, with a copy of what lies below it. */
  protected __needsDestination(useContextProgram: boolean): boolean {
    const { __blendMode: mode, __renderToBitmapData: target } = this.__ctx;
    return (
      !isNormal(mode) &&
      !useContextProgram &&
      target !== null &&
      this.__version.blendModeShaders.hasBlendProgram(mode) !== 0
    );
  }

  /** The mode for the GPU's blending. An opaque target keeps its alpha. */
  protected __gpuBlendMode(): int {
    const { __blendMode: mode, __renderToBitmapData: target } = this.__ctx;
    if (!isNormal(mode) && target && !target._transparent) {
      if (mode === BlendMode.ALPHA) return BlendMode.ALPHA_RGB;
      if (mode === BlendMode.ERASE) return BlendMode.ERASE_RGB;
    }
    return mode || BlendMode.NORMAL_1;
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
    const { __ctx: ctx, __state: state } = this;
    const target = ctx.__renderToBitmapData;
    const source = bitmap.__getTexture();
    if (!source || (this.__renderDebug && this.renderDebug())) return;
    // Patterns come with a matrix for the unit square already.
    const isPattern = repeat || clamp;
    // What draws by itself comes before everything else: copying what lies below, and bringing textures up to date.
    const needsBelow = this.__needsDestination(useContextProgram);
    const below = needsBelow ? this.__copyBelow(areaBelow, target!, bitmap, region, isPattern) : null;
    const sample1 = (below ?? ctx.__samp1BD)?.__getTexture();
    const sample2 = ctx.__samp2BD?.__getTexture();
    if ((needsBelow && !below) || !state.setTarget(target)) return;
    this.__drawImageCount++;
    this.__drawSingleCount++;

    takePart(part, bitmap, region);
    const width = isPattern ? 1 : part.width;
    const height = isPattern ? 1 : part.height;
    // Smoothing must not mix in what lies beside the image in its texture.
    const isFenced =
      smoothing &&
      !isPattern &&
      !region &&
      !useContextProgram &&
      (part.width < source.__width || part.height < source.__height);
    if (ctx.__hasClip) ctx.__settleClip(width, height);

    if (useContextProgram) state.setProgram(ctx.__program!);
    else this.__setBuiltInProgram(below !== null, repeat, clamp || isFenced);
    state.setBlendMode(below ? BlendMode.DISABLED : this.__gpuBlendMode());
    state.setClip(ctx.__clipRect);
    if (source === state.target) logError('srcBitmapData0 == destBitmapData');
    state.setTexture(0, source, smoothing);
    if (sample1) state.setTexture(1, sample1, smoothing);
    if (sample2) state.setTexture(2, sample2, smoothing);
    this.__setVertexBuffer(this.__vertexBuffer3D);

    placeQuad(quad, ctx.__matrix, width, height, pixelSnapping, smoothing);
    if (below) this.__sendPlaceOnCopy(quad, areaBelow, sample1!);
    toClipSpace(quad, state.targetWidth, state.targetHeight);
    this.__sendMatrix(VERTEX, 0, quad);
    placeUV(uv, part, ctx.__uv0Matrix, 0, 0, source.__width, source.__height);
    if (isPattern || isFenced) {
      this.__sendMatrix(VERTEX, 4, isPattern ? ctx.__uv1Matrix : IDENTITY);
      this.__sendMatrix(FRAGMENT, 2, uv);
      if (clamp || isFenced) this.__sendHalfTexel(part);
    } else this.__sendMatrix(VERTEX, 4, uv);
    this.__sendColors(ctx.__colorTransform);
    this.__wctx3D.drawTriangles(this.__indexBuffer3D, 0, 2);
    below?.dispose();
  }

  /**
   * Copies what lies below an image into a scratch bitmap, and says in `area` where that is. Null when the image lies outside
   * the target.
   */
  private __copyBelow(
    area: Rectangle,
    target: BitmapData,
    bitmap: BitmapData,
    region: Rectangle | null,
    isPattern: boolean,
  ): BitmapData | null {
    if (isPattern) area.__setTo(0, 0, 1, 1);
    else takePart(area, bitmap, region);
    // Two pixels more on each side, for smoothing and for quads that are moved to the pixel grid.
    this.__ctx.__matrix.__transformRectangleInPlace(area.__toTopLeft()).__inflateCeil(2, 2);
    wholeTarget.__setTo(0, 0, target._systemWidth || target._width, target._systemHeight || target._height);
    if (area.__intersectInPlace(wholeTarget).isEmpty()) return null;
    const enabled = this.__pauseBatches();
    const copy = target.__slice(area, null, true, target._transparent);
    this.__batchEnabled = enabled;
    return copy;
  }

  private __setBuiltInProgram(blends: boolean, repeat: boolean, clamp: boolean): void {
    const { __ctx: ctx, __wctx3D: gpu } = this;
    const { blendModeShaders, singleShaders } = this.__version;
    const color = ctx.__colorTransform;
    const offset = color.__getIsOffset();
    const alphaOnly = !offset && color.__getIsAlphaOnlyMultiplier();
    const multiplier = !alphaOnly && color.__getIsMultiplier();
    this.__state.setProgram(
      blends
        ? blendModeShaders.getProgram(gpu, ctx.__blendMode, alphaOnly, multiplier, offset, repeat, clamp)
        : singleShaders.getProgram(gpu, alphaOnly, multiplier, offset, repeat, clamp),
    );
  }

  // Constants of a single draw

  private __sendMatrix(type: WContext3DProgramType, first: int, { a, b, c, d, tx, ty }: Matrix): void {
    matrix3D[0] = a;
    matrix3D[1] = b;
    matrix3D[4] = c;
    matrix3D[5] = d;
    matrix3D[12] = tx;
    matrix3D[13] = ty;
    this.__wctx3D.setProgramConstantsFromFloat32Array(type, first, matrix3D);
  }

  private __sendHalfTexel({ width, height }: Rectangle): void {
    halfTexel[0] = 0.5 / width;
    halfTexel[1] = 0.5 / height;
    this.__wctx3D.setProgramConstantsFromFloat32Array(FRAGMENT, 6, halfTexel, 1);
  }

  /** Where the quad, in pixels of the target, lies on the copy of an area of it. */
  private __sendPlaceOnCopy(quad: Matrix, area: Rectangle, copy: WTextureBase): void {
    const place = uv.__copyFrom(quad).__translate(-area.x, -area.y);
    this.__sendMatrix(VERTEX, 8, place.__scale(1 / copy.__width, 1 / copy.__height));
  }

  private __sendColors(color: ColorTransform): void {
    if (color.__getIsMultiplier()) {
      color4[0] = limited(color.redMultiplier);
      color4[1] = limited(color.greenMultiplier);
      color4[2] = limited(color.blueMultiplier);
      color4[3] = limited(color.alphaMultiplier);
      this.__wctx3D.setProgramConstantsFromFloat32Array(FRAGMENT, 0, color4);
    }
    if (color.__getIsOffset()) {
      color4[0] = color.redOffset / 255;
      color4[1] = color.greenOffset / 255;
      color4[2] = color.blueOffset / 255;
      color4[3] = color.alphaOffset / 255;
      this.__wctx3D.setProgramConstantsFromFloat32Array(FRAGMENT, 1, color4);
    }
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
