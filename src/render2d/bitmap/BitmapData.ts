import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import type { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { ByteArray } from '../../core/utils/ByteArray';
import { VectorUint, type Vector } from '../../core/vector/vectors';
import type { CacheDisplayObject } from '../../display/cache/CacheDisplayObject';
import type { DisplayObject } from '../../display/DisplayObject';
import { as3 } from '../../kernel/class';
import { ArgumentError, Error, TypeError, stackTraceOf } from '../../kernel/errors';
import { logError } from '../../kernel/log';
import { BlendMode, isNormal } from '../blendModes';
import { popCanvas, pushCanvas } from '../vector/canvasPool';
import type { WebGLContext2D } from '../WebGLContext2D';
import { forgetPatterns } from './bitmapPatterns';
import { BitmapStorage } from './BitmapStorage';
import { copyChannel, merge, paletteMap, pixelDissolve, threshold as countAboveThreshold } from './combinePixels';
import { applyFilter, colorTransform as transformColors, copyPixels, scroll, type BitmapFilter } from './drawPixels';
import { encodeBitmap } from './encodeBitmap';
import { colorBounds, compare, histogram, hitTest } from './examinePixels';
import { floodFill } from './floodFill';
import { IBitmapDrawable } from './IBitmapDrawable';
import { noise, perlinNoise } from './noise';
import { readPixel, storedColor, unmultiplied, writePixel } from './pixels';
import { getColors, setColors } from './transferPixels';

const clip = new Rectangle();

const setSize = (canvas: HTMLCanvasElement, width: int, height: int): void => {
  canvas.width = width;
  canvas.height = height;
};

function required<T>(value: T | null, name: string): T {
  return value ?? Error.throwError(TypeError, 2007, name);
}

function requireCopy(source: BitmapData | null, rect: Rectangle | null, point: Point | null): void {
  required(source, 'sourceBitmapData');
  required(rect, 'sourceRect');
  required(point, 'destPoint');
}

/** The bitmaps of scripts, and the base of the runtime's own. `BitmapStorage` tells how they keep their pixels. */
export class BitmapData extends BitmapStorage implements IBitmapDrawable {
  static {
    as3(this, 'flash.display::BitmapData', { implements: [IBitmapDrawable] });
  }

  /** The last argument, when false, leaves the filling to the caller. */
  constructor(
    width: int,
    height: int,
    transparent: boolean = true,
    fillColor: uint = 0xffffffff,
    fill: boolean = true,
  ) {
    super(width | 0, height | 0, !!transparent);
    this._filled = fill;
    // Transparent black is what new pixels and textures hold anyway.
    if (fill && !(this._transparent && fillColor === 0)) this.__fillWhole(fillColor);
  }

  get width(): int {
    return this._width;
  }

  get height(): int {
    return this._height;
  }

  get rect(): Rectangle {
    return new Rectangle(0, 0, this._width, this._height);
  }

  get transparent(): boolean {
    return this._transparent;
  }

  /** The colour without alpha; 0 outside. */
  getPixel(x: int, y: int): uint {
    return this.getPixel32(x, y) & 0xffffff;
  }

  getPixel32(x: int, y: int): uint {
    x |= 0;
    y |= 0;
    if (!this.__holds(x, y)) return 0;
    const fill = this.__getFillColor();
    return fill === undefined ? readPixel(this.__getPixels(), 4 * (y * this._width + x)) : storedColor(fill);
  }

  /** Keeps the pixel's alpha. */
  setPixel(x: int, y: int, color: uint): void {
    this.setPixel32(x, y, ((this.getPixel32(x, y) & 0xff000000) | (color & 0xffffff)) >>> 0);
  }

  setPixel32(x: int, y: int, color: uint): void {
    x |= 0;
    y |= 0;
    if (!this.__holds(x, y)) return;
    const pixels = this.__beginModifyPixels();
    if (!pixels) return;
    writePixel(pixels, 4 * (y * this._width + x), this.__opaque(color));
    this.__endModifyPixels();
  }

  private __holds(x: int, y: int): boolean {
    return x >= 0 && y >= 0 && x < this._width && y < this._height;
  }

  /** Changes reach display objects at the next frame anyway, so there is nothing to hold back. */
  lock(): void {}
  unlock(changeRect: Rectangle | null = null): void {}

  clone(): BitmapData {
    return BitmapData.__clone(this, new BitmapData(this._width, this._height, this._transparent, 0, false));
  }

  fillRect(rect: Rectangle, color: uint): void {
    if (this._invalid) return;
    clip.__copyFrom(required(rect, 'rect')).__intersectInPlace(this._rect);
    if (clip.isEmpty()) return;
    if (clip.__equals(this._rect)) return this.__fillWhole(color);
    const { x, y, width, height } = clip;
    const context = this.__drawingToTextureStart();
    try {
      context?.fillRect(clip.__setTo(x, y, width, height), this.__opaque(color));
    } finally {
      this.__drawingToTextureStop();
    }
  }

  // --- Operations on pixels ------------------------------------------------------------------------------------------

  draw(
    source: IBitmapDrawable,
    matrix: Matrix | null = null,
    colorTransform: ColorTransform | null = null,
    blendMode: string | null = null,
    clipRect: Rectangle | null = null,
    smoothing: boolean = false,
  ): void {
    this.__drawWithQuality(
      source,
      matrix,
      colorTransform,
      BlendMode.AMF.get(blendMode!) ?? BlendMode.NORMAL_1,
      clipRect,
      !!smoothing,
    );
  }

  drawWithQuality(
    source: IBitmapDrawable,
    matrix: Matrix | null = null,
    colorTransform: ColorTransform | null = null,
    blendMode: string | null = null,
    clipRect: Rectangle | null = null,
    smoothing: boolean = false,
    quality: string | null = null,
  ): void {
    this.draw(source, matrix, colorTransform, blendMode, clipRect, smoothing);
  }

  copyPixels(
    sourceBitmapData: BitmapData,
    sourceRect: Rectangle,
    destPoint: Point,
    alphaBitmapData: BitmapData | null = null,
    alphaPoint: Point | null = null,
    mergeAlpha: boolean = false,
  ): void {
    requireCopy(sourceBitmapData, sourceRect, destPoint);
    copyPixels(this, sourceBitmapData, sourceRect, destPoint, alphaBitmapData, alphaPoint, !!mergeAlpha);
  }

  copyChannel(
    sourceBitmapData: BitmapData,
    sourceRect: Rectangle,
    destPoint: Point,
    sourceChannel: uint,
    destChannel: uint,
  ): void {
    requireCopy(sourceBitmapData, sourceRect, destPoint);
    copyChannel(this, sourceBitmapData, sourceRect, destPoint, sourceChannel, destChannel);
  }

  /** Mixes the source in; each multiplier is a part of 256. */
  merge(
    sourceBitmapData: BitmapData,
    sourceRect: Rectangle,
    destPoint: Point,
    redMultiplier: uint,
    greenMultiplier: uint,
    blueMultiplier: uint,
    alphaMultiplier: uint,
  ): void {
    requireCopy(sourceBitmapData, sourceRect, destPoint);
    const parts = [redMultiplier >>> 0, greenMultiplier >>> 0, blueMultiplier >>> 0, alphaMultiplier >>> 0] as const;
    merge(this, sourceBitmapData, sourceRect, destPoint, ...parts);
  }

  paletteMap(
    sourceBitmapData: BitmapData,
    sourceRect: Rectangle,
    destPoint: Point,
    redArray: any[] | null = null,
    greenArray: any[] | null = null,
    blueArray: any[] | null = null,
    alphaArray: any[] | null = null,
  ): void {
    requireCopy(sourceBitmapData, sourceRect, destPoint);
    paletteMap(this, sourceBitmapData, sourceRect, destPoint, redArray, greenArray, blueArray, alphaArray);
  }

  /** Paints the pixels that pass the test, and answers how many were written. */
  threshold(
    sourceBitmapData: BitmapData,
    sourceRect: Rectangle,
    destPoint: Point,
    operation: string,
    threshold: uint,
    color: uint = 0,
    mask: uint = 0xffffffff,
    copySource: boolean = false,
  ): uint {
    requireCopy(sourceBitmapData, sourceRect, destPoint);
    const test = [operation, threshold, color, mask, !!copySource] as const;
    return countAboveThreshold(this, sourceBitmapData, sourceRect, destPoint, ...test);
  }

  /** Copies some pixels at random. The answer is the seed with which the next call goes on. */
  pixelDissolve(
    sourceBitmapData: BitmapData,
    sourceRect: Rectangle,
    destPoint: Point,
    randomSeed: int = 0,
    numPixels: int = 0,
    fillColor: uint = 0,
  ): int {
    requireCopy(sourceBitmapData, sourceRect, destPoint);
    if (numPixels < 0) throw new TypeError('Parameter numPixels must be a non-negative number.', 2027);
    return pixelDissolve(this, sourceBitmapData, sourceRect, destPoint, randomSeed | 0, numPixels | 0, fillColor);
  }

  colorTransform(rect: Rectangle, colorTransform: ColorTransform): void {
    transformColors(this, required(rect, 'rect'), required(colorTransform, 'colorTransform'));
  }

  /** The strip that the picture leaves keeps what it showed. */
  scroll(x: int, y: int): void {
    scroll(this, x | 0, y | 0);
  }

  floodFill(x: int, y: int, color: uint): void {
    floodFill(this, x | 0, y | 0, color);
  }

  applyFilter(sourceBitmapData: BitmapData, sourceRect: Rectangle, destPoint: Point, filter: BitmapFilter): void {
    requireCopy(sourceBitmapData, sourceRect, destPoint);
    applyFilter(this, sourceBitmapData, sourceRect, destPoint, filter);
  }

  /** What applying the filter to the rectangle would change. */
  generateFilterRect(sourceRect: Rectangle, filter: BitmapFilter): Rectangle {
    const rect = required(sourceRect, 'sourceRect').clone();
    required(filter, 'filter').__init(this._ctx!);
    filter.__bounds(rect);
    return rect.__inflateCeil(0, 0);
  }

  noise(randomSeed: int, low: uint = 0, high: uint = 255, channelOptions: uint = 7, grayScale: boolean = false): void {
    noise(this, [randomSeed, low, high, channelOptions, grayScale]);
  }

  perlinNoise(
    baseX: number,
    baseY: number,
    numOctaves: uint,
    randomSeed: int,
    stitch: boolean,
    fractalNoise: boolean,
    channelOptions: uint = 7,
    grayScale: boolean = false,
    offsets: any[] | null = null,
  ): void {
    const cells = [baseX, baseY, numOctaves, randomSeed | 0] as const;
    perlinNoise(this, [...cells, stitch, fractalNoise, channelOptions, grayScale, offsets]);
  }

  /** 0 for an equal bitmap, -3 for another width, -4 for another height, otherwise a bitmap of the differences. */
  compare(otherBitmapData: BitmapData): any {
    return compare(this, required(otherBitmapData, 'otherBitmapData'));
  }

  getColorBoundsRect(mask: uint, color: uint, findColor: boolean = true): Rectangle {
    return colorBounds(this, this.__opaque(mask), this.__opaque(color), !!findColor);
  }

  hitTest(
    firstPoint: Point,
    firstAlphaThreshold: uint,
    secondObject: object,
    secondBitmapDataPoint: Point | null = null,
    secondAlphaThreshold: uint = 1,
  ): boolean {
    return hitTest(this, firstPoint, firstAlphaThreshold, secondObject, secondBitmapDataPoint, secondAlphaThreshold);
  }

  histogram(hRect: Rectangle | null = null): Vector<Vector<number> | null> {
    return histogram(this, hRect ?? this._rect);
  }

  getPixels(rect: Rectangle): ByteArray {
    const bytes = new ByteArray();
    this.copyPixelsToByteArray(rect, bytes);
    return bytes;
  }

  copyPixelsToByteArray(rect: Rectangle, data: ByteArray): void {
    getColors(this, required(rect, 'rect'), argb => data.writeUnsignedInt(argb));
  }

  getVector(rect: Rectangle): Vector<uint> {
    const colors = new VectorUint();
    getColors(this, required(rect, 'rect'), argb => (colors[colors.length] = argb));
    return colors;
  }

  setPixels(rect: Rectangle, inputByteArray: ByteArray): void {
    setColors(this, required(rect, 'rect'), () => inputByteArray.readUnsignedInt());
  }

  setVector(rect: Rectangle, inputVector: Vector<uint>): void {
    let i = 0;
    setColors(this, required(rect, 'rect'), () => inputVector[i++] ?? 0);
  }

  /** The whole bitmap as a file; the options' class names the format. Null when it names none, or encoding fails. */
  encode(rect: Rectangle, compressor: object, byteArray: ByteArray | null = null): ByteArray | null {
    if (this._invalid) throw new ArgumentError('Invalid BitmapData.', 2015);
    return encodeBitmap(this, compressor, byteArray);
  }

  dispose(): void {
    if (this._invalid) return;
    this.__disposeTexture();
    forgetPatterns(this);
    Rectangle.__pool.release(this._rect);
    // The pool hands the old one to somebody else.
    this._rect = new Rectangle();
    this._listenerDispose?.(this);
    this._listenerDispose = null;
    this._width = this._height = 0;
    this._ctx = null;
    this._pixels = null;
    this.__forgetSources();
    this._dirtyPixels = this._dirtyTexture = this._modifiedPixels = false;
    this._invalid = true;
    this.__tellChange();
  }

  // --- Sharing and copying -------------------------------------------------------------------------------------------

  /** @internal */
  override __consumeSources(): void {
    const source = this._source;
    if (!source) return;
    this._source = null;
    BitmapData.__clone(source, this);
  }

  /** @internal Makes the content a copy of the source's, in the cheapest way. Both have the same size. */
  static __clone(source: BitmapData, target: BitmapData): BitmapData {
    if (source._source) return BitmapData.__clone(source._source, target);
    if (source._filled) target.__fillWhole(source._fillColor);
    else if (source._element) target.__fromElement(source._element);
    else if (source._encoded) target.__fromEncoded(source._encoded, source._encodedAlpha);
    else if (source._dirtyTexture || !source._ctx)
      target.__fromPixels(source.__getPixels(), source._width, source._height);
    else target.__drawWithQuality(source, null, null, BlendMode.NORMAL_1, null, false, null, false);
    return target;
  }

  /** @internal The target shows the source until its first write. */
  static __clone__lazy(source: BitmapData, target: BitmapData): BitmapData {
    target._source = source._source ?? source;
    return target;
  }

  /**
   * @internal A region as a bitmap of its own, grown by `inflate` on each side; `pooled` takes it from the buffer pool, to
   * which its `dispose` returns it. Without `draw` only the bitmap is made.
   */
  __slice(
    rect: Rectangle,
    inflate: Point | null = null,
    pooled: boolean = false,
    clean: boolean = true,
    draw: boolean = true,
  ): BitmapData {
    const area = Rectangle.__pool.get().__copyFrom(rect);
    if (inflate) area.__inflateCeil(inflate.x, inflate.y);
    const { width, height } = area;
    Rectangle.__pool.release(area);
    const slice =
      pooled && this._ctx
        ? this._ctx.popBuffer(width, height, this._transparent, clean)
        : new BitmapData(width, height, this._transparent, 0, clean);
    if (draw) {
      const matrix = Matrix.__pool.get();
      matrix.__setTo(1, 0, 0, 1, (inflate?.x ?? 0) - rect.x, (inflate?.y ?? 0) - rect.y);
      slice.__drawWithQuality(this, matrix, null, BlendMode.NORMAL_1, null, false, null, false);
      Matrix.__pool.release(matrix);
    }
    return slice;
  }

  /**
   * @internal Draws a bitmap or a display object. `blendMode` is a number of the movie format's. `detach` frees a display
   * object from its parents and its masking layer meanwhile.
   */
  __drawWithQuality(
    source: IBitmapDrawable,
    matrix: Matrix | null = null,
    colorTransform: ColorTransform | null = null,
    blendMode: int = BlendMode.NORMAL_1,
    clipRect: Rectangle | null = null,
    smoothing: boolean = false,
    quality: string | null = null,
    detach: boolean = true,
  ): void {
    const context = this.__startClipped(colorTransform, blendMode, clipRect);
    if (!context) return;
    let changed = true;
    try {
      if (source instanceof BitmapData) {
        if (matrix) context.setTransformFromMatrix(matrix);
        const copy = (source._source ?? source) === this ? source.__slice(source._rect, null, true) : null;
        context.drawImage(copy ?? source, false, smoothing, false, null);
        copy?.dispose();
      } else changed = context.drawDisplayObject(source as DisplayObject, matrix, detach);
    } catch (error) {
      logError(stackTraceOf(error));
    } finally {
      this.__drawingToTextureStop(changed);
    }
  }

  /** @internal Draws the ready cache of a display object. */
  __drawCacheDisplayObject(
    object: DisplayObject,
    cache: CacheDisplayObject,
    matrix: Matrix,
    colorTransform: ColorTransform | null = null,
    blendMode: int = BlendMode.NORMAL_1,
    clipRect: Rectangle | null = null,
    smoothing: boolean = false,
  ): void {
    const context = this.__startClipped(colorTransform, blendMode, clipRect);
    if (!context) return;
    try {
      cache.draw(object, context, matrix, smoothing);
    } catch (error) {
      logError(stackTraceOf(error));
    } finally {
      this.__drawingToTextureStop();
    }
  }

  /** Opens a drawing in which nothing leaves the clip; null when nothing of it could show. */
  private __startClipped(
    colorTransform: ColorTransform | null,
    blendMode: int,
    clipRect: Rectangle | null,
  ): WebGLContext2D | null {
    const context = this.__drawingToTextureStart();
    if (!context) return null;
    clip.__setTo(0, 0, this._systemWidth || this._width, this._systemHeight || this._height);
    if (clipRect) clip.__intersectInPlace(clipRect);
    if (clip.isEmpty()) {
      this.__drawingToTextureStop(false);
      return null;
    }
    context.clipRect(clip);
    if (colorTransform) context.colorTransform(colorTransform);
    if (!isNormal(blendMode)) context.blendMode(blendMode);
    return context;
  }

  /** @internal A pattern of the bitmap for shapes that are filled with it. */
  __createPattern(context: CanvasRenderingContext2D, repeat: boolean): CanvasPattern {
    const pooled = popCanvas(this._p2width, this._p2height);
    const { canvas } = pooled;
    // A pattern repeats its whole canvas, so that must be exactly as large as the bitmap.
    if (repeat) setSize(canvas, this._width || 1, this._height || 1);
    if (!this._invalid) this.__toCanvas(pooled);
    const pattern = context.createPattern(canvas, repeat ? 'repeat' : 'no-repeat')!;
    if (repeat) setSize(canvas, this._p2width, this._p2height);
    pushCanvas(pooled);
    return pattern;
  }

  /** @internal Puts the content into the top left of a canvas. */
  __toCanvas(context: CanvasRenderingContext2D): HTMLCanvasElement {
    const { _width: width, _height: height } = this;
    const element = (this._source ?? this)._element;
    if (element) context.drawImage(element, 0, 0);
    else context.putImageData(new ImageData(unmultiplied(this.__getPixels()), width, height), 0, 0);
    return context.canvas;
  }

  /** @internal An image whose alpha comes as a plane of its own; its colours are multiplied by that alpha. */
  static __getElementFromImageAndRawAlpha(image: HTMLImageElement, alpha: ByteArray): HTMLCanvasElement {
    const canvas = document.createElement('canvas');
    canvas.width = image.naturalWidth || 1;
    canvas.height = image.naturalHeight || 1;
    const context = canvas.getContext('2d')!;
    context.drawImage(image, 0, 0);
    const picture = context.getImageData(0, 0, canvas.width, canvas.height);
    const plane = alpha.__data();
    const count = Math.min(plane.length, canvas.width * canvas.height);
    for (let i = 0; i < count; i++) picture.data[4 * i + 3] = plane[i]!;
    unmultiplied(picture.data, picture.data, count);
    context.putImageData(picture, 0, 0);
    return canvas;
  }
}
