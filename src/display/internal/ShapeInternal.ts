import { as3 } from '../../kernel/class';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { DisplayObjectInternal } from './DisplayObjectInternal';

export class ShapeInternal extends DisplayObjectInternal {
  static {
    as3(this, 'flash.__native.display::ShapeInternal', { fields: { __keepsContext: true } });
  }

  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    this.__rest(scope, maskMode);
    return super.__predraw(ctx, scope, maskMode);
  }

  /** The drawing is placed by the object's world transform, not by the context. */
  override __updateContext(ctx: WebGLContext2D): void {
    this.__updateContextColors(ctx);
  }
}
