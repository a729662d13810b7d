import { as3 } from '../../kernel/class';
import type { DisplayObject } from '../DisplayObject';
import type { DisplayObjectInternal } from './DisplayObjectInternal';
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

  override __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    const graphics = this.__state?._graphics;
    if (!graphics?._commandsLength || !this.__isHitPossible(x, y, owner)) return false;
    if (!graphics.__hitTest(this.__external, x, y, shapeFlag, this.__getRenderTransform())) return false;
    if (hits && !interactiveOnly) hits.push(owner.__external);
    return true;
  }
}
