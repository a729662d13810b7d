import type { Matrix } from '../../core/geom/Matrix';
import { as3 } from '../../kernel/class';
import { CacheDisplayObject } from './CacheDisplayObject';
import { CacheDisplayObjectPartFill9Grid } from './CacheDisplayObjectPartFill9Grid';

/**
 * Vector content that is drawn in nine slices. It is made in the object's own space, at a quality scale that follows the scale
 * of what lies above the grid's owner; scaling the owner itself only moves the slices.
 */
export class CacheDisplayObject9Grid extends CacheDisplayObject {
  static {
    as3(this, 'flash.__native.display::CacheDisplayObject9Grid');
  }

  constructor(worldTransform: Matrix | null, qualityScale: number) {
    super(null, qualityScale);
    this._type = 1;
  }

  override createFill(): CacheDisplayObjectPartFill9Grid {
    return this.__add(new CacheDisplayObjectPartFill9Grid(this));
  }

  override getCacheRatio(worldTransform: Matrix, qualityScale: number): number {
    return qualityScale > this._qualityScale ? qualityScale / this._qualityScale : this._qualityScale / qualityScale;
  }

  override isCacheValid(worldTransform: Matrix, qualityScale: number): int {
    return this.__serves(this.getCacheRatio(worldTransform, qualityScale), qualityScale > this._qualityScale);
  }
}
