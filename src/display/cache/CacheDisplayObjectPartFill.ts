import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { SIZED } from '../../render2d/gl/QuadPage';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { DisplayObject } from '../DisplayObject';
import { INTERMEDIATE_MATRIX_RATIO } from './CacheDisplayObject';
import { CacheDisplayObjectPart } from './CacheDisplayObjectPart';

const IMAGE = 0;
const REPEAT = 1;

const placement = new Matrix();
const inverse = new Matrix();
const image = new Matrix();
const area = new Matrix();
const mapped = new Rectangle();
const pixel = new Point();

/** A bitmap drawn as a quad, or an area filled with copies of it. */
export class CacheDisplayObjectPartFill extends CacheDisplayObjectPart {
  static {
    as3(this, 'flash.__native.display::CacheDisplayObjectPartFill');
  }

  /** 0 draws the bitmap once, 1 repeats it over `cacheBounds`, 2 goes on there with its edge pixels. */
  mode: int = IMAGE;
  cache: BitmapData | null = null;
  /** The matrix under which the bitmap was drawn. */
  readonly cacheMatrix: Matrix = Matrix.__pool.get().__identity();
  /** From pixels of the bitmap to the space of the cache. */
  readonly cacheTransform: Matrix = Matrix.__pool.get().__identity();
  readonly cacheBounds: Rectangle = Rectangle.__pool.get().__identity();
  /** 0 for a bitmap that belongs to somebody else. */
  systemTexture: int = 0;
  region: Rectangle | null = null;
  /** Drawn in slices, which don't simply go where the object goes. */
  readonly isSliced: boolean = false;
  /** When null, the bitmap is smoothed while it moves or no longer fits the pixels. */
  smoothing: boolean | null = null;

  override getCache(): BitmapData | null {
    return this.cache;
  }

  setCache(cache: BitmapData, matrix: Matrix): void {
    this.cache = cache;
    this.cacheMatrix.__copyFrom(matrix);
    this.cacheTransform.__identity();
    this.cacheBounds.__identity();
    this.systemTexture = 1;
    this.hasAlpha = 1;
    this.mode = IMAGE;
  }

  /** The matrix itself, for the producer to set. */
  getCacheTransform(): Matrix {
    return this.cacheTransform;
  }

  getCacheBounds(): Rectangle {
    return this.cacheBounds;
  }

  getSystemTexture(): int {
    return this.systemTexture;
  }

  setSystemTexture(value: int): void {
    this.systemTexture = value;
  }

  setRegion(region: Rectangle): void {
    this.region = (this.region ?? Rectangle.__pool.get()).__copyFrom(region);
  }

  setSmoothing(smoothing: boolean): void {
    this.smoothing = smoothing;
  }

  setMode(mode: int): void {
    this.mode = mode;
  }

  override draw(
    object: DisplayObject,
    ctx: WebGLContext2D,
    worldTransform: Matrix,
    animated: boolean,
    isChanged: boolean,
  ): void {
    const bitmap = this.cache!;
    const smoothing = this.smoothing ?? (isChanged || animated);
    if (this.mode === IMAGE) {
      this.__place(ctx.getTransform(), worldTransform, isChanged);
      ctx.drawImage(bitmap, false, smoothing, false, this.region);
      // A picture in the object's own space serves at any size, but may have to become another kind of cache.
      const range = this.differsMode || this.qualityScale !== 1 ? 0 : INTERMEDIATE_MATRIX_RATIO;
      if (!this.isSliced) ctx.__render2D.follow(object.__internal.__place, SIZED, range);
      return;
    }
    ctx.getTransform().__copyFrom(worldTransform);
    const width = bitmap._systemWidth || bitmap._width;
    const height = bitmap._systemHeight || bitmap._height;
    const { a, b, c, d, tx, ty } = this.cacheTransform;
    image.__setTo(a * width, b * width, c * height, d * height, tx, ty);
    area.__setTo(this.cacheBounds.width, 0, 0, this.cacheBounds.height, this.cacheBounds.x, this.cacheBounds.y);
    if (this.mode === REPEAT) ctx.drawRepeat(bitmap, false, smoothing, image, area);
    else ctx.drawClamp(bitmap, false, smoothing, image, area);
  }

  /** `out` becomes the way from pixels of the bitmap to where they are now. */
  private __place(out: Matrix, worldTransform: Matrix, isChanged: boolean): void {
    out.__copyFrom(this.cacheTransform);
    if (this.differsMode) out.__concat(worldTransform);
    else if (isChanged) {
      inverse.__copyFrom(this.cacheWorldTransform).invert();
      out.__concat(inverse).__concat(worldTransform);
    } else out.__translate(worldTransform.tx, worldTransform.ty);
  }

  override hitTest(x: number, y: number, worldTransform: Matrix, isChanged: boolean, isSimplified: boolean): boolean {
    if (isSimplified) {
      this.cacheBounds.__transform(mapped, worldTransform);
      return x >= mapped.x && y >= mapped.y && x <= mapped.x + mapped.width && y <= mapped.y + mapped.height;
    }
    this.__place(placement, worldTransform, isChanged);
    placement.__transformInversePointInPlace(pixel.__setTo(x, y));
    const bitmap = this.cache!;
    const column = Math.trunc(pixel.x);
    const row = Math.trunc(pixel.y);
    if (column < 0 || row < 0 || column >= bitmap._width || row >= bitmap._height || !this.hasAlpha) return false;
    return bitmap.__getPixels()[4 * (row * bitmap._width + column) + 3]! > 0;
  }

  override __use(): void {
    this.cache?.__use();
  }

  override dispose(collected: BitmapData[] | null): void {
    super.dispose(collected);
    if (this.systemTexture && this.cache) {
      if (collected) collected.push(this.cache);
      else this.cache.dispose();
    }
    this.cache = null;
    Matrix.__pool.release(this.cacheMatrix);
    Matrix.__pool.release(this.cacheTransform);
    Rectangle.__pool.release(this.cacheBounds);
    Rectangle.__pool.release(this.region);
    this.region = null;
  }
}
