import type { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { WContext3DBufferUsage, WContext3DVertexBufferFormat } from '../../gpu/constants';
import type { WContext3D } from '../../gpu/WContext3D';
import type { WIndexBuffer3D } from '../../gpu/WIndexBuffer3D';
import type { WVertexBuffer3D } from '../../gpu/WVertexBuffer3D';
import { logError } from '../../kernel/log';
import type { DynamicAtlasEntry } from '../atlas/DynamicAtlasEntry';
import type { DynamicAtlasFloatScheme } from '../atlas/DynamicAtlasFloatScheme';
import type { BitmapData } from '../bitmap/BitmapData';
import { SystemBitmapData } from '../bitmap/SystemBitmapData';
import { BlendMode } from '../blendModes';
import { frame } from '../frame';
import type { WebGLContext2D } from '../WebGLContext2D';
import type { ImageRun } from './ImageRun';
import { limited, placeQuad, placeUV, takePart, toClipSpace } from './quad';
import { MAX_QUADS, QuadData, VIEW_QUADS } from './QuadData';
import { BORDER, WGLRender2D, type RenderVersion } from './WGLRender2D';

const { FLOAT_1, FLOAT_2, FLOAT_4 } = WContext3DVertexBufferFormat;

/**
 * What a vertex says of the looks of its image: place in the atlas, colour multipliers, colour offsets, and on WebGL 2 whether
 * the image is smoothed. These are the shaders' `van` from 1 on. `va0`, the position in clip space, has a buffer of its own:
 * images that move mostly keep their looks.
 */
const lookAttributes = [
  [0, FLOAT_2],
  [2, FLOAT_4],
  [6, FLOAT_4],
  [10, FLOAT_1],
] as const;

/** The byte offset of the second quad's indices. The first quad is the unit square of single draws. */
const FIRST_INDEX = 2 * 6;

// What the colour transforms of a batch need.
const ALPHA = 1;
const MULTIPLIER = 2;
const OFFSET = 4;

// Two ways in which whole images mostly look, without any colour transform, and all others.
const SPECIAL = 0;
const PLAIN = 1;
const SMOOTHED = 2;

// Of the image that is joining the batch.
const part = new Rectangle();
const quad = new Matrix();
const uv = new Matrix();

/** Gathers the images that lie in the atlas and draws them together, as long as they agree in target, blending and clip. */
export class BatchingRender2D extends WGLRender2D {
  readonly __vertexBuffer3D: WVertexBuffer3D;
  readonly __indexBuffer3D: WIndexBuffer3D;
  private readonly __positions: QuadData;
  private readonly __looks: QuadData;

  /** The buffer whose layout is bound. */
  private __boundBuffer: WVertexBuffer3D | null = null;

  /** Where the open batch begins in the vertex data, and how many quads it holds. */
  private __batchStart: int = 0;
  private __batchQuads: int = 0;
  private __batchAtlas: DynamicAtlasFloatScheme | null = null;
  private __batchDestBitmapData: BitmapData | null = null;
  private __batchBlendMode: int = -1;
  private readonly __batchClipRect = new Rectangle();
  private __batchSmoothing: boolean = false;
  /** The batch holds smoothed and unsmoothed images. */
  private __batchSmoothingMix: boolean = false;
  private __batchColors: int = 0;

  /** Grows whenever something comes between images, so that they are no run. */
  private __breaks: int = 0;
  // Of each quad: the picture for which it was written last, where the atlas has its image, and what the image looks like.
  private readonly __writtenIn = new Int32Array(MAX_QUADS);
  private readonly __entries: (DynamicAtlasEntry | null)[] = Array.from({ length: MAX_QUADS }, () => null);
  private readonly __styles = new Uint8Array(MAX_QUADS);
  /** The movie's frame in which the atlas was last told what is on show: it forgets what is not. */
  private __refreshedIn: int = 0;
  private __isRefreshing: boolean = false;

  constructor(ctx: WebGLContext2D, gpu: WContext3D, version: RenderVersion) {
    super(ctx, gpu, version);
    const positions = (this.__positions = new QuadData(gpu, 2));
    const looks = (this.__looks = new QuadData(gpu, version.vertexSize - 2));
    for (let corner = 0; corner < 4; corner++) {
      const x = corner === 1 || corner === 2 ? 1 : 0;
      const y = corner >> 1;
      positions.values.set([x, y], corner * 2);
      looks.values.set([x, y, 1, 1, 1, 1, 0, 0, 0, 0, 1].slice(0, looks.size), corner * looks.size);
    }
    positions.send(0, 1);
    looks.send(0, 1);
    this.__vertexBuffer3D = positions.buffer;
    const indexes = new Uint16Array(6 * MAX_QUADS);
    for (let quad = 0; quad < MAX_QUADS; quad++)
      [0, 2, 1, 0, 3, 2].forEach((corner, i) => (indexes[6 * quad + i] = 4 * quad + corner));
    this.__indexBuffer3D = gpu.createIndexBuffer(indexes.length, WContext3DBufferUsage.STATIC_DRAW);
    this.__indexBuffer3D.uploadFromTypedArray(indexes);
  }

  protected override __setVertexBuffer(buffer: WVertexBuffer3D): void {
    if (buffer === this.__boundBuffer) return;
    this.__boundBuffer = buffer;
    this.__wctx3D.setVertexBufferAt(0, buffer, 0, FLOAT_2);
    const { size, buffer: rest } = this.__looks;
    lookAttributes.forEach(([offset, format], i) => {
      if (offset < size) this.__wctx3D.setVertexBufferAt(i + 1, rest, offset, format);
    });
  }

  override drawImage(
    bitmap: BitmapData,
    pixelSnapping: boolean,
    smoothing: boolean,
    useContextProgram: boolean,
    region: Rectangle | null,
  ): void {
    const ctx = this.__ctx;
    // All that share a library bitmap share its place in the atlas.
    if (bitmap._source) bitmap = bitmap._source;
    if (!bitmap.__hasTexture()) return;
    const isBatchable =
      this.__batchEnabled &&
      !useContextProgram &&
      !ctx.__samp1BD &&
      !ctx.__samp2BD &&
      !this.__needsDestination(false) &&
      this.__isInAtlas(bitmap);
    if (!isBatchable) {
      this.drawSingleImage(bitmap, pixelSnapping, smoothing, useContextProgram, region, false, false);
      return;
    }
    const entry = bitmap._atlasEntry!;
    const atlas = this.__atlases[entry._aIndex]!;
    entry.refresh(bitmap._uid);
    if (this.__renderDebug && this.renderDebug()) return;
    const target = ctx.__renderToBitmapData;
    const targetTexture = target ? target.__getTexture() : null;
    if (target && !targetTexture) return;
    this.__drawImageCount++;

    takePart(part, bitmap, region);
    if (ctx.__hasClip) ctx.__settleClip(part.width, part.height);
    this.__joinBatch(atlas, target, this.__gpuBlendMode(), smoothing);

    placeQuad(quad, ctx.__matrix, part.width, part.height, pixelSnapping, smoothing);
    toClipSpace(
      quad,
      targetTexture ? targetTexture.__width : this.__wctx3D.backBufferWidth,
      targetTexture ? targetTexture.__height : this.__wctx3D.backBufferHeight,
    );
    const at = this.__batchStart + ++this.__batchQuads;
    this.__writePosition(at, quad);
    const isWhole = !region && !ctx.__isColored && ctx.__uv0Matrix.__isIdentical();
    const style = isWhole ? (smoothing ? SMOOTHED : PLAIN) : SPECIAL;
    const isKnown =
      style !== SPECIAL &&
      style === this.__styles[at] &&
      entry === this.__entries[at] &&
      this.__writtenIn[at]! >= this.__validSince;
    if (!isKnown) {
      placeUV(uv, part, ctx.__uv0Matrix, entry._posX + BORDER, entry._posY + BORDER, atlas._wh, atlas._wh);
      this.__writeLooks(at, uv, ctx.__colorTransform, smoothing);
      this.__styles[at] = style;
      this.__entries[at] = entry;
    }
    this.__writtenIn[at] = this.__picture;
  }

  /** Draws the open batch if an image can't go with it. */
  private __joinBatch(
    atlas: DynamicAtlasFloatScheme,
    target: BitmapData | null,
    blendMode: int,
    smoothing: boolean,
  ): void {
    const clip = this.__ctx.__clipRect;
    const batchClip = this.__batchClipRect;
    if (
      this.__batchStart + this.__batchQuads === MAX_QUADS - 1 ||
      atlas !== this.__batchAtlas ||
      target !== this.__batchDestBitmapData ||
      blendMode !== this.__batchBlendMode ||
      ((clip.width > 0 || batchClip.width > 0) && !clip.__equals(batchClip))
    ) {
      if (this.__batchQuads > 0) this.drawBatch();
      this.__batchAtlas = atlas;
      this.__batchDestBitmapData = target;
      this.__batchBlendMode = blendMode;
      batchClip.__copyFrom(clip);
    }
    if (smoothing !== this.__batchSmoothing) {
      if (this.__batchQuads > 0) {
        if (this.__version.mixesSmoothing) this.__batchSmoothingMix = true;
        else this.drawBatch();
      }
      this.__batchSmoothing = smoothing;
    }
  }

  private __writePosition(at: int, { a, b, c, d, tx, ty }: Matrix): void {
    const { values } = this.__positions;
    const i = 8 * at;
    values[i] = tx;
    values[i + 1] = ty;
    values[i + 2] = tx + a;
    values[i + 3] = ty + b;
    values[i + 4] = tx + a + c;
    values[i + 5] = ty + b + d;
    values[i + 6] = tx + c;
    values[i + 7] = ty + d;
    this.__positions.changed(at);
  }

  private __writeLooks(at: int, { a, b, c, d, tx, ty }: Matrix, color: ColorTransform, smoothing: boolean): void {
    const red = limited(color.redMultiplier);
    const green = limited(color.greenMultiplier);
    const blue = limited(color.blueMultiplier);
    const alpha = limited(color.alphaMultiplier);
    const redOffset = color.redOffset / 255;
    const greenOffset = color.greenOffset / 255;
    const blueOffset = color.blueOffset / 255;
    const alphaOffset = color.alphaOffset / 255;
    if (alpha !== 1) this.__batchColors |= ALPHA;
    if (red !== 1 || green !== 1 || blue !== 1) this.__batchColors |= MULTIPLIER;
    if (redOffset !== 0 || greenOffset !== 0 || blueOffset !== 0 || alphaOffset !== 0) this.__batchColors |= OFFSET;

    const { values, size } = this.__looks;
    let i = 4 * at * size;
    for (let corner = 0; corner < 4; corner++, i += size) {
      const right = corner === 1 || corner === 2 ? 1 : 0;
      const down = corner >> 1;
      values[i] = tx + right * a + down * c;
      values[i + 1] = ty + right * b + down * d;
      values[i + 2] = red;
      values[i + 3] = green;
      values[i + 4] = blue;
      values[i + 5] = alpha;
      values[i + 6] = redOffset;
      values[i + 7] = greenOffset;
      values[i + 8] = blueOffset;
      values[i + 9] = alphaOffset;
      if (size === 11) values[i + 10] = smoothing ? 1 : 0;
    }
    this.__looks.changed(at);
  }

  /** Whether the atlas holds the bitmap's present content, after copying it there if need be. */
  private __isInAtlas(bitmap: BitmapData): boolean {
    // What is drawn into every frame would be copied every frame.
    if (bitmap._updatedInFrame === this.__frameNumber || bitmap._type === SystemBitmapData.BUFFER) return false;
    if (bitmap._atlasEntry && bitmap._atlasEntry._userData !== bitmap._uid) {
      bitmap._atlasEntry = null;
      bitmap._versionInAtlas = -1;
    }
    return bitmap._version === bitmap._versionInAtlas || this.addImageToAtlas(bitmap, false);
  }

  override drawBatch(): void {
    this.__breaks++;
    const quads = this.__batchQuads;
    if (quads === 0) return;
    const state = this.__state;
    const colors = this.__batchColors;
    const isMixed = this.__batchSmoothingMix;
    const start = this.__batchStart;
    const end = start + 1 + quads;
    // Closed first: binding the target may draw.
    this.__beginBatch((end + VIEW_QUADS - 1) & -VIEW_QUADS);
    const target = this.__batchDestBitmapData;
    // A target that was disposed or filled anew meanwhile has no use for images of before.
    if (target && (target._dirtyTexture || !target._texture)) return;
    const atlas = this.__batchAtlas!._sysBitmapData;
    const texture = atlas?.__getTexture();
    if (!texture || !state.setTarget(target)) return;
    if (atlas === target) logError('__batchDestBitmapData == __batchSrcBitmapData0');
    this.__drawBatchCount++;
    const alphaOnly = colors === ALPHA;
    const multiplier = !alphaOnly && (colors & (ALPHA | MULTIPLIER)) !== 0;
    const offset = (colors & OFFSET) !== 0;
    const { batchingShaders } = this.__version;
    state.setProgram(batchingShaders.getProgram(this.__wctx3D, alphaOnly, multiplier, offset, isMixed));
    state.setBlendMode(this.__batchBlendMode);
    state.setClip(this.__batchClipRect);
    state.setTexture(0, texture, !isMixed && this.__batchSmoothing);
    if (isMixed) state.setTexture(1, texture, true);
    this.__positions.send(start, end);
    this.__looks.send(start, end);
    this.__setVertexBuffer(this.__vertexBuffer3D);
    this.__wctx3D.drawTriangles(this.__indexBuffer3D, FIRST_INDEX, 2 * quads);
  }

  /** Batches lie one behind the other, since the next picture may want their images again. */
  private __beginBatch(start: int): void {
    // From here on quads of this picture are written over.
    if (start === MAX_QUADS) this.__picture++;
    this.__batchStart = start % MAX_QUADS;
    this.__batchQuads = this.__batchColors = 0;
    this.__batchSmoothingMix = false;
    if (this.__batchStart === 0) return;
    // Each begins with the unit square.
    this.__positions.copy(0, this.__batchStart);
    this.__looks.copy(0, this.__batchStart);
    this.__styles[this.__batchStart] = SPECIAL;
    this.__writtenIn[this.__batchStart] = this.__picture;
  }

  // Runs of images. Most of a scene stands still in most frames, and its vertices are where they were.

  override beginScreen(): void {
    this.drawBatch();
    this.__beginBatch(0);
    this.__picture++;
    this.__isRefreshing = frame.number - this.__refreshedIn >= frame.rate;
    if (this.__isRefreshing) this.__refreshedIn = frame.number;
  }

  /** Whether images are drawn as they are, so that a run says all about them. */
  private __isPlain(): boolean {
    const { __ctx: ctx } = this;
    return (
      ctx.__blendMode === BlendMode.NORMAL_1 &&
      !ctx.__hasClip &&
      !ctx.__isColored &&
      this.__batchEnabled &&
      !this.__renderDebug
    );
  }

  /** Draws the run's images as they were drawn before. False if they must be drawn anew. */
  keepImages(run: ImageRun, animated: boolean): boolean {
    const { __renderToBitmapData: target } = this.__ctx;
    const { count } = run;
    if (run.drawnIn < this.__validSince || run.animated !== animated || run.target !== target) return false;
    if (!this.__isPlain()) return false;
    if (count === 0) return true;
    this.__joinBatch(this.__atlases[0]!, target, BlendMode.NORMAL_1, run.smoothing);
    // Only now it is known where they must lie.
    if (run.start !== this.__batchStart + this.__batchQuads || !this.__isUntouched(run)) return false;
    this.__batchQuads += count;
    this.__batchColors |= run.colors;
    this.__batchSmoothingMix ||= run.smoothingMix;
    this.__drawImageCount += count;
    if (this.__isRefreshing) this.__refresh(run);
    return true;
  }

  private __isUntouched({ start, count, drawnIn }: ImageRun): boolean {
    const writtenIn = this.__writtenIn;
    for (let i = start + count; i > start; i--) if (writtenIn[i]! > drawnIn) return false;
    return true;
  }

  private __refresh({ start, count }: ImageRun): void {
    for (let i = start + count; i > start; i--) {
      const entry = this.__entries[i]!;
      entry.refresh(entry._userData);
    }
  }

  /** Begins a run. Answers what `endImages` wants to know. */
  beginImages(run: ImageRun, animated: boolean): int {
    run.start = this.__batchStart + this.__batchQuads;
    run.target = this.__ctx.__renderToBitmapData;
    run.animated = animated;
    run.drawnIn = -1;
    return this.__isPlain() ? this.__breaks : -1;
  }

  endImages(run: ImageRun, breaks: int): void {
    if (breaks !== this.__breaks) return;
    run.count = this.__batchStart + this.__batchQuads - run.start;
    // A batch that was empty takes on what its first image asks for.
    if (run.count > 0 && (this.__batchBlendMode !== BlendMode.NORMAL_1 || this.__batchClipRect.width > 0)) return;
    run.drawnIn = this.__picture;
    run.colors = this.__batchColors;
    run.smoothing = this.__batchSmoothing;
    run.smoothingMix = this.__batchSmoothingMix;
  }
}
