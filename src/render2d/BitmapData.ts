import { ColorTransform } from '../core/geom/ColorTransform';
import { Matrix } from '../core/geom/Matrix';
import type { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import { ByteArray } from '../core/utils/ByteArray';
import { getNextPowerOfTwo } from '../core/utils/getNextPowerOfTwo';
import { VectorUint, type Vector } from '../core/vector/vectors';
import type { CacheDisplayObject } from '../display/CacheDisplayObject';
import type { DisplayObject } from '../display/DisplayObject';
import { WContext3DTextureFormat } from '../gpu/constants';
import type { WTexture } from '../gpu/WTexture';
import { as3 } from '../kernel/class';
import { current } from '../kernel/current';
import { ArgumentError, Error, TypeError } from '../kernel/errors';
import { logError } from '../kernel/log';
import { BlendMode } from '../swf/data/BlendMode';
import { copyChannel, merge, paletteMap, pixelDissolve, threshold as countAboveThreshold } from './combinePixels';
import { applyFilter, colorTransform as transformColors, copyPixels, scroll, type BitmapFilter } from './drawPixels';
import type { DynamicAtlasEntry } from './DynamicAtlasEntry';
import { forgetPatterns } from './bitmapPatterns';
import { decodeIntoTexture } from './decodeIntoTexture';
import { popCanvas, pushCanvas } from './canvasPool';
import { encodeBitmap } from './encodeBitmap';
import { colorBounds, compare, histogram, hitTest } from './examinePixels';
import { floodFill } from './floodFill';
import { frame, pixelChanges } from './frame';
import { IBitmapDrawable } from './IBitmapDrawable';
import { copyRows, fillPixels, readPixel, storedColor, unmultiplied, writePixel } from './pixels';
import { noise, perlinNoise } from './noise';
import { getColors, setColors } from './transferPixels';
import type { WebGLContext2D } from './WebGLContext2D';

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

/**
 * Every bitmap of the runtime. Its content lives in up to two copies, a pixel array in main memory and a texture, and either
 * may be the newer one. Each is made or refreshed when something asks for it, from whatever is current:
 *
 * - `_filled`: one colour everywhere, `_fillColor`; neither copy needs to exist;
 * - `_element`, `_encoded`: a page image, or the bytes of an image file, until the texture is first needed;
 * - `_source`: another bitmap, which this one shares until its first write;
 * - `_dirtyPixels`: the texture, or the above, is newer; `_modifiedPixels`: the pixel array is. Never both.
 *
 * Whoever draws on the GPU works between `__drawingToTextureStart` and `__drawingToTextureStop`; whoever writes pixels,
 * between `__beginModifyPixels` and `__endModifyPixels`. These four keep all of that in order.
 */
export class BitmapData implements IBitmapDrawable {
  static {
    as3(this, 'flash.display::BitmapData', { implements: [IBitmapDrawable] });
  }

  private static sBitmapDataUID: int = 1;

  /** @internal Identifies the bitmap in atlases. */
  _uid: int;
  /** @internal The context of the stage at construction; null after `dispose`. */
  _ctx: WebGLContext2D | null;
  /** @internal One of SystemBitmapData's kinds; 0 for a script's own bitmap. */
  _type: int;
  /** @internal */
  _width: int;
  /** @internal */
  _height: int;
  /** @internal Of a pooled buffer: the size that was asked for; 0 otherwise. */
  _systemWidth: int;
  /** @internal */
  _systemHeight: int;
  /** @internal */
  _transparent: boolean;
  /** @internal Size of the texture. */
  _p2width: int;
  /** @internal */
  _p2height: int;
  /** @internal */
  _rect: Rectangle;
  /** @internal Grows with every change of content. */
  _version: int;

  /** @internal */
  _filled: boolean;
  /** @internal */
  _fillColor: uint;
  /** @internal */
  _pixels: Uint8Array | null;
  /** @internal */
  _texture: WTexture | null;
  /** @internal */
  _dirtyPixels: boolean;
  /** @internal */
  _modifiedPixels: boolean;
  /** @internal The texture must be brought up to date before its next use. */
  _dirtyTexture: boolean;
  /** @internal Display objects that show the bitmap must redraw; they clear it. */
  _dirtyDisplayObject: boolean;
  /** @internal Disposed. */
  _invalid: boolean;
  /** @internal */
  _element: CanvasImageSource | null;
  /** @internal */
  _encoded: ByteArray | null;
  /** @internal A separate alpha plane of the encoded image: a byte a pixel, as it is or zlib-compressed. */
  _encodedAlpha: ByteArray | null;
  /** @internal */
  _source: BitmapData | null;

  /** @internal The frame in which the texture was last asked for; -1 for never. */
  _requestedInFrame: int;
  /** @internal The frame in which the bitmap was last drawn into: for that frame the atlas leaves it alone. */
  _updatedInFrame: int;
  /** @internal The frame in which `__use` was last called. */
  _usedInFrame: int;

  /** @internal The renderer's: where the bitmap lies in the atlas, and which version of it. */
  _atlasEntry: DynamicAtlasEntry | null;
  /** @internal */
  _versionInAtlas: int;
  /** @internal */
  _listenerDispose: ((bitmap: BitmapData) => void) | null;

  /** The last argument, when false, leaves the filling to the caller. */
  constructor(
    width: int,
    height: int,
    transparent: boolean = true,
    fillColor: uint = 0xffffffff,
    fill: boolean = true,
  ) {
    width |= 0;
    height |= 0;
    if (width <= 0 || height <= 0) Error.throwError(ArgumentError, 2015);
    const context = current.context;
    this._uid = BitmapData.sBitmapDataUID++;
    this._ctx = context;
    this._type = 0;
    this._width = context ? Math.min(width, context.maxTextureWidth) : width;
    this._height = context ? Math.min(height, context.maxTextureHeight) : height;
    this._systemWidth = 0;
    this._systemHeight = 0;
    this._transparent = !!transparent;
    this._p2width = getNextPowerOfTwo(this._width);
    this._p2height = getNextPowerOfTwo(this._height);
    this._rect = Rectangle.__pool.get().__setTo(0, 0, this._width, this._height);
    this._version = 0;
    this._filled = fill;
    this._fillColor = 0;
    this._pixels = null;
    this._texture = null;
    this._dirtyPixels = false;
    this._modifiedPixels = false;
    this._dirtyTexture = false;
    this._dirtyDisplayObject = false;
    this._invalid = false;
    this._element = null;
    this._encoded = null;
    this._encodedAlpha = null;
    this._source = null;
    this._requestedInFrame = -1;
    this._updatedInFrame = -1;
    this._usedInFrame = 0;
    this._atlasEntry = null;
    this._versionInAtlas = -1;
    this._listenerDispose = null;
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
    this.__drawWithQuality(source, matrix, colorTransform, BlendMode.AMF.get(blendMode!) ?? 1, clipRect, !!smoothing);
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
    noise(this, { randomSeed: randomSeed | 0, low, high, channelOptions, grayScale: !!grayScale });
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
    const settings = [baseX, baseY, numOctaves >>> 0, randomSeed | 0, !!stitch, !!fractalNoise] as const;
    perlinNoise(this, [...settings, channelOptions >>> 0, !!grayScale, offsets]);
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
    this._dirtyDisplayObject = this._invalid = true;
    this._version++;
    pixelChanges.count++;
  }

  /** @internal */
  __use(): void {
    this._usedInFrame = frame.number;
  }

  /** @internal The colour of a bitmap that shows only one, else undefined. */
  __getFillColor(): uint | undefined {
    if (this._source) return this._source.__getFillColor();
    return this._filled ? this._fillColor : undefined;
  }

  /** @internal Whether there is anything to draw. The texture itself is made when it is asked for. */
  __hasTexture(): boolean {
    return this._ctx !== null;
  }

  /** @internal The texture, made or brought up to date; null after `dispose`. */
  __getTexture(): WTexture | null {
    if (this._source) return this._source.__getTexture();
    if (!this._ctx) return null;
    const texture = this._texture ?? this.__createTexture(this._ctx);
    this._requestedInFrame = frame.number;
    if (!this._dirtyTexture) return texture;
    // Before the fill, which asks for the texture again.
    this._dirtyTexture = false;
    if (this._modifiedPixels) {
      texture.fragmentUploadFromTypedArray(this._pixels, 0, 0, this._width, this._height);
      this._modifiedPixels = false;
    } else if (this._filled) this.__fillTexture(this._ctx, this._fillColor);
    this._version++;
    return texture;
  }

  private __createTexture(context: WebGLContext2D): WTexture {
    const size = [this._p2width, this._p2height, WContext3DTextureFormat.BGRA, false, 0] as const;
    // Elements go into textures without storage, and those of the cache have some.
    const spare = this._element ? null : context.popTextureFromCache(...size);
    const texture = (this._texture = spare ?? context.createTexture(...size));
    texture.__parent = this;
    texture.__transparent = this._transparent;
    // Its last owner's picture must not show, also when decoding fails.
    if (spare && !this._dirtyTexture) this.__fillTexture(context, 0);
    this.__textureCreated();
    if (this._element) this.__createTextureFromElement(texture, this._element);
    else texture.init();
    const { _encoded: file, _encodedAlpha: alpha } = this;
    if (file && decodeIntoTexture(texture, file.__data(), alpha?.__data() ?? null))
      this._encoded = this._encodedAlpha = null;
    return texture;
  }

  /** @internal A hook for the kinds of system bitmaps. */
  __textureCreated(): void {}

  private __createTextureFromElement(texture: WTexture, element: CanvasImageSource): void {
    const canvas = popCanvas(this._p2width, this._p2height);
    canvas.drawImage(element, 0, 0);
    texture.uploadFromElement(canvas.canvas);
    pushCanvas(canvas);
  }

  /** The whole texture, so that smoothing finds the same colour beyond the bitmap's edges. */
  private __fillTexture(context: WebGLContext2D, argb: uint): void {
    context.saveAndReset().setRenderToBitmapData(this).fill(argb);
    context.restore();
  }

  /** @internal */
  __disposeTexture(): void {
    const texture = this._texture;
    if (!texture) return;
    this._texture = texture.__parent = null;
    if (!this._ctx?.context.pushTextureToCache(texture)) texture.dispose();
  }

  /** @internal The pixels, brought up to date. When the texture could not be read, `_dirtyPixels` stays set. */
  __getPixels(): Uint8Array {
    if (this._source) return this._source.__getPixels();
    const pixels = this.__allocPixels();
    if (!this._dirtyPixels) return pixels;
    if (this._modifiedPixels) throw new Error('Conflict: texture and pixels async modified.');
    if (this._filled) {
      fillPixels(pixels, this._fillColor);
      this._dirtyPixels = false;
      return pixels;
    }
    const context = this._ctx;
    if (!context) return pixels;
    context.saveAndReset().setRenderToBitmapData(this);
    try {
      context.updatePixelsAtBitmapData(this);
      this._dirtyPixels = false;
    } catch (error) {
      logError(String((error as Error).stack ?? error));
    } finally {
      context.restore();
    }
    return pixels;
  }

  /** @internal The pixel array as it is. */
  __allocPixels(): Uint8Array {
    return (this._pixels ??= new Uint8Array(4 * this._width * this._height));
  }

  /** @internal The pixels in rows of the texture's size. */
  __getP2Pixels(): Uint8Array {
    const { _p2width: width, _p2height: height } = this;
    if (width === this._width && height === this._height) return this.__getPixels();
    return copyRows(new Uint8Array(4 * width * height), width, height, this.__getPixels(), this._width, this._height);
  }

  /** @internal The pixel array for writing; null when the current content could not be had. */
  __beginModifyPixels(): Uint8Array | null {
    if (this._invalid) return null;
    this.__consumeSources();
    const pixels = this.__getPixels();
    return this._dirtyPixels ? null : pixels;
  }

  /** @internal */
  __endModifyPixels(): void {
    this._modifiedPixels = this._dirtyTexture = true;
    this.__changed();
  }

  /** @internal Opens a drawing into this bitmap: the context, targeted at it, or null when that is impossible. */
  __drawingToTextureStart(): WebGLContext2D | null {
    const context = this._ctx;
    if (!context) return null;
    this.__consumeSources();
    this.__getTexture();
    return context.saveAndReset().setRenderToBitmapData(this);
  }

  /** @internal Ends it, also after an exception; `changed` is false when nothing was drawn. */
  __drawingToTextureStop(changed: boolean = true): void {
    if (!this._ctx) return;
    this._ctx.restore();
    if (!changed) return;
    this._dirtyPixels = true;
    this._updatedInFrame = frame.number;
    this.__changed();
  }

  /** @internal The content is no longer what it was made from. */
  __changed(): void {
    this.__forgetSources();
    this._filled = false;
    this._dirtyDisplayObject = true;
    this._version++;
    pixelChanges.count++;
  }

  /** @internal One colour everywhere, which costs nothing until the texture or the pixels are needed. */
  __fillWhole(argb: uint): void {
    this._modifiedPixels = false;
    this._dirtyPixels = this._dirtyTexture = true;
    this.__changed();
    this._filled = true;
    this._fillColor = this.__opaque(argb);
  }

  /** @internal To transparent, or to black without an alpha channel. */
  __clean(): void {
    this.__fillWhole(0);
  }

  /** @internal The colour as this bitmap can hold it. */
  __opaque(argb: uint): uint {
    return (this._transparent ? argb : argb | 0xff000000) >>> 0;
  }

  private __holds(x: int, y: int): boolean {
    return x >= 0 && y >= 0 && x < this._width && y < this._height;
  }

  /** @internal A shared bitmap takes a copy of what it shows. Called before every write. */
  __consumeSources(): void {
    const source = this._source;
    if (!source) return;
    this._source = null;
    BitmapData.__clone(source, this);
  }

  /** @internal */
  __forgetSources(): void {
    this._source = this._element = this._encoded = this._encodedAlpha = null;
  }

  /** @internal Makes the content a copy of the source's, in the cheapest way. Both have the same size. */
  static __clone(source: BitmapData, target: BitmapData): BitmapData {
    if (source._source) return BitmapData.__clone(source._source, target);
    if (source._filled) target.__fillWhole(source._fillColor);
    else if (source._element) target.__fromElement(source._element);
    else if (source._encoded) target.__fromEncoded(source._encoded, source._encodedAlpha);
    else if (source._dirtyTexture || !source._ctx)
      target.__fromPixels(source.__getPixels(), source._width, source._height);
    else target.__drawWithQuality(source, null, null, 1, null, false, null, false);
    return target;
  }

  /** @internal The target shows the source until its first write. */
  static __clone__lazy(source: BitmapData, target: BitmapData): BitmapData {
    target._source = source._source ?? source;
    return target;
  }

  /** @internal */
  __fromElement(element: CanvasImageSource): this {
    this.__replace();
    this._element = element;
    return this;
  }

  /** @internal Keeps an image file for decoding when the texture is first needed. */
  __fromEncoded(encoded: ByteArray, alpha: ByteArray | null = null): this {
    this.__replace();
    this._encoded = encoded;
    this._encodedAlpha = alpha;
    return this;
  }

  /** @internal Takes what a canvas of the texture's size shows. */
  __fromCanvas(canvas: HTMLCanvasElement): this {
    // Nothing of the content so far is to reach the texture first.
    this._filled = this._modifiedPixels = false;
    this._dirtyTexture = this._dirtyPixels = true;
    this.__getTexture()?.uploadFromElement(canvas);
    this._updatedInFrame = frame.number;
    this.__changed();
    return this;
  }

  /** The next texture is made anew. */
  private __replace(): void {
    this.__disposeTexture();
    this._modifiedPixels = this._dirtyTexture = false;
    this._dirtyPixels = true;
    this.__changed();
  }

  /** @internal `flip`: the last row comes first. */
  __fromPixels(pixels: Uint8Array, width: int, height: int, flip: boolean = false): this {
    copyRows(this.__allocPixels(), this._width, this._height, pixels, width, height, flip);
    this._dirtyPixels = false;
    this.__endModifyPixels();
    return this;
  }

  /** @internal Takes what was read back from the bitmap's own texture, so the two are in step. */
  __updatePixelsPostProcessing(pixels: Uint8Array, width: int, height: int, flip: boolean): void {
    copyRows(this.__allocPixels(), this._width, this._height, pixels, width, height, flip);
  }

  /** @internal Whether a bitmap of this size has a texture of the same size. */
  __compareTextureSize(width: number, height: number): boolean {
    return getNextPowerOfTwo(width) === this._p2width && getNextPowerOfTwo(height) === this._p2height;
  }

  /** @internal Gives the bitmap another size that fits its texture, and clears it. */
  __resize(width: int, height: int): this {
    if (this._systemWidth) {
      this._systemWidth = width;
      this._systemHeight = height;
    } else if (width !== this._width || height !== this._height) {
      this._pixels = null;
      this._rect.__setTo(0, 0, (this._width = width), (this._height = height));
    }
    this.__clean();
    return this;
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
      slice.__drawWithQuality(this, matrix, null, 1, null, false, null, false);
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
    blendMode: int = 1,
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
      logError(String((error as Error).stack ?? error));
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
    blendMode: int = 1,
    clipRect: Rectangle | null = null,
    smoothing: boolean = false,
  ): void {
    const context = this.__startClipped(colorTransform, blendMode, clipRect);
    if (!context) return;
    try {
      cache.draw(object, context, matrix, smoothing);
    } catch (error) {
      logError(String((error as Error).stack ?? error));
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
    if (blendMode > 2) context.blendMode(blendMode);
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
