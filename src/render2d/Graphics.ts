import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import type { CacheDisplayObject } from '../display/CacheDisplayObject';
import type { DisplayObject } from '../display/DisplayObject';
import type { DisplayObjectInternal } from '../display/DisplayObjectInternal';
import { as3 } from '../kernel/class';

/** Being written: the recorder behind every vector drawing. So far it is always empty. */
export class Graphics {
  static {
    as3(this, 'flash.display::Graphics', { final: true });
  }

  /** @internal 0: nothing to draw, hit or measure. */
  _commandsLength: int = 0;
  /** @internal Changed since its owner last drew it; the owner clears it. */
  _dirty: boolean = false;
  /** @internal Bitmaps that fills refer to. */
  _bitmapsLength: int = 0;
  /** @internal The drawing cache, and one borrowed from another drawing of the same symbol. */
  _cache: CacheDisplayObject | null = null;
  /** @internal */
  _suitableCache: CacheDisplayObject | null = null;

  clear(): void {}

  /** @internal True when the pixels of a bitmap fill changed; the drawing then counts as modified. */
  __validateBitmaps(): boolean {
    return false;
  }

  /** @internal Grows the rectangle by the bounds of the drawing under the matrix. */
  __getBounds(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    return rect;
  }

  /** @internal (x, y) is on the canvas, `matrix` the object's render transform. */
  __hitTest(object: DisplayObject, x: number, y: number, shapeFlag: boolean, matrix: Matrix): boolean {
    return false;
  }

  /** @internal What draws the recorded commands under this matrix; null when that would show nothing. */
  __getCache(owner: DisplayObjectInternal, worldMatrix: Matrix, maskMode?: int): CacheDisplayObject | null {
    return null;
  }

  /** @internal */
  __disposeCache(collect: int): void {}

  /** @internal The target shows the source until it is drawn into. */
  static __clone__lazy(source: Graphics, target: Graphics): void {}
}
