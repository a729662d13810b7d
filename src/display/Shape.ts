import { as3 } from '../kernel/class';
import type { Graphics } from '../render2d/vector/Graphics';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { DisplayObject } from './DisplayObject';
import { handOutGraphics } from './internal/handOutGraphics';
import { ShapeInternal } from './internal/ShapeInternal';

/** Shows one drawing. */
export class Shape extends DisplayObject {
  static {
    as3(this, 'flash.display::Shape');
  }

  declare readonly __internal: ShapeInternal;

  override __createInternal(): ShapeInternal {
    return new ShapeInternal(this);
  }

  get graphics(): Graphics {
    return handOutGraphics(this.__internal);
  }

  /** Drawings find their place themselves. */
  override __updateContextTransformation(ctx: WebGLContext2D): void {}

  override toString(): string {
    return '[object Shape]';
  }
}
