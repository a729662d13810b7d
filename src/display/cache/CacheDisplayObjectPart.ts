import { ColorTransform } from '../../core/geom/ColorTransform';
import type { Matrix } from '../../core/geom/Matrix';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { DisplayObject } from '../DisplayObject';
import type { CacheDisplayObject } from './CacheDisplayObject';

/** A piece of cached vector content. */
export class CacheDisplayObjectPart {
  static {
    as3(this, 'flash.__native.display::CacheDisplayObjectPart');
  }

  /** The cache's own matrix. */
  readonly cacheWorldTransform: Matrix;
  /** The part is in the object's space. */
  readonly differsMode: boolean;
  readonly qualityScale: number;
  colorTransform: ColorTransform | null = null;
  /** The part's alpha. At 0 it is not drawn. */
  hasAlpha: number = 0;

  constructor(cache: CacheDisplayObject) {
    this.cacheWorldTransform = cache._cacheWorldTransform;
    this.differsMode = cache._differsMode !== 0;
    this.qualityScale = cache._qualityScale;
  }

  getCache(): BitmapData | null {
    return null;
  }

  setColorTransform(colors: ColorTransform): void {
    this.colorTransform = (this.colorTransform ?? ColorTransform.__pool.get()).__copyFrom(colors);
  }

  setHasAlpha(alpha: number): void {
    this.hasAlpha = alpha;
  }

  /** `isChanged` tells that scale or rotation are no longer those of the cache. */
  draw(
    object: DisplayObject,
    ctx: WebGLContext2D,
    worldTransform: Matrix,
    animated: boolean,
    isChanged: boolean,
  ): void {}

  hitTest(x: number, y: number, worldTransform: Matrix, isChanged: boolean, isSimplified: boolean): boolean {
    return false;
  }

  __use(): void {}

  /** Bitmaps that belong to the part go to the list, or are disposed when there is none. */
  dispose(collected: BitmapData[] | null): void {
    ColorTransform.__pool.release(this.colorTransform);
    this.colorTransform = null;
  }
}
