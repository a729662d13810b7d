import { as3 } from '../../kernel/class';
import type { Shape } from '../Shape';
import { ShapeInternal } from './ShapeInternal';
import { showsState } from './showsState';

/** Shows one of several shapes, each for one ratio. */
export class MorphShapeInternal extends showsState(ShapeInternal) {
  static {
    as3(this, 'flash.__native.display::MorphShapeInternal');
  }

  /** NaN before the first state. */
  __currentRatio: number = NaN;
  /** Every state so far, by its ratio. */
  __shapeStates: Map<number, Shape> | null = null;

  override __isContentHit(x: number, y: number, shapeFlag: boolean): boolean {
    const graphics = this.__state?._graphics;
    if (!graphics?._commandsLength) return false;
    return graphics.__hitTest(this.__external, x, y, shapeFlag, this.__getRenderTransform());
  }
}
